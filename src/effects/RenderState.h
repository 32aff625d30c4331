#pragma once

#include "engine/scene/NiProperty.h"

class NiAVObject;
class NiImage;

// The render states that effects share. Each function attaches properties, so call `UpdateProperties` afterwards.
namespace RenderState {

enum class Blend { ADDITIVE, TRANSPARENT };

// Unlit, coloured by its vertices, and blended by its alpha. It is hidden by what stands in front, but hides nothing.
void MakeLuminous(NiAVObject& object, Blend blend);

// Unlit and coloured by a material instead of the vertices. Returns that material.
NiMaterialProperty& SetFlatColor(NiAVObject& object, const NiColor& color, float alpha);

NiMaterialProperty* NewEmissiveMaterial(const NiColor& color, float alpha);

// The filter of the player's texture quality.
NiTextureModeProperty::Filter GetDefaultFilter();

// A null image draws white.
void SetTexture(NiAVObject& object, NiImage* image,
                NiTextureModeProperty::Clamp clamp = NiTextureModeProperty::WRAP_S_WRAP_T,
                NiTextureModeProperty::Filter filter = GetDefaultFilter());

} // namespace RenderState
