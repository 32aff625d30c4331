/*
 * Adds group membership, damage radius and display icon to the values of a subsystem. Groups are
 * kept as a mask that WeaponGroups interprets, and Rows sets the order in which WriteInit writes
 * the values.
 */
#pragma once

#include "ships/properties/SubsystemProperty.h"
#include "ships/properties/WeaponGroups.h"

// Describes a single weapon. Weapons draw no power themselves; their weapon system does.
class WeaponProperty : public SubsystemProperty {
    RK_CLASS(WeaponProperty, SubsystemProperty, CT_WEAPON_PROPERTY, Creatable{})
    using SubsystemProperty::SubsystemProperty;

    bool IsMemberOfGroup(std::int32_t group) const
    {
        // ALL needs its own test, because Contains rejects 0. With the mask 5, which has bits 0
        // and 2, the groups 1 and 3 match, 2 does not, and ALL still does.
        return group == WeaponGroups::ALL || WeaponGroups::Contains(groups, group);
    }

    bool dumbfire = false; // it also fires without a target
    std::int32_t weaponID = 0;
    // With 0 the weapon is in no numbered group and only answers to ALL.
    std::int32_t groups = 0; // a mask: see WeaponGroups.h
    float damageRadiusFactor = 0.3f;
    std::int32_t iconNum = 0; // on the weapons display
    float iconPositionX = 0;
    float iconPositionY = 0;
    bool iconAboveShip = true;

    using Rows =
        PropertyRows<PropertyRow<"Dumbfire", &WeaponProperty::dumbfire>,
                     PropertyRow<"WeaponID", &WeaponProperty::weaponID>, PropertyRow<"Groups", &WeaponProperty::groups>,
                     PropertyRow<"DamageRadiusFactor", &WeaponProperty::damageRadiusFactor>,
                     PropertyRow<"IconNum", &WeaponProperty::iconNum>,
                     PropertyRow<"IconPositionX", &WeaponProperty::iconPositionX>,
                     PropertyRow<"IconPositionY", &WeaponProperty::iconPositionY>,
                     PropertyRow<"IconAboveShip", &WeaponProperty::iconAboveShip>>;

    void Fields(Record& record) override;
    void WriteInit(RKFileStream& stream, const char* variable) override;
};
