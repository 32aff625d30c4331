#pragma once

#include "framework/math/RKColorA.h"
#include "framework/texts/OptionalText.h"
#include "ships/properties/PropertyRow.h"

// The look of a phaser or tractor beam: a tapered, textured tube (the shell) around a thinner one (the core).
struct BeamStyle {
    RKColorA outerShellColor;
    RKColorA innerShellColor;
    RKColorA outerCoreColor;
    RKColorA innerCoreColor;
    std::int32_t numSides = 0; // of the cross-section
    float mainRadius = 0;
    float taperRadius = 0; // at the narrow end
    float coreScale = 0;   // the core's radius as a fraction of the shell's
    float taperRatio = 0;  // the taper's length as a fraction of the beam's
    float taperMinLength = 0;
    float taperMaxLength = 0;
    float lengthTextureTilePerUnit = 0;
    float perimeterTile = 1; // texture repeats around the beam
    float textureSpeed = 0;
    OptionalText textureName;

    using Rows = PropertyRows<
        PropertyRow<"OuterShellColor", &BeamStyle::outerShellColor>,
        PropertyRow<"InnerShellColor", &BeamStyle::innerShellColor>,
        PropertyRow<"OuterCoreColor", &BeamStyle::outerCoreColor>,
        PropertyRow<"InnerCoreColor", &BeamStyle::innerCoreColor>, PropertyRow<"NumSides", &BeamStyle::numSides>,
        PropertyRow<"MainRadius", &BeamStyle::mainRadius>, PropertyRow<"TaperRadius", &BeamStyle::taperRadius>,
        PropertyRow<"CoreScale", &BeamStyle::coreScale>, PropertyRow<"TaperRatio", &BeamStyle::taperRatio>,
        PropertyRow<"TaperMinLength", &BeamStyle::taperMinLength>,
        PropertyRow<"TaperMaxLength", &BeamStyle::taperMaxLength>,
        PropertyRow<"LengthTextureTilePerUnit", &BeamStyle::lengthTextureTilePerUnit>,
        PropertyRow<"PerimeterTile", &BeamStyle::perimeterTile>, PropertyRow<"TextureSpeed", &BeamStyle::textureSpeed>,
        PropertyRow<"TextureName", &BeamStyle::textureName>>;
};
