#pragma once

#include "engine/objects/NiObject.h"

#include <cstdint>

// Pointer swizzling for things without an object ID: scene nodes, images, sounds, regions. While saving, the first one
// asked for gets number 1, the next 2; 0 is null. While loading, the code that recreates such a thing registers it
// under its old number, and references find it there. Cleared when a save starts and before a load reads its sections.
class LoadPointerMap {
public:
    static std::int32_t NumberOf(const NiObject* object); // hands out a number at the first call
    static void Set(std::int32_t number, NiObject* object);
    static NiObject* Find(std::int32_t number); // null for 0 and for what has not come back
    static void Clear();
};
