#pragma once

#include "engine/math/NiPoint3.h"

// Scales a vector down to `maxLength` if it is longer, keeping its direction.
inline NiPoint3 ClampLength(const NiPoint3& vector, float maxLength)
{
    const float length = vector.Length();
    return length > maxLength && length > 0 ? vector * (maxLength / length) : vector;
}
