// The members of DamageableObject that have to know the weapons' classes, which come after the world's.

#include "world/objects/DamageableObject.h"
#include "framework/LocalMachine.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "ships/weapons/Torpedo.h"
#include "ships/weapons/WeaponHitEvent.h"
#include "ships/weapons/WeaponPayload.h"

static WeaponHitEvent::WeaponType WeaponTypeOf(const WeaponPayload& payload)
{
    switch (payload.GetPayloadType()) {
    case WeaponPayload::WP_PHASER: return WeaponHitEvent::PHASER;
    case WeaponPayload::WP_TRACTOR: return WeaponHitEvent::TRACTOR_BEAM;
    default: return WeaponHitEvent::TORPEDO;
    }
}

// A torpedo remembers its player even when his ship is gone.
static std::int32_t FiringPlayerOf(RKObject* weapon, ObjectClass* firingObject)
{
    if (const auto* const torpedo = Cast<Torpedo>(weapon))
        return torpedo->GetPlayerID();
    const auto* const ship = Cast<ShipClass>(firingObject);
    return ship ? ship->GetNetPlayerID() : 0;
}

WeaponHitEvent* DamageableObject::MakeWeaponHitEvent(const NiPoint3& modelPoint, const NiPoint3& modelNormal,
                                                     float damage, const WeaponPayload& payload, RKObject* weapon,
                                                     ObjectClass* firingObject)
{
    auto* const event = new WeaponHitEvent;
    event->SetSource(weapon);
    event->SetDestination(this);
    event->SetFiringObject(firingObject);
    event->SetObjectHit(modelPoint, modelNormal);
    event->SetDamage(damage);
    event->SetWeaponType(WeaponTypeOf(payload));
    event->SetWeaponInstanceID(payload.GetID());
    event->SetRadius(payload.GetDamageRadiusFactor());
    if (localMachine.IsMultiplayer() && localMachine.IsHost())
        event->SetFiringPlayerID(FiringPlayerOf(weapon, firingObject));
    return event;
}

// Rocks and wrecks feel nothing, but the hit is seen and heard. Nobody handles the event: it only goes to the effects.
bool DamageableObject::WeaponHit(const NiPoint3&, const NiPoint3&, const NiPoint3& point, const NiPoint3& normal,
                                 float& damage, const WeaponPayload& payload, RKObject* weapon,
                                 ObjectClass* firingObject)
{
    const NiPoint3 modelNormal = GetNode()->GetWorld().rotation.TransposeTimes(normal);
    WeaponHitEvent* const hit =
        MakeWeaponHitEvent(ToModelSpace(point), modelNormal, damage, payload, weapon, firingObject);
    const EventRef held = hit;
    hit->SetHullHit(true);
    damage = 0;
    if (hit->GetWeaponType() != WeaponHitEvent::TRACTOR_BEAM)
        PyEmbed_CallFunction(
            "Effects", hit->GetWeaponType() == WeaponHitEvent::PHASER ? "PhaserHullHit" : "TorpedoHullHit", this, hit);
    return true;
}
