#pragma once

#include "engine/images/NiImage.h"
#include "engine/meshes/NiTriShape.h"
#include "world/scenery/Backdrop.h"

#include <algorithm>

// A patch of a textured sphere around the camera. It is centred on the +y axis, with the pole up; rotate the object to
// move it. Setters only store their values: `Rebuild` makes the mesh.
class BackdropSphere : public Backdrop {
    RK_CLASS(BackdropSphere, Backdrop, CT_BACKDROP_SPHERE, Creatable{}, ClassFlags{KEPT_IN_CLASS_LISTS})
    using Backdrop::Backdrop;

    // The name is kept when the file cannot be read; `Rebuild` then does nothing.
    virtual void SetTextureFileName(const char* name);
    const char* GetTextureFileName() const { return textureFile.Get(); }

    // Fractions of a full turn around, and of the half turn from pole to pole; at most 1.
    float GetHorizontalSpan() const { return horizontalSpan; }
    float GetVerticalSpan() const { return verticalSpan; }
    void SetHorizontalSpan(float span) { horizontalSpan = std::min(span, 1.0f); }
    void SetVerticalSpan(float span) { verticalSpan = std::min(span, 1.0f); }
    // How often the texture is repeated.
    float GetTextureHTile() const { return textureTiles.x; }
    void SetTextureHTile(float times) { textureTiles.x = times; }
    void SetTextureVTile(float times) { textureTiles.y = times; }
    void SetSphereRadius(float units) { radius = units; }
    std::int32_t GetTargetPolyCount() const { return targetPolyCount; }
    void SetTargetPolyCount(std::int32_t triangles) { targetPolyCount = triangles; }
    // A wide texture gets few columns and many rows.
    struct Grid {
        int columns, rows;
    };
    Grid GetGridSize() const;

    // How it is blended with what lies behind, as NiAlphaProperty::Factor.
    void SetAlphaBlendModes(std::int32_t source, std::int32_t destination);

    // A second texture, and a grid of one vertex a texel: kept for scripts, without effect.
    void SetDetailTextureFileName(const char*) {}
    void SetDetailTextureHTile(float times) { detailTiles.x = times; }
    void SetDetailTextureVTile(float times) { detailTiles.y = times; }
    void SetDecimate(bool) {}

    void Rebuild();

    void Fields(Record& record) override;
    void FixupPtrs() override;

protected:
    struct Patch {
        float around, down;   // radians, about the +y axis and about the horizon
        NiPoint2 textureEnds; // the coordinates at its far edges
    };
    virtual NiPointer<NiTriShape> BuildGeometry();
    NiPointer<NiTriShape> BuildPatch(const Patch& patch, NiAlphaProperty& alpha,
                                     NiTextureModeProperty::Filter filter) const;

    const char* GetScriptLabel() const override { return "Backdrop Sphere"; }
    const char* GetScriptEndLabel() const final { return "Backdrop Sphere"; }
    bool WriteScriptBody(ScriptWriter& script) const override;

    NiPointer<NiImage> texture;
    OptionalText textureFile;

private:
    static NiAlphaProperty::Factor ToFactor(std::int32_t mode);

    OptionalText detailTextureFile;
    float horizontalSpan = 0.25f, verticalSpan = 0.5f;
    NiPoint2 detailTiles{10, 10}, textureTiles{1, 1};
    float radius = 300;
    std::int32_t sourceBlend = 0, destinationBlend = 0;
    bool decimates = false;
    std::int32_t targetPolyCount = 256;
};
