#pragma once

#include "world/scenery/BackdropSphere.h"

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
    float pixelWidth = 0; // of the texture
    float scale = 0;      // of the texture coordinates
};
