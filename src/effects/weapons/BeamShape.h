#pragma once

#include "engine/meshes/NiTriShape.h"

#include <array>

// The look of a beam: a textured shell around a thinner core. Colours run from outer at the edges to inner in the
// middle; their alpha is not used.
struct BeamLook {
    NiColorA outerShellColor, innerShellColor, outerCoreColor, innerCoreColor;
    int sides = 12;
    float mainRadius = 0, taperRadius = 0;
    float coreScale = 0.5f; // the core's radius as a fraction of the shell's
    float taperRatio = 0, taperMinLength = 0, taperMaxLength = 0;
    float tilesPerUnit = 0;            // texture repeats along the beam
    float perimeterTiles = 1;          // and across it
    float textureSpeed = 0;            // repeats per second
    const char* textureName = nullptr; // read by the constructor only
};

// The mesh of phaser and tractor beams: two nested half-tubes of six rings, which run along +y from the shape's origin.
// Each draw turns them toward the camera, so they look round. Subclasses give the profile.
class BeamShape : public NiTriShape {
    NI_CLASS(BeamShape, NiTriShape)

    void SetScroll(float elapsed) { scroll = elapsed * look.textureSpeed; } // seconds since the beam began

    // Rewrites the mesh for this camera, and returns the world transform with which to draw it.
    NiTransform FitToCamera(const NiCamera& camera);
    void Draw(NiRenderer& renderer) override;

protected:
    static constexpr int RINGS = 6;
    struct Ring {
        float height, radius;
        float opacity = 1;
    };
    struct Profile {
        std::array<Ring, RINGS> rings;
        float startClearance, endClearance; // how far the beam's axis must stay from the edge of the view
    };
    // What decides how steeply the beam is seen: one direction for all vertices, or each one's own line of sight.
    enum class Fade { BY_VIEW_DIRECTION, BY_VERTEX };

    BeamShape(const BeamLook& look, Fade fade);

    void Aim(const NiPoint3& direction, float length, float widestRadius); // a unit vector in the parent's space
    float GetTaperLength() const;
    virtual Profile GetProfile(const NiPoint3& eye) const = 0; // the eye is in model space

    const BeamLook look;
    float length = 0;

private:
    NiTransform BendPastCamera(const NiCamera& camera, const Profile& profile) const;
    void WriteVertices(const Profile& profile, const NiPoint3& eye, float steepness, float perimeterShift);

    const Fade fade;
    std::vector<NiPoint2> sideDirections; // x and z, over half a circle
    float scroll = 0;
};
