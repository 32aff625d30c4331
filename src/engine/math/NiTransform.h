#pragma once

#include "engine/math/NiBound.h"
#include "engine/math/NiMatrix3.h"

// An object's transform in its parent's space or in the world: scale, then rotation, then translation. The scale is
// uniform and never negative.
struct NiTransform {
    NiMatrix3 rotation = NiMatrix3::Identity();
    NiPoint3 translation;
    float scale = 1;

    constexpr NiPoint3 Apply(const NiPoint3& p) const { return translation + rotation * (p * scale); }
    // The local point that `Apply` maps to p. With scale 0 there is none, and the result is the origin.
    constexpr NiPoint3 ApplyInverse(const NiPoint3& p) const
    {
        return scale > 0 ? rotation.TransposeTimes(p - translation) / scale : NiPoint3();
    }

    constexpr NiTransform Inverse() const // zero when the scale is
    {
        return {rotation.Transpose(), ApplyInverse({}), scale > 0 ? 1 / scale : 0};
    }

    // The child's transform under this parent.
    friend constexpr NiTransform operator*(const NiTransform& parent, const NiTransform& child)
    {
        return {parent.rotation * child.rotation, parent.Apply(child.translation), parent.scale * child.scale};
    }
    // Transforms a local bounding sphere.
    friend constexpr NiBound operator*(const NiTransform& transform, const NiBound& bound)
    {
        return {transform.Apply(bound.center), transform.scale * bound.radius};
    }
    friend constexpr bool operator==(const NiTransform&, const NiTransform&) = default;
};
