#pragma once

#include "engine/math/NiPoint3.h"
#include "platform/Random.h"

// Each component is uniform from -1 to 1.
inline NiPoint3 DrawPointInCube()
{
    NiPoint3 point;
    for (int axis = 0; axis < 3; ++axis)
        point[axis] = static_cast<float>(Random::Draw()) * 2 / Random::LARGEST - 1;
    return point;
}
