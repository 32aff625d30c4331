#pragma once

#include "ships/properties/PhaserProperty.h"
#include "ships/properties/PulseWeaponProperty.h"
#include "ships/properties/TorpedoTubeProperty.h"
#include "ships/properties/TractorBeamProperty.h"
#include "ships/subsystems/ShieldClass.h"
#include "ships/weapons/PhaserBank.h"
#include "ships/weapons/PhaserSystem.h"
#include "ships/weapons/PulseWeapon.h"
#include "ships/weapons/PulseWeaponSystem.h"
#include "ships/weapons/Torpedo.h"
#include "ships/weapons/TorpedoSystem.h"
#include "ships/weapons/TorpedoTube.h"
#include "ships/weapons/TractorBeamProjector.h"
#include "ships/weapons/TractorBeamSystem.h"
#include "tests/ships/TestShips.h"

namespace TestShips {

// A ship in the set with a critical hull of 1,000 and shields. It has a bank, a pulse weapon, a projector and two tubes
// of two slots each, all with default values and at its origin. Bolts and both ammo types come from `module`.
inline ShipClass& AddArmed(SetClass& set, const NiPoint3& position, const char* module, const char* model = "No Model")
{
    ShipClass& ship = *MakeUnbuilt(model).release();
    auto& hull = AddProperty<HullProperty>(ship, "Main Hull");
    hull.maxCondition = 1000;
    hull.critical = true;
    AddProperty<SensorProperty>(ship, "Sensors");
    AddProperty<ShieldProperty>(ship, "Shields");

    AddProperty<WeaponSystemProperty>(ship, "Beams").weaponSystemType = WeaponSystemProperty::WST_PHASER;
    AddProperty<PhaserProperty>(ship, "Bank");
    AddProperty<WeaponSystemProperty>(ship, "Bolts").weaponSystemType = WeaponSystemProperty::WST_PULSE;
    AddProperty<PulseWeaponProperty>(ship, "Gun").moduleName = module;
    AddProperty<WeaponSystemProperty>(ship, "Tractors").weaponSystemType = WeaponSystemProperty::WST_TRACTOR;
    AddProperty<TractorBeamProperty>(ship, "Projector");
    auto& magazine = AddProperty<TorpedoSystemProperty>(ship, "Torpedoes");
    magazine.numAmmoTypes = 2;
    for (const std::int32_t type : {0, 1})
        magazine.SetTorpedoScript(type, module);
    for (const char* tube : {"Port Tube", "Starboard Tube"})
        AddProperty<TorpedoTubeProperty>(ship, tube).maxReady = 2;

    ship.SetupProperties();
    ship.SetTranslate(position);
    set.AddObjectToSet(&ship, nullptr);
    ship.UpdateNodeOnly();
    return ship;
}

template <class Kind> Kind& FirstWeaponOf(const WeaponSystem* system) { return *Cast<Kind>(system->GetWeapon(0)); }

} // namespace TestShips
