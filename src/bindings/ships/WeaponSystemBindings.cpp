/*
 * Opens weapons, weapon systems, firing chains and the start-firing event to scripts. Most table
 * entries bind a member function directly. Two adapters change the shape of a result:
 * UpdateWeapons splits a struct into a return value and an output argument, and GetTargetList
 * builds a Python list or raises an exception. AddWeaponSystemBindings registers the four tables.
 */
#include "bindings/ships/SubsystemBindings.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "ships/properties/WeaponProperty.h"
#include "ships/properties/WeaponSystemProperty.h"
#include "ships/weapons/StartFiringEvent.h"
#include "ships/weapons/WeaponSystem.h"

#include <Python.h>

namespace Bindings {

// Weapons are built through createSubsystem, as weapon systems are below, not through a plain
// create entry.
constexpr ScriptFunction weaponBaseFunctions[] = {
    createSubsystem<Weapon>,
    method<&Weapon::GetProperty>("GetProperty"),
    method<&Weapon::Fire>("Fire"),
    method<&Weapon::FireDumb>("FireDumb"),
    method<&Weapon::StopFiring>("StopFiring"),
    method<&Weapon::CanFire>("CanFire"),
    method<&Weapon::IsFiring>("IsFiring"),
    method<&Weapon::SetFiring>("SetFiring"),
    method<&Weapon::GetTargetID>("GetTargetID"),
    method<&Weapon::IsMemberOfGroup>("IsMemberOfGroup"),
    method<&Weapon::IsDumbFire>("IsDumbFire"),
    method<&Weapon::GetDamageRadiusFactor>("GetDamageRadiusFactor"),
    method<&Weapon::GetOverallConditionPercentage>("GetOverallConditionPercentage"),
    method<&Weapon::CalculateRoughDirection>("CalculateRoughDirection"),
    method<&Weapon::CalculateWeaponAppeal>("CalculateWeaponAppeal"),
};

// A script call has one return value, but a pass yields two results. The last weapon handled is
// returned, and whether anything fired goes out through the receiver, for which the table supplies
// nullptr if the script leaves it out.
static Weapon* UpdateWeapons(WeaponSystem& system, float dt, Receiver<bool> fired)
{
    // Keep the result in a local. Both values must come from one pass, and a second call would
    // update the weapons by dt again.
    const WeaponSystem::PassResult pass = system.UpdateWeapons(dt);
    fired = pass.fired;
    return pass.lastHandled;
}

static PyObject* GetTargetList(const WeaponSystem& system)
{
    // PyErr_Format sets the exception and returns NULL, which is how a CPython function reports
    // failure. A script can thus tell a system without a ship, which raises RuntimeError, from a
    // system that merely has no targets.
    if (!system.GetParentShip())
        return PyErr_Format(PyExc_RuntimeError, "Weapon system has no parent ship.");
    // Release hands the list's reference over to the caller. Without it the temporary would drop
    // that reference at the end of the statement, and the returned pointer would dangle.
    return PyEmbed_MakeList(system.GetTargetList()).Release();
}

// UpdateWeapons and GetTargetList are bound to the adapters above, not to the members of the same
// name. StartFiring can be called with its last two arguments left out, and both are then nullptr.
constexpr ScriptFunction weaponSystemBaseFunctions[] = {
    createSubsystem<WeaponSystem>,
    method<&WeaponSystem::GetProperty>("GetProperty"),
    method<&WeaponSystem::IsSingleFire>("IsSingleFire"),
    method<&WeaponSystem::ShouldBeAimed>("ShouldBeAimed"),
    method<&WeaponSystem::SetForceUpdate>("SetForceUpdate"),
    // orders
    method<&WeaponSystem::StartFiring>("StartFiring", nullptr, nullptr),
    method<&WeaponSystem::StopFiring>("StopFiring"),
    method<&WeaponSystem::StopFiringAtTarget>("StopFiringAtTarget"),
    method<&WeaponSystem::Fire>("Fire"),
    method<&WeaponSystem::IsTryingToFire>("IsTryingToFire"),
    method<&WeaponSystem::IsFiring>("IsFiring"),
    method<&WeaponSystem::CanFire>("CanFire"),
    // weapons
    method<&WeaponSystem::GetWeapon>("GetWeapon"),
    method<&WeaponSystem::GetLastWeaponFired>("GetLastWeaponFired"),
    method<&WeaponSystem::GetNextWeapon>("GetNextWeapon"),
    method<&UpdateWeapons>("UpdateWeapons", nullptr),
    // groups and chains
    method<&WeaponSystem::GetGroupFireMode>("GetGroupFireMode"),
    method<&WeaponSystem::SetGroupFireMode>("SetGroupFireMode"),
    method<&WeaponSystem::GetLastGroupFired>("GetLastGroupFired"),
    method<&WeaponSystem::GetNumFiringChains>("GetNumFiringChains"),
    method<&WeaponSystem::GetFiringChain>("GetFiringChain"),
    method<&WeaponSystem::GetFiringChainName>("GetFiringChainName"),
    method<&WeaponSystem::GetFiringChainMode>("GetFiringChainMode"),
    method<&WeaponSystem::SetFiringChainMode>("SetFiringChainMode"),
    // targets
    method<&GetTargetList>("GetTargetList"),
    method<&WeaponSystem::IsInTargetList>("IsInTargetList"),
    method<&WeaponSystem::RemoveFromTargetList>("RemoveFromTargetList"),
    method<&WeaponSystem::ClearTargetList>("ClearTargetList"),
    method<&WeaponSystem::UpdateTargetList>("UpdateTargetList"),
};

// The constructor entry takes no arguments, so a script names a new chain and gives it its groups
// afterwards with the setters.
constexpr ScriptFunction firingChainFunctions[] = {
    create<FiringChain>(),
    method<&FiringChain::GetName>("GetName"),
    method<&FiringChain::SetName>("SetName"),
    method<&FiringChain::GetWeaponGroups>("GetWeaponGroups"),
    method<&FiringChain::SetWeaponGroups>("SetWeaponGroups"),
    method<&FiringChain::HasGroup>("HasGroup"),
    method<&FiringChain::GetFirstGroup>("GetFirstGroup"),
    method<&FiringChain::GetNextGroup>("GetNextGroup"),
};

constexpr ScriptFunction startFiringEventFunctions[] = {
    method<&StartFiringEvent::GetTarget>("GetTarget"),
    method<&StartFiringEvent::SetTarget>("SetTarget"),
    method<&StartFiringEvent::GetOffset>("GetOffset"),
    method<&StartFiringEvent::SetOffset>("SetOffset"),
};

void AddWeaponSystemBindings()
{
    AddClass(scriptClass<Weapon>(weaponBaseFunctions));
    AddClass(scriptClass<WeaponSystem>(weaponSystemBaseFunctions));
    // A script can make a chain on its own, with no ship or system behind it, and this is the one
    // class of the four that is registered with a flag.
    AddClass(scriptClass<FiringChain>(firingChainFunctions, DIES_WITH_SHADOW));
    AddClass(scriptClass<StartFiringEvent>(startFiringEventFunctions));
}

} // namespace Bindings
