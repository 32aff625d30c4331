#pragma once

#include "models/RKModelManager.h"
#include "tests/geometry/RoundHull.h"
#include "world/lod/LODModelManager.h"

// Puts a round hull into the model manager as if it had been read from that file. With a texture name, the hull has a
// texture of that name without pixels.
inline void AddRoundHullFile(const char* file, int rows, int columns, const char* texture = nullptr)
{
    const NiPointer<NiTriShape> hull = MakeRoundHull(rows, columns);
    if (texture)
        hull->AttachProperty(new NiTextureProperty(new NiImage(texture)));
    const NiPointer<RKAnimNode> model = new RKAnimNode;
    model->AttachChild(hull);
    g_kModelManager.AddModel(model, file);
    g_kModelManager.Unrefer(file);
}

// A level for a round hull that can be hit, collides and takes damage.
inline LODLevel MakeHullLevel(const char* file, float switchDistance = 1000, const char* glowText = nullptr)
{
    return {.modelFile = file,
            .leafSize = 8,
            .switchDistance = switchDistance,
            .subdivisionLength = 20.0f / 60,
            .voxelSize = 20.0f / 43,
            .innerThreshold = 15,
            .outerThreshold = 30,
            .glowText = glowText};
}

// Defines a model of one level and scale 1 that shows the file of the same name.
inline void DefineHullModel(const char* name, std::int32_t collisionTreeDepth = 0)
{
    g_kLODModelManager.Create(name, {.collisionTreeDepth = collisionTreeDepth, .scale = 1})
        ->AddLOD(MakeHullLevel(name));
}
