/*
 * Attaches the properties that make effect geometry glow by its own colour instead of scene light.
 * The colour comes either from the vertices, through MakeLuminous, or from a material, through
 * SetFlatColor; SetTexture adds an image.
 */
#include "effects/RenderState.h"

#include "engine/scene/NiAVObject.h"
#include "models/ImageManagerClass.h"

namespace RenderState {

void MakeLuminous(NiAVObject& object, Blend blend)
{
    object.AttachProperty(
        new NiVertexColorProperty(NiVertexColorProperty::SOURCE_EMISSIVE, NiVertexColorProperty::LIGHTING_E));
    object.AttachProperty(new NiZBufferProperty(true, false));
    // With an alpha of 0.25 both modes add a quarter of the object's colour. ADDITIVE keeps the
    // background whole and so only brightens, while TRANSPARENT keeps three quarters of it.
    object.AttachProperty(new NiAlphaProperty(NiAlphaProperty::ALPHA_SRCALPHA,
                                              blend == Blend::ADDITIVE ? NiAlphaProperty::ALPHA_ONE
                                                                       : NiAlphaProperty::ALPHA_INVSRCALPHA));
}

NiMaterialProperty& SetFlatColor(NiAVObject& object, const NiColor& color, float alpha)
{
    NiMaterialProperty* const material = NewEmissiveMaterial(color, alpha);
    object.AttachProperty(material);
    // Vertex colours are ignored here, so the emissive colour of the material decides. No alpha
    // property is attached, so an alpha below 1 needs blending set up separately.
    object.AttachProperty(
        new NiVertexColorProperty(NiVertexColorProperty::SOURCE_IGNORE, NiVertexColorProperty::LIGHTING_E));
    return *material;
}

NiMaterialProperty* NewEmissiveMaterial(const NiColor& color, float alpha)
{
    auto* const material = new NiMaterialProperty;
    material->emissive = color;
    material->alpha = alpha;
    return material;
}

NiTextureModeProperty::Filter GetDefaultFilter()
{
    return static_cast<NiTextureModeProperty::Filter>(g_kImageManager.GetDefaultFilterMode());
}

void SetTexture(NiAVObject& object, NiImage* image, NiTextureModeProperty::Clamp clamp,
                NiTextureModeProperty::Filter filter)
{
    object.AttachProperty(new NiTextureProperty(image));
    object.AttachProperty(new NiTextureModeProperty(clamp, filter));
}

} // namespace RenderState
