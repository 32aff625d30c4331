/*
 * Checks how shields pick a facing, take and share out points, and exchange their state over the
 * network. The fixture sets the maximum and the points of all facings together and reads the
 * points back rounded, so a case is one row of arrays. Facings are chosen from a direction alone
 * or from a segment that meets the ellipsoid around the hull, and the second way needs a real
 * model and an up-to-date world transform.
 */
#include "tests/ships/FleetProgram.h"

#include "ships/ShieldSpace.h"
#include "ships/subsystems/ShieldClass.h"
#include "tests/world/RoundHullModel.h"

namespace {

using Facings = std::array<float, ShieldClass::NUM_SHIELDS>;

class Shields : public FleetProgram {
protected:
    // An array given with fewer values is filled up with zeros, so {0, 60} means 60 points on
    // facing 1 and none elsewhere. Each maximum is set before its points, so that the limit of the
    // previous case is no longer in force.
    void Set(const Facings& maxima, const Facings& points)
    {
        for (std::int32_t facing = 0; facing < ShieldClass::NUM_SHIELDS; ++facing) {
            ratings.SetMaxShields(facing, maxima[facing]);
            shields.SetCurShields(facing, points[facing]);
        }
    }
    Facings Points() const
    {
        Facings points;
        // Rounding to hundredths lets whole arrays be compared with == in spite of small float
        // errors.
        for (std::int32_t facing = 0; facing < ShieldClass::NUM_SHIELDS; ++facing)
            points[facing] = std::round(shields.GetCurShields(facing) * 100) / 100;
        return points;
    }

    static constexpr Facings HUNDREDS{100, 100, 100, 100, 100, 100};
    ShipClass& ship = AddShip("Ship");
    ShieldClass& shields = *ship.GetShields();
    ShieldProperty& ratings = *shields.GetProperty();
};

TEST_F(Shields, TheLargestComponentNamesTheFacing)
{
    // The ties fix the precedence: front beats right, top beats right, right beats rear, rear
    // beats bottom and bottom beats left. A zero direction counts as front.
    const std::pair<NiPoint3, std::int32_t> cases[] = {
        {{0, 0, 0}, ShieldClass::FRONT_SHIELDS},    {{1, 1, 0}, ShieldClass::FRONT_SHIELDS},
        {{1, 0, 1}, ShieldClass::TOP_SHIELDS},      {{1, -1, 0}, ShieldClass::RIGHT_SHIELDS},
        {{0, -1, -1}, ShieldClass::REAR_SHIELDS},   {{-1, 0, -1}, ShieldClass::BOTTOM_SHIELDS},
        {{-1, 0.5f, 0}, ShieldClass::LEFT_SHIELDS},
    };
    for (const auto& [direction, facing] : cases)
        EXPECT_EQ(ShieldClass::GetShieldForDirection(direction), facing) << direction.x << direction.y << direction.z;
}

// The hull lies 40 ahead of the ship's origin, and the ship points along the world's x axis.
TEST_F(Shields, SegmentsMeetTheEllipsoidAroundTheHull)
{
    const NiPointer<NiTriShape> hull = MakeRoundHull(8, 8);
    hull->SetTranslation({0, 40, 0});
    const NiPointer<RKAnimNode> model = new RKAnimNode;
    model->AttachChild(hull);
    g_kModelManager.AddModel(model, "Egg");
    DefineHullModel("Egg");
    ship.SetupModel("Egg");
    ship.SetTranslateXYZ(0, 0, 100);
    ship.AlignToVectors({1, 0, 0}, {0, 0, 1});
    ship.UpdateNodeOnly();

    // The ship stands at (0, 0, 100) facing x, so 40 ahead is (40, 0, 100). With z up, its left is
    // the world's +y.
    const NiPoint3 center{40, 0, 100};
    // Both ends are offsets from the center. The surface lies 17.32 ahead of it, so a segment that
    // stops at 18 falls just short, and one that passes 40 behind misses.
    const struct {
        NiPoint3 from, to;
        std::int32_t facing;
    } cases[] = {
        {{90, 0, 0}, {}, ShieldClass::FRONT_SHIELDS},
        {{-90, 0, 0}, {90, 0, 0}, ShieldClass::REAR_SHIELDS},
        {{0, 90, 0}, {}, ShieldClass::LEFT_SHIELDS},
        {{5, 0, -90}, {5, 0, 0}, ShieldClass::BOTTOM_SHIELDS},
        {{}, {0, -90, 0}, ShieldClass::RIGHT_SHIELDS}, // from inside
        {{90, 0, 0}, {18, 0, 0}, ShieldClass::NO_SHIELD},
        {{-40, 0, 90}, {-40, 0, -90}, ShieldClass::NO_SHIELD}, // through the origin
    };
    for (const auto& [from, to, facing] : cases)
        EXPECT_EQ(shields.GetShieldForSegment(center + from, center + to), facing)
            << from.x << ' ' << from.y << ' ' << from.z;
    EXPECT_LT((ShieldSpace(ship).ToWorld({0, 1, 0}) - center - NiPoint3(17.32f, 0, 0)).Length(), 0.01f);

    // The ship goes before the models it uses. The managers are global, so the model is taken out
    // again here.
    delete &ship;
    g_kLODModelManager.ForgetAll();
    g_kModelManager.FreeAllModels();
}

TEST_F(Shields, BoostingReturnsThePowerThatWasNotNeeded)
{
    // A facing has a sixth of the normal power. With 60 that is 10 power for 10 points, so going
    // from 98 to 100 costs 2 of 5 and leaves 3; with 30 it costs 1 and leaves 4. No normal power
    // returns everything, while no charge rate uses the power up without gain.
    const struct {
        float normalPower, chargePerSecond, before, power, after, leftOver;
    } cases[] = {
        {60, 10, 50, 5, 55, 0}, {60, 10, 98, 5, 100, 3}, {30, 10, 98, 5, 100, 4},
        {0, 10, 50, 5, 50, 5},  {60, 0, 50, 5, 50, 0},   {60, 10, 2, -5, 0, 0},
    };
    for (const auto& [normalPower, chargePerSecond, before, power, after, leftOver] : cases) {
        Set(HUNDREDS, {before});
        ratings.normalPowerPerSecond = normalPower;
        ratings.SetShieldChargePerSecond(0, chargePerSecond);
        EXPECT_FLOAT_EQ(shields.BoostShield(0, power), leftOver);
        EXPECT_FLOAT_EQ(shields.GetCurShields(0), after);
    }
}

TEST_F(Shields, RedistributingFillsAllFacingsToOneLevel)
{
    // What a full facing can't hold goes to the others. In the second case 60 points would be 10
    // each, but the first facing stops at 5, and the remaining 55 give the other five 11 each. A
    // facing with maximum 0 stays at 0.
    const struct {
        Facings maxima, before, after;
    } cases[] = {
        {HUNDREDS, HUNDREDS, HUNDREDS},
        {{5, 100, 100, 100, 100, 100}, {0, 60}, {5, 11, 11, 11, 11, 11}},
        {{12, 5, 100, 100, 100, 100}, {0, 0, 60}, {11, 5, 11, 11, 11, 11}},
        {{100, 0, 0, 0, 0, 10}, {70}, {60, 0, 0, 0, 0, 10}},
    };
    for (const auto& [maxima, before, after] : cases) {
        Set(maxima, before);
        shields.RedistributeShields();
        EXPECT_EQ(Points(), after);
    }
}

TEST_F(Shields, PercentagesAreSampledAtEverySecondUpdate)
{
    Set(HUNDREDS, {100, 100, 100, 25, 100, 100});
    EXPECT_FLOAT_EQ(shields.GetShieldPercentage(), 0.25f);
    shields.Update(0.33f);
    EXPECT_EQ(shields.GetSingleShieldPercentage(3), 1);
    shields.Update(0.33f);
    // The second update samples before it charges: 25 + 0.85 * 0.33 = 25.2805 points, or about
    // 0.2528. The watcher after the last facing holds the lowest facing's share.
    const float charged = (25 + 0.85f * 0.33f) / 100; // The power of the first update only.
    EXPECT_FLOAT_EQ(shields.GetSingleShieldPercentage(3), charged);
    EXPECT_FLOAT_EQ(shields.GetShieldWatcher(ShieldClass::NUM_SHIELDS)->GetWatchedVariable(), charged);

    shields.SetCondition(0);
    shields.Update(0.33f);
    EXPECT_EQ(shields.GetCurShields(0), 100) << "the last step left no remainder";
    shields.Update(0.33f);
    EXPECT_EQ(Points(), Facings{});
}

TEST_F(Shields, ALateStateMessageIsReadToItsEndButNotApplied)
{
    Set(HUNDREDS, {0, 20, 40, 60, 80, 100});
    Buffer message;
    const std::int32_t length = shields.WriteNetStateTimed(message.stream, false);
    // Time 2 must come first, because it makes the message with time 1 late. The late one still
    // returns the full length, so that whatever follows it in a stream is read from the right
    // place.
    for (const auto& [time, expected] : {std::pair{2.f, Facings{0, 20, 40, 60, 80, 100}}, {1.f, HUNDREDS}}) {
        // Full shields before each read show whether the message was applied.
        Set(HUNDREDS, HUNDREDS);
        EXPECT_EQ(shields.ReadNetStateTimed(message.Rewind(), time), length);
        EXPECT_EQ(Points(), expected);
    }
}

} // namespace
