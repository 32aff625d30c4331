#pragma once

#include "engine/objects/NiObject.h"

#include <cstdint>

// The numbers under which a save knows what has no object ID: scene nodes, images, sounds, regions. The first thing
// asked for is 1, the next 2; 0 is none. While loading, whoever makes such a thing anew enters it under its old number,
// and references find it there. Emptied when a save starts and before a load reads its sections.
class LoadPointerMap {
public:
    static std::int32_t NumberOf(const NiObject* object); // hands out a number at the first call
    static void Set(std::int32_t number, NiObject* object);
    static NiObject* Find(std::int32_t number); // null for 0 and for what has not come back
    static void Clear();
};
