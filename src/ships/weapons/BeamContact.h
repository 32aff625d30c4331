#pragma once

#include "engine/scene/NiLight.h"
#include "ships/weapons/WeaponPayload.h"
#include "world/objects/DamageableObject.h"

class ShipClass;

// The line of a phaser or tractor beam in world space, and the object that it touches. That object is lit by the beam's
// hit light, and receives an event when the contact starts and when it stops.
class BeamContact : public WeaponPayload {
public:
    struct Hit {
        DamageableObject* object = nullptr; // Null if the segment meets nothing.
        NiPoint3 point, normal;
        float distance = 0;
    };
    // The first shield or hull on the segment, other than the shooter's own.
    static Hit FindNearest(const ShipClass& shooter, const NiPoint3& from, const NiPoint3& to);

    BeamContact(RKObject& weapon_, std::int32_t startedEvent_, std::int32_t stoppedEvent_)
        : WeaponPayload(WP_PHASER), weapon(weapon_), startedEvent(startedEvent_), stoppedEvent(stoppedEvent_)
    {}

    void Aim(const NiPoint3& from, const NiPoint3& to)
    {
        start = from;
        direction = to - from;
        length = direction.Unitize();
    }
    NiPoint3 GetEnd() const { return start + direction * length; }

    DamageableObject* GetTouched() const { return touched; }
    void Touch(DamageableObject& object, NiLight* light); // Releases the object before, and begins a new shot.
    void Illuminate(NiLight* light);                      // For a loaded contact, which has lost its light.
    void Release();

    void LineFields(Record& record);
    void ContactField(Record& record);

    NiPoint3 start, direction{0, 1, 0};
    float length = 0;

private:
    RKObject& weapon; // The source of the events.
    const std::int32_t startedEvent, stoppedEvent;
    ObjRef<DamageableObject> touched;
    NiPointer<NiLight> hitLight;
};
