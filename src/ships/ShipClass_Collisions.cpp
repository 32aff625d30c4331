// The damage of ramming other objects and of flying into planets.

#include "ships/ShipClass.h"
#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/ProgramConstants.h"
#include "framework/events/RKEventManager.h"
#include "network/PeerMessage.h"
#include "ships/ShipClass_Local.h"
#include "ships/subsystems/HullClass.h"
#include "world/collision/CollisionEvent.h"

bool ShipClass::TestCollision(DamageableObject& other, CollisionRecord& record)
{
    const ShownForTest shown(*this);
    return DamageableObject::TestCollision(other, record);
}

bool ShipClass::TestCollisionWith(const CollisionParticipant& participant, CollisionRecord& record)
{
    const ShownForTest shown(*this);
    return DamageableObject::TestCollisionWith(participant, record);
}

// Only the first touch is a blow. The push that parts the hulls afterwards grows with the frame time, and would count
// as one in every frame on a slow machine.
static bool IsFirstTouch(const ShipClass& ship, const CollisionEvent& collision)
{
    const auto* const other = Cast<DamageableObject>(collision.GetSource());
    return !other || !ship.IsInContactWith(*other);
}

// In a multiplayer game a collision with a player's ship is reported by that player's machine, which sees it best. The
// host takes every report for a blow to both ships.
void ShipClass::CollisionEffectHandler(RKEvent* event)
{
    if (auto* const collision = Cast<CollisionEvent>(event)) {
        const auto* const other = Cast<ShipClass>(event->GetSource());
        if (!localMachine.IsMultiplayer() || (!IsPlayerShip() && !(other && other->IsPlayerShip()))) {
            TakeCollisionDamage(*collision, IsFirstTouch(*this, *collision));
        } else if (IsPlayerShip() ? IsLocalPlayerShip() : other->IsLocalPlayerShip()) {
            const bool isBlow = IsFirstTouch(*this, *collision);
            TakeCollisionDamage(*collision, isBlow);
            if (isBlow && IsLocalPlayerShip())
                PeerMessage::Send(PeerMessage::Make(CLIENT_COLLISION_MESSAGE,
                                                    [event](RKFileStream& stream) { event->WriteToStream(stream); }));
        }
    }
    CallNextHandler(event);
}

void ShipClass::HostCollisionEffectHandler(RKEvent* event)
{
    if (const auto* const collision = Cast<CollisionEvent>(event))
        TakeCollisionDamage(*collision, true);
    CallNextHandler(event);
}

// Content that has another rule disables this one, and deals its damage in `Effects.CollisionEffect`.
void ShipClass::TakeCollisionDamage(const CollisionEvent& collision, bool isBlow)
{
    constexpr float gentlestBlow = 0.01f; // A change of speed, in units a second.
    constexpr float damagePerBlow = 500, damagePerSpeed = 900, radius = 1.5f;

    if (!DecidesDamage())
        return;
    const ObjRef<RKEventHandlerObject> other = Cast<RKEventHandlerObject>(collision.GetSource());
    if (other && IsCloaked())
        g_kEventManager.AddEvent(NewEvent(ET_CLOAKED_COLLISION, this, other));
    const std::vector<NiPoint3> points = collision.GetPoints(); // A copy: a death script can reach the event.
    if (collisionDamageDisabled || points.empty() || GetMass() == 0 || !isBlow)
        return;

    float damage = collision.GetCollisionForce() / GetMass() / static_cast<float>(points.size());
    if (damage > gentlestBlow)
        damage = damagePerBlow + damagePerSpeed * damage;
    for (const NiPoint3& point : points) // Each point gets what the one before has left.
        DamageSubsystemsInRadius(ToModelSpace(point), damage, radius, other, true);
}

void ShipClass::PlanetCollisionHandler(RKEvent* event)
{
    HullClass* const hull = GetHull();
    if (DecidesDamage() && !IsImmune() && !invincible && !(hull && hull->IsInvincible())) {
        SetVelocity({});
        SetAccelerationXYZ(0, 0, 0);
        SetAngularVelocity({}, Spin::WORLD_SPACE);
        SetAngularAcceleration({});
        DestroySystem(hull);
    }
    CallNextHandler(event);
}
