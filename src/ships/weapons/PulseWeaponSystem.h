#pragma once

#include "ships/weapons/WeaponSystem.h"

// The weapon system of the pulse weapons.
class PulseWeaponSystem : public WeaponSystem {
    RK_CLASS(PulseWeaponSystem, WeaponSystem, CT_PULSE_WEAPON_SYSTEM, Creatable{}, OwnHandlers{})

    explicit PulseWeaponSystem(std::int32_t id = 0) : WeaponSystem(id) {}

    std::int32_t ReadNetState(RKFileStream& stream) override
    {
        const std::int32_t position = WeaponSystem::ReadNetState(stream);
        StopTryingToFire(); // Its bolts arrive as messages.
        return position;
    }
};
