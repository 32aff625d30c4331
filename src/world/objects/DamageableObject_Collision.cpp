/*
 * Decides which objects may collide, tests a pair of hulls and turns a contact into a force and an
 * event. A test starts in TestCollision of one object, which describes itself as a participant and
 * hands that to TestCollisionWith of the other. RespondToCollision then works from the resulting
 * record, once for each partner between two updates. It bounces off a new partner and gently
 * pushes away from one that was already in contacts.
 */
#include "world/objects/DamageableObject.h"
#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/events/RKEventManager.h"
#include "framework/math/Turn.h"
#include "world/collision/CollisionEvent.h"
#include "world/collision/CollisionParticipant.h"
#include "world/collision/CollisionRecord.h"
#include "world/lod/ModelInstance.h"

#include <algorithm>

// How an object meets others.

static bool HasID(const std::vector<std::int32_t>& ids, const DamageableObject& object)
{
    return std::find(ids.begin(), ids.end(), object.GetObjID()) != ids.end();
}

// Of more than two points the two that lie farthest apart.
static std::vector<NiPoint3> FindEnds(const std::vector<NiPoint3>& points)
{
    if (points.size() < 3)
        return points;
    std::vector<NiPoint3> ends{points[0], points[1]};
    // For points at 0, 1 and 5 on a line, the pair (0, 1) gives way to (0, 5), as 25 is more than
    // 1, and (1, 5) with 16 changes nothing. Each pair is compared, so the cost grows with the
    // square of the number of points.
    for (std::size_t i = 0; i < points.size(); ++i)
        for (std::size_t j = i + 1; j < points.size(); ++j)
            if ((points[i] - points[j]).SqrLength() > (ends[0] - ends[1]).SqrLength())
                ends = {points[i], points[j]};
    return ends;
}

bool DamageableObject::CanCollide(const DamageableObject* other) const
{
    return other && collisionsOn && other->collisionsOn && !HasID(exclusions, *other);
}

void DamageableObject::EnableCollisionsWith(DamageableObject& other, bool on)
{
    const auto set = [on](DamageableObject& whose, const DamageableObject& whom) {
        // Erasing first keeps a single entry when the same object is excluded twice.
        std::erase(whose.exclusions, whom.GetObjID());
        if (!on)
            whose.exclusions.push_back(whom.GetObjID());
    };
    set(*this, other);
    set(other, *this);
}

bool DamageableObject::IsInContactWith(const DamageableObject& other) const { return HasID(contacts, other); }

CollisionParticipant DamageableObject::AsParticipant() const
{
    // Dereferences the model and its collision root, so both callers check GetCollisionRoot first.
    return {*this, *instance->GetCollisionRoot(), instance->GetHull(), instance->GetCollisionTreeDepth()};
}

bool DamageableObject::TestCollision(DamageableObject& other, CollisionRecord& record)
{
    return GetCollisionRoot() && other.TestCollisionWith(AsParticipant(), record);
}

bool DamageableObject::TestCollisionWith(const CollisionParticipant& participant, CollisionRecord& record)
{
    return GetCollisionRoot() && participant.TestAgainst(AsParticipant(), record);
}

void DamageableObject::RespondToCollision(const CollisionRecord& record, DamageableObject& other, int index)
{
    constexpr float leastShare = 0.001f, greatestNearness = 10;

    static std::vector<NiPoint3> points; // keeps its memory
    points.clear();
    // A partner already in responded gets neither a second force nor a second event before the
    // next update.
    if (!record.CollectPoints(points, CollisionRecord::COLLISION, *this, other) || HasID(responded, other))
        return;
    responded.push_back(other.GetObjID());

    const CollisionRecord::Body &own = record.bodies[index], &others = record.bodies[1 - index];
    // With masses of 1 here and 3 there the share is 2 * 3 / 4 = 1.5, and with equal masses it is
    // 1. Two massless bodies get 0 instead of a division by zero.
    const float masses = own.mass + others.mass;
    // The heavier the other one, the more this one yields.
    const float share = masses != 0 ? 2 * others.mass / masses : 0;
    // Dividing by the number of points keeps the total force independent of how many points the
    // test has found.
    const float weight = share * GetMass() / static_cast<float>(points.size());
    const NiPoint3 center = GetWorldLocation();
    AppliedForce total{center, {}, {}};
    if (!IsInContactWith(other)) {
        for (const NiPoint3& point : points) {
            const NiPoint3 lever = point - center;
            const NiPoint3 difference = Turn::VelocityAt(lever, others.velocity, others.angularVelocity) -
                                        Turn::VelocityAt(lever, own.velocity, own.angularVelocity);
            total.Add({point, difference * weight, {}});
        }
    } else if (share > leastShare) {
        NiPoint3 away = center - other.GetWorldLocation();
        const float distance = away.Unitize();
        // Two objects at the same place have no direction between them, so their indices send them
        // opposite ways.
        if (distance == 0)
            away = index == 0 ? NiPoint3::UNIT_X : -NiPoint3::UNIT_X;
        // Without a limit, two ships that arrive at the same place would be flung apart.
        const float nearness = std::min(greatestNearness, (GetRadius() + other.GetRadius()) / distance);
        // With radii that add up to 4, a distance of 2 gives a nearness of 2, while 0.1 would give
        // 40 and is held at 10. The game step makes the push grow with the time that the contact
        // lasts, not with the number of frames.
        const float speed = nearness * gameClock.gameStep * 0.25f;
        for (const NiPoint3& point : points)
            total.Add({point, away * (speed * weight), {}});
    }

    auto* event = NewEvent<CollisionEvent>(ET_OBJECT_COLLISION, &other, this);
    event->SetCollisionForce(total.force.Length());
    // At most two points go into the event, so CollisionEffectHandler makes no more than two dents
    // for it.
    event->SetPoints(FindEnds(points));
    g_kEventManager.AddEvent(event);
    ApplyForce(total);
}
