#pragma once

#include "engine/objects/NiObject.h"

// Something that another room hangs on a scene object. Clones share it unless its class can be copied.
class NiExtraData : public NiObject {
    NI_CLASS(NiExtraData, NiObject)
};
