#pragma once

struct NiPoint3;
class NiCamera;

// What a nebula tells the picture of its set: how far one sees through it.
class SceneFog {
public:
    virtual ~SceneFog() = default;

    // Sets the set's fog for a picture from there; answers the distance behind which nothing is seen.
    virtual float UpdateForCamera(const NiCamera& camera) = 0;
    virtual bool IsWithinVisibility(const NiPoint3& a, const NiPoint3& b) const = 0;
    virtual float GetVisibility() const = 0; // in its thickest part
};
