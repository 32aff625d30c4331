/*
 * Checks how a ship turns, accelerates and warps, from the bare arithmetic of a turn plan up to
 * orders given to a flying ship. The plan tests need no ship, while the others build one, give it
 * an order, let time pass with `Fly` and then compare its motion with the order. Several tests
 * take away something the order depends on, such as power, engines or the destination, and check
 * that the ship still ends in a defined state.
 */
#include "framework/math/Turn.h"
#include "ships/TurnPlan.h"
#include "tests/ships/ShipProgram.h"

#include <cmath>
#include <numbers>
#include <utility>

namespace {

using Helm = ShipProgram;
constexpr float QUARTER = std::numbers::pi_v<float> / 2, TENTH_OF_A_DEGREE = QUARTER / 900;
constexpr NiPoint3 FORWARD = NiPoint3::UNIT_Y;

TEST(TurnPlans, AreAsQuickAsTheLimitAllows)
{
    // An acceleration that falls evenly from a to -a over T seconds turns a resting ship by a * T
    // * T / 6. With a limit of 6 and 5 s that is exactly 25, the third case. The quarter turn
    // needs at least sqrt(6 * 1.5708 / 0.12) = 8.86 s, and the expected 8.90625 is slightly more.
    // A plan lasts 30 s at most in these cases, even if the limit is too low to finish the turn.
    const struct {
        const char* name;
        NiPoint3 rotation, angularVelocity;
        float limit, duration;
    } cases[] = {
        {"nothing to do", {}, {}, 0.12f, 0.0390625f},
        {"a quarter turn from rest", {0, 0, QUARTER}, {}, 0.12f, 8.90625f},
        {"exactly at the limit", {25, 0, 0}, {}, 6, 5},
        {"only braking, which overshoots and returns", {}, {0, 0.3f, 0}, 0.125f, 9.6386719f},
        {"too weak for 30 s", {0, 0, 3}, {}, 0.001f, 30},
        {"no power", {0, 0, 1}, {0.1f, 0, 0}, 0, 30},
    };
    for (const auto& [name, rotation, angularVelocity, limit, duration] : cases) {
        const TurnPlan plan = TurnPlan::Make(rotation, angularVelocity, limit);
        EXPECT_FLOAT_EQ(plan.duration, duration) << name;
        // The factor leaves room for rounding. At a limit of 0 it leaves none, so both
        // accelerations must be exactly zero.
        EXPECT_LE(std::max(plan.startAcceleration.Length(), plan.endAcceleration.Length()), limit * 1.0001f) << name;
    }
}

TEST_F(Helm, PlannedTurnsArriveAndStop)
{
    const struct {
        const char* name;
        float roll;
        NiPoint3 keys; // A steady turn that is under way, as a fraction in the ship's axes.
        NiPoint3 forward, up;
    } cases[] = {
        {"to port", 0, {}, {-1, 0, 0}, {}},
        {"astern", 0, {}, {0, -1, 0}, {}},
        {"onto its side", 0, {}, {0, 0, 1}, {1, 0, 0}},
        {"rolled, and turning by the keys", QUARTER, {1, 0, 0}, {1, 0, 0}, {}},
    };
    // A zero `up` leaves the roll open, and its check passes only because the angle to a zero
    // vector counts as none.
    for (const auto& [name, roll, keys, forward, up] : cases) {
        const auto ship = TestShips::Make();
        ship->SetMatrixRotation(Turn::ToMatrix(FORWARD * roll));
        ship->SetTargetAngularVelocityFraction(keys);
        Fly(*ship, 3);
        // The order returns how long the turn will take. The extra second shows that the ship
        // stays on its heading after arriving.
        Fly(*ship, ship->TurnTowardOrientation(forward, up) + 1);
        EXPECT_LT(ship->GetWorldForward().AngleTo(forward), TENTH_OF_A_DEGREE) << name;
        EXPECT_LT(ship->GetWorldUp().AngleTo(up), TENTH_OF_A_DEGREE) << name;
        EXPECT_LT(ship->GetAngularVelocity().Length(), 1e-4f) << name;
    }
}

TEST_F(Helm, OrdersStayWithinTheEnginesLimits)
{
    const auto ship = TestShips::Make();
    // An impulse of -3 is cut to -1. The two orders with NAN, one in the speed and one in the
    // direction, must then leave that value alone.
    ship->SetImpulse(-3, FORWARD, Spin::MODEL_SPACE);
    ship->SetSpeed(NAN, FORWARD, Spin::MODEL_SPACE);
    ship->SetImpulse(1, {NAN, 0, 0}, Spin::MODEL_SPACE);
    EXPECT_EQ(ship->GetImpulse(), -1);

    ship->SetAccelerationXYZ(30, 0, 40); // Replaces the impulse order, and knows no top speed.
    Fly(*ship, 10 + TICK);
    // The order has a length of 50, but the engines give 2 a second. After 10 s the speed is 20,
    // still split 3 to 4 between x and z.
    EXPECT_LT((ship->GetVelocity() - NiPoint3(12, 0, 16)).Length(), 0.01f);

    ship->GetImpulseEngineSubsystem()->TurnOff();
    Fly(*ship, 10);
    EXPECT_NEAR(ship->GetVelocity().Length(), 19, 0.01f) << "it coasts";
}

TEST_F(Helm, AnOrderToTurnThatComesWhileSheHasNoPowerIsKept)
{
    const auto ship = TestShips::Make();
    PowerSubsystem& plant = *ship->GetPowerSubsystem();
    const float output = std::exchange(plant.GetProperty()->powerOutput, 0.0f);
    plant.SetMainBatteryPower(0);
    plant.SetBackupBatteryPower(0);
    // Power already set aside for use has to run out too, and the assertion makes sure that it
    // has.
    Fly(*ship, 3);
    ASSERT_EQ(ship->GetImpulseEngineSubsystem()->GetCurMaxAngularVelocity(), 0);
    ship->SetTargetAngularVelocityFraction({0, 0, 0.5f});
    // The order is kept as a fraction. Multiplied by the present maximum of 0 it would be lost,
    // and the ship would not turn when power returns.
    EXPECT_EQ(ship->GetTargetAngularVelocityRK(), NiPoint3(0, 0, 0.5f));

    plant.GetProperty()->powerOutput = output;
    Fly(*ship, 20);
    EXPECT_NEAR(ship->GetAngularVelocity().z, 0.5f * ship->GetImpulseEngineSubsystem()->GetMaxAngularVelocity(), 1e-3f);
}

TEST_F(Helm, AShipWithoutEnginesIgnoresOrders)
{
    const auto ship = TestShips::MakeEmpty();
    ObjectClass destination;
    destination.SetTranslateXYZ(0, 600, 0);
    destination.UpdateNodeOnly();
    ship->SetImpulse(1, FORWARD, Spin::MODEL_SPACE);
    EXPECT_EQ(ship->TurnTowardDirection({1, 0, 0}), 0);
    EXPECT_FALSE(ship->InSystemWarp(&destination, 0));
    Fly(*ship, 1);
    EXPECT_EQ(ship->GetWorldLocation(), NiPoint3::ZERO);
}

TEST_F(Helm, AnInSystemWarpEndsWhenItsDestinationDies)
{
    const auto ship = TestShips::Make();
    // Held by pointer so that it can be destroyed in the middle of the warp. One tick must be
    // enough for the ship to notice and drop back to 8 or less.
    auto destination = std::make_unique<ObjectClass>();
    destination->SetTranslateXYZ(0, 600, 0);
    destination->UpdateNodeOnly();
    EXPECT_TRUE(ship->InSystemWarp(destination.get(), 0));
    Fly(*ship, 1);
    EXPECT_TRUE(ship->IsDoingInSystemWarp());
    destination.reset();
    Fly(*ship, TICK);
    EXPECT_FALSE(ship->IsDoingInSystemWarp());
    EXPECT_LE(ship->GetVelocity().Length(), 8);
}

} // namespace
