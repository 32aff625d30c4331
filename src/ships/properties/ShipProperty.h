/*
 * Holds the values that belong to the whole ship and ties each to its script name in Rows.
 * WriteInit writes the lines of RKModelProperty first and then these rows, from Genus to
 * DeathExplosionSound.
 */
#pragma once

#include "framework/properties/RKModelProperty.h"
#include "framework/texts/OptionalText.h"
#include "ships/properties/PropertyRow.h"

// The values that describe a ship as a whole.
class ShipProperty : public RKModelProperty {
    RK_CLASS(ShipProperty, RKModelProperty, CT_SHIP_PROPERTY, Creatable{})
    using RKModelProperty::RKModelProperty;

    // From here to deathExplosionSound the members stand in the same order as their rows. Only the
    // order in Rows decides the order of the script lines, so moving a member alone leaves the
    // script as it is.
    std::int32_t genus = 0; // one of the GENUS_ constants
    std::int32_t species = 0;
    float mass = 1;
    float rotationalInertia = 1;
    OptionalText shipName;
    OptionalText modelFilename;
    float damageResolution = 15;
    std::int32_t affiliation = 0;
    bool stationary = false;
    OptionalText aiString = "";
    OptionalText deathExplosionSound = "";

    using Rows = PropertyRows<
        PropertyRow<"Genus", &ShipProperty::genus>, PropertyRow<"Species", &ShipProperty::species>,
        PropertyRow<"Mass", &ShipProperty::mass>, PropertyRow<"RotationalInertia", &ShipProperty::rotationalInertia>,
        PropertyRow<"ShipName", &ShipProperty::shipName>, PropertyRow<"ModelFilename", &ShipProperty::modelFilename>,
        PropertyRow<"DamageResolution", &ShipProperty::damageResolution>,
        PropertyRow<"Affiliation", &ShipProperty::affiliation>, PropertyRow<"Stationary", &ShipProperty::stationary>,
        PropertyRow<"AIString", &ShipProperty::aiString>,
        PropertyRow<"DeathExplosionSound", &ShipProperty::deathExplosionSound>>;

    void Fields(Record& record) override;
    void WriteInit(RKFileStream& stream, const char* variable) override;
};
