// Makes the hull of all ships in the scene.

#include "engine/objects/NiStream.h"
#include "engine/scene/NiNode.h"
#include "tests/geometry/RoundHull.h"
#include "tests/stage/Scene.h"

#include <stdexcept>

namespace motion {

static Play MakeHull(Stage&)
{
    const NiPointer<NiTriShape> hull = MakeRoundHull(24, 48);
    const NiPointer<NiMaterialProperty> paint = new NiMaterialProperty;
    paint->diffuse = paint->ambient = {0.6f, 0.6f, 0.7f};
    hull->AttachProperty(paint);

    const NiPointer<NiNode> top = new NiNode, scene = new NiNode;
    scene->SetName("Scene Root");
    scene->AttachChild(hull);
    top->AttachChild(scene);
    NiStream stream;
    stream.AddObject(top);
    if (!stream.Save("Hull.NIF"))
        throw std::runtime_error("no hull can be written");
    co_return;
}
static const CompiledPart makeHull("motion", "hull", MakeHull);

} // namespace motion
