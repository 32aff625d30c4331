/*
 * Gathers the class records of the ship, its subsystems, weapons, warp parts and related events
 * into one constant table and hands out a view of it. Each entry is the address of the `ms_RTTI`
 * record that the class itself holds, so nothing is copied or created here. A further class needs
 * both its header above and an entry in the array. `ObjectExplodingEvent` and `WarpEvent` are in
 * the list of `ShipRoomClasses` too, so code that joins both lists meets them twice.
 */
#include "ships/ShipClasses.h"

#include "ships/ObjectExplodingEvent.h"
#include "ships/ShipClass.h"
#include "ships/WarpEvent.h"
#include "ships/subsystems/CloakingSubsystem.h"
#include "ships/subsystems/HullClass.h"
#include "ships/subsystems/ImpulseEngineSubsystem.h"
#include "ships/subsystems/PowerSubsystem.h"
#include "ships/subsystems/RepairSubsystem.h"
#include "ships/subsystems/SensorSubsystem.h"
#include "ships/subsystems/ShieldClass.h"
#include "ships/subsystems/WarpEngineSubsystem.h"
#include "ships/warp/WarpFlash.h"
#include "ships/warp/WarpSequence.h"
#include "ships/warp/WarpSet.h"
#include "ships/weapons/PhaserBank.h"
#include "ships/weapons/PhaserSystem.h"
#include "ships/weapons/PulseWeapon.h"
#include "ships/weapons/PulseWeaponSystem.h"
#include "ships/weapons/StartFiringEvent.h"
#include "ships/weapons/Torpedo.h"
#include "ships/weapons/TorpedoSystem.h"
#include "ships/weapons/TorpedoTube.h"
#include "ships/weapons/TractorBeamProjector.h"
#include "ships/weapons/TractorBeamSystem.h"
#include "ships/weapons/WeaponHitEvent.h"
#include "ships/weapons/WeaponSystem.h"

// The array is static, so the span stays valid after the return. Being constexpr, it is filled
// before any code runs, and callers may use it while other static objects are still being
// constructed.
std::span<const ClassRecord* const> ShipClasses()
{
    // clang-format off
    static constexpr const ClassRecord* classes[] = {
        &ObjectExplodingEvent::ms_RTTI,
        &WarpEvent::ms_RTTI,
        &ShipClass::ms_RTTI,
        &ShipSubsystem::ms_RTTI,
        &HullClass::ms_RTTI,
        &PowerSubsystem::ms_RTTI,
        &PoweredSubsystem::ms_RTTI,
        &ImpulseEngineSubsystem::ms_RTTI,
        &WarpEngineSubsystem::ms_RTTI,
        &WarpSequence::ms_RTTI,
        &WarpSet::ms_RTTI,
        &WarpFlash::ms_RTTI,
        &CloakingSubsystem::ms_RTTI,
        &RepairSubsystem::ms_RTTI,
        &SensorSubsystem::ms_RTTI,
        &ShieldClass::ms_RTTI,
        &Weapon::ms_RTTI,
        &WeaponSystem::ms_RTTI,
        &EnergyWeapon::ms_RTTI,
        &PhaserBank::ms_RTTI,
        &PhaserSystem::ms_RTTI,
        &PulseWeapon::ms_RTTI,
        &PulseWeaponSystem::ms_RTTI,
        &Torpedo::ms_RTTI,
        &TorpedoSystem::ms_RTTI,
        &TorpedoTube::ms_RTTI,
        &TractorBeamProjector::ms_RTTI,
        &TractorBeamSystem::ms_RTTI,
        &StartFiringEvent::ms_RTTI,
        &WeaponHitEvent::ms_RTTI,
    };
    // clang-format on
    return classes;
}
