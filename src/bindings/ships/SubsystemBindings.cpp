/*
 * Registers the general subsystem class and four specific ones: hull, powered subsystem, power
 * plant and impulse engines. Each table begins with the shared Create row and then maps script
 * names to C++ methods, nearly all by plain method pointers. The general table holds condition,
 * damage, tree and position; the specific tables do not repeat those rows, but each has its own
 * GetProperty. Lambdas appear only where a result must change type on its way to the script.
 */
#include "bindings/ships/SubsystemBindings.h"

#include "ships/ShipClass.h"
#include "ships/properties/HullProperty.h"
#include "ships/properties/ImpulseEngineProperty.h"
#include "ships/properties/PowerProperty.h"
#include "ships/subsystems/HullClass.h"
#include "ships/subsystems/ImpulseEngineSubsystem.h"
#include "ships/subsystems/PowerSubsystem.h"

namespace Bindings {

using Subsystem = ShipSubsystem;

// The string in each row is the name scripts use, so renaming a C++ method must leave its string
// alone. GetChildSubsystems copies the child list into a tuple: a script that alters its copy does
// not alter the tree, and must go through methods such as AddChildSubsystem. GetPosition and
// GetPositionRK read the same position. The first converts it to NiPoint3 through the lambda's
// declared return type, while the second hands over the type the method itself returns.
constexpr ScriptFunction subsystemFunctions[] = {
    createSubsystem<Subsystem>,
    // property
    method<&Subsystem::GetProperty>("GetProperty"),
    method<&Subsystem::SetProperty>("SetProperty"),
    method<&Subsystem::GetName>("GetName"),
    method<&Subsystem::GetDisplayName>("GetDisplayName"),
    method<&Subsystem::GetMaxCondition>("GetMaxCondition"),
    method<&Subsystem::IsCritical>("IsCritical"),
    method<&Subsystem::IsTargetable>("IsTargetable"),
    method<&Subsystem::GetRepairComplexity>("GetRepairComplexity"),
    method<&Subsystem::GetDisabledPercentage>("GetDisabledPercentage"),
    method<&Subsystem::GetRadius>("GetRadius"),
    // condition
    method<&Subsystem::GetCondition>("GetCondition"),
    method<&Subsystem::SetCondition>("SetCondition"),
    method<&Subsystem::GetConditionPercentage>("GetConditionPercentage"),
    method<&Subsystem::SetConditionPercentage>("SetConditionPercentage"),
    method<&Subsystem::GetCombinedConditionPercentage>("GetCombinedConditionPercentage"),
    method<&Subsystem::Repair>("Repair"),
    method<&Subsystem::GetDamage>("GetDamage"),
    method<&Subsystem::GetRepairPointsNeeded>("GetRepairPointsNeeded"),
    method<&Subsystem::IsDisabled>("IsDisabled"),
    method<&Subsystem::IsInvincible>("IsInvincible"),
    method<&Subsystem::SetInvincible>("SetInvincible"),
    method<&Subsystem::GetConditionWatcher>("GetConditionWatcher"),
    method<&Subsystem::GetCombinedPercentageWatcher>("GetCombinedPercentageWatcher"),
    // tree
    method<&Subsystem::GetParentShip>("GetParentShip"),
    method<&Subsystem::SetParentShip>("SetParentShip"),
    method<&Subsystem::GetParentSubsystem>("GetParentSubsystem"),
    method<&Subsystem::SetParentSubsystem>("SetParentSubsystem"),
    method<&Subsystem::AddChildSubsystem>("AddChildSubsystem"),
    method<+[](const Subsystem& parent) { return AsTuple(parent.GetChildSubsystems()); }>("GetChildSubsystems"),
    method<&Subsystem::GetNumChildSubsystems>("GetNumChildSubsystems"),
    method<&Subsystem::GetChildSubsystem>("GetChildSubsystem"),
    method<&Subsystem::GetChildSubsystemIndex>("GetChildSubsystemIndex"),
    method<&Subsystem::GetLastChildSubsystemIndex>("GetLastChildSubsystemIndex"),
    method<&Subsystem::HasTargetableChildSubsystem>("HasTargetableChildSubsystem"),
    method<&Subsystem::GetNextTargetableChildSubsystem>("GetNextTargetableChildSubsystem"),
    // position
    method<+[](const Subsystem& subsystem) -> NiPoint3 { return subsystem.GetPosition(); }>("GetPosition"),
    method<&Subsystem::GetPosition>("GetPositionRK"),
    method<&Subsystem::GetWorldLocation>("GetWorldLocation"),
    method<&Subsystem::IsHittableFromLocation>("IsHittableFromLocation"),
    method<&Subsystem::GetDamagePoint>("GetDamagePoint"),
    method<&Subsystem::UpdateDamagePoint>("UpdateDamagePoint"),
    // updating
    method<&Subsystem::Update>("Update"),
    method<&Subsystem::GetLastUpdateLength>("GetLastUpdateLength"),
};

// The cast gives the script a HullProperty, where the general row gives the type that
// ShipSubsystem declares. The lambda's return type is what the binding sees, so the cast has to
// happen inside it. The other specific tables bind their class's GetProperty directly.
constexpr ScriptFunction hullFunctions[] = {
    createSubsystem<HullClass>,
    method<+[](const HullClass& hull) { return Cast<HullProperty>(hull.GetProperty()); }>("GetProperty"),
};

using Powered = PoweredSubsystem;
// Several rows differ by one word and must keep their pairing: the power wanted, the power
// received and the normal power are separate figures, and the percentages come in matching
// variants. GetPowerPercentageWanted is what the subsystem asks for, so binding it under
// GetPowerPercentage would still compile yet hand scripts the wrong number.
constexpr ScriptFunction poweredFunctions[] = {
    createSubsystem<Powered>,
    method<&Powered::GetProperty>("GetProperty"),
    method<&Powered::SetPowerSource>("SetPowerSource"),
    method<&Powered::IsOn>("IsOn"),
    method<&Powered::TurnOn>("TurnOn"),
    method<&Powered::TurnOff>("TurnOff"),
    method<&Powered::Turn>("Turn"),
    method<&Powered::GetNormalPowerWanted>("GetNormalPowerWanted"),
    method<&Powered::GetPowerPercentageWanted>("GetPowerPercentageWanted"),
    method<&Powered::SetPowerPercentageWanted>("SetPowerPercentageWanted"),
    method<&Powered::SetPowerPercentageWantedTimed>("SetPowerPercentageWantedTimed"),
    method<&Powered::GetPowerWanted>("GetPowerWanted"),
    method<&Powered::SetPowerWanted>("SetPowerWanted"),
    method<&Powered::GetPowerReceived>("GetPowerReceived"),
    method<&Powered::GetPowerPercentage>("GetPowerPercentage"),
    method<&Powered::GetNormalPowerPercentage>("GetNormalPowerPercentage"),
};

using Plant = PowerSubsystem;
// Main and backup rows run in parallel for battery limit, conduit capacity, stored power and
// watcher. A new row for one battery usually wants its twin for the other.
// GetMaxMainConduitCapacity has no backup counterpart in the table. GetPowerWanted also occurs in
// the powered subsystem's table, but there it is bound to a method of PoweredSubsystem, so a
// change to one row does not reach the other.
constexpr ScriptFunction powerFunctions[] = {
    createSubsystem<Plant>,
    method<&Plant::GetProperty>("GetProperty"),
    method<&Plant::GetPowerOutput>("GetPowerOutput"),
    method<&Plant::GetMainBatteryLimit>("GetMainBatteryLimit"),
    method<&Plant::GetBackupBatteryLimit>("GetBackupBatteryLimit"),
    method<&Plant::GetMaxMainConduitCapacity>("GetMaxMainConduitCapacity"),
    method<&Plant::GetMainConduitCapacity>("GetMainConduitCapacity"),
    method<&Plant::GetBackupConduitCapacity>("GetBackupConduitCapacity"),
    method<&Plant::GetMainBatteryPower>("GetMainBatteryPower"),
    method<&Plant::SetMainBatteryPower>("SetMainBatteryPower"),
    method<&Plant::GetBackupBatteryPower>("GetBackupBatteryPower"),
    method<&Plant::SetBackupBatteryPower>("SetBackupBatteryPower"),
    method<&Plant::GetMainBatteryWatcher>("GetMainBatteryWatcher"),
    method<&Plant::GetBackupBatteryWatcher>("GetBackupBatteryWatcher"),
    method<&Plant::AddPower>("AddPower"),
    method<&Plant::DeductPower>("DeductPower"),
    method<&Plant::StealPower>("StealPower"),
    method<&Plant::StealPowerFromReserve>("StealPowerFromReserve"),
    method<&Plant::GetAvailablePower>("GetAvailablePower"),
    method<&Plant::SetAvailablePower>("SetAvailablePower"),
    method<&Plant::GetPowerDispensed>("GetPowerDispensed"),
    method<&Plant::AddPoweredSubsystem>("AddPoweredSubsystem"),
    method<&Plant::RemovePoweredSubsystem>("RemovePoweredSubsystem"),
    method<&Plant::GetPowerWanted>("GetPowerWanted"),
};

using Engines = ImpulseEngineSubsystem;
// Four limits, for speed, acceleration, angular velocity and angular acceleration, are each
// offered twice: once as GetMax and once as GetCurMax. The pairs have the same shape, so a row
// that joins a Cur name to a method without Cur would go unnoticed by the compiler.
constexpr ScriptFunction impulseEngineFunctions[] = {
    createSubsystem<Engines>,
    method<&Engines::GetProperty>("GetProperty"),
    method<&Engines::GetMaxSpeed>("GetMaxSpeed"),
    method<&Engines::GetMaxAccel>("GetMaxAccel"),
    method<&Engines::GetMaxAngularVelocity>("GetMaxAngularVelocity"),
    method<&Engines::GetMaxAngularAccel>("GetMaxAngularAccel"),
    method<&Engines::GetCurMaxSpeed>("GetCurMaxSpeed"),
    method<&Engines::GetCurMaxAccel>("GetCurMaxAccel"),
    method<&Engines::GetCurMaxAngularVelocity>("GetCurMaxAngularVelocity"),
    method<&Engines::GetCurMaxAngularAccel>("GetCurMaxAngularAccel"),
    method<&Engines::GetTractorBeamSystem>("GetTractorBeamSystem"),
    method<&Engines::SetTractorBeamSystem>("SetTractorBeamSystem"),
};

// The tables are constants at namespace scope and live as long as the program, so a registration
// that keeps a pointer to one stays valid after this function returns.
void AddSubsystemBindings()
{
    // This table carries the rows common to subsystems, which the four registrations below leave
    // out of their own tables.
    AddClass(scriptClass<Subsystem>(subsystemFunctions));
    AddClass(scriptClass<HullClass>(hullFunctions));
    AddClass(scriptClass<Powered>(poweredFunctions));
    AddClass(scriptClass<Plant>(powerFunctions));
    AddClass(scriptClass<Engines>(impulseEngineFunctions));
}

} // namespace Bindings
