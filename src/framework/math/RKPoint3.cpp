/*
 * Splits a vector along and across a direction, multiplies it by a matrix from either side and
 * draws random unit vectors.
 */
#include "framework/math/RKPoint3.h"

#include "engine/math/NiMatrix3.h"
#include "platform/Random.h"

RKPoint3 RKPoint3::GetAlignedComponent(const NiPoint3& direction) const
{
    const float n = direction.SqrLength();
    // Dividing by the squared length cancels the length of `direction`: (3, 4, 0) along (0, 2, 0)
    // gives 8 * (0, 0.5, 0) = (0, 4, 0).
    return n == 0 ? NiPoint3::ZERO : Dot(direction) * (direction / n);
}

RKPoint3 RKPoint3::GetPerpendicularComponent(const NiPoint3& direction) const
{
    return *this - GetAlignedComponent(direction);
}

void RKPoint3::MultMatrix(const NiMatrix3& matrix) { *this = matrix.TransposeTimes(*this); }
void RKPoint3::MultMatrixLeft(const NiMatrix3& matrix) { *this = matrix * *this; }

RKPoint3 RKPoint3::GetRandomUnitVector()
{
    const auto draw = [] { return static_cast<float>(Random::Draw()) * (2.0f / Random::LARGEST) - 1; };
    RKPoint3 v;
    // A draw of length zero has no direction, so it is repeated.
    do {
        v.x = draw();
        v.y = draw();
        v.z = draw();
    } while (v.Unitize() == 0);
    return v;
}
