/*
 * Checks the motion of bodies: turns that end at a goal, the speed of points on a hull, prediction
 * against small steps, and impulses. Most tests step a bare motion state or a physics object
 * through time and compare the result with a formula. Random starting positions widen the cover,
 * with the loop index choosing the variant in the first test.
 */
#include "framework/math/Turn.h"
#include "platform/Random.h"
#include "world/objects/PhysicsObjectClass.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

float Between(float low, float high)
{
    return low + (high - low) * static_cast<float>(Random::Draw()) / static_cast<float>(Random::LARGEST);
}
NiPoint3 AnyVector(float size) { return {Between(-size, size), Between(-size, size), Between(-size, size)}; }
// The angle stays just below a half turn, and the axis is made a unit vector.
NiMatrix3 AnyRotation() { return NiMatrix3::Rotation(Between(0, 3), AnyVector(1).Unitized()); }

constexpr NiPoint3 FORWARD = NiPoint3::UNIT_Y, UP = NiPoint3::UNIT_Z;

// Whatever it hangs under, with and without a wish for the top: the nose arrives where it was sent, and stays.
TEST(Motion, TurnVectorsLeadToTheirGoal)
{
    for (int i = 0; i < 200; ++i) {
        MotionState motion;
        // The index picks the variants: odd runs hang under a turned parent, and the first two of
        // every four also give a goal for the top, so the four combinations all occur.
        motion.parentRotation = i % 2 ? AnyRotation() : NiMatrix3::Identity();
        motion.rotation = AnyRotation();
        const NiMatrix3 start = motion.parentRotation * motion.rotation, goal = AnyRotation();
        const bool withUp = i % 4 < 2;
        const NiPoint3 turn = withUp ? Turn::Between(start * FORWARD, start * UP, goal * FORWARD, goal * UP)
                                     : Turn::Between(start * FORWARD, goal * FORWARD, start * UP);
        motion.spin.directionType = Spin::WORLD_SPACE;
        // The acceleration runs in a straight line from 6/16 to -6/16 of the turn over T = 4
        // seconds. With 6 / T² as the factor, the speed is back at zero at the end, and the angle
        // is 6 * (1/2 - 1/3) = 1 times the turn.
        motion.spin.acceleration = turn * (6.0f / 16);
        motion.spin.target = turn * (-6.0f / 16);
        motion.spin.rampTime = 4;
        // 128 steps of 1/32 second make exactly the 4 seconds of the ramp.
        for (int step = 0; step < 128; ++step)
            motion.Step(1.0f / 32);
        const NiMatrix3 end = motion.parentRotation * motion.rotation;
        EXPECT_LT((end * FORWARD - goal * FORWARD).Length(), 0.001f) << i;
        // Without a wish for the top, only the nose has a set goal, so the roll is not checked.
        if (withUp) {
            EXPECT_LT((end * UP - goal * UP).Length(), 0.001f) << i;
        }
        EXPECT_LT(motion.spin.speed, 0.001f) << i;
        // The ramp must clear the acceleration when it ends; left at its target, it would turn the
        // nose away again.
        EXPECT_EQ(motion.spin.acceleration, NiPoint3::ZERO);
    }
}

TEST(Motion, PointsOfAHullMoveAsTheFormulaSays)
{
    for (int i = 0; i < 100; ++i) {
        constexpr float dt = 0.001f;
        const NiPoint3 point = AnyVector(10);
        MotionState motion;
        motion.rotation = AnyRotation();
        motion.velocity = AnyVector(5);
        motion.spin.directionType = Spin::WORLD_SPACE;
        motion.spin.SetVelocity(AnyVector(1));
        // The body starts at the origin, so this is also where the point is before the step. The
        // difference quotient below is its mean speed.
        const NiPoint3 lever = motion.rotation * point;
        const NiPoint3 expected = Turn::VelocityAt(lever, motion.velocity, motion.spin.GetVelocity());
        motion.Step(dt);
        // The tolerance leaves room for the curve of the path within a step: a spin of at most
        // 1.73 and a lever of at most 17.3 give about 3 * 17.3 * 0.001 / 2 = 0.026.
        EXPECT_LT(((motion.translation + motion.rotation * point - lever) / dt - expected).Length(), 0.05f);
    }
}

// A long look ahead ends where small steps end, and hours of turning stretch nothing.
TEST(Motion, PredictionMatchesAndRotationsStayOrthogonal)
{
    PhysicsObjectClass ship;
    ship.Update(0);
    ship.SetAngularVelocity({0, 0, 1}, Spin::MODEL_SPACE);
    ship.SetAngularAccelerationLinear({0, 0, -1}, {0, 0, -1}, 1); // stops within a second
    // Asked before the ship moves. The look ahead of 3 seconds goes past the stop after 1 second,
    // so it must not let the braking run on into a backward spin.
    const NiMatrix3 predicted = ship.GetPredictedRotation(3);
    for (int i = 1; i <= 96; ++i)
        ship.Update(static_cast<float>(i) / 32);
    EXPECT_LT((predicted * FORWARD - ship.GetRotation() * FORWARD).Length(), 0.001f);
    EXPECT_LT(ship.GetAngularVelocity().Length(), 0.001f);

    MotionState motion;
    motion.acceleration = {2, 0, 0};
    motion.Step(3);
    EXPECT_EQ(motion.translation, NiPoint3(9, 0, 0)); // half the acceleration times the time squared

    motion = {};
    motion.spin.SetVelocity({0.3f, 0.4f, 0.5f});
    // A million steps of 1/32 second are more than eight hours. Rounding errors in the matrix
    // products would add up to a visible stretch unless they are corrected along the way.
    for (int i = 0; i < 1000000; ++i)
        motion.Step(1.0f / 32);
    EXPECT_NEAR(motion.rotation.Determinant(), 1, 1e-5f);
}

// A push at the bow from port turns the nose to starboard, wherever in the set the ship is.
TEST(Motion, ImpulsesActWhereTheyStrike)
{
    for (const float away : {0.0f, 1000.0f}) {
        PhysicsObjectClass ship;
        ship.SetTranslateXYZ(away, away, 0);
        ship.UpdateNodeOnly();
        ship.SetMass(2);
        ship.SetRotationalInertia(10);
        // Struck at its centre, the ship gets 2 / 2 = 1 of speed and no spin.
        ship.ApplyForce({{away, away, 0}, {2, 0, 0}, {}});
        EXPECT_EQ(ship.GetVelocity(), NiPoint3(1, 0, 0));
        EXPECT_EQ(ship.GetAngularVelocity(), NiPoint3::ZERO);
        // The lever of 5 gives 5 * 2 / 10 = 1 of spin. The result must be the same far from the
        // origin, so the lever is measured from the ship and not from the world's centre.
        ship.ApplyForce({{away, away + 5, 0}, {2, 0, 0}, {}});
        EXPECT_NEAR(ship.GetAngularVelocity().z, 1, 1e-5f);
        // Mass and inertia are divisors, so zero must not lead to infinite or undefined speeds.
        ship.SetMass(0);
        ship.SetRotationalInertia(0);
        ship.ApplyForce({{away, away + 5, 0}, {2, 0, 0}, {}});
        EXPECT_TRUE(ship.GetVelocity().IsFinite() && ship.GetAngularVelocity().IsFinite());
    }
}

} // namespace
