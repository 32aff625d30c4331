#pragma once

#include "world/scenery/BackdropSphere.h"

#include <array>

class NiCamera;

// A whole sphere of stars. Its texture is scaled to the camera's view, so stars stay points however far one zooms. Sets
// count it among their backdrop spheres.
class StarSphere : public BackdropSphere {
    RK_CLASS(StarSphere, BackdropSphere, CT_STAR_SPHERE, Creatable{})
    using BackdropSphere::BackdropSphere;

    void SetTextureFileName(const char* name) override; // null keeps the texture that is there
    void UpdateForCamera(const NiCamera& camera);

    void Fields(Record& record) override;

protected:
    NiPointer<NiTriShape> BuildGeometry() override;
    const char* GetScriptLabel() const override { return "Star Sphere"; }

private:
    struct ScaledMesh {
        NiPointer<NiTriShapeData> data;
        float scale = 0; // of the texture coordinates
    };

    float pixelWidth = 0; // of the texture
    // The one that is drawn comes first. On the bridge two cameras take turns in each frame, that of the view screen
    // and that of the windows, and each finds its mesh as it left it.
    std::array<ScaledMesh, 2> meshes;
};
