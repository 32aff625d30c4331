#pragma once

#include "framework/containers/HashMap.h"
#include "framework/events/RKEvent.h"
#include "world/objects/ObjectClass.h"

#include <vector>

class ProximityManager;

// A trigger sphere that reports objects inside or outside it. It is added to a proximity manager, and usually attached
// to another object, with which it moves and dies.
//
// It sends its event in every update of the manager for as long as the condition holds, so handlers take the object
// from the list, or end the check by `RemoveAndDelete`. Objects whose boxes are far from the sphere are looked at in
// turns: a dozen checks a frame.
class ProximityCheck : public ObjectClass {
    RK_CLASS(ProximityCheck, ObjectClass, CT_PROXIMITY_CHECK, Creatable{}, OwnHandlers{},
             ClassFlags{KEPT_IN_CLASS_LISTS})

    enum TriggerType : std::int32_t { TT_INSIDE, TT_OUTSIDE, TT_INVALID };

    explicit ProximityCheck(std::int32_t id = 0);
    // Sends a ProximityEvent of the type, to the receiver or, without one, to the object that was found.
    ProximityCheck(std::int32_t eventType, RKEventHandlerObject* receiver);
    explicit ProximityCheck(RKEvent* event); // sends copies of it
    ~ProximityCheck() override;

    void SetRadius(float newRadius) { radius = newRadius; }
    // Counts where an object's centre is; else any part of the sphere around it.
    void SetIgnoreObjectSize(bool on) { ignoreObjectSize = on; }
    bool GetIgnoreObjectSize() const { return ignoreObjectSize; }

    // -- Who is watched -----------------------------------------------------------------------------------------------
    void AddObjectToCheckList(const ObjectClass& object, TriggerType type)
    {
        AddObjectToCheckListByID(object.GetObjID(), type);
    }
    void AddObjectToCheckListByID(std::int32_t id, TriggerType type);
    void AddObjectTypeToCheckList(std::int32_t classType) { classTypes.push_back(classType); } // when they are inside
    void RemoveObjectFromCheckList(const ObjectClass& object) { RemoveObjectFromCheckListByID(object.GetObjID()); }
    void RemoveObjectFromCheckListByID(std::int32_t id);
    void RemoveObjectTypeFromCheckList(std::int32_t classType) { std::erase(classTypes, classType); }
    void ClearCheckList();
    bool IsObjectInCheckList(const ObjectClass& object) const { return GetTriggerType(object) != TT_INVALID; }
    TriggerType GetTriggerType(const ObjectClass& object) const;      // TT_INVALID: not watched
    void SetTriggerType(const ObjectClass& object, TriggerType type); // of one that was added itself, not by its class

    // -- Looking ------------------------------------------------------------------------------------------------------
    void CheckProximity(ObjectClass& object);
    // Lets at most so many checks test those of their objects that the broad phase has not reported. Returns the round.
    static std::int32_t SweepChecks(std::int32_t maximum);

    void RemoveAndDelete();
    static void Discard(ObjRef<ProximityCheck>& check); // the same, for the object that carries it; it may be null
    void EnterManager(ProximityManager* newManager) { manager = newManager; } // for managers

    NiBound GetWorldBound() const override { return {GetWorldLocation(), radius}; }
    void Fields(Record& record) override;

private:
    void Sweep();
    void Trigger(ObjectClass& object);

    ProximityManager* manager = nullptr;
    std::int32_t eventType = 0; // 0: no ProximityEvent
    ObjRef<RKEventHandlerObject> receiver;
    EventRef event;
    float radius = 0;
    bool ignoreObjectSize = false;
    HashMap<std::int32_t, TriggerType> watched; // by ID
    std::vector<std::int32_t> classTypes;
    HashMap<std::int32_t, bool> seen; // by ID: since the last sweep
    std::int32_t round = 0;           // in which it was last swept

    static std::vector<ProximityCheck*> checks; // all that live, oldest first
    static inline std::int32_t currentRound = 0;
};
