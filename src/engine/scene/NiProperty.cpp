/*
 * Copies render state for cloned scenes and passes it through streams. CreateClone has the class's
 * own New build a blank property, then fills in the flags here and the rest through the CopyFields
 * override. Fields runs from base to derived, so the flags go through the stream before a class's
 * own values. A value added to a class therefore belongs in CopyFields and, if streamed, in
 * Fields, where the order of the calls is the order of the data.
 */
#include "engine/scene/NiProperty.h"

#include "engine/images/NiImage.h"
#include "engine/objects/NiCloneMap.h"
#include "engine/objects/NiStream.h"
#include "engine/scene/NiAVObject.h"

NiPointer<NiObject> NiProperty::CreateClone(NiCloneMap& copies) const
{
    NiPointer<NiProperty> copy = New();
    // Entered before the members are copied, so that a reference back to this property, met on the
    // way, can find the copy.
    copies.Set(*this, *copy);
    copy->CopyMembers(*this, copies);
    copy->flags = flags;
    copy->CopyFields(*this);
    return copy;
}

void NiProperty::Fields(NiStream& stream)
{
    NiAnimatable::Fields(stream);
    stream.Values(flags);
}

void NiProperty::WakeUp()
{
    // Holders must not attach or detach this property while they wake: changing the list would
    // invalidate the loop.
    for (NiAVObject* holder : holders)
        holder->WakeUp();
}

void NiFogProperty::CopyFields(const NiProperty& same)
{
    // The cast holds because CreateClone passes the very object whose New made this one, so both
    // have the same class.
    const auto& fog = static_cast<const NiFogProperty&>(same);
    color = fog.color, depth = fog.depth, function = fog.function;
}

void NiFogProperty::Fields(NiStream& stream)
{
    NiProperty::Fields(stream);
    stream.Values(color, depth, function);
}

void NiMaterialProperty::CopyFields(const NiProperty& same)
{
    const auto& material = static_cast<const NiMaterialProperty&>(same);
    ambient = material.ambient, diffuse = material.diffuse;
    specular = material.specular, emissive = material.emissive;
    shininess = material.shininess, alpha = material.alpha;
}

void NiMaterialProperty::Fields(NiStream& stream)
{
    NiProperty::Fields(stream);
    stream.Values(ambient, diffuse, specular, emissive, shininess, alpha);
}

void NiTextureModeProperty::CopyFields(const NiProperty& same)
{
    const auto& mode = static_cast<const NiTextureModeProperty&>(same);
    m_sL = mode.m_sL, m_sK = mode.m_sK;
}

void NiTextureModeProperty::Fields(NiStream& stream)
{
    NiProperty::Fields(stream);
    stream.Values(m_sL, m_sK);
}

NiTextureProperty::NiTextureProperty(NiImage* image_) : image(image_) {}
NiTextureProperty::~NiTextureProperty() = default;
void NiTextureProperty::SetImage(NiImage* image_) { image = image_; }

void NiTextureProperty::CopyFields(const NiProperty& same)
{
    // The copy shares the image with the original.
    image = static_cast<const NiTextureProperty&>(same).image;
}

void NiTextureProperty::Fields(NiStream& stream)
{
    NiProperty::Fields(stream);
    stream.Image(image);
}

void NiVertexColorProperty::CopyFields(const NiProperty& same)
{
    const auto& colors = static_cast<const NiVertexColorProperty&>(same);
    source = colors.source, lighting = colors.lighting;
}

void NiVertexColorProperty::Fields(NiStream& stream)
{
    NiProperty::Fields(stream);
    stream.Range(source, SOURCE_IGNORE, SOURCE_AMB_DIFF);
    stream.Range(lighting, LIGHTING_E, LIGHTING_E_A_D);
}

NiMultiTextureProperty::NiMultiTextureProperty() = default;
NiMultiTextureProperty::~NiMultiTextureProperty() = default;

void NiMultiTextureProperty::CopyFields(const NiProperty& same)
{
    const auto& others = static_cast<const NiMultiTextureProperty&>(same).maps;
    for (int slot = 0; slot < SLOTS; ++slot)
        maps[slot] = others[slot];
}

void NiMultiTextureProperty::Fields(NiStream& stream)
{
    NiProperty::Fields(stream);
    // All nine slots are streamed, empty ones too, so the layout does not depend on how many are
    // in use.
    for (Map& map : maps) {
        stream.Image(map.image);
        stream.Range(map.clamp, NiTextureModeProperty::CLAMP_S_CLAMP_T, NiTextureModeProperty::WRAP_S_WRAP_T);
        stream.Range(map.filter, NiTextureModeProperty::FILTER_NEAREST, NiTextureModeProperty::FILTER_TRILERP);
        stream.Range(map.textureSet, 0, 255);
        stream.Values(map.m_sL, map.m_sK);
    }
}

void NiHighlightProperty::CopyFields(const NiProperty& same)
{
    // Strength is copied but not streamed, as the class has no Fields of its own.
    strength = static_cast<const NiHighlightProperty&>(same).strength;
}
