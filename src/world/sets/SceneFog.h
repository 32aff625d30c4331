#pragma once

struct NiPoint3;
class NiAVObject;
class NiCamera;

// The fog of a nebula that fills its set.
class SceneFog {
public:
    virtual ~SceneFog() = default;

    // Sets the set's fog for this camera, and returns the distance beyond which nothing is visible.
    virtual float UpdateForCamera(const NiCamera& camera) = 0;
    virtual bool IsWithinVisibility(const NiPoint3& a, const NiPoint3& b) const = 0;
    virtual float GetVisibility() const = 0; // in its thickest part
    // What of it hangs round the camera, in the set's foreground.
    virtual const NiAVObject* GetWisps() const = 0;
};
