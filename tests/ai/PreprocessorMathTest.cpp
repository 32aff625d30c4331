/*
 * Checks the arithmetic behind avoiding obstacles and sharing power, with plain numbers and
 * without a running game. The first tests describe a ship and other bodies by position, velocity,
 * acceleration and radius, ask which bodies are obstacles and look at the course and impulse
 * proposed. The last two compute a power budget and then allocate it to consumers, an order that
 * matters because the budget is the input of the allocation.
 */
#include "ai/preprocessors/EscapeCourse.h"
#include "ai/preprocessors/PowerShares.h"

#include <gtest/gtest.h>

namespace {

using Body = EscapeCourse::Body;

constexpr NiPoint3 AHEAD = NiPoint3::UNIT_Y;

// The ship has radius 10, sits at the origin and flies along the direction it faces.
EscapeCourse ShipAtSpeed(float speed, float acceleration = 0)
{
    return EscapeCourse({{}, AHEAD * speed, AHEAD * acceleration, 10}, AHEAD);
}

TEST(EscapeCourse, ObstaclesAreNearNowOrWithinTenSeconds)
{
    // The bodies lie half a unit inside the limit, and toSafety moves them half a unit outside. At
    // rest the limit is 2.5 * 10 + 20 = 45. A planet adds 125 to its radius, giving 25 + 1000 +
    // 125 = 1150. At speed 10 the ship covers 100 in ten seconds, so the limit ahead is 100 + 40 +
    // 20 = 160. Accelerating by 2 adds another 100, hence 200 + 40 + 1 = 241. The last body passes
    // at 25.5 after 2.75 seconds, just within 25 + 1.
    const struct {
        const char* what;
        EscapeCourse ship;
        Body other;
        NiPoint3 toSafety; // a short move that puts the body just out of the way
    } cases[] = {
        {"at rest, 2.5 radii", ShipAtSpeed(0), {{44.5f, 0, 0}, {}, {}, 20}, {1, 0, 0}},
        {"slow, 3.25 radii", ShipAtSpeed(1.05f), {{52, 0, 0}, {}, {}, 20}, {1, 0, 0}},
        {"fast, 4 radii", ShipAtSpeed(5), {{59.5f, 0, 0}, {}, {}, 20}, {1, 0, 0}},
        {"a station counts a quarter more", ShipAtSpeed(0), {{149.5f, 0, 0}, {}, {}, 100}, {1, 0, 0}},
        {"a planet counts 125 more", ShipAtSpeed(0), {{1149.5f, 0, 0}, {}, {}, 1000}, {1, 0, 0}},
        {"reached in ten seconds", ShipAtSpeed(10), {{0, 159.5f, 0}, {}, {}, 20}, {0, 1, 0}},
        {"a planet reached in ten seconds", ShipAtSpeed(10), {{0, 1264.5f, 0}, {}, {}, 1000}, {0, 1, 0}},
        {"reached by accelerating", ShipAtSpeed(10, 2), {{0, 240.5f, 0}, {}, {}, 1}, {0, 1, 0}},
        {"passes between two steps", ShipAtSpeed(0), {{-1100, 25.5f, 0}, {400, 0, 0}, {}, 1}, {0, 1, 0}},
    };
    for (const auto& c : cases) {
        Body safe = c.other;
        safe.position += c.toSafety;
        EXPECT_TRUE(c.ship.IsObstacle(c.other)) << c.what;
        EXPECT_FALSE(c.ship.IsObstacle(safe)) << c.what;
    }
    // The gap of 60 exceeds the limit of 40 + 5, and equal velocities keep it from shrinking.
    EXPECT_FALSE(ShipAtSpeed(10).IsObstacle({{0, 60, 0}, {0, 10, 0}, {}, 5})) << "flying in formation";
}

TEST(EscapeCourse, ShipStopsAndTurnsAwayOrDodges)
{
    const Body rockAhead[] = {{{0, 80, 0}, {}, {}, 20}};
    EXPECT_EQ(ShipAtSpeed(5).ComputeAvoidance(rockAhead).impulse, 0);
    EXPECT_EQ(ShipAtSpeed(5).ComputeAvoidance(rockAhead).direction, -AHEAD);

    const Body rockAbeam[] = {{{50, 0, 0}, {}, {}, 20}};
    EXPECT_EQ(ShipAtSpeed(5).ComputeAvoidance(rockAbeam).impulse, 1);
    EXPECT_LT(ShipAtSpeed(5).ComputeAvoidance(rockAbeam).direction.x, -0.7f);

    // Backing away from an oncoming ship would keep it on its path, so the ship moves sideways.
    const Body oncoming[] = {{{5, 150, 0}, {0, -10, 0}, {}, 10}};
    const NiPoint3 dodge = ShipAtSpeed(5).ComputeAvoidance(oncoming).direction;
    // No part of the dodge may lie along the ship's own course, and it may not lead towards the
    // side from which the other ship comes.
    EXPECT_EQ(dodge.y, 0);
    EXPECT_LE(dodge.x, 0);

    // Two ships that fly at each other part.
    const Body first{{16, -25, 40}, {4, 1.4f, 2}, {}, 1}, second{{67, -6, 44}, {-5, -2.4f, 1}, {}, 1};
    const NiPoint3 firstWay = EscapeCourse(first, first.velocity.Unitized()).ComputeAvoidance({{second}}).direction;
    // Each ship decides without knowing the other's choice, so a negative dot product shows that
    // they do not turn the same way.
    EXPECT_LT(firstWay.Dot(EscapeCourse(second, second.velocity.Unitized()).ComputeAvoidance({{first}}).direction), 0);

    // Another side that is as good is no reason to change its mind, but an obstacle in the way is one.
    const Body oneAhead[] = {{{0, 80, 0}, {1, 0, 0}, {}, 20}}, twoAhead[] = {oneAhead[0], {{0, 0, -60}, {}, {}, 20}};
    // The second argument is the direction chosen before. Up and down are equally good here, so
    // the answer has to stay with it.
    for (const NiPoint3& side : {NiPoint3::UNIT_Z, -NiPoint3::UNIT_Z})
        EXPECT_EQ(ShipAtSpeed(5).ComputeAvoidance(oneAhead, side).direction, side);
    EXPECT_NE(ShipAtSpeed(5).ComputeAvoidance(twoAhead, -NiPoint3::UNIT_Z).direction, -NiPoint3::UNIT_Z);

    // Both centres coincide, so there is no direction away from the body, and the result must
    // still have length 1.
    const Body coincident[] = {{{}, {}, {}, 20}};
    EXPECT_NEAR(ShipAtSpeed(5).ComputeAvoidance(coincident).direction.Length(), 1, 1e-5);
}

TEST(PowerShares, SharesFollowTheMainBattery)
{
    // The percentage is budget * weight / sum of weights / demand, capped at 1.25. The weights add
    // up to 3.3, so a budget of 100 gives the engines 100 / 3.3 / 40 = 0.758. The beams would get
    // 1.515 and are capped, and the excess is not passed on to the others.
    const struct {
        float battery;
        bool conserve;
        float engines, beams, warp;
    } cases[] = {
        {1000, false, 1.25f, 1.25f, 1.25f},
        {900, false, 0.815f, 1.25f, 0.163f},
        {0, false, 0.076f, 0.152f, 0.015f},
        {1000, true, 0.758f, 1.25f, 0.152f},
    };
    for (const auto& c : cases) {
        PowerShares::Consumer consumers[] = {{1, 40}, {1, 40}, {0.25f, 10}, {1, 20}, {0.05f, 10}};
        PowerShares::Allocate(PowerShares::ComputeBudget({100, c.battery, 1000, 150, 500, 30}, c.conserve), consumers);
        const float expected[] = {c.engines, c.engines, c.engines, c.beams, c.warp};
        for (std::size_t i = 0; i < std::size(consumers); ++i)
            EXPECT_NEAR(consumers[i].percentage, expected[i], 0.001) << "battery " << c.battery << ", consumer " << i;
    }
}

TEST(PowerShares, ConsumerThatIsOffGetsNothingButKeepsItsShare)
{
    // The consumer without demand still counts in the sum of weights, so the other gets 100 / 2 /
    // 100 = 0.5.
    PowerShares::Consumer consumers[] = {{1, 0}, {1, 100}};
    PowerShares::Allocate(100, consumers);
    EXPECT_EQ(consumers[0].percentage, 0);
    EXPECT_EQ(consumers[1].percentage, 0.5f);
    EXPECT_EQ(PowerShares::ComputeBudget({100, 0, 0, 150, 20, 30}, false), 20) << "without a main battery";
}

} // namespace
