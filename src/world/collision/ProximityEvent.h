#pragma once

#include "world/objects/ObjectClass.h"

// An object has come into the reach of a check, or has left it.
class ProximityEvent : public RKEvent {
    RK_CLASS(ProximityEvent, RKEvent, CT_PROXIMITY_EVENT, Creatable{})
    using RKEvent::RKEvent;

    ObjectClass* GetProximityCheck() const { return check; }
    void SetProximityCheck(ObjectClass* newCheck) { check = newCheck; }
    ObjectClass* GetObject() const { return object; }
    void SetObject(ObjectClass* newObject) { object = newObject; }

    void Fields(Record& record) override; // messages name neither

private:
    ObjRef<ObjectClass> check, object;
};
