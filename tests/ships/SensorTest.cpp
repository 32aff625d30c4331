/*
 * Builds ships in a set and checks what their sensors report as near, far, visible or known. The
 * range test moves a second ship, refreshes its world position and then queries the sensors, and
 * the probe test has a distant ship see on the first one's behalf. The last test writes a
 * tracker's record by hand, value by value, to load IDs that no object answers to.
 */
#include "tests/ships/FleetProgram.h"

#include "framework/events/RKTimerManager.h"
#include "ships/subsystems/PlayerSensorTracker.h"

// The sensors of ships that no player flies. The scenario "sensors" covers the player's.

namespace {

// Everything beyond y = 1500 lies in it.
class Fog : public ObjectClass {
    RK_CLASS(Fog, ObjectClass, CT_NEBULA, ClassFlags{KEPT_IN_CLASS_LISTS})
    bool IsObjectInNebula(const ObjectClass* other) const override { return other->GetWorldLocation().y > 1500; }
};

class Sensors : public FleetProgram {
protected:
    ShipClass& ship = AddShip("Ship");
    SensorSubsystem& sensors = *ship.GetSensorSubsystem();
};

TEST_F(Sensors, RangeFollowsPowerAndConditionAndNebulaeDefeatABoost)
{
    set.AddObjectToSet(new Fog, "Fog");
    ShipClass& other = AddShip("Other");
    // The range is 1000 times power times condition: 0.5 * 0.8 gives 400, so 399 is still far and
    // 401 is out. Near ends at about half the full range. At 1.25 power, 1400 is visible without
    // being far, but 1600 lies in the fog and is not.
    const struct {
        float power, condition, distance;
        bool near, far, visible;
    } cases[] = {
        {1, 1, 499, true, true, true},        {1, 1, 999, false, true, true},         {1, 1, 1001, false, false, false},
        {0.5f, 0.8f, 399, false, true, true}, {0.5f, 0.8f, 401, false, false, false}, {1, 0.4f, 1, false, false, false},
        {1.25f, 1, 1400, false, false, true}, {1.25f, 1, 1600, false, false, false},  {2, 1, 1600, false, true, true},
    };
    for (const auto& [power, condition, distance, near, far, visible] : cases) {
        sensors.SetPowerPercentageWanted(power);
        sensors.SetConditionPercentage(condition);
        sensors.Update(0.33f);
        other.SetTranslateXYZ(0, distance, 0);
        // The fog test reads the world location, which follows the new translation after this
        // call.
        other.UpdateNodeOnly();
        EXPECT_EQ(
            std::tuple(sensors.IsObjectNear(&other), sensors.IsObjectFar(&other), sensors.IsObjectVisible(&other)),
            std::tuple(near, far, visible))
            << "at " << distance;
    }
}

TEST_F(Sensors, ProbesLendTheirSensorsEvenWhenTheyListEachOther)
{
    ShipClass &probe = AddShip("Probe", 3000), &seen = AddShip("Seen", 3400), &unseen = AddShip("Unseen", 9000);
    sensors.AddProbe(probe.GetObjID());
    sensors.AddProbe(ship.GetObjID());
    // The two ships now list each other, and the first also lists itself, so a search through
    // probes must not run in circles. Seen is 400 from the probe but 3400 from the ship.
    probe.GetSensorSubsystem()->AddProbe(ship.GetObjID());
    EXPECT_TRUE(sensors.IsObjectNear(&seen) && sensors.IsObjectVisible(&seen));
    EXPECT_FALSE(sensors.IsObjectFar(&unseen) || sensors.IsObjectVisible(&unseen));
    delete &probe;
    EXPECT_FALSE(sensors.IsObjectVisible(&seen));
}

TEST_F(Sensors, AShipWithoutThemHasNothingToIdentify)
{
    EXPECT_FALSE(ship.IsObjectKnown(AddShip("Other"))); // has no player
    EXPECT_TRUE(TestShips::Make()->IsObjectKnown(ship));
}

TEST_F(Sensors, ATrackerRecordThatNamesDeadObjectsLoadsWithoutThem)
{
    constexpr std::int32_t DEAD = 99999;
    const std::int32_t timer =
        g_kTimerManager.SendAt(4, NewEvent(ET_SENSORS_SHIP_IDENTIFIED, nullptr, nullptr))->GetObjID();
    Buffer record;
    record.stream.WriteID(DEAD + 1); // the sensors
    record.stream.WriteBool(true);
    record.stream.WriteID(timer);
    record.stream.WriteID(DEAD);
    record.stream.WriteBool(false);
    // Each list starts with its length: two known (DEAD and the ship), one far (0), one near
    // (DEAD).
    for (const std::int32_t value : {2, DEAD, ship.GetObjID(), 1, 0, 1, DEAD}) // the known, far and near lists
        record.stream.WriteInt(value);
    record.stream.WriteBool(false);

    PlayerSensorTracker tracker;
    ASSERT_TRUE(tracker.LoadFromStream(record.Rewind()));
    tracker.FixupComplete();
    EXPECT_TRUE(tracker.IsKnown(ship));
    EXPECT_FALSE(tracker.GetPlayerSensors() || RKObject::GetObjectByID(timer));
}

} // namespace
