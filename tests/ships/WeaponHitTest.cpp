/*
 * Follows one weapon hit event from its making on a target through a duplicate, a change of
 * destination and a trip through a stream. The fixture adds the event's class to the class table,
 * and the single test then works on the same event from start to end, so each step builds on the
 * state that the one before has left.
 */
#include "framework/EventTypes.h"
#include "framework/objects/Record.h"
#include "framework/streams/RKBufferStream.h"
#include "ships/weapons/WeaponHitEvent.h"
#include "ships/weapons/WeaponPayload.h"
#include "tests/world/WorldProgram.h"
#include "world/objects/DamageableObject.h"

#include <numbers>

namespace {

class WeaponHits : public WorldProgram {
protected:
    WeaponHits()
    {
        static constexpr const ClassRecord* classes[] = {&WeaponHitEvent::ms_RTTI};
        EXPECT_TRUE(ClassTable::Add(classes));
    }
};

TEST_F(WeaponHits, EventsFollowTheirTargetAndOnlySavesKeepTheShooter)
{
    DamageableObject target, shooter;
    target.SetTranslateXYZ(10, 0, 0);
    target.SetScale(2);
    // Half a turn and a scale of 2 take the local point (1, 0, 0) to (-2, 0, 0), and the
    // translation moves it to (8, 0, 0). The normal is turned as well, but neither scaled nor
    // moved.
    target.SetAngleAxisRotation(std::numbers::pi_v<float>, 0, 0, 1);
    target.UpdateNodeOnly();
    // Made right before the bolt, so the bolt's ID is the next one.
    const WeaponPayload earlier;
    WeaponPayload bolt(WeaponPayload::WP_PULSE);
    bolt.SetDamageRadiusFactor(0.25f);
    WeaponHitEvent& hit = *target.MakeWeaponHitEvent({1, 0, 0}, {0, 1, 0}, 70, bolt, nullptr, &shooter);
    const EventRef holder = &hit;
    EXPECT_EQ(hit.GetEventType(), ET_WEAPON_HIT);
    EXPECT_EQ(hit.GetWeaponType(), WeaponHitEvent::TORPEDO);
    EXPECT_EQ(hit.GetWeaponInstanceID(), earlier.GetID() + 1);
    ExpectNear({8, 0, 0}, hit.GetWorldHitPoint());
    ExpectNear({0, -1, 0}, hit.GetWorldHitNormal());

    const EventRef duplicate = hit.Duplicate();
    auto& copy = *Cast<WeaponHitEvent>(duplicate.Get());
    EXPECT_TRUE(copy.GetDamage() == 70 && copy.GetRadius() == 0.25f && copy.GetTargetObject() == &target);
    EXPECT_TRUE(!copy.GetFiringObject() && copy.GetWeaponInstanceID() == 0);
    // Without a destination there is no transform to apply, and the stored local point comes back
    // as it is.
    copy.SetDestination(nullptr);
    ExpectNear({1, 0, 0}, copy.GetWorldHitPoint());
    EXPECT_FALSE(copy.Copy(*EventRef(NewEvent(ET_OBJECT_DESTROYED, nullptr, nullptr))));
    EXPECT_EQ(copy.GetEventType(), ET_WEAPON_HIT);

    RKBufferStream stream;
    stream.OpenBuffer(256);
    ASSERT_TRUE(hit.Serialize(stream));
    // Both fields are cleared so that only the load can bring them back. It fills the event that
    // still exists.
    hit.SetFiringObject(nullptr);
    hit.SetWeaponInstanceID(0);
    stream.Seek(0, RKFileStream::FROM_START);
    ASSERT_TRUE(RKObject::LoadObject(stream) == &hit && RKObject::FixupAll());
    EXPECT_TRUE(hit.GetFiringObject() == &shooter && hit.GetWeaponInstanceID() == bolt.GetID());
}

} // namespace
