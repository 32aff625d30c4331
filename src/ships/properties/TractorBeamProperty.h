/*
 * Combines an energy weapon with a firing arc and a beam style, and gives the beam its default
 * look in the constructor. Rows and WriteInit order the tractor beam's own values differently: the
 * width is last in Rows but first in the script.
 */
#pragma once

#include "ships/properties/BeamStyle.h"
#include "ships/properties/EnergyWeaponProperty.h"
#include "ships/properties/FiringArc.h"

// Describes a tractor beam projector: its firing arc and the look of its beam.
class TractorBeamProperty : public EnergyWeaponProperty, public FiringArc, public BeamStyle {
    RK_CLASS(TractorBeamProperty, EnergyWeaponProperty, CT_TRACTOR_BEAM_PROPERTY, Creatable{})

    explicit TractorBeamProperty(std::int32_t id = 0) : EnergyWeaponProperty(id)
    {
        // The assignment runs from right to left, so all four colors get the same value.
        outerShellColor = innerShellColor = outerCoreColor = innerCoreColor = {0.4f, 0.4f, 1};
        numSides = 12;
        // Member defaults are set before the body runs, so the width is already 0.3 here and the
        // main radius becomes 0.075.
        mainRadius = 0.25f * tractorBeamWidth;
        coreScale = 0.45f;
        taperRatio = 0.2f;
        taperMinLength = 1;
        taperMaxLength = 5;
        lengthTextureTilePerUnit = 0.25f;
        textureSpeed = 0.2f;
        textureName = "data/Textures/Tactical/TractorBeam.tga";
    }

    std::int32_t textureStart = 0;
    std::int32_t textureEnd = 0;
    float tractorBeamWidth = 0.3f; // changing it leaves the main radius alone

    using Rows = PropertyRows<PropertyRow<"TextureStart", &TractorBeamProperty::textureStart>,
                              PropertyRow<"TextureEnd", &TractorBeamProperty::textureEnd>,
                              PropertyRow<"TractorBeamWidth", &TractorBeamProperty::tractorBeamWidth>>;

    void Fields(Record& record) override;
    void WriteInit(RKFileStream& stream, const char* variable) override;

protected:
    std::vector<MarkerLines> GetMarkerLines(float scale) const override;
};
