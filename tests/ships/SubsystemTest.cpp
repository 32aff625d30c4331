/*
 * Checks the conditions, events, ownership, update timing and network records of subsystems. A
 * listening ship turns the events it receives into text, so that a step's outcome can be compared
 * as one string. Other tests change the children of the impulse drive and read the combined
 * figures from the drive itself. The network tests write one ship's subsystems in list order into
 * a small buffer and read them into a second ship built the same way.
 */
#include "framework/streams/RKBufferStream.h"
#include "tests/ships/ShipProgram.h"

#include <cmath>
#include <functional>
#include <string>

namespace {

using Subsystems = ShipProgram;

// A ship that notes the condition events of its only subsystem.
class Listener : public ShipClass {
public:
    Listener() : ShipClass("No Model")
    {
        TestShips::AddProperty<EngineProperty>(*this, "Engine");
        SetupProperties();
    }
    ShipSubsystem& GetEngine() const { return *GetSubsystems().front(); }

    // Events are queued, so they are delivered first. The text is then handed over and cleared,
    // and each call returns just what came since the last one.
    std::string TakeEvents()
    {
        g_kEventManager.ProcessEvents();
        return std::exchange(heard, {});
    }

private:
    // Notes the types in the table, in order of arrival and separated by spaces, and ignores
    // others. The base class does not see the event.
    bool ProcessEvent(RKEvent* event) override
    {
        constexpr std::pair<std::int32_t, const char*> names[] = {
            {ET_SUBSYSTEM_DAMAGED, "damaged"},
            {ET_SUBSYSTEM_DISABLED, "disabled"},
            {ET_SUBSYSTEM_OPERATIONAL, "operational"},
            {ET_SUBSYSTEM_DESTROYED, "destroyed"},
            {ET_SUBSYSTEM_REBUILT, "rebuilt"},
            {ET_SUBSYSTEM_COMPLETELY_DESTROYED, "completely-destroyed"},
            {ET_SUBSYSTEM_COMPLETELY_DISABLED, "completely-disabled"},
            {ET_SUBSYSTEM_PARTIALLY_OPERATIONAL, "partially-operational"},
        };
        for (const auto& [type, name] : names)
            if (type == event->GetEventType())
                heard += (heard.empty() ? "" : " ") + std::string(name);
        return true;
    }

    std::string heard;
};

TEST_F(Subsystems, ConditionChangesSendTheirEvents)
{
    // The engine starts at its full 200, so 500 is cut to the present value and changes nothing.
    // Exactly 100 is damaged but not yet disabled. NAN is ignored and leaves 0 in place, which is
    // why the step to 50 brings a rebuilt event. The drop from 200 to -20 passes both limits at
    // once.
    const struct {
        float condition; // Of 200; disabled below 100.
        const char *atOnce, *withUpdate;
    } steps[] = {
        {500, "", ""},
        {100, "damaged", ""},
        {99, "disabled damaged", "completely-disabled"},
        {0, "destroyed damaged", "completely-destroyed"},
        {NAN, "", ""},
        {50, "damaged", "rebuilt"},
        {200, "operational", "partially-operational"},
        {-20, "disabled destroyed damaged", "completely-destroyed completely-disabled"},
    };
    Listener ship;
    ship.GetEngine().SetParentShip(&ship); // A second call must not double the events.
    for (const auto& [condition, atOnce, withUpdate] : steps) {
        ship.GetEngine().SetCondition(condition);
        EXPECT_EQ(ship.TakeEvents(), atOnce) << condition;
        // The events for complete loss or recovery come from the update, so they are collected
        // apart from those that `SetCondition` sends.
        ship.GetEngine().Update(0.33f);
        EXPECT_EQ(ship.TakeEvents(), withUpdate) << condition;
    }

    ship.SetLifeTime(5);
    ship.GetEngine().SetCondition(-30);
    EXPECT_EQ(ship.TakeEvents(), "") << "a dying ship reports no damage";
}

TEST_F(Subsystems, ASystemReflectsItsChildren)
{
    const auto ship = TestShips::Make();
    ImpulseEngineSubsystem& drive = *ship->GetImpulseEngineSubsystem();
    ShipSubsystem *port = drive.GetChildSubsystem(0), *starboard = drive.GetChildSubsystem(1);
    EXPECT_EQ(drive.GetNextTargetableChildSubsystem(starboard), port);

    port->SetCondition(0);
    starboard->SetConditionPercentage(0.5f);
    // The system is not targetable, so only its engines count: (0 + 0.5) / 2 = 0.25. Once it is
    // targetable its own full condition joins in: (1 + 0 + 0.5) / 3 = 0.5.
    EXPECT_FLOAT_EQ(drive.GetCombinedConditionPercentage(), 0.25f);
    drive.GetProperty()->targetable = true;
    EXPECT_FLOAT_EQ(drive.GetCombinedConditionPercentage(), 0.5f);
    // The destroyed port engine is passed over, so nothing comes after starboard, where earlier
    // the search wrapped round to port.
    EXPECT_EQ(drive.GetNextTargetableChildSubsystem(nullptr), starboard);
    EXPECT_EQ(drive.GetNextTargetableChildSubsystem(starboard), nullptr);

    drive.SetPowerPercentageWanted(1.25f);
    // Speed 8 * power 1.25 * engine condition 0.25 = 2.5. The drive's own condition does not enter
    // into it.
    EXPECT_FLOAT_EQ(drive.GetMaxSpeed(), 2.5f);
    EXPECT_FALSE(drive.IsDisabled());
    // At half its condition the starboard engine still worked. Just below that it is disabled, and
    // with port destroyed the drive has no working engine left.
    starboard->SetConditionPercentage(0.49f);
    EXPECT_TRUE(drive.IsDisabled());
    EXPECT_EQ(drive.GetMaxAngularAccel(), 0);
}

TEST_F(Subsystems, ATractorLoadTakesItsShareOfTheEngines)
{
    // Declared before the ship, so that it outlives the drive that points to it.
    struct Tractors : PoweredSubsystem {
        float GetLoadFraction() const override { return load; }
        float load = 0.25f;
    } tractors;
    const auto ship = TestShips::Make();
    ImpulseEngineSubsystem& drive = *ship->GetImpulseEngineSubsystem();
    drive.SetTractorBeamSystem(&tractors);
    // A load of 0.25 leaves three quarters: 8 * 0.75 = 6 and 2 * 0.75 = 1.5. A load above 1 gives
    // 0 and not a negative speed.
    EXPECT_FLOAT_EQ(drive.GetMaxSpeed(), 6);
    EXPECT_FLOAT_EQ(drive.GetMaxAccel(), 1.5f);
    tractors.load = 1.5f;
    EXPECT_EQ(drive.GetMaxSpeed(), 0);
    EXPECT_EQ(drive.GetMaxAccel(), 0);
}

TEST_F(Subsystems, NothingGetsTwoOwnersOrContainsItself)
{
    const auto ship = TestShips::Make();
    const auto parent = std::make_unique<ShipSubsystem>();
    auto* child = new ShipSubsystem;
    parent->AddChildSubsystem(child);

    // Each of these calls must be refused: the parent would end up inside its own child, the hull
    // already belongs to the ship, and the child belongs to its parent. A second owner would
    // delete the same object again. The ship keeps its three systems: hull, drive and power plant.
    child->AddChildSubsystem(parent.get());
    parent->AddChildSubsystem(ship->GetHull());
    ship->AddSubsystem(child);
    child->RequestDestroy();
    EXPECT_EQ(child->GetNumChildSubsystems(), 0);
    EXPECT_EQ(parent->GetNumChildSubsystems(), 1);
    EXPECT_EQ(ship->GetSubsystems().size(), 3u);
}

TEST_F(Subsystems, UpdatesComeInWholeIntervalsAtAnyFrameRate)
{
    struct Clock : ShipSubsystem {
        void Update(float dt) override
        {
            // The remainder is the distance to the nearest multiple, so one update may cover
            // several intervals, or none.
            EXPECT_NEAR(std::remainder(dt, UPDATE_INTERVAL), 0, 1e-5f);
            total += dt;
        }
        float total = 0;
    };
    for (const float tick : {1.0f / 128, 0.25f, 0.75f}) {
        const auto ship = TestShips::MakeEmpty();
        auto* clock = new Clock;
        ship->AddSubsystem(clock);
        Fly(*ship, 30 + tick, tick); // The first update lasts no time.
        // Up to one interval may still be waiting for its update when the flight ends.
        EXPECT_NEAR(clock->total, 30, ShipSubsystem::UPDATE_INTERVAL) << tick;
    }
}

// -- Network state ----------------------------------------------------------------------------------------------------

// Writes the records of all subsystems of one ship and reads them into another.
template <class Write, class Read> void Transfer(ShipClass& from, ShipClass& to, Write write, Read read)
{
    // Both ships need the same subsystems in the same order, since the reader has nothing else to
    // tell the records apart.
    char bytes[64];
    RKBufferStream out, in;
    out.SetBuffer(bytes, sizeof bytes);
    for (const auto& subsystem : from.GetSubsystems())
        write(*subsystem, out);
    // The input ends where the writing stopped. No error then means that nothing was read past the
    // end, and `Eof` that nothing was left over.
    in.SetBuffer(bytes, out.GetPos());
    for (const auto& subsystem : to.GetSubsystems())
        read(*subsystem, in);
    EXPECT_EQ(in.GetError(), 0);
    EXPECT_TRUE(in.Eof());
}

TEST_F(Subsystems, NetworkStateCarriesConditionsPowerSettingsAndBatteries)
{
    const auto sender = TestShips::Make(), receiver = TestShips::Make();
    ImpulseEngineSubsystem &sent = *sender->GetImpulseEngineSubsystem(),
                           &received = *receiver->GetImpulseEngineSubsystem();
    // As a share of a full battery: 14000 / 70000 = 0.2.
    const auto receivedBattery = [&] { return receiver->GetPowerSubsystem()->GetMainBatteryPower() / 70000; };
    const auto sendTimed = [&](float time, bool receiverOwnsShip) {
        Transfer(
            *sender, *receiver,
            [&](auto& subsystem, auto& stream) { subsystem.WriteNetStateTimed(stream, receiverOwnsShip); },
            [&](auto& subsystem, auto& stream) { subsystem.ReadNetStateTimed(stream, time); });
    };
    sender->GetHull()->SetCondition(-50);
    sender->GetPowerSubsystem()->SetMainBatteryPower(14000);
    // Conditions travel in steps of 1/255. Here 0.999 * 255 = 254.7 arrives as 254, so a slightly
    // damaged engine does not look intact.
    sent.GetChildSubsystem(1)->SetConditionPercentage(0.999f);
    sent.SetPowerPercentageWanted(3);
    sent.TurnOff();

    Transfer(*sender, *receiver, std::mem_fn(&ShipSubsystem::WriteNetState), std::mem_fn(&ShipSubsystem::ReadNetState));
    EXPECT_EQ(receiver->GetHull()->GetCondition(), 0);
    EXPECT_EQ(received.GetChildSubsystem(0)->GetCondition(), 200);
    EXPECT_FLOAT_EQ(received.GetChildSubsystem(1)->GetCondition(), 200 * 254 / 255.0f);
    EXPECT_FALSE(received.IsOn());
    EXPECT_FLOAT_EQ(received.GetPowerPercentageWanted(), 1.27f);
    EXPECT_EQ(receivedBattery(), 1) << "the host announces full batteries";

    sent.SetPowerPercentageWanted(0.5f);
    sendTimed(2, true);
    EXPECT_NEAR(receivedBattery(), 0.2f, 0.005f);
    EXPECT_FLOAT_EQ(received.GetPowerPercentageWanted(), 1.27f) << "the owner keeps his own settings";

    sender->GetHull()->SetCondition(200);
    sender->GetPowerSubsystem()->SetMainBatteryPower(0);
    // Carries the same time as the record before and is ignored entirely. Time 3 then delivers the
    // same values, now with the power setting, as the receiver doesn't own the ship.
    sendTimed(2, false);
    EXPECT_EQ(receiver->GetHull()->GetCondition(), 0) << "not newer";
    EXPECT_GT(receivedBattery(), 0);
    sendTimed(3, false);
    EXPECT_EQ(receiver->GetHull()->GetCondition(), 200);
    EXPECT_EQ(receivedBattery(), 0);
    EXPECT_FLOAT_EQ(received.GetPowerPercentageWanted(), 0.5f);
}

} // namespace
