#pragma once

#include "engine/meshes/NiTriShape.h"
#include "engine/scene/NiNode.h"
#include "tools/models/Dress.h"

#include <string>

// A model file in the making: a root, below it one node "Scene Root" that holds the shapes.
class ModelFile {
public:
    explicit ModelFile(const std::string& name);

    NiNode& GetScene() { return *scene; }
    bool Save(const std::string& file);

    // A shape with the named texture over its whole surface.
    static NiPointer<NiTriShape> MakeShape(const std::string& name, const DressedMesh& mesh, const std::string& texture,
                                           std::vector<NiColorA> colors = {});

    // Takes all light as it comes.
    static NiMaterialProperty* MakePlainMaterial();

private:
    NiPointer<NiNode> root, scene;
};
