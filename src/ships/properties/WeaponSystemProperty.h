#pragma once

#include "ships/properties/PoweredSubsystemProperty.h"

// Describes a weapon system: the subsystem that powers and commands all weapons of one kind.
class WeaponSystemProperty : public PoweredSubsystemProperty {
    RK_CLASS(WeaponSystemProperty, PoweredSubsystemProperty, CT_WEAPON_SYSTEM_PROPERTY, Creatable{})
    using PoweredSubsystemProperty::PoweredSubsystemProperty;

    enum Type : std::int32_t { WST_UNKNOWN, WST_PHASER, WST_TORPEDO, WST_PULSE, WST_TRACTOR };

    Type weaponSystemType = WST_UNKNOWN;
    bool singleFire = true;     // only one weapon fires at a time
    bool aimedWeapon = false;   // the ship has to turn toward its target
    RKString firingChainString; // see WeaponSystem::BuildFiringChains

    using Rows = PropertyRows<PropertyRow<"WeaponSystemType", &WeaponSystemProperty::weaponSystemType>,
                              PropertyRow<"SingleFire", &WeaponSystemProperty::singleFire>,
                              PropertyRow<"AimedWeapon", &WeaponSystemProperty::aimedWeapon>,
                              PropertyRow<"FiringChainString", &WeaponSystemProperty::firingChainString>>;

    void Fields(Record& record) override;
    void WriteInit(RKFileStream& stream, const char* variable) override;
};
