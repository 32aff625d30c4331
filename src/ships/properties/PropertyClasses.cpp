/*
 * Provides one fixed table with the class records of the ship property classes, so that callers
 * can loop over them without naming each. The table is filled by hand: a new property class needs
 * an entry here and its include in the header.
 */
#include "ships/properties/PropertyClasses.h"

std::span<const ClassRecord* const> PropertyClasses()
{
    // The returned span only points at this array, so the array must be static to outlive the
    // call.
    static constexpr const ClassRecord* classes[] = {
        &BlinkingLightProperty::ms_RTTI,  &CloakingSubsystemProperty::ms_RTTI,
        &EffectEmitterProperty::ms_RTTI,  &EnergyWeaponProperty::ms_RTTI,
        &EngineGlowProperty::ms_RTTI,     &EngineProperty::ms_RTTI,
        &ExplodeEmitterProperty::ms_RTTI, &HullProperty::ms_RTTI,
        &ImpulseEngineProperty::ms_RTTI,  &ObjectEmitterProperty::ms_RTTI,
        &PhaserProperty::ms_RTTI,         &PositionOrientationProperty::ms_RTTI,
        &PowerProperty::ms_RTTI,          &PoweredSubsystemProperty::ms_RTTI,
        &PulseWeaponProperty::ms_RTTI,    &RepairSubsystemProperty::ms_RTTI,
        &SensorProperty::ms_RTTI,         &ShieldProperty::ms_RTTI,
        &ShipProperty::ms_RTTI,           &SmokeEmitterProperty::ms_RTTI,
        &SparkEmitterProperty::ms_RTTI,   &SubsystemProperty::ms_RTTI,
        &TorpedoSystemProperty::ms_RTTI,  &TorpedoTubeProperty::ms_RTTI,
        &TractorBeamProperty::ms_RTTI,    &WarpEngineProperty::ms_RTTI,
        &WeaponProperty::ms_RTTI,         &WeaponSystemProperty::ms_RTTI,
    };
    return classes;
}
