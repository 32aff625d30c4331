/*
 * Exposes energy weapons, phasers, pulse weapons and tractor beams to scripts. Many getters have
 * no C++ method behind them: small templates take a pointer to a data member and read it from the
 * weapon's property, falling back to an empty value when the weapon has none. ARC_GETTERS uses
 * those templates to produce the same six arc entries for both phaser banks and pulse weapons.
 * AddEnergyWeaponBindings then registers one table per class.
 */
#include "bindings/ships/SubsystemBindings.h"
#include "ships/properties/PhaserProperty.h"
#include "ships/properties/PulseWeaponProperty.h"
#include "ships/properties/TractorBeamProperty.h"
#include "ships/weapons/PhaserBank.h"
#include "ships/weapons/PhaserSystem.h"
#include "ships/weapons/PulseWeapon.h"
#include "ships/weapons/PulseWeaponSystem.h"
#include "ships/weapons/TractorBeamProjector.h"
#include "ships/weapons/TractorBeamSystem.h"

namespace Bindings {

// A value of the weapon's property; zero without one.
template <class Emitter, auto Member> static auto GetTuning(const Emitter& weapon)
{
    // The expression property->*Member has a reference type, so the reference and const are
    // stripped before an empty value of that type can be made; a float member gives 0 that way.
    // Member may also belong to a base of the property's class, which is how &FiringArc::forward
    // can be read from a phaser's property.
    const auto* const property = weapon.GetProperty();
    return property ? property->*Member : std::remove_cvref_t<decltype(property->*Member)>{};
}

// Chains two member pointers: Range picks an angle range in the property and End picks one side of
// it. With arcWidthAngles and &AngleRange::min this becomes GetArcWidthAngleMin.
template <class Emitter, auto Range, float AngleRange::* End> static float GetArcAngle(const Emitter& weapon)
{
    return GetTuning<Emitter, Range>(weapon).*End;
}

// Hands back both ends of a range through receivers, since a C++ function has only one return
// value. A width range from -0.5 to 0.5 arrives as minimum -0.5 and maximum 0.5.
template <class Emitter, auto Range>
static void GetArcAngles(const Emitter& weapon, Receiver<float> minimum, Receiver<float> maximum)
{
    minimum = GetTuning<Emitter, Range>(weapon).min;
    maximum = GetTuning<Emitter, Range>(weapon).max;
}

// clang-format off
#define ARC_GETTERS(Emitter) \
    method<&GetArcAngles<Emitter, &FiringArc::arcWidthAngles>>("GetArcWidthAngles"), \
    method<&GetArcAngles<Emitter, &FiringArc::arcHeightAngles>>("GetArcHeightAngles"), \
    method<&GetArcAngle<Emitter, &FiringArc::arcWidthAngles, &AngleRange::min>>("GetArcWidthAngleMin"), \
    method<&GetArcAngle<Emitter, &FiringArc::arcWidthAngles, &AngleRange::max>>("GetArcWidthAngleMax"), \
    method<&GetArcAngle<Emitter, &FiringArc::arcHeightAngles, &AngleRange::min>>("GetArcHeightAngleMin"), \
    method<&GetArcAngle<Emitter, &FiringArc::arcHeightAngles, &AngleRange::max>>("GetArcHeightAngleMax")
// clang-format on

constexpr ScriptFunction energyWeaponSubsystemFunctions[] = {
    createSubsystem<EnergyWeapon>,
    {"EW_LOW", EnergyWeapon::EW_LOW},
    {"EW_MEDIUM", EnergyWeapon::EW_MEDIUM},
    {"EW_HIGH", EnergyWeapon::EW_HIGH},
    method<&EnergyWeapon::GetProperty>("GetProperty"),
    method<&EnergyWeapon::GetRechargeRate>("GetRechargeRate"),
    method<&EnergyWeapon::GetNormalDischargeRate>("GetNormalDischargeRate"),
    method<&EnergyWeapon::GetMaxCharge>("GetMaxCharge"),
    method<&EnergyWeapon::GetMinFiringCharge>("GetMinFiringCharge"),
    method<&EnergyWeapon::GetMaxDamage>("GetMaxDamage"),
    method<&EnergyWeapon::GetMaxDamageDistance>("GetMaxDamageDistance"),
    method<&EnergyWeapon::GetFireSound>("GetFireSound"),
    method<&EnergyWeapon::GetFireStartSound>("GetFireStartSound"),
    method<&EnergyWeapon::GetFireLoopSound>("GetFireLoopSound"),
    method<&EnergyWeapon::GetChargeLevel>("GetChargeLevel"),
    method<&EnergyWeapon::SetChargeLevel>("SetChargeLevel"),
    method<&EnergyWeapon::GetChargePercentage>("GetChargePercentage"),
    method<&EnergyWeapon::GetChargeWatcher>("GetChargeWatcher"),
    method<&EnergyWeapon::UpdateCharge>("UpdateCharge"),
    method<&EnergyWeapon::GetPowerSetting>("GetPowerSetting"),
    method<&EnergyWeapon::SetPowerSetting>("SetPowerSetting"),
    method<&EnergyWeapon::CalculateWeaponAppeal>("CalculateWeaponAppeal"),
};

// The right vector comes from a method of the property, not a data member, so GetTuning cannot
// fetch it and the check for a missing property is repeated here.
static RKPoint3 GetOrientationRight(const PhaserBank& bank)
{
    return bank.GetProperty() ? bank.GetProperty()->GetOrientationRight() : RKPoint3();
}

// ARC_GETTERS expands to six entries without a comma after the last, so the comma behind the macro
// call is needed. The maximum phaser range is read and set without a bank, unlike the width,
// length and texture values, which come from the property of the bank in question.
constexpr ScriptFunction phaserBankFunctions[] = {
    createSubsystem<PhaserBank>,
    function<&PhaserBank::GetMaxPhaserRange>("GetMaxPhaserRange"),
    function<&PhaserBank::SetMaxPhaserRange>("SetMaxPhaserRange"),
    ARC_GETTERS(PhaserBank),
    method<&GetTuning<PhaserBank, &FiringArc::forward>>("GetOrientationForward"),
    method<&GetTuning<PhaserBank, &FiringArc::up>>("GetOrientationUp"),
    method<&GetOrientationRight>("GetOrientationRight"),
    method<&GetTuning<PhaserBank, &PhaserProperty::width>>("GetWidth"),
    method<&GetTuning<PhaserBank, &PhaserProperty::length>>("GetLength"),
    method<&GetTuning<PhaserBank, &PhaserProperty::phaserTextureStart>>("GetPhaserTextureStart"),
    method<&GetTuning<PhaserBank, &PhaserProperty::phaserTextureEnd>>("GetPhaserTextureEnd"),
    method<&GetTuning<PhaserBank, &PhaserProperty::phaserWidth>>("GetPhaserWidth"),
    method<&PhaserBank::GetProperty>("GetProperty"),
    method<&PhaserBank::UpdateCharge>("UpdateCharge"),
    method<&PhaserBank::CanHit>("CanHit"),
};

// The PP_ constants sit in the same table as the power level methods, so scripts can use the names
// instead of bare numbers.
constexpr ScriptFunction phaserSystemFunctions[] = {
    createSubsystem<PhaserSystem>,
    {"PP_LOW", PhaserSystem::PP_LOW},
    {"PP_MEDIUM", PhaserSystem::PP_MEDIUM},
    {"PP_HIGH", PhaserSystem::PP_HIGH},
    method<&PhaserSystem::GetPowerLevel>("GetPowerLevel"),
    method<&PhaserSystem::SetPowerLevel>("SetPowerLevel"),
};

// Splits the optional result of CanHitTarget into a yes or no answer and a direction written
// through the reference.
static bool CanBoltHit(const PulseWeapon& weapon, const NiPoint3& point, NiPoint3& direction)
{
    const std::optional<NiPoint3> lead = weapon.CanHitTarget(point);
    // On a miss value_or yields the old direction, so the caller's vector keeps its value: (0, 1,
    // 0) stays (0, 1, 0) and the function returns false. Only a hit replaces it.
    direction = lead.value_or(direction);
    return lead.has_value();
}

// The script name CanHitTarget leads to CanBoltHit above, not straight to the method of that name,
// so scripts get a truth value and a direction. This is the last use of ARC_GETTERS, which is
// undefined right after the table.
constexpr ScriptFunction pulseWeaponSubsystemFunctions[] = {
    createSubsystem<PulseWeapon>,
    ARC_GETTERS(PulseWeapon),
    method<&CanBoltHit>("CanHitTarget"),
    method<&PulseWeapon::GetProperty>("GetProperty"),
    method<&PulseWeapon::GetCooldownTime>("GetCooldownTime"),
    method<&PulseWeapon::GetLastFireTime>("GetLastFireTime"),
    method<&PulseWeapon::GetLaunchSpeed>("GetLaunchSpeed"),
    method<&PulseWeapon::GetPowerScaled>("GetPowerScaled"),
    method<&PulseWeapon::GetDamageScale>("GetDamageScale"),
    method<&PulseWeapon::IsInArc>("IsInArc"),
    method<&PulseWeapon::CalculateRoughDirection>("CalculateRoughDirection"),
    method<&PulseWeapon::CalculateWeaponAppeal>("CalculateWeaponAppeal"),
};

#undef ARC_GETTERS

constexpr ScriptFunction pulseWeaponSystemFunctions[] = {
    createSubsystem<PulseWeaponSystem>,
};

constexpr ScriptFunction tractorBeamProjectorFunctions[] = {
    createSubsystem<TractorBeamProjector>,
    method<&TractorBeamProjector::GetProperty>("GetProperty"),
};

// The TBS_ constants are registered on the system that holds the mode, next to GetMode and
// SetMode; the projector's table has neither.
constexpr ScriptFunction tractorBeamSystemFunctions[] = {
    createSubsystem<TractorBeamSystem>,
    {"TBS_HOLD", TractorBeamSystem::TBS_HOLD},
    {"TBS_TOW", TractorBeamSystem::TBS_TOW},
    {"TBS_PULL", TractorBeamSystem::TBS_PULL},
    {"TBS_PUSH", TractorBeamSystem::TBS_PUSH},
    {"TBS_DOCK_STAGE_1", TractorBeamSystem::TBS_DOCK_STAGE_1},
    {"TBS_DOCK_STAGE_2", TractorBeamSystem::TBS_DOCK_STAGE_2},
    method<&TractorBeamSystem::GetMode>("GetMode"),
    method<&TractorBeamSystem::SetMode>("SetMode"),
};

void AddEnergyWeaponBindings()
{
    // UpdateCharge is also listed for phaser banks and CalculateWeaponAppeal for pulse weapons,
    // each bound through its own class. Changing an entry in this table leaves those as they are.
    AddClass(scriptClass<EnergyWeapon>(energyWeaponSubsystemFunctions));
    AddClass(scriptClass<PhaserBank>(phaserBankFunctions));
    AddClass(scriptClass<PhaserSystem>(phaserSystemFunctions));
    AddClass(scriptClass<PulseWeapon>(pulseWeaponSubsystemFunctions));
    AddClass(scriptClass<PulseWeaponSystem>(pulseWeaponSystemFunctions));
    AddClass(scriptClass<TractorBeamProjector>(tractorBeamProjectorFunctions));
    AddClass(scriptClass<TractorBeamSystem>(tractorBeamSystemFunctions));
}

} // namespace Bindings
