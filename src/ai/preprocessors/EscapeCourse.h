#pragma once

#include "engine/math/NiPoint3.h"

#include <span>

// The geometry of obstacle avoidance: which bodies a ship is about to hit, and which way it should turn to miss them.
// Everything is in world space, and all bodies are spheres.
class EscapeCourse {
public:
    struct Body {
        NiPoint3 position, velocity, acceleration;
        float radius = 0;
    };
    struct Orders {
        NiPoint3 direction;
        float impulse; // 0 while the bow points at an obstacle, else 1
    };

    EscapeCourse(const Body& ship_, const NiPoint3& forward_);

    // The sphere in which to look for obstacles.
    NiPoint3 GetSearchCenter() const;
    float GetSearchRadius() const;

    // True if the surface of the body is within the ship's clearance, or comes within it in the next ten seconds. The
    // clearance is 2.5 times the ship's radius at rest and 4 times at speed. Large bodies count as larger than they
    // are.
    bool IsObstacle(const Body& other) const;

    // Prefers directions that lead away from near obstacles and across the paths of moving ones, then small turns. It
    // keeps to the previous direction unless another one is clearly better: a ship that changed its mind in every
    // update would never turn away.
    Orders ComputeAvoidance(std::span<const Body> obstacles, const NiPoint3& previous = {}) const;

private:
    Body ship;
    NiPoint3 forward;
    float clearance;
};
