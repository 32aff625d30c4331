/*
 * Turns a screen or a set of lights into a model of its own by filling a ModelFile, and returns
 * whether that could be saved.
 */
#include "engine/scene/NiLight.h"
#include "tools/models/ModelFile.h"
#include "tools/models/PropSource.h"

bool BuildScreen(const ScreenSource& source, const std::string& file)
{
    DressedMesh mesh;
    for (int i = 0; i < 4; ++i) {
        // The corners run counterclockwise from the lower left: (0,0), (1,0), (1,1), (0,1). As v
        // is 1 - y, the top of the picture is at v = 0.
        const float x = i == 1 || i == 2 ? 1.0f : 0.0f, y = i >= 2 ? 1.0f : 0.0f;
        mesh.points.push_back(source.lowerLeft + source.right * x + source.up * y);
        mesh.normals.push_back(source.right.Cross(source.up).Unitized());
        mesh.texture.push_back({x, 1 - y});
    }
    mesh.triangles = {{0, 1, 2}, {0, 2, 3}};
    ModelFile model("Screen");
    const NiPointer<NiTriShape> shape = ModelFile::MakeShape("Screen", mesh, "");
    shape->DetachProperty(NiProperty::TEXTURE);
    model.GetScene().AttachChild(shape);
    return model.Save(file);
}

bool BuildLights(const LightsSource& source, const std::string& file)
{
    ModelFile model("Lights");
    for (const LightSource& light : source) {
        if (light.from == NiPoint3::ZERO) {
            const NiPointer<NiAmbientLight> ambient(new NiAmbientLight);
            ambient->SetAmbient(light.color);
            model.GetScene().AttachChild(ambient);
            continue;
        }
        const NiPointer<NiDirectionalLight> lamp(new NiDirectionalLight);
        lamp->SetDiffuse(light.color);
        lamp->SetSpecular(light.color);
        // The light shines along the first axis. The slanted vector only serves to find two axes
        // square to it, so it must not be parallel to the light.
        const NiPoint3 way = -light.from.Unitized(), side = way.Cross({0.1f, 0.2f, 0.9f}).Unitized();
        lamp->SetRotation({way, side, way.Cross(side)});
        model.GetScene().AttachChild(lamp);
    }
    return model.Save(file);
}
