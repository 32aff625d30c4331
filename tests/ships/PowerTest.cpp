/*
 * Checks how a power plant fills its batteries and hands power out, and what a consumer makes of
 * its share. Draws through the conduits are limited by a budget that the plant renews as it
 * updates, while the other two kinds take straight from the batteries. The first tests use a small
 * plant with round numbers and set the clock by hand. The later ones use a complete ship, where
 * the engines' top speed shows whether power arrived.
 */
#include "platform/Random.h"
#include "tests/ships/ShipProgram.h"

namespace {

class Power : public ShipProgram {
protected:
    // Batteries of 10 and 5, conduits of 3 and 2, output 4.
    static std::unique_ptr<ShipClass> MakeSmallPlant()
    {
        // The values must be in place before `SetupProperties`, which makes the ship's subsystems
        // from its properties.
        auto ship = TestShips::MakeEmpty();
        auto& plant = TestShips::AddProperty<PowerProperty>(*ship, "Power Plant");
        plant.mainBatteryLimit = 10;
        plant.backupBatteryLimit = 5;
        plant.mainConduitCapacity = 3;
        plant.backupConduitCapacity = 2;
        plant.powerOutput = 4;
        ship->SetupProperties();
        return ship;
    }
};

TEST_F(Power, Draws)
{
    constexpr auto conduits = &PowerSubsystem::DeductPower, batteries = &PowerSubsystem::StealPower,
                   reserve = &PowerSubsystem::StealPowerFromReserve;
    constexpr Role alone = Role::SINGLE_PLAYER;
    // A draw of 4 takes 3 through the main conduit and 1 through the backup, which leaves 1 for
    // the next draw. A draw of 6 lacks 3 after the main conduit, more than the backup's 2, so it
    // gets nothing from there and that budget is gone as well. Direct draws leave the conduit
    // budget as it was. On a client, and on the host for another player's ship, the full amount is
    // delivered whatever the batteries hold.
    const struct {
        const char* name;
        Role role;
        std::int32_t netPlayer;
        float (PowerSubsystem::*draw)(float);
        float amount, delivered, main, backup, dispensed;
        float nextDraw; // What a following draw of 1 gets through the conduits.
    } cases[] = {
        {"main conduit", alone, 0, conduits, 2, 2, 8, 5, 2, 1},
        {"both conduits", alone, 0, conduits, 4, 4, 7, 4, 4, 1},
        {"unmet: the backup budget is lost", alone, 0, conduits, 6, 3, 7, 5, 3, 0},
        {"main battery", alone, 0, batteries, 6, 6, 4, 5, 0, 1},
        {"both batteries", alone, 0, batteries, 12, 12, 0, 3, 0, 1},
        {"more than both hold", alone, 0, batteries, 20, 15, 0, 0, 0, 1},
        {"reserve", alone, 0, reserve, 2, 2, 10, 3, 0, 1},
        {"more than the reserve holds", alone, 0, reserve, 7, 5, 10, 0, 0, 1},
        {"the host limits an AI ship", Role::HOST, 0, conduits, 6, 3, 7, 5, 3, 0},
        {"the host does not limit another player", Role::HOST, 7, batteries, 20, 20, 0, 0, 0, 1},
        {"a client leaves batteries alone", Role::CLIENT, 0, conduits, 6, 6, 10, 5, 0, 1},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        SetRole(c.role);
        const auto ship = MakeSmallPlant();
        ship->SetNetPlayerID(c.netPlayer);
        PowerSubsystem& plant = *ship->GetPowerSubsystem();
        EXPECT_EQ((plant.*c.draw)(c.amount), c.delivered);
        EXPECT_EQ(plant.GetMainBatteryPower(), c.main);
        EXPECT_EQ(plant.GetBackupBatteryPower(), c.backup);
        EXPECT_EQ(plant.GetPowerDispensed(), c.dispensed);
        // This draw changes the plant, so it comes after the other checks. Where the batteries are
        // already empty it still gets 1 from the budget, and the main battery must not go below
        // zero for it.
        EXPECT_EQ(plant.DeductPower(1), c.nextDraw);
        EXPECT_GE(plant.GetMainBatteryPower(), 0);
    }
}

TEST_F(Power, OutputArrivesInWholeSeconds)
{
    const auto ship = MakeSmallPlant();
    PowerSubsystem& plant = *ship->GetPowerSubsystem();
    // Empties both batteries, 10 and 5, so that what they hold later is output alone.
    plant.StealPower(15);
    const auto storedAt = [&plant](float time) {
        gameClock.gameTime = time;
        plant.Update(0.33f);
        return std::pair(plant.GetMainBatteryPower(), plant.GetBackupBatteryPower());
    };
    EXPECT_EQ(storedAt(1.5f), std::pair(8.0f, 0.0f)) << "2.5 s since the period that began before it was built";
    // Two seconds of the main conduit, 2 * 3, are within the 8 stored. The empty backup adds
    // nothing.
    EXPECT_EQ(plant.GetAvailablePower(), 6);
    // Two of the 2.5 s were used up, so the period now begins at 1. At 2 exactly one second has
    // passed, and output needs more than that.
    EXPECT_EQ(storedAt(2), std::pair(8.0f, 0.0f));
    EXPECT_EQ(storedAt(2.25f), std::pair(10.0f, 2.0f))
        << "the half second was kept, and the overflow goes to the backup";
    EXPECT_EQ(storedAt(0), std::pair(10.0f, 2.0f)) << "time jumped back";

    plant.SetConditionPercentage(0.5f);
    // At half condition one second yields 2 instead of 4. The main battery is full, so the backup
    // rises from 2 to 4.
    EXPECT_EQ(storedAt(1.25f), std::pair(10.0f, 4.0f));
    // Damage halves the main conduit, from 3 to 1.5, but not the backup's 2.
    EXPECT_EQ(plant.GetAvailablePower(), 1.5f + 2);
    plant.SetConditionPercentage(0.4f);
    EXPECT_EQ(storedAt(5), std::pair(10.0f, 4.0f)) << "disabled";

    plant.SetConditionPercentage(-1);
    storedAt(7);
    EXPECT_EQ(plant.DeductPower(100), 0) << "consumers never get less than nothing";
    // The clock stays at 7 for the next check, so no new output can hide a battery that went below
    // zero.
    plant.AddPower(-100);
    EXPECT_EQ(storedAt(7), std::pair(0.0f, 0.0f));
}

TEST_F(Power, AConsumerReportsWhatItGot)
{
    const auto ship = TestShips::Make();
    ImpulseEngineSubsystem& drive = *ship->GetImpulseEngineSubsystem();
    drive.SetPowerPercentageWanted(0.5f);
    drive.Update(0.33f);
    // Full power is 10 a second, or 3.3 for this update, and half of it is wanted. The drive gets
    // all it asked for, hence 1, which is 0.5 of the normal amount.
    EXPECT_FLOAT_EQ(drive.GetPowerReceived(), 1.65f);
    EXPECT_FLOAT_EQ(drive.GetPowerPercentage(), 1);
    EXPECT_FLOAT_EQ(drive.GetNormalPowerPercentage(), 0.5f);
    drive.SetPowerPercentageWanted(1);
    EXPECT_FLOAT_EQ(ship->GetPowerSubsystem()->GetPowerWanted(2), 6.6f);

    const EventRef orderFromPeer = NewEvent<RKBoolEvent>(ET_SUBSYSTEM_STATE_CHANGED, nullptr, &drive, false);
    // Dispatched directly, the event acts at once without passing through the queue. The drive
    // then receives nothing, yet its normal percentage reads 1, so that figure does not tell
    // whether it is running.
    g_kEventManager.DispatchEvent(orderFromPeer);
    drive.Update(0.33f);
    EXPECT_EQ(drive.GetPowerReceived(), 0);
    EXPECT_EQ(drive.GetNormalPowerPercentage(), 1);
    EXPECT_EQ(drive.GetCurMaxSpeed(), 0);
}

// The plant and the engines start at random phases, so either may be updated first.
TEST_F(Power, ANewShipNeverLacksPower)
{
    for (std::uint32_t seed = 1; seed <= 16; ++seed) {
        // The seed has to be set before the ship is made, because the phases are drawn then.
        Random::Seed(seed * 7919);
        const auto ship = TestShips::Make();
        for (int frame = 0; frame < 48; ++frame) {
            Fly(*ship, TICK);
            ASSERT_FLOAT_EQ(ship->GetImpulseEngineSubsystem()->GetCurMaxSpeed(), 8)
                << "seed " << seed << ", frame " << frame;
        }
    }
}

TEST_F(Power, EmptyBatteriesStopTheEngines)
{
    const auto ship = TestShips::Make();
    PowerSubsystem& plant = *ship->GetPowerSubsystem();
    // A wrecked plant has no output, so the batteries stay empty once drained. The 2 s use up the
    // budget that was already granted.
    plant.SetCondition(0);
    plant.StealPower(1e6f);
    Fly(*ship, 2);
    EXPECT_EQ(ship->GetImpulseEngineSubsystem()->GetCurMaxSpeed(), 0);
    // The top speed is 0 here, so a speed of 8 has no matching fraction. The impulse must come out
    // as 0.
    ship->SetSpeed(8, RKPoint3::GetModelForward(), Spin::MODEL_SPACE);
    EXPECT_EQ(ship->GetImpulse(), 0);
}

} // namespace
