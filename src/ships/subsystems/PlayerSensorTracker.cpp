/*
 * Keeps a table of the objects that the player's sensors have met, filed by object ID. Scans and
 * single measurements go through `Track`, which starts identifications and leaves changes of
 * proximity to `Move`, the place where the proximity events are queued. An identification is a
 * timer whose event goes to the object, and the table holds the reference by which that timer can
 * be deleted. Loading takes two steps: `LoadFromStream` stores bare IDs, and `FixupComplete` turns
 * them into references once the objects exist.
 */
#include "ships/subsystems/PlayerSensorTracker.h"

#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "framework/streams/RKFileStream.h"
#include "ships/ShipClass.h"
#include "world/sets/SetClass.h"

#include <algorithm>
#include <utility>

static RKEvent* NewIdentifiedEvent(ObjectClass& object)
{
    RKEvent* const event =
        NewEvent<RKObjPtrEvent>(ET_SENSORS_SHIP_IDENTIFIED, &object, &object, ObjRef<RKObject>(&object));
    // Keeps the event out of saved games that do not contain its object.
    event->SetNotSaved(!object.IsSaved());
    return event;
}

// Also called for contacts without a timer, whose reference is empty.
static void DeleteTimer(ObjRef<RKTimer>& timer)
{
    g_kTimerManager.DeleteTimer(timer.GetID());
    timer = nullptr;
}

PlayerSensorTracker& PlayerSensorTracker::Get()
{
    static PlayerSensorTracker tracker;
    return tracker;
}

void PlayerSensorTracker::SetPlayerSensors(SensorSubsystem* sensors)
{
    // Must come before the table is cleared, because the timers are deleted by the references in
    // it.
    CancelAllIdentifications();
    contacts.clear();
    playerSensors = sensors;
}

// Null unless the player's ship exists and is in a set, so callers use the parent ship and its set
// without further tests.
SensorSubsystem* PlayerSensorTracker::GetSensorsInSet() const
{
    const ShipClass* const ship = playerSensors ? playerSensors->GetParentShip() : nullptr;
    return ship && ship->GetContainingSet() ? playerSensors.Get() : nullptr;
}

// -- The table --------------------------------------------------------------------------------------------------------

const PlayerSensorTracker::Contact* PlayerSensorTracker::Find(const ObjectClass& object) const
{
    const auto found = contacts.find(object.GetObjID());
    // The ID alone is not enough: the entry may belong to a dead object that had the same ID.
    return found != contacts.end() && found->second.object.Get() == &object ? &found->second : nullptr;
}

PlayerSensorTracker::Contact* PlayerSensorTracker::Find(const ObjectClass& object)
{
    return const_cast<Contact*>(std::as_const(*this).Find(object));
}

PlayerSensorTracker::Contact& PlayerSensorTracker::FindOrAdd(const ObjectClass& object)
{
    Contact& contact = contacts[object.GetObjID()];
    if (contact.object.Get() != &object) { // New, or left by a dead object that had this ID.
        DeleteTimer(contact.identification);
        contact = {};
        contact.object = &object;
    }
    return contact;
}

// The order of an unordered map is unspecified. Sorting makes the order of events and of saved
// data depend on the IDs alone.
template <class Test> std::vector<std::int32_t> PlayerSensorTracker::SortedIDs(Test test) const
{
    std::vector<std::int32_t> ids;
    for (const auto& [id, contact] : contacts)
        if (test(contact))
            ids.push_back(id);
    std::ranges::sort(ids);
    return ids;
}

void PlayerSensorTracker::DropDeadContacts()
{
    for (auto entry = contacts.begin(); entry != contacts.end();) {
        auto& [id, contact] = *entry;
        // An entry stays only if its object lives and still has the ID under which it is filed.
        if (const ObjectClass* const object = contact.object; object && object->GetObjID() == id) {
            ++entry;
        } else {
            DeleteTimer(contact.identification);
            entry = contacts.erase(entry);
        }
    }
}

// -- Near and far -----------------------------------------------------------------------------------------------------

PlayerSensorTracker::Proximity PlayerSensorTracker::GetProximity(const ObjectClass& object) const
{
    const Contact* const contact = Find(object);
    return contact ? contact->proximity : Proximity::OUT_OF_RANGE;
}

void PlayerSensorTracker::PeriodicScan()
{
    const SensorSubsystem* const sensors = GetSensorsInSet();
    if (!sensors)
        return;
    // While there is power, the flag is reset. The first scan without power sets it and returns,
    // and later ones go ahead: power, none, none gives scan, skip, scan. As the flag starts out
    // true, nothing is skipped before power has arrived once.
    if (sensors->GetPowerReceived() > 0)
        skippedScan = false;
    else if (!std::exchange(skippedScan, true))
        return;

    const ShipClass& player = *sensors->GetParentShip();
    const float range = sensors->GetSensorRange();
    // Dead objects go first, since the reports that follow need a living object as their source.
    DropDeadContacts();
    // Objects that have left the set are not in the list that the loop below walks through, so
    // they need a pass of their own.
    ReportDepartures(player);
    for (PhysicsObjectClass* const object : player.GetContainingSet()->GetClassObjects<PhysicsObjectClass>())
        if (object != &player)
            Track(*object, sensors->MeasureProximity(*object, range));
}

void PlayerSensorTracker::ReportDepartures(const ShipClass& player)
{
    const auto hasLeftSet = [&](const Contact& contact) {
        return contact.proximity != Proximity::OUT_OF_RANGE && !player.SharesSetWith(contact.object);
    };
    // The IDs are collected before the first `Move`, which changes the proximity that the test
    // looks at.
    for (const std::int32_t id : SortedIDs(hasLeftSet))
        Move(contacts[id], Proximity::OUT_OF_RANGE);
}

void PlayerSensorTracker::UpdateObject(ObjectClass& object)
{
    const SensorSubsystem* const sensors = GetSensorsInSet();
    // The same conditions as in a scan: the object shares the player's set and is not the player's
    // own ship.
    if (sensors && &object != sensors->GetParentShip() && sensors->GetParentShip()->SharesSetWith(&object))
        Track(object, sensors->MeasureProximity(object, sensors->GetSensorRange()));
}

void PlayerSensorTracker::Track(ObjectClass& object, Proximity measured)
{
    // An object out of range gets no new entry, but one that it already has must still be moved
    // out of its list.
    Contact* const contact = measured == Proximity::OUT_OF_RANGE ? Find(object) : &FindOrAdd(object);
    if (!contact)
        return;
    // `StartIdentification` looks the object up again and finds this same entry, so `contact`
    // stays valid. If a timer is already running, the call changes nothing.
    if (measured == Proximity::NEAR && !contact->isKnown)
        StartIdentification(object);
    // With a range of 100, an object becomes near at 50, is still near at 70, and goes out of
    // range beyond 100. If it then returns to 70, it is far.
    const bool staysNear = contact->proximity == Proximity::NEAR && measured == Proximity::FAR;
    if (measured != contact->proximity && !staysNear)
        Move(*contact, measured);
}

// Reports the entry before the exit, so that displays never see the object in neither list.
void PlayerSensorTracker::Move(Contact& contact, Proximity proximity) const
{
    // Being out of range is not a list, so it has no event. A change from far to near queues an
    // entry to near and an exit from far, while a new far object queues one entry only.
    const auto report = [&](Proximity list, bool entered) {
        if (list == Proximity::OUT_OF_RANGE)
            return;
        const std::int32_t type =
            list == Proximity::NEAR ? ET_SENSORS_SHIP_NEAR_PROXIMITY : ET_SENSORS_SHIP_FAR_PROXIMITY;
        // The sensors and their ship are used untested: the callers get here only after
        // `GetSensorsInSet` has returned something.
        g_kEventManager.AddEvent(NewEvent<RKBoolEvent>(type, contact.object, playerSensors->GetParentShip(), entered));
    };
    report(proximity, true);
    report(contact.proximity, false);
    // Set last, because the exit report still needs the old value.
    contact.proximity = proximity;
}

void PlayerSensorTracker::ClearProximities()
{
    for (auto& [id, contact] : contacts)
        contact.proximity = Proximity::OUT_OF_RANGE;
}

// -- Identification ---------------------------------------------------------------------------------------------------

bool PlayerSensorTracker::IsKnown(const ObjectClass& object) const
{
    const Contact* const contact = Find(object);
    return contact && contact->isKnown;
}

// A second call while the timer runs keeps the first due time. Whether the object is already known
// is not tested here; `Track` and `ObjectTargetableChanged` do that before they call.
void PlayerSensorTracker::StartIdentification(ObjectClass& object)
{
    Contact& contact = FindOrAdd(object);
    const float due = gameClock.gameTime + SensorSubsystem::IDENTIFICATION_TIME;
    if (!contact.identification)
        contact.identification = g_kTimerManager.SendAt(due, NewIdentifiedEvent(object));
}

void PlayerSensorTracker::ForceIdentification(ObjectClass& object)
{
    // Must come before the new event is queued, or it would remove that one as well.
    g_kEventManager.RemoveEventsForDestination(&object, ET_SENSORS_SHIP_IDENTIFIED); // Its timer may just have fired.
    g_kEventManager.AddEvent(NewIdentifiedEvent(object));
    // The object counts as known at once, even before the queued event is handled.
    CompleteIdentification(object);
}

// There may be a timer even when its predecessor's event is being handled: a scan in between starts a new one.
void PlayerSensorTracker::CompleteIdentification(const ObjectClass& object)
{
    Contact& contact = FindOrAdd(object);
    DeleteTimer(contact.identification);
    contact.isKnown = true;
}

void PlayerSensorTracker::CancelIdentification(const ObjectClass& object)
{
    if (Contact* const contact = Find(object))
        DeleteTimer(contact->identification);
}

void PlayerSensorTracker::CancelAllIdentifications()
{
    for (auto& [id, contact] : contacts)
        DeleteTimer(contact.identification);
}

// Clears only the flag. Objects that are still measured as near start a new identification with
// the next scan.
void PlayerSensorTracker::ClearIdentifiedObjects()
{
    for (auto& [id, contact] : contacts)
        contact.isKnown = false;
}

void PlayerSensorTracker::ObjectTargetableChanged(ShipClass& ship)
{
    const SensorSubsystem* const sensors = GetSensorsInSet();
    // Uses the proximity from the last measurement and does not measure again.
    if (sensors && sensors->GetParentShip()->SharesSetWith(&ship) && GetProximity(ship) == Proximity::NEAR &&
        !IsKnown(ship))
        StartIdentification(ship);
}

// -- Saved games ------------------------------------------------------------------------------------------------------

// The timers have been saved by now, so this must not delete any.
bool PlayerSensorTracker::SaveToStream(RKFileStream& stream)
{
    // Leaves out contacts whose object is dead or is not saved itself, since their IDs could not
    // be resolved after loading.
    const auto living = [this](auto test) {
        return SortedIDs(
            [&](const Contact& contact) { return contact.object && contact.object->IsSaved() && test(contact); });
    };
    const auto writeList = [&](const std::vector<std::int32_t>& ids) {
        stream.WriteInt(static_cast<std::int32_t>(ids.size()));
        for (const std::int32_t id : ids)
            stream.WriteID(id);
    };

    stream.WriteID(playerSensors.GetID());
    // The number of timers is not written. Each pair of IDs follows a true, and a false ends the
    // sequence.
    for (const std::int32_t id : living([](const Contact& contact) { return contact.identification.Get(); })) {
        stream.WriteBool(true);
        stream.WriteID(contacts[id].identification.GetID());
        stream.WriteID(id);
    }
    stream.WriteBool(false);
    writeList(living([](const Contact& contact) { return contact.isKnown; }));
    // Contacts out of range need no list, as that is the default when an entry is created.
    writeList(living([](const Contact& contact) { return contact.proximity == Proximity::FAR; }));
    writeList(living([](const Contact& contact) { return contact.proximity == Proximity::NEAR; }));
    stream.WriteBool(skippedScan);
    return !stream.GetError();
}

bool PlayerSensorTracker::LoadFromStream(RKFileStream& stream)
{
    const auto readList = [&](auto mark) {
        // An entry is created by whichever list names its ID first, and later lists add to it. Its
        // object stays empty until `FixupComplete`.
        for (std::int32_t count = stream.ReadCount(4); count > 0; --count)
            mark(contacts[stream.ReadID()]);
    };

    Clear();
    playerSensors.SetStoredID(stream.ReadID());
    while (stream.ReadBool()) {
        // The timer's ID comes before the object's in the stream, so it is read in a statement of
        // its own.
        const std::int32_t timerID = stream.ReadID();
        contacts[stream.ReadID()].identification.SetStoredID(timerID);
    }
    readList([](Contact& contact) { contact.isKnown = true; });
    readList([](Contact& contact) { contact.proximity = Proximity::FAR; });
    readList([](Contact& contact) { contact.proximity = Proximity::NEAR; });
    skippedScan = stream.ReadBool();
    return !stream.GetError();
}

void PlayerSensorTracker::FixupComplete()
{
    playerSensors.Resolve();
    for (auto& [id, contact] : contacts) {
        // The object itself was not stored: the key of the entry is its ID.
        contact.object = RKObject::GetObjectByID<ObjectClass>(id);
        contact.identification.Resolve();
    }
    // Needs the references resolved above, both to tell which objects came back and to delete the
    // timers of those that did not.
    DropDeadContacts();
}

// Deletes no timers, unlike `SetPlayerSensors`.
void PlayerSensorTracker::Clear() { *this = {}; }
