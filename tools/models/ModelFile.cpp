/*
 * Assembles a scene graph and writes it out. The constructor hangs the scene node below the root,
 * callers attach their shapes to the scene, and Save hands over the root. The static makers touch
 * no file in the making; MakeShape leaves the material to its caller.
 */
#include "tools/models/ModelFile.h"

#include "engine/images/NiImage.h"
#include "engine/objects/NiStream.h"

#include <cstdio>

ModelFile::ModelFile(const std::string& name) : root(new NiNode), scene(new NiNode)
{
    root->SetName(name);
    scene->SetName("Scene Root");
    root->AttachChild(scene);
}

bool ModelFile::Save(const std::string& file)
{
    NiStream stream;
    stream.AddObject(root);
    if (stream.Save(file))
        return true;
    std::fprintf(stderr, "%s\n", stream.GetError().c_str());
    return false;
}

NiPointer<NiTriShape> ModelFile::MakeShape(const std::string& name, const DressedMesh& mesh, const std::string& texture,
                                           std::vector<NiColorA> colors)
{
    // Vertex numbers are narrowed to 16 bits, so a mesh may have at most 65536 points.
    std::vector<NiTriangle> triangles;
    for (const Mesh::Triangle& t : mesh.triangles)
        triangles.push_back(
            {{static_cast<std::uint16_t>(t[0]), static_cast<std::uint16_t>(t[1]), static_cast<std::uint16_t>(t[2])}});
    NiPointer<NiTriShape> shape(
        new NiTriShape({mesh.points, mesh.normals, std::move(colors), mesh.texture}, std::move(triangles)));
    shape->SetName(name);

    // The texture's alpha is a glow mask, not transparency.
    shape->AttachProperty(new NiTextureModeProperty(NiTextureModeProperty::WRAP_S_WRAP_T,
                                                    NiTextureModeProperty::FILTER_TRILERP,
                                                    NiTextureModeProperty::APPLY_HIGHLIGHT));
    shape->AttachProperty(new NiTextureProperty(new NiImage(texture)));
    return shape;
}

// Each call makes a new material, so a caller can change one shape's, as BuildHull does for a
// planet's ambient light, without touching another's.
NiMaterialProperty* ModelFile::MakePlainMaterial()
{
    auto* const material = new NiMaterialProperty;
    material->ambient = material->diffuse = NiColor::WHITE;
    return material;
}
