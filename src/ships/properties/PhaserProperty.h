#pragma once

#include "ships/properties/BeamStyle.h"
#include "ships/properties/EnergyWeaponProperty.h"
#include "ships/properties/FiringArc.h"

// Describes a phaser bank: an elliptical emitter strip around its position, its firing arc and the look of its beam.
class PhaserProperty : public EnergyWeaponProperty, public FiringArc, public BeamStyle {
    RK_CLASS(PhaserProperty, EnergyWeaponProperty, CT_PHASER_PROPERTY, Creatable{})

    explicit PhaserProperty(std::int32_t id = 0) : EnergyWeaponProperty(id)
    {
        damageRadiusFactor = 0.25f;
        outerShellColor = innerShellColor = {1, 44 / 255.f, 2 / 255.f};
        outerCoreColor = {253 / 255.f, 213 / 255.f, 163 / 255.f};
        innerCoreColor = {253 / 255.f, 230 / 255.f, 220 / 255.f};
        numSides = 6;
        mainRadius = 0.15f;
        taperRadius = 0.01f;
        coreScale = 0.5f;
        taperRatio = 0.25f;
        taperMinLength = 5;
        taperMaxLength = 30;
        lengthTextureTilePerUnit = 0.5f;
        textureSpeed = 2.5f;
        textureName = "data/phaser.tga";
    }

    std::int32_t phaserTextureStart = 0;
    std::int32_t phaserTextureEnd = 0;
    float phaserWidth = 0.3f;
    float width = 1.8f;  // the strip's semi-axis along the right vector
    float length = 1.4f; // the strip's semi-axis along the forward vector

    using Rows =
        PropertyRows<PropertyRow<"PhaserTextureStart", &PhaserProperty::phaserTextureStart>,
                     PropertyRow<"PhaserTextureEnd", &PhaserProperty::phaserTextureEnd>,
                     PropertyRow<"PhaserWidth", &PhaserProperty::phaserWidth>,
                     PropertyRow<"Width", &PhaserProperty::width>, PropertyRow<"Length", &PhaserProperty::length>>;

    void Fields(Record& record) override;
    void WriteInit(RKFileStream& stream, const char* variable) override;

protected:
    std::vector<MarkerLines> GetMarkerLines(float scale) const override;
};
