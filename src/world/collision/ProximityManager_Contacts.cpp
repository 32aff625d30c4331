/*
 * Tests two hulls for contact and lets both respond, with the cheap refusals ahead of the geometry
 * test.
 */
#include "world/collision/ProximityManager.h"
#include "world/collision/CollisionRecord.h"
#include "world/objects/DamageableObject.h"

// The narrow phase for two hulls whose boxes overlap, and their response if they touch.
void ProximityManager::TestDamageablePair(DamageableObject& first, DamageableObject& second)
{
    constexpr float rest = 1e-7f;

    if (!first.CanCollide(&second))
        return;
    if (!ArePlayerCollisionsOn() && (first.IsPlayerShip() || second.IsPlayerShip()))
        return;
    const auto isAtRest = [](const DamageableObject& object) {
        return object.GetVelocity().SqrLength() <= rest && object.GetAngularVelocity().SqrLength() <= rest;
    };
    // The limit applies to squared lengths, so speeds up to about 0.0003 count as rest. Two
    // resting hulls are skipped unless they are already in contact.
    if (isAtRest(first) && isAtRest(second) && !first.IsInContactWith(second))
        return;

    static CollisionRecord record; // keeps its memory
    record.Clear();
    if (!first.TestCollision(second, record))
        return;
    const auto describe = [](DamageableObject& object, CollisionRecord::Body& body) {
        object.SetAngularDirectionType(Spin::WORLD_SPACE);
        body = {object.GetMass(), object.GetVelocity(), object.GetAngularVelocity()};
    };
    // Both bodies are recorded before either responds, so the second response does not start from
    // motion that the first has changed.
    describe(first, record.bodies[0]);
    describe(second, record.bodies[1]);
    first.RespondToCollision(record, second, 0);
    second.RespondToCollision(record, first, 1);
}
