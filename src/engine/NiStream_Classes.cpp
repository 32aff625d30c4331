/*
 * Builds the table that leads from a class name to a function making an empty object of that
 * class.
 */
#include "engine/NiStream_Local.h"

#include "engine/NiBillboardNode.h"
#include "engine/NiBone.h"
#include "engine/NiCamera.h"
#include "engine/NiFlipController.h"
#include "engine/NiFloatController.h"
#include "engine/NiKeyframeController.h"
#include "engine/NiKeyframeData.h"
#include "engine/NiLODNode.h"
#include "engine/NiLight.h"
#include "engine/NiLines.h"
#include "engine/NiNode.h"
#include "engine/NiParticles.h"
#include "engine/NiProperty.h"
#include "engine/NiSkinController.h"
#include "engine/NiTriShape.h"
#include "engine/NiTriShapeDynamicData.h"
#include "engine/NiTriangles.h"
#include "engine/NiVisController.h"

// Takes the name from each type's own `ms_RTTI`: a class without `NI_CLASS` would be entered under
// its base's name. Each type must be concrete and constructible without arguments.
template <class... T>
static NiLoaders MakeLoaders()
{
    // The pack expands to one entry per type: `NiBone` gives the name "NiBone" and a function
    // returning `new NiBone`. That object has count 0 and belongs to the caller until an
    // `NiPointer` holds it.
    return {{T::ms_RTTI.name, []() -> NiObject* { return new T; }}...};
}

NiLoaders MakeEngineLoaders()
{
    // Abstract bases cannot stand here: `NiFloatController` leaves `Apply` open, so only
    // `NiAlphaController` is listed.
    return MakeLoaders<
        // scene
        NiNode, NiSwitchNode, NiLODNode, NiBillboardNode, NiBone, NiAmbientLight, NiDirectionalLight, NiPointLight, NiSpotLight,
        NiCamera, NiExtraData,
        // shapes
        NiTriShape, NiTriShapeData, NiTriShapeDynamicData, NiTriangles, NiGeometryData, NiLines, NiLinesData, NiParticles,
        NiParticlesData,
        // properties
        NiAlphaProperty, NiDitherProperty, NiFogProperty, NiMaterialProperty, NiSpecularProperty, NiTextureModeProperty,
        NiTextureProperty, NiWireframeProperty, NiZBufferProperty, NiVertexColorProperty, NiMultiTextureProperty,
        // controllers and their keys
        NiKeyframeController, NiKeyframeData, NiVisController, NiVisData, NiAlphaController, NiFloatData, NiFlipController,
        NiSkinController>();
}
