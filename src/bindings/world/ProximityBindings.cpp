/*
 * Gives scripts spatial queries, proximity checks and the details of collisions. A query on the
 * manager collects its hits in a vector and returns them as an iterator, which the script passes
 * back to the manager to fetch one object at a time and to end the walk. Checks keep a list of
 * objects with a trigger type for each, and adapters here add whole lists or report membership.
 * Collision events are read only, through an indexed list of points.
 */
#include "bindings/world/ClassLookups.h"
#include "script/binding/Bindings.h"
#include "script/binding/SelfRegistered.h"
#include "world/collision/CollisionEvent.h"
#include "world/collision/ProximityCheck.h"
#include "world/collision/ProximityManager.h"

#include <stdexcept>

namespace Bindings {

// -- Who is where -----------------------------------------------------------------------------------------------------

// The results of a query, to be fetched one by one. Objects that die meanwhile are skipped.
class ObjectIterator {
public:
    // The type tag under which the script layer can know this helper, of the same kind that
    // RKString and the engine classes carry.
    static constexpr NiRTTI ms_RTTI{"ProximityManager__ObjectIterator"};

    // Turns the raw pointers into ObjRef entries at once. Raw pointers would dangle if an object
    // died between two fetches.
    explicit ObjectIterator(const std::vector<ObjectClass*>& found) : objects(found.begin(), found.end()) {}

    // Returns the next living object, or null at the end. With three hits of which the second has
    // died, the calls return the first, the third and then null.
    ObjectClass* GetNext()
    {
        // The index moves on before the test, so a dead entry is passed over once and not met
        // again.
        while (place < objects.size())
            if (ObjectClass* object = objects[place++])
                return object;
        return nullptr;
    }
    // Drops the references early. place keeps its value, but no index is below a size of zero, so
    // a later GetNext returns null.
    void End() { objects.clear(); }

private:
    std::vector<ObjRef<ObjectClass>> objects;
    std::size_t place = 0;
};

// The result is a snapshot: objects that come into range later do not appear in it. Scripts may
// leave out withAtmosphere, which then is false.
static ObjectIterator GetNearObjects(const ProximityManager& manager, const NiPoint3& center, float radius,
                                     bool withAtmosphere)
{
    std::vector<ObjectClass*> found;
    manager.GetNearObjects(center, radius, found, withAtmosphere);
    return ObjectIterator(found);
}

// Works like GetNearObjects but along a line from start to end. Scripts may omit the radius and
// the atmosphere flag, which default to 0 and false.
static ObjectIterator GetLineIntersectObjects(const ProximityManager& manager, const NiPoint3& start,
                                              const NiPoint3& end, float radius, bool withAtmosphere)
{
    std::vector<ObjectClass*> found;
    manager.GetLineIntersectObjects(start, end, radius, found, withAtmosphere);
    return ObjectIterator(found);
}

// GetNextObject and EndObjectIteration take the manager only because scripts call them on it. All
// the state is in the iterator, so several walks can run side by side. A null iterator yields
// null.
constexpr ScriptFunction proximityManagerFunctions[] = {
    create<+[] { return new ProximityManager; }>(),
    method<&ProximityManager::AddObject>("AddObject"),
    method<&ProximityManager::RemoveObject>("RemoveObject"),
    method<&ProximityManager::Update>("Update"),
    method<&ProximityManager::UpdateObject>("UpdateObject"),
    method<&GetNearObjects>("GetNearObjects", false),
    method<&GetLineIntersectObjects>("GetLineIntersectObjects", 0, false),
    method<+[](ProximityManager&, ObjectIterator* found) { return found ? found->GetNext() : nullptr; }>(
        "GetNextObject"),
    method<+[](ProximityManager&, ObjectIterator* found) {
        // Ending a walk that never had an iterator is allowed and does nothing.
        if (found)
            found->End();
    }>("EndObjectIteration"),
    method<+[](ProximityManager&) {}>("DumpCollisions"),
    function<&ProximityManager::SetPlayerCollisionsEnabled>("SetPlayerCollisionsEnabled"),
    function<&ProximityManager::GetPlayerCollisionsEnabled>("GetPlayerCollisionsEnabled"),
    function<&ProximityManager::SetMultiplayerPlayerCollisionsEnabled>("SetMultiplayerPlayerCollisionsEnabled"),
};

// -- Spheres that tell who is inside ----------------------------------------------------------------------------------

using Check = ProximityCheck;

// Answers two questions at once: whether the object is listed, and under which trigger type. The
// receiver is optional and defaults to null.
static bool IsObjectInCheckList(const Check& check, const ObjectClass& object, Receiver<std::int32_t> type)
{
    const Check::TriggerType found = check.GetTriggerType(object);
    // The receiver is written only on success, so a caller's value stays as it was when the object
    // is not listed.
    if (found != Check::TT_INVALID)
        type = found;
    return found != Check::TT_INVALID;
}

// Adds at most count entries and never reads past the end of the list. Null entries are skipped
// but still use up the count: with five entries, a count of 3 and a null in second place, two
// objects are added.
static void AddObjectListToCheckList(Check& check, const std::vector<ObjectClass*>& objects, std::int32_t count,
                                     Check::TriggerType type)
{
    // The index is cast to signed for the second test. Compared as unsigned, a count of -1 would
    // become a huge number and let the whole list through, whereas here it adds nothing.
    for (std::size_t i = 0; i < objects.size() && static_cast<std::int32_t>(i) < count; ++i)
        if (objects[i])
            check.AddObjectToCheckList(*objects[i], type);
}

constexpr ScriptFunction proximityCheckFunctions[] = {
    function<+[](std::int32_t eventType, RKEventHandlerObject* receiver) { return new Check(eventType, receiver); }>(
        "Create", nullptr),
    function<+[](RKEvent* event) { return new Check(event); }>("CreateWithEvent"),
    CLASS_LOOKUPS(Check),
    method<&Check::SetRadius>("SetRadius"),
    method<&Check::SetIgnoreObjectSize>("SetIgnoreObjectSize"),
    method<&Check::GetIgnoreObjectSize>("GetIgnoreObjectSize"),
    method<&Check::AddObjectToCheckList>("AddObjectToCheckList"),
    method<&Check::AddObjectToCheckListByID>("AddObjectToCheckListByID"),
    method<&AddObjectListToCheckList>("AddObjectListToCheckList"),
    method<&Check::AddObjectTypeToCheckList>("AddObjectTypeToCheckList"),
    method<&IsObjectInCheckList>("IsObjectInCheckList", nullptr),
    method<&Check::GetTriggerType>("GetTriggerType"),
    method<&Check::SetTriggerType>("SetTriggerType"),
    method<&Check::RemoveObjectFromCheckList>("RemoveObjectFromCheckList"),
    method<&Check::RemoveObjectFromCheckListByID>("RemoveObjectFromCheckListByID"),
    method<&Check::RemoveObjectTypeFromCheckList>("RemoveObjectTypeFromCheckList"),
    method<&Check::ClearCheckList>("ClearCheckList"),
    method<&Check::CheckProximity>("CheckProximity"),
    method<&Check::RemoveAndDelete>("RemoveAndDelete"),
    {"TT_INSIDE", Check::TT_INSIDE},
    {"TT_OUTSIDE", Check::TT_OUTSIDE},
    {"TT_INVALID", Check::TT_INVALID},
};

// -- Hulls that have met ----------------------------------------------------------------------------------------------

static NiPoint3 GetCollisionPoint(const CollisionEvent& event, std::int32_t index)
{
    // The negative test comes first, since the cast would turn -1 into a very large index. With
    // four points, 0 to 3 are valid and 4 throws; an event without points rejects every index.
    if (index < 0 || static_cast<std::size_t>(index) >= event.GetPoints().size())
        throw std::out_of_range("the collision has no such point");
    return event.GetPoints()[static_cast<std::size_t>(index)];
}

constexpr ScriptFunction collisionEventFunctions[] = {
    method<+[](const CollisionEvent& event) { return static_cast<std::int32_t>(event.GetPoints().size()); }>(
        "GetNumPoints"),
    method<&GetCollisionPoint>("GetPoint"),
    method<&CollisionEvent::GetCollisionForce>("GetCollisionForce"),
};

void AddProximityBindings()
{
    AddClass(selfRegistered(scriptClass<ProximityManager>(proximityManagerFunctions)));
    // Registered with an empty table, so scripts can hold an iterator and hand it back to the
    // manager but have no functions to call on it.
    AddClass(scriptClass<ObjectIterator>({}, DIES_WITH_SHADOW));
    AddClass(scriptClass<Check>(proximityCheckFunctions));
    AddClass(scriptClass<CollisionEvent>(collisionEventFunctions));
}

} // namespace Bindings
