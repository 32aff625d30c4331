#pragma once

#include "engine/math/NiFrustum.h"
#include "engine/math/NiPoint2.h"
#include "engine/math/NiPoint3.h"

class NiCamera;

// Maps world points to the interface coordinates of the reticles: those of the whole screen, or those of the visible
// part of the bridge's view screen.
class ReticleProjection {
public:
    // How far each side of the view screen lies outside the window, in fractions of the window.
    struct Margins {
        float left = 0, right = 0, top = 0, bottom = 0;
    };
    struct Point {
        NiPoint2 position; // y downward. Behind the camera: just off the screen, on the side that is the shorter turn.
        bool isInFront;

        bool IsOnScreen() const
        {
            return isInFront && position.x >= 0 && position.x <= 1 && position.y >= 0 && position.y <= 1;
        }
    };

    ReticleProjection() = default; // for the whole screen
    // `port` is the visible part of the view screen and must not be empty.
    ReticleProjection(const Margins& margins, const NiViewport& port);

    Point Project(const NiCamera& camera, const NiPoint3& point) const;
    float GetFullWidth() const { return fullWidth; } // of the screen with its margins

private:
    NiPoint2 center{0.5f, 0.5f}, scale{1, 1};
    float fullWidth = 1;
};
