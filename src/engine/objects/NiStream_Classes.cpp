/*
 * Builds the table that leads from a class name to a function creating an empty object of that
 * class. The names come from each class's own `ms_RTTI`, so the list below gives types only and no
 * text that could differ from them.
 */
#include "engine/objects/NiStream_Local.h"

#include "engine/animation/NiFlipController.h"
#include "engine/animation/NiFloatController.h"
#include "engine/animation/NiKeyframeController.h"
#include "engine/animation/NiKeyframeData.h"
#include "engine/animation/NiSkinController.h"
#include "engine/animation/NiVisController.h"
#include "engine/meshes/NiAtmosphere.h"
#include "engine/meshes/NiLines.h"
#include "engine/meshes/NiParticles.h"
#include "engine/meshes/NiTriShape.h"
#include "engine/meshes/NiTriShapeDynamicData.h"
#include "engine/meshes/NiTriangles.h"
#include "engine/scene/NiBillboardNode.h"
#include "engine/scene/NiBone.h"
#include "engine/scene/NiCamera.h"
#include "engine/scene/NiLODNode.h"
#include "engine/scene/NiLight.h"
#include "engine/scene/NiNode.h"
#include "engine/scene/NiProperty.h"

// The pack expands to one map entry per type. A lambda without captures converts to the plain
// function pointer that `NiStream::Create` is. Each type needs a default constructor and must not
// be abstract, or this does not compile.
template <class... T> static NiLoaders MakeLoaders()
{
    return {{T::ms_RTTI.name, []() -> NiObject* { return new T; }}...};
}

NiLoaders MakeEngineLoaders()
{
    // The order is free, since the map sorts by name.
    return MakeLoaders<
        // scene
        NiNode, NiSwitchNode, NiLODNode, NiBillboardNode, NiBone, NiAmbientLight, NiDirectionalLight, NiPointLight,
        NiSpotLight, NiCamera, NiExtraData,
        // shapes
        NiAtmosphere, NiTriShape, NiTriShapeData, NiTriShapeDynamicData, NiTriangles, NiGeometryData, NiLines,
        NiLinesData, NiParticles, NiParticlesData,
        // properties
        NiAlphaProperty, NiDitherProperty, NiFogProperty, NiMaterialProperty, NiSpecularProperty, NiTextureModeProperty,
        NiTextureProperty, NiWireframeProperty, NiZBufferProperty, NiVertexColorProperty, NiMultiTextureProperty,
        // controllers and their keys
        NiKeyframeController, NiKeyframeData, NiVisController, NiVisData, NiAlphaController, NiFloatData,
        NiFlipController, NiSkinController>();
}
