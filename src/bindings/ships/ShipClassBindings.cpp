/*
 * Registers three script classes: the ship, an iterator over a ship's subsystems of one type, and
 * a subsystem list that offers only a cast. The ship's table maps script names to methods, small
 * adapters and enum constants. A script gets an iterator from StartGetSubsystemMatch, passes it to
 * GetNextSubsystemMatch until that returns null, and can close it early with EndGetSubsystemMatch.
 * These last two ignore the ship they are called on and work from the one stored in the iterator.
 */
#include "bindings/ships/SubsystemBindings.h"
#include "bindings/world/ClassLookups.h"
#include "ships/ShipClass.h"
#include "ships/properties/ShipProperty.h"
#include "ships/properties/SubsystemProperty.h"
#include "ships/subsystems/CloakingSubsystem.h"
#include "ships/subsystems/HullClass.h"
#include "ships/subsystems/ImpulseEngineSubsystem.h"
#include "ships/subsystems/PowerSubsystem.h"
#include "ships/subsystems/RepairSubsystem.h"
#include "ships/subsystems/SensorSubsystem.h"
#include "ships/subsystems/ShieldClass.h"
#include "ships/subsystems/WarpEngineSubsystem.h"
#include "ships/weapons/PhaserSystem.h"
#include "ships/weapons/PulseWeaponSystem.h"
#include "ships/weapons/TorpedoSystem.h"
#include "ships/weapons/TractorBeamSystem.h"
#include "ships/weapons/WeaponSystem.h"

namespace Bindings {
namespace {

using Ship = ShipClass;

// Walks a ship's top-level subsystems of one class type. It belongs to its script object, and may outlive the ship.
class MatchIterator {
public:
    static constexpr NiRTTI ms_RTTI{"ShipClass__MatchIterator"};

    // Only records what to look for: no subsystem is examined until the first GetNext().
    MatchIterator(const Ship& ship, std::int32_t classType) : owner(&ship), type(classType) {}

    // Returns the next subsystem whose IsTypeOf(type) holds, or null when the list is used up or
    // there is no owner. With subsystems of types A, B, A and a walk for A, the calls return index
    // 0, then index 2, then null, leaving next at 3.
    ShipSubsystem* GetNext()
    {
        // The owner is tested before its list is read, on each pass. The size is also read afresh,
        // and the position is an index, so a list that grows between two calls does not invalidate
        // the walk. next moves on before the type test, so a rejected entry is not examined again.
        // List entries must not be null.
        while (owner && next < owner->GetSubsystems().size())
            if (ShipSubsystem* subsystem = owner->GetSubsystems()[next++].get(); subsystem->IsTypeOf(type))
                return subsystem;
        return nullptr;
    }
    // Makes later GetNext() calls return null. The iterator itself stays alive, because its script
    // object owns it.
    void End() { owner = nullptr; }

private:
    // Has to be tested before each use, since the ship can go away between two script calls.
    ObjRef<Ship> owner;
    std::int32_t type;
    // Index of the first subsystem not yet examined.
    std::size_t next = 0;
};

} // namespace

// Tolerates a null iterator, as GetNextSubsystemMatch does by answering null, so a script may end
// a walk it never got.
static void EndSubsystemMatch(const Ship&, MatchIterator* matches)
{
    if (matches)
        matches->End();
}

namespace {

// Scripts know this class by name, but nothing hands them an instance: lists of subsystems arrive as tuples.
struct SubsystemList {
    static constexpr NiRTTI ms_RTTI{"SubsystemList"};
};

} // namespace

// The lambda returns its argument untouched: its parameter type alone states what the cast
// accepts.
constexpr ScriptFunction subsystemListFunctions[] = {
    function<+[](SubsystemList* list) { return list; }>("Cast"),
};

// Lambdas stand where a method pointer would not do: GetSubsystems copies the list into a tuple,
// SetAcceleration splits a point into its three components, and StopFiringWeapons calls the method
// without arguments, which a pointer could do only if it had no parameters. The empty `<>` on the
// principal subsystem getters selects the templates' default arguments, because a pointer needs
// one concrete instance. Values after a script name, such as nullptr and false for DamageSystem,
// line up with the method's trailing parameters.
constexpr ScriptFunction shipFunctions[] = {
    function<+[](const char* model) { return new Ship(model); }>("Create"),
    CLASS_LOOKUPS(Ship),
    // subsystems
    method<&Ship::AddSubsystem>("AddSubsystem"),
    method<&Ship::GetShipProperty>("GetShipProperty"),
    method<+[](const Ship& ship) { return AsTuple(ship.GetSubsystems()); }>("GetSubsystems"),
    method<&Ship::GetSubsystemByProperty>("GetSubsystemByProperty"),
    method<+[](const Ship& ship, std::int32_t classType) { return MatchIterator(ship, classType); }>(
        "StartGetSubsystemMatch"),
    method<+[](const Ship&, MatchIterator* matches) { return matches ? matches->GetNext() : nullptr; }>(
        "GetNextSubsystemMatch"),
    method<&EndSubsystemMatch>("EndGetSubsystemMatch"),
    // principal subsystems
    method<&Ship::GetPowerSubsystem<>>("GetPowerSubsystem"),
    method<&Ship::GetHull<>>("GetHull"),
    method<&Ship::GetImpulseEngineSubsystem<>>("GetImpulseEngineSubsystem"),
    method<&Ship::GetShields<>>("GetShields"),
    method<&Ship::GetSensorSubsystem<>>("GetSensorSubsystem"),
    method<&Ship::GetTorpedoSystem<>>("GetTorpedoSystem"),
    method<&Ship::GetPhaserSystem<>>("GetPhaserSystem"),
    method<&Ship::GetPulseWeaponSystem<>>("GetPulseWeaponSystem"),
    method<&Ship::GetTractorBeamSystem<>>("GetTractorBeamSystem"),
    method<&Ship::GetWarpEngineSubsystem<>>("GetWarpEngineSubsystem"),
    method<&Ship::GetRepairSubsystem<>>("GetRepairSubsystem"),
    method<&Ship::GetCloakingSubsystem<>>("GetCloakingSubsystem"),
    // speed
    method<&Ship::SetImpulse>("SetImpulse"),
    method<&Ship::SetSpeed>("SetSpeed"),
    method<&Ship::GetImpulse>("GetImpulse"),
    method<&Ship::IsReverse>("IsReverse"),
    method<+[](Ship& ship, const NiPoint3& a) { ship.SetAccelerationXYZ(a.x, a.y, a.z); }>("SetAcceleration"),
    method<&Ship::SetAccelerationXYZ>("SetAccelerationXYZ"),
    method<&Ship::SetDisabledEngineDeceleration>("SetDisabledEngineDeceleration"),
    method<&Ship::CompleteStop>("CompleteStop"),
    // turning
    method<&Ship::SetTargetAngularVelocityDirect>("SetTargetAngularVelocityDirect"),
    method<&Ship::SetTargetAngularVelocityFraction>("SetTargetAngularVelocityFraction"),
    method<&Ship::GetTargetAngularVelocityRK>("GetTargetAngularVelocityRK"),
    method<&Ship::TurnTowardLocation>("TurnTowardLocation"),
    method<&Ship::TurnTowardDirection>("TurnTowardDirection"),
    method<&Ship::TurnTowardOrientation>("TurnTowardOrientation"),
    method<&Ship::TurnDirectionsToDirections>("TurnDirectionsToDirections"),
    method<&Ship::TurnTowardDifference>("TurnTowardDifference"),
    // in-system warp
    method<&Ship::InSystemWarp>("InSystemWarp"),
    method<&Ship::StopInSystemWarp>("StopInSystemWarp"),
    method<&Ship::IsDoingInSystemWarp>("IsDoingInSystemWarp"),
    // targets
    method<&Ship::GetTarget>("GetTarget"),
    method<&Ship::SetTarget>("SetTarget"),
    method<&Ship::SetTargetByID>("SetTargetByID"),
    method<&Ship::GetNextTarget>("GetNextTarget"),
    method<&Ship::GetTargetSubsystem>("GetTargetSubsystem"),
    method<&Ship::SetTargetSubsystem>("SetTargetSubsystem"),
    method<&Ship::GetTargetOffsetRK>("GetTargetOffsetRK"),
    method<&Ship::UseTargetOffsetRK>("UseTargetOffsetRK", nullptr),
    method<&Ship::SetTargetable>("SetTargetable"),
    // weapon groups, alert level, AI
    method<&Ship::GetWeaponSystemGroup>("GetWeaponSystemGroup"),
    method<&Ship::GetWeaponGroupForSystem>("GetWeaponGroupForSystem"),
    method<+[](Ship& ship) { ship.StopFiringWeapons(); }>("StopFiringWeapons"),
    method<&Ship::IncrementAIDoneIgnore>("IncrementAIDoneIgnore"),
    method<&Ship::GetAlertLevel>("GetAlertLevel"),
    method<&Ship::SetAlertLevel>("SetAlertLevel"),
    {"WG_INVALID", Ship::WG_INVALID},
    {"WG_PRIMARY", Ship::WG_PRIMARY},
    {"WG_SECONDARY", Ship::WG_SECONDARY},
    {"WG_TERTIARY", Ship::WG_TERTIARY},
    {"WG_TRACTOR", Ship::WG_TRACTOR},
    {"GREEN_ALERT", Ship::GREEN_ALERT},
    {"YELLOW_ALERT", Ship::YELLOW_ALERT},
    {"RED_ALERT", Ship::RED_ALERT},
    // state
    method<&Ship::IsPlayerShip>("IsPlayerShip"),
    method<&Ship::IsCloaked>("IsCloaked"),
    method<&Ship::GetNetPlayerID>("GetNetPlayerID"),
    method<&Ship::SetNetPlayerID>("SetNetPlayerID"),
    method<&Ship::GetAffiliation>("GetAffiliation"),
    method<&Ship::SetAffiliation>("SetAffiliation"),
    method<&Ship::IsDocked>("IsDocked"),
    method<&Ship::SetDocked>("SetDocked"),
    method<&Ship::GetScript>("GetScript"),
    method<&Ship::SetScript>("SetScript"),
    method<&Ship::GetDeathScript>("GetDeathScript"),
    method<&Ship::SetDeathScript>("SetDeathScript"),
    // damage
    method<&Ship::DamageSystem>("DamageSystem", nullptr, false),
    method<&Ship::DestroySystem>("DestroySystem"),
    method<&Ship::RunDeathScript>("RunDeathScript"),
    // protection
    method<&Ship::IsInvincible>("IsInvincible"),
    method<&Ship::SetInvincible>("SetInvincible"),
    method<&Ship::IsHurtable>("IsHurtable"),
    method<&Ship::SetHurtable>("SetHurtable"),
    method<&Ship::IsDestroyBrokenSystems>("IsDestroyBrokenSystems"),
    method<&Ship::SetDestroyBrokenSystems>("SetDestroyBrokenSystems"),
    method<&Ship::IsCollisionDamageDisabled>("IsCollisionDamageDisabled"),
    method<&Ship::DisableCollisionDamage>("DisableCollisionDamage"),
};

void AddShipClassBindings()
{
    AddClass(scriptClass<Ship>(shipFunctions));
    // The function table is empty because the walk is driven through the ship's methods. The
    // iterator is returned to the script by value, so no C++ code here keeps it, and its life
    // follows the script object.
    AddClass(scriptClass<MatchIterator>({}, DIES_WITH_SHADOW));
    AddClass(scriptClass<SubsystemList>(subsystemListFunctions, SINGLETON));
}

} // namespace Bindings
