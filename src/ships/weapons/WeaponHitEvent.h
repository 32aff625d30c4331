#pragma once

#include "framework/events/RKEvent.h"
#include "framework/math/RKPoint3.h"

class ObjectClass;

// ET_WEAPON_HIT: where and how hard a weapon has hit the event's destination. The source is the weapon or torpedo.
//
// A duplicate names neither the firing object nor the shot, and a network message carries none of the hit's data.
class WeaponHitEvent : public RKEvent {
    RK_CLASS(WeaponHitEvent, RKEvent, CT_WEAPON_HIT_EVENT, Creatable{})

    enum WeaponType : std::int32_t { PHASER, TORPEDO, TRACTOR_BEAM }; // bolts count as torpedoes

    explicit WeaponHitEvent(std::int32_t id = 0);

    ObjectClass* GetTargetObject() const;
    ObjectClass* GetFiringObject() const; // null when it is gone
    void SetFiringObject(const ObjectClass* object);
    std::int32_t GetFiringPlayerID() const { return firingPlayerID; } // known to the host of a multiplayer game, else 0
    void SetFiringPlayerID(std::int32_t id) { firingPlayerID = id; }

    WeaponType GetWeaponType() const { return weaponType; }
    void SetWeaponType(WeaponType type) { weaponType = type; }
    std::int32_t GetWeaponInstanceID() const { return weaponInstanceID; } // the ID of the shot's payload
    void SetWeaponInstanceID(std::int32_t id) { weaponInstanceID = id; }

    // In the target's model space, and in world space as the target stands now.
    RKPoint3 GetObjectHitPoint() const { return hitPoint; }
    RKPoint3 GetObjectHitNormal() const { return hitNormal; }
    void SetObjectHit(const NiPoint3& point, const NiPoint3& normal) { hitPoint = point, hitNormal = normal; }
    RKPoint3 GetWorldHitPoint() const;
    RKPoint3 GetWorldHitNormal() const;

    float GetRadius() const { return radius; }
    void SetRadius(float newRadius) { radius = newRadius; }
    float GetDamage() const { return damage; }
    void SetDamage(float newDamage) { damage = newDamage; }
    bool IsHullHit() const { return hullHit; } // else a shield was hit
    void SetHullHit(bool on) { hullHit = on; }
    float GetCondition() const { return condition; } // the fraction that is left of the hull, or of the shield facing
    void SetCondition(float fraction) { condition = fraction; }

    bool Copy(const RKEvent& other) override; // refuses an event of another class
    void Fields(Record& record) override;

private:
    ObjRef<RKObject> firingObject;
    WeaponType weaponType = PHASER;
    NiPoint3 hitNormal{1, 0, 0}, hitPoint;
    std::int32_t weaponInstanceID = 0;
    float radius = 1, condition = 1, damage = 0;
    bool hullHit = false;
    std::int32_t firingPlayerID = 0;
};
