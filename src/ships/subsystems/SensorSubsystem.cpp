/*
 * Works out how far the sensors reach and which objects in the ship's set they perceive. The range
 * follows from the power received in the last update and from the condition, and both visibility
 * and proximity build on it. Ships listed as probes are asked the same questions through their own
 * sensors, and their answers can only improve the result. For the local player's ship,
 * PlayerSensorTracker supplies proximity and holds what has been identified, and Update drops a
 * target that is no longer visible.
 */
#include "ships/subsystems/SensorSubsystem.h"

#include "framework/EventTypes.h"
#include "framework/actions/RKSequence.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "framework/objects/Record.h"
#include "script/PyEmbed.h"
#include "script/callbacks/RKScriptAction.h"
#include "ships/ShipClass.h"
#include "ships/properties/SensorProperty.h"
#include "ships/subsystems/PlayerSensorTracker.h"
#include "world/sets/SetClass.h"

#include <algorithm>
#include <cstring>

// With a range of 2000, an object is near up to and including 1000.
constexpr float NEAR_FRACTION = 0.5f; // of the range
constexpr float BOOSTED_POWER = 1.2f; // With more than this share of their normal power the sensors see the whole set.

static bool IsEitherInNebula(const ObjectClass& ship, const ObjectClass& object)
{
    // Needs a ship that is in a set. IsObjectVisible makes sure of that before it calls this.
    const MembersOf<ObjectClass> nebulae(ship.GetContainingSet()->GetClassObjectLists().FindClassEntry(CT_NEBULA));
    for (const ObjectClass* const nebula : nebulae)
        if (nebula->IsObjectInNebula(&ship) || nebula->IsObjectInNebula(&object))
            return true;
    return false;
}

static bool IsWorthScanning(const DamageableObject& object)
{
    const char* const model = object.GetModelName();
    // Ships always qualify. Anything else needs a model name, and one without "Asteroid" in it;
    // the comparison is case-sensitive.
    return object.IsTypeOf(CT_SHIP) || (model && !std::strstr(model, "Asteroid"));
}

static RKScriptAction* NewShipAction(const char* function, auto... arguments)
{
    // The arguments reach the script function in the order given, so calls must match its
    // parameters. Callers pass object IDs, not pointers.
    return new RKScriptAction("Actions.ShipScriptActions", function,
                              ScriptCalls::ToScript(ScriptCalls::Pack(std::tuple(arguments...))));
}

SensorSubsystem::~SensorSubsystem() { g_kTimerManager.DeleteTimer(scanTimer.GetID()); }

SensorProperty* SensorSubsystem::GetProperty() const { return GetPropertyAs<SensorProperty>(); }

void SensorSubsystem::SetProperty(SubsystemProperty* newProperty)
{
    PoweredSubsystem::SetProperty(newProperty);
    // GetProperty must already return the new property, hence the base class call first. Setting a
    // property refills the probes; a null one leaves their number alone.
    if (const SensorProperty* const ratings = GetProperty())
        numProbes = ratings->maxProbes;
}

bool SensorSubsystem::BelongsToPlayer() const
{
    const ShipClass* const ship = GetParentShip();
    return ship && ship->IsLocalPlayerShip();
}

void SensorSubsystem::Update(float dt)
{
    PoweredSubsystem::Update(dt);
    // Read after the base class update, which sets the power percentage that the range depends on.
    const float range = GetSensorRange();
    if (BelongsToPlayer()) {
        ShipClass* const ship = GetParentShip();
        if (range != lastRange)
            g_kEventManager.AddEvent(NewEvent<RKFloatEvent>(ET_SENSORS_RANGE_CHANGED, this, ship, range));
        // Placements may stay targeted although the sensors do not see them.
        if (const ObjectClass* const target = ship->GetTarget();
            target && !target->IsTypeOf(CT_PLACEMENT) && !IsObjectVisible(target))
            ship->SetTargetObject(nullptr);
    }
    // Kept for all ships, not just the player's, so a ship he takes over does not report a change
    // that happened long before.
    lastRange = range;
}

void SensorSubsystem::TurnOff()
{
    PoweredSubsystem::TurnOff();
    // Clears the demand at once instead of leaving the old figure until the next update.
    SetPowerWanted(0);
}

// -- Probes -----------------------------------------------------------------------------------------------------------

void SensorSubsystem::AddProbe(std::int32_t shipID)
{
    // An ID that belongs to no ship is ignored.
    if (const auto* const probe = GetObjectByID<ShipClass>(shipID))
        probes.emplace_back(probe);
}

// Whether the question is true for the sensors of any probe. Ships may list each other as probes, so sensors that are
// asking their own probes at this moment are skipped.
template <class Question> bool SensorSubsystem::AskProbes(Question question) const
{
    if (probes.empty())
        return false;
    // Probes that no longer exist are dropped first, as the search below dereferences each entry.
    std::erase_if(probes, [](const ObjRef<ShipClass>& probe) { return !probe.Get(); });
    // If A and B list each other, A raises its flag and asks B, and B then skips A. Without the
    // flag the two would call each other without end. It must be lowered again on every way out.
    isAskingProbes = true;
    const bool found = std::ranges::any_of(probes, [&](const ShipClass* probe) {
        // The search stops at the first true answer, so a question that returns false gets to see
        // all probes.
        const SensorSubsystem* const sensors = probe->GetSensorSubsystem();
        return sensors && !sensors->isAskingProbes && question(*sensors);
    });
    isAskingProbes = false;
    return found;
}

// -- Range and visibility ---------------------------------------------------------------------------------------------

float SensorSubsystem::GetBaseSensorRange() const { return ReadProperty(&SensorProperty::baseSensorRange); }

float SensorSubsystem::GetSensorRange() const
{
    // Overpowering extends the range beyond its base: 2000 at 1.25 power and full condition gives
    // 2500, and at 0.8 condition 2000 again.
    return IsOperating() ? GetBaseSensorRange() * GetNormalPowerPercentage() * GetConditionPercentage() : 0;
}

bool SensorSubsystem::IsObjectVisible(const ObjectClass* object) const
{
    const ShipClass* const ship = GetParentShip();
    // Sensors that are off or disabled see nothing, not even through their probes.
    if (!ship || !ship->SharesSetWith(object) || !IsOperating())
        return false;
    if (object->IsTypeOf(CT_SHIP) && static_cast<const ShipClass*>(object)->IsCloaked())
        return false;
    // Either of these is enough, and nebulae do not matter then. The probes are asked only if the
    // ship's own sensors do not settle it.
    if (IsObjectFar(object) ||
        AskProbes([object](const SensorSubsystem& probe) { return probe.IsObjectVisible(object); }))
        return true;
    // Otherwise it takes boosted power or an earlier identification, and neither ship nor object
    // may be in a nebula. The boost needs more than 1.2, so the crew's maximum of 1.25 reaches it.
    return (GetNormalPowerPercentage() > BOOSTED_POWER || IsObjectKnown(object)) && !IsEitherInNebula(*ship, *object);
}

SensorSubsystem::Proximity SensorSubsystem::GetProximity(const ObjectClass* object, bool force) const
{
    if (!object)
        return Proximity::OUT_OF_RANGE;
    // The tracker answers for the player's ship. Force skips it and measures now.
    if (!force && BelongsToPlayer())
        return PlayerSensorTracker::Get().GetProximity(*object);
    return MeasureProximity(*object, GetSensorRange());
}

SensorSubsystem::Proximity SensorSubsystem::MeasureProximity(const ObjectClass& object, float range) const
{
    const ShipClass* const ship = GetParentShip();
    if (!ship || !ship->SharesSetWith(&object))
        return Proximity::OUT_OF_RANGE;
    const float distance =
        ship->GetContainingSet()->GetModifiedDistance(ship->GetWorldLocation(), object.GetWorldLocation());
    // No probe can improve on this, so none is asked.
    if (distance <= range * NEAR_FRACTION)
        return Proximity::NEAR;
    Proximity closest = distance <= range ? Proximity::FAR : Proximity::OUT_OF_RANGE;
    AskProbes([&](const SensorSubsystem& probe) {
        // Relies on the values of Proximity rising from OUT_OF_RANGE through FAR to NEAR. An
        // object at 700 with a range of 1000 is FAR, but becomes NEAR if a probe finds it so. The
        // question returns true merely to end the search early.
        closest = std::max(closest, probe.GetProximity(&object, false));
        return closest == Proximity::NEAR;
    });
    return closest;
}

// -- Identification ---------------------------------------------------------------------------------------------------

bool SensorSubsystem::IsObjectKnown(const ObjectClass* object) const
{
    // Identification exists for the player's ship alone; for the sensors of other ships this is
    // false.
    return object && BelongsToPlayer() && PlayerSensorTracker::Get().IsKnown(*object);
}

void SensorSubsystem::IdentifyObject(ObjectClass* object)
{
    if (object && BelongsToPlayer())
        PlayerSensorTracker::Get().StartIdentification(*object);
}

void SensorSubsystem::ForceObjectIdentified(ObjectClass* object)
{
    if (object && BelongsToPlayer())
        PlayerSensorTracker::Get().ForceIdentification(*object);
}

RKSequence* SensorSubsystem::ScanAllObjects() const
{
    constexpr float BOOST_TIME = 1; // Seconds for the power to rise, and to linger after the last object.
    const ShipClass* const ship = GetParentShip();
    const SetClass* const set = ship ? ship->GetContainingSet() : nullptr;
    if (!set)
        return nullptr;

    // Nothing runs yet: the steps are put together here and handed to the caller.
    auto* const sequence = new RKSequence;
    sequence->AddAction(NewShipAction("BoostSubsystemAction", ship->GetObjID(), GetObjID()));
    const MembersOf<DamageableObject> objects = set->GetClassObjects<DamageableObject>();
    for (const DamageableObject* const object : objects)
        if (object != ship && !IsObjectKnown(object) && IsWorthScanning(*object))
            sequence->AppendAction(NewShipAction("ScanObject", ship->GetObjID(), object->GetObjID()),
                                   object == objects.First() ? BOOST_TIME : IDENTIFICATION_TIME);
    // The percentage is read now, while the sequence is being built, so the last step carries the
    // setting from before the boost.
    sequence->AppendAction(
        NewShipAction("BoostSubsystemAction", ship->GetObjID(), GetObjID(), GetPowerPercentageWanted()), BOOST_TIME);
    return sequence;
}

void SensorSubsystem::Fields(Record& record)
{
    PoweredSubsystem::Fields(record);
    // isAskingProbes is left out, as it is true only during a call of AskProbes.
    record.Values(lastRange);
    record.List(probes, [&](ObjRef<ShipClass>& probe) { record.Ref(probe); }, 4);
    record.Ref(scanTimer);
    record.Values(numProbes);
}
