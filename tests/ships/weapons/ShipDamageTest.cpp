/*
 * Checks how damage gets into a ship and what it costs: lines that meet shield or hull, beams,
 * torpedoes, collisions, blasts, nebulae, and holes that cut the hull apart. Some tests fire
 * weapons and play time, others dispatch the event or call the damage function directly. The
 * results show in the condition of the subsystems, the points of the facings and the effects that
 * the scripts have noted. Holes take effect through DamageRefresh, which follows the calls that
 * add damage volumes.
 */
#include "framework/LocalMachine.h"
#include "ships/ShieldSpace.h"
#include "tests/ships/weapons/BattleProgram.h"
#include "world/collision/CollisionEvent.h"

#include <numbers>

namespace {

class ShipDamage : public BattleProgram {
protected:
    float GetHull() const { return victim->GetHull()->GetCondition(); }
};

TEST_F(ShipDamage, LinesMeetShieldOrHull)
{
    enum Result { NOTHING, HULL, SHIELD };
    // The shield lies at a distance of 1, so a line that ends at -1.1 stops short of it and one
    // that starts at -0.9 is already inside. A facing with 100 points still stops a line from
    // outside but lets one out, and with 50 it lets the line from outside through to the hull.
    const struct {
        const char* name;
        float points, from, to; // Along y in shield space, where the hull ends at 0.58.
        Result result;
    } cases[] = {
        {"from outside", 1000, -2, 0, SHIELD},
        {"short of the shield", 1000, -2, -1.1f, NOTHING},
        {"from outside at the limit", 100, -2, 0, SHIELD},
        {"from outside below the limit", 50, -2, 0, HULL},
        {"inward from inside", 1000, -0.9f, 2, HULL},
        {"outward from inside", 1000, -0.9f, -2, SHIELD},
        {"outward from inside at the limit", 100, -0.9f, -2, NOTHING},
    };
    // A hidden ship must be hit like a visible one, and the test must leave her hidden.
    victim->SetHidden(true);
    for (const auto& [name, points, from, to, result] : cases) {
        HoldShieldsAt(*victim, points);
        const ShieldSpace space(*victim);
        NiPoint3 point, normal;
        const bool hit = victim->SegmentHitTest(space.ToWorld({0.01f, from, 0.01f}), space.ToWorld({0.01f, to, 0.01f}),
                                                point, normal);
        EXPECT_EQ(hit, result != NOTHING) << name;
        // The lines come from behind, so the rear facing is the one to be hit. The value is -1
        // after a hull hit or a miss, even when the row before struck the shield.
        EXPECT_EQ(victim->GetLastShieldFacingHit(), result == SHIELD ? ShieldClass::REAR_SHIELDS : -1) << name;
        if (result == SHIELD) {
            EXPECT_NEAR(space.FromWorld(point).y, -1, 0.01f) << name;
        }
    }
    EXPECT_TRUE(victim->IsHidden());
}

TEST_F(ShipDamage, BeamsThatStopTogetherBothStrikeTheShield)
{
    ShipClass& second = AddShip({40, 20, 0});
    for (ShipClass* ship : {shooter, &second})
        ship->GetPhaserSystem()->StartFiring(victim);
    Play(1.3f);
    ASSERT_TRUE(shooter->GetPhaserSystem()->IsFiring() && second.GetPhaserSystem()->IsFiring());
    // No update runs between the two stops. The strike of the first beam must not make the second
    // one pass through to the hull.
    for (ShipClass* ship : {shooter, &second})
        ship->StopFiringWeapons();
    EXPECT_EQ(GetHull(), 1000);
    EXPECT_EQ(Run("Effects.calls"), "[]");
}

TEST_F(ShipDamage, WeaponsThatFireOnFollowTheHullThatIsLeft)
{
    HoldShieldsAt(*victim, 0);
    victim->SetAngleAxisRotation(std::numbers::pi_v<float> / 2, 0, 0, 1); // broadside on
    victim->UpdateNodeOnly();
    // The weapons take their target while the hull is whole, and the hole is made under their aim.
    shooter->GetPhaserSystem()->StartFiring(victim);
    shooter->GetTorpedoSystem()->StartFiring(victim);
    // After the quarter turn the ship's x axis lies along the line of fire. The spheres are 2
    // apart with a radius of 1.8, so they overlap and form one tunnel.
    for (const float x : {-2.0f, 0.0f, 2.0f})
        victim->AddModelDamageVolume({x, 0, 0}, 1.8f, 5000);
    victim->DamageRefresh(true);
    NiPoint3 point, normal;
    ASSERT_FALSE(victim->SegmentHitTest({}, {0, 120, 0}, point, normal, true)) << "the hole goes right through";

    // The point that weapons aim at has moved from the hole to hull that still exists.
    EXPECT_TRUE(victim->IsInsideHull(victim->GetHull()->GetDamagePoint()));
    Play(5);
    EXPECT_EQ(Run("sorted(set(Effects.calls))"), "['beam', 'hull']");
}

TEST_F(ShipDamage, AShipDiesWithTheLastOfHerHull)
{
    // The sphere is much larger than the ship and leaves no hull at all.
    victim->AddModelDamageVolume({}, 60, 5000);
    victim->DamageRefresh(true);
    Play(2);
    // The script destroys the hull again while the ship is dying, which must not start a second
    // death.
    EXPECT_EQ(Run("Effects.calls"), "['death']");
    EXPECT_EQ(GetHull(), 0);
}

TEST_F(ShipDamage, APieceTakesItsSystemsAlong)
{
    // The order matters, because the second round kills the ship.
    for (const float position : {-7.0f, 7.0f}) { // in the part that stays, and in the one that breaks off
        ShipSubsystem& plant = *victim->GetPowerSubsystem();
        plant.GetProperty()->position = {0, position, 0};
        // The loss of a critical system is what brings the 'death' in the second round.
        plant.GetProperty()->critical = true;
        // Closes the hole of the first round, so that the hull is cut anew with the plant on the
        // other side.
        victim->RemoveVisibleDamage();
        victim->AddModelDamageVolume({0, 4, 0}, 4, 5000);
        victim->DamageRefresh(true);
        EXPECT_EQ(plant.GetCondition(), position < 0 ? 200 : 0);
        EXPECT_EQ(Run("Effects.calls"), position < 0 ? "[]" : "['death']");
    }
}

TEST_F(ShipDamage, ClientShowsOneHullHitAndChangesNothing)
{
    HoldShieldsAt(*victim, 0);
    localMachine.SetMultiplayer(true);
    localMachine.SetIsHost(false);
    // The torpedo needs at most three seconds for the 60 units. With empty shields it meets the
    // hull, where a client plays the effect but leaves the condition as it is.
    ASSERT_TRUE(shooter->GetTorpedoSystem()->GetWeapon(0)->FireDumb(0, false));
    Play(4);
    EXPECT_EQ(Run("Effects.calls"), "['hull']");
    EXPECT_EQ(GetHull(), 1000);
}

TEST_F(ShipDamage, InvincibilityKeepsSubsystemsAboveTheirLimits)
{
    ShipSubsystem &hull = *victim->GetHull(), &plant = *victim->GetPowerSubsystem(), &shields = *victim->GetShields();
    victim->SetInvincible(true);
    shields.SetInvincible(true);
    // The result is the damage that the system could not take. The plant has 200 points and hands
    // back 50 of 250. An invincible system hands back nothing, although it stops at its limit: 1
    // percent for the hull and 51 for the shields. The ship's own flag does not protect the plant.
    EXPECT_EQ(victim->DamageSystem(&hull, 5000), 0);
    EXPECT_EQ(victim->DamageSystem(&shields, 5000), 0);
    EXPECT_EQ(victim->DamageSystem(&plant, 250), 50);
    EXPECT_FLOAT_EQ(hull.GetConditionPercentage(), 0.01f);
    EXPECT_FLOAT_EQ(shields.GetConditionPercentage(), 0.51f);
    EXPECT_EQ(plant.GetCondition(), 0);
    g_kEventManager.DispatchEvent(EventRef(NewEvent(ET_PLANET_COLLISION, nullptr, victim)));
    EXPECT_EQ(Run("Effects.calls"), "[]");

    victim->SetInvincible(false);
    g_kEventManager.DispatchEvent(EventRef(NewEvent(ET_PLANET_COLLISION, nullptr, victim)));
    EXPECT_EQ(Run("Effects.calls"), "['death']") << "the script destroys the hull once more";
}

TEST_F(ShipDamage, SparedHullIsHitOnlyWhenNothingElseIs)
{
    // At the origin the plant takes the 10 points and the hull keeps its 1,000. Three units ahead
    // no other system is near enough, so the hull pays and the plant stays at the 190 of the first
    // round.
    for (const auto& [point, hull] : {std::pair(NiPoint3(), 1000.0f), std::pair(NiPoint3(0, 3, 0), 990.0f)}) {
        float damage = 10;
        victim->DamageSubsystemsInRadius(point, damage, 0.1f, nullptr, false);
        EXPECT_EQ(GetHull(), hull);
        EXPECT_EQ(victim->GetPowerSubsystem()->GetCondition(), 190);
    }
}

TEST_F(ShipDamage, CollisionsCostByTheChangeOfSpeed)
{
    const ShipSubsystem& plant = *victim->GetPowerSubsystem();
    // The force is divided by the mass and by the number of points, so 0.04 at two points costs as
    // much as 0.02 at one. Without points there is no damage. The plant is reached from 1.7 units
    // away, but not from 1.8.
    const struct {
        float speedChange;
        std::size_t points;
        float distance, damage;
        bool reachesPlant;
    } cases[] = {{0.005f, 1, 5, 0.005f, false}, {0.02f, 1, 5, 518, false},    {0.04f, 2, 5, 518, false},
                 {10, 0, 5, 0, false},          {0.02f, 1, 1.8f, 518, false}, {0.02f, 1, 1.7f, 518, true}};
    for (const auto& [speedChange, points, distance, damage, reachesPlant] : cases) {
        // Only the hull is restored for each row. The row that destroys the plant therefore has to
        // be the last.
        victim->GetHull()->SetCondition(1000);
        auto* const event = NewEvent<CollisionEvent>(ET_OBJECT_COLLISION, shooter, victim);
        event->SetCollisionForce(speedChange * victim->GetMass());
        event->SetPoints(std::vector(points, victim->GetWorldLocation() + NiPoint3(0, distance, 0)));
        g_kEventManager.DispatchEvent(EventRef(event));
        EXPECT_NEAR(1000 - GetHull(), damage, 0.001f) << speedChange;
        EXPECT_EQ(plant.GetCondition() == 0, reachesPlant) << distance;
    }
}

TEST_F(ShipDamage, NebulaReachesTheHullOnlyThroughAnEmptyFacing)
{
    Nebula nebula;
    const auto burn = [&] {
        // 320 frames of 1/32 second make ten seconds, in which 2 points a second add up to 20.
        for (int frame = 0; frame < 320; ++frame)
            g_kEventManager.DispatchEvent(EventRef(NewEvent(ET_ENVIRONMENT_DAMAGE, &nebula, victim)));
    };
    // Nothing is played here, so the step that the damage is measured by has to be set by hand.
    gameClock.gameStep = TICK;
    burn();
    EXPECT_EQ(victim->GetShields()->GetCurShields(ShieldClass::TOP_SHIELDS), 980);
    EXPECT_EQ(GetHull(), 1000);
    // One empty facing is enough for the hull to lose its 20 points too, while the top facing goes
    // on paying its own.
    victim->GetShields()->SetCurShields(ShieldClass::LEFT_SHIELDS, 0);
    burn();
    EXPECT_EQ(victim->GetShields()->GetCurShields(ShieldClass::TOP_SHIELDS), 960);
    EXPECT_EQ(GetHull(), 980);
}

TEST_F(ShipDamage, BlastPassesWhatTheFacingsCannotTake)
{
    victim->GetShields()->SetCurShields(ShieldClass::LEFT_SHIELDS, 40);
    // Each facing is charged 100 of the 600 points. The left one has only 40, and the missing 60
    // go to the hull.
    victim->TakeSplash({0, 9, 0}, 600, 1, shooter);
    EXPECT_EQ(victim->GetShields()->GetCurShields(ShieldClass::TOP_SHIELDS), 900);
    EXPECT_EQ(GetHull(), 940);
}

} // namespace
