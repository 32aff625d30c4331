#pragma once

#include "engine/objects/NiRTTI.h"

// A view frustum. The four sides are slopes, that is, values at distance 1 and not at the near plane, so moving the
// near or far plane never changes the field of view.
struct NiFrustum {
    static constexpr NiRTTI ms_RTTI{"NiFrustum"};

    float m_fLeft = -1, m_fRight = 1, m_fTop = 0.75f, m_fBottom = -0.75f;
    float m_fNear = 1, m_fFar = 10000;

    friend constexpr bool operator==(const NiFrustum&, const NiFrustum&) = default;
};

// The viewport, as fractions of the render target, y upward.
struct NiViewport {
    float left = 0, right = 1, top = 1, bottom = 0;

    friend constexpr bool operator==(const NiViewport&, const NiViewport&) = default;
};
