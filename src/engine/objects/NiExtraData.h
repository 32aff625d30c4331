#pragma once

#include "engine/objects/NiObject.h"

// Data that higher layers attach to a scene object. Clones share it unless its class can be copied.
class NiExtraData : public NiObject {
    NI_CLASS(NiExtraData, NiObject)
};
