/*
 * Runs both ends of a network match in one process: an original object writes its state or
 * updates, and a copy reads them. The fixture owns a registered set and helpers that turn an
 * object into bytes and back. Movement tests advance the clock by hand, let the network AI steer
 * the copy, and then update the objects. The rest check how often updates go out, how many
 * launches a host accepts, and whether the ship data checksum notices small changes.
 */
#include "ai/NetworkAI.h"
#include "framework/streams/RKBufferStream.h"
#include "match/LaunchLimits.h"
#include "network/RKMessage.h"
#include "ships/ShipDataChecksum.h"
#include "ships/properties/WarpEngineProperty.h"
#include "ships/subsystems/WarpEngineSubsystem.h"
#include "tests/ships/ShipProgram.h"
#include "tests/ships/weapons/ArmedShips.h"
#include "world/objects/PeerNetState.h"
#include "world/sets/SetManager.h"

#include <cstring>

namespace {

class Mirroring : public ShipProgram {
protected:
    Mirroring() { g_kSetManager.AddSet(&set, "Range"); }
    // Deleting the sets also deletes the one made below, so the reference is dead from here on.
    // Events still queued are handled before the base class is torn down.
    ~Mirroring() override
    {
        g_kSetManager.DeleteAllSets();
        g_kEventManager.ProcessEvents();
    }

    // The buffer is cut to what was written, so its size is the exact length of the state and
    // tests can shorten it byte by byte.
    static std::vector<char> Describe(PhysicsObjectClass& object)
    {
        std::vector<char> bytes(1024);
        RKBufferStream stream(bytes.data(), 1024);
        object.WriteNetState(stream);
        bytes.resize(static_cast<std::size_t>(stream.GetPos()));
        return bytes;
    }
    // The bytes are taken by value because the stream needs a buffer it may write to. The length
    // can be shorter than the data, to act as a message that was cut off.
    static PhysicsObjectClass* Create(std::vector<char> bytes, std::size_t length)
    {
        RKBufferStream stream(bytes.data(), static_cast<std::int32_t>(length));
        return PhysicsObjectClass::CreateFromNetState(stream);
    }

    SetClass& set = *new SetClass;
};

TEST(UpdateRate, FallsWithDistanceModemsAndCrowds)
{
    const struct {
        UpdateRate::Connection connection;
        float distance, gap;
    } cases[] = {
        {{.isHost = true, .players = 3}, 169, 0.1f},
        {{.isHost = true, .players = 3}, 200, 0.2f},
        {{.isHost = true, .players = 3}, 343, 1},
        {{.isHost = true, .clientUsesModem = true, .players = 5}, 200, 0.25f},
        {{.isHost = true, .hostUsesModem = true, .players = 2}, 120, 0.2f},
        {{.isHost = true, .isDedicated = true, .hostUsesModem = true, .players = 2}, 0, 0.167f * 1.33333f},
        {{.isHost = true, .hostUsesModem = true, .players = 4}, 120, 1},
        {{.hostUsesModem = true, .players = 4}, 0, 0.25f},
    };
    // The row is a reference into the array, so subtracting the array's start gives the index of
    // the failing case.
    for (const auto& row : cases)
        EXPECT_FLOAT_EQ(UpdateRate::For(row.connection).GetGap(row.distance), row.gap) << &row - cases;
}

TEST_F(Mirroring, ACopyIsWholeOrNotThereAndKeepsItsName)
{
    auto* const original = new PhysicsObjectClass;
    original->SetNetType(3);
    original->SetTranslate({1, 2, 3});
    original->SetAngleAxisRotation(1, 0, 0, 1);
    set.AddObjectToSet(original, "Buoy");
    // World position and direction are read below, so the node has to be brought up to date first.
    original->UpdateNodeOnly();
    const NiPoint3 forward = original->GetWorldForward();
    const std::int32_t id = original->GetObjID();
    const std::vector<char> state = Describe(*original);
    EXPECT_FALSE(Create(state, state.size())) << "its ID is taken";

    // The original moves to another ID so that the one in the state is free; otherwise each
    // attempt would fail for that reason and prove nothing about the length.
    original->SetObjID(id + 1000);
    // A shortened state must neither return an object nor leave a half-made one registered under
    // the ID.
    for (std::size_t length = 0; length < state.size(); ++length)
        ASSERT_FALSE(Create(state, length) || RKObject::GetObjectByID(id)) << length;
    EXPECT_STREQ(original->GetName(), "Buoy");

    const PhysicsObjectClass* const copy = Create(state, state.size());
    ASSERT_EQ(set.GetObject("Buoy"), copy);
    // The name changes hands only when the copy succeeds: the copy becomes "Buoy" and the object
    // that had the name gets a suffix. After the failed attempts above it was still unchanged.
    EXPECT_STREQ(original->GetName(), "Buoy - D1");
    EXPECT_EQ(copy->GetObjID(), id);
    EXPECT_EQ(copy->GetNetType(), 3);
    EXPECT_EQ(NiPoint3(copy->GetWorldLocation()), NiPoint3(1, 2, 3));
    EXPECT_LT(forward.AngleTo(copy->GetWorldForward()), 1e-3f);
}

TEST_F(Mirroring, ACopyOfAShipAtWarpStartsAtRest)
{
    // The parts add up to 40 bytes. A change to the layout in front of the speed has to be
    // followed here, or the test reads some other field.
    constexpr std::size_t speedPlace =
        4 + 4 + 1 + 12 + 16 + 3; // behind type, ID, net type, position, rotation, heading

    const std::unique_ptr<ShipClass> ship = TestShips::MakeUnbuilt();
    TestShips::AddProperty<WarpEngineProperty>(*ship, "Warp System");
    ship->SetupProperties();
    ship->SetVelocity({0, 700, 0});
    const auto readSpeed = [&] {
        float speed = -1;
        std::memcpy(&speed, Describe(*ship).data() + speedPlace, sizeof speed);
        return speed;
    };
    EXPECT_EQ(readSpeed(), 700);
    // The test does not touch the velocity between the two reads, so the zero comes from the warp
    // state alone.
    ship->GetWarpEngineSubsystem()->SetWarpState(WarpEngineSubsystem::WES_WARPING);
    EXPECT_EQ(readSpeed(), 0);
}

// An hour into the match, and with every second absolute position lost.
TEST_F(Mirroring, ACopyFollowsThroughLostUpdates)
{
    SetRole(Role::HOST);
    gameClock.gameTime = 3600;
    PhysicsObjectClass original, copy;
    original.SetNetType(1);
    for (PhysicsObjectClass* object : {&original, &copy})
        object->SetVelocity({0, 8, 0});
    ArtificialIntelligence* const mover = new NetworkAI(copy);

    int positions = 0;
    float worst = 0;
    // The order in a tick matters: the mover steers the copy first, then both objects move, and
    // only then is an update built and delivered. The copy therefore acts on it in the next tick.
    for (int tick = 0; tick < 20 * 32; ++tick) {
        gameClock.gameTime += TICK;
        mover->Update(0);
        for (PhysicsObjectClass* object : {&original, &copy}) {
            object->Update(gameClock.gameTime);
            object->UpdateNodeOnly();
        }
        constexpr std::size_t sectionsByte = 9;
        const auto update = original.BuildNetUpdateForPeer({.ship = &original, .rate = {}});
        // The counter goes up only for updates that carry a position. The first is delivered, the
        // second is dropped with everything else in it, the third is delivered, and so on.
        if (update && !(update->GetData()[sectionsByte] & StateUpdate::POSITION && positions++ % 2))
            copy.ApplyNetUpdate(*update);
        // The largest error of the whole run counts, so a copy that drifts off and returns in time
        // for the end still fails.
        worst = std::max(worst, (copy.GetWorldLocation() - original.GetWorldLocation()).Length());
    }
    mover->Destroy();
    // Enough positions must have been sent, or the loss of every second one would not have been
    // tested.
    EXPECT_GT(positions, 15);
    EXPECT_LT(worst, 2);
}

// The player was in another region, where he heard nothing of this ship.
TEST_F(Mirroring, ACopyIsInPlaceAtTheFirstPositionAfterASilence)
{
    PhysicsObjectClass copy;
    ArtificialIntelligence* const mover = new NetworkAI(copy);
    const auto step = [&](float time, const NiPoint3& position) {
        gameClock.gameTime = time;
        copy.GetNetState().received.Apply({.time = time, .sections = StateUpdate::POSITION, .position = position}, {},
                                          {});
        gameClock.gameTime += TICK;
        mover->Update(0);
        return copy.GetWorldLocation().x;
    };
    step(100, {10, 0, 0});
    // A tenth of a second after the last position the copy glides: one tick takes it less than 2
    // of the 10 units toward the new place.
    EXPECT_LT(step(100.1f, {20, 0, 0}), 12);
    // After 60 seconds without news it is put straight at the new position instead of gliding
    // there.
    EXPECT_NEAR(step(160, {9000, 0, 0}), 9000, 0.01f);
    mover->Destroy();
}

TEST_F(Mirroring, ACopyHitAtWarpSpeedStaysNearItsOriginal)
{
    ShipClass& copy = TestShips::AddEquipped(set, "Copy", {});
    ArtificialIntelligence* const mover = new NetworkAI(copy);
    // The copy is given warp speed directly and gets no updates at all, so nothing but the mover
    // can hold it back. After 160 ticks it must be within 5 of where it began.
    copy.SetVelocity({0, 700, 0});
    for (int tick = 0; tick < 5 * 32; ++tick) {
        gameClock.gameTime += TICK;
        mover->Update(0);
        copy.Update(gameClock.gameTime);
        copy.UpdateNodeOnly();
    }
    mover->Destroy();
    EXPECT_LT(copy.GetWorldLocation().Length(), 5);
}

TEST_F(Mirroring, AStaleUpdateChangesNothing)
{
    ReceivedMotion received;
    const auto apply = [&](float time, float x) {
        received.Apply(
            {.time = time, .sections = StateUpdate::POSITION | StateUpdate::SPEED, .position = {x, 0, 0}, .speed = x},
            {}, {});
    };
    apply(10, 1);
    // This arrives later but carries an earlier time. The stamp decides, not the order of arrival,
    // so both position and speed keep their first values.
    apply(9.5f, 2);
    EXPECT_EQ(received.reckoned.position.x, 1);
    EXPECT_EQ(received.reckoned.speed, 1);
}

TEST_F(Mirroring, APowerSettingArrivesAlthoughItsMessageWasLost)
{
    ShipClass &own = TestShips::AddEquipped(set, "Own", {}), &hostsCopy = TestShips::AddEquipped(set, "Copy", {});
    own.SetNetType(1);
    own.GetShields()->SetPowerPercentageWanted(1.25f);
    for (int tick = 0; tick < 2 * 32; ++tick) {
        gameClock.gameTime += TICK;
        // The role belongs to the whole process, so it is switched within each tick: the owner
        // builds its update as a client, and the copy takes it as the host.
        SetRole(Role::CLIENT);
        const auto update = own.BuildNetUpdateForPeer({.ship = &own, .rate = {}});
        SetRole(Role::HOST);
        // Updates from the first 25 ticks are thrown away. The setting was made before the loop,
        // so it can arrive only if later updates repeat it.
        if (update && tick > 24) {
            EXPECT_EQ(hostsCopy.ApplyNetUpdate(*update), ShipClass::NetUpdateResult::APPLIED);
        }
    }
    EXPECT_EQ(hostsCopy.GetShields()->GetPowerPercentageWanted(), 1.25f);
}

// A player's machine claims to fire without a pause.
TEST_F(Mirroring, TheHostBelievesNoMoreLaunchesThanTheShipCanMake)
{
    ShipClass& ship = TestShips::AddArmed(set, {}, nullptr);
    auto& tube = TestShips::FirstWeaponOf<TorpedoTube>(ship.GetTorpedoSystem());
    auto& cannon = TestShips::FirstWeaponOf<PulseWeapon>(ship.GetPulseWeaponSystem());
    tube.GetProperty()->reloadDelay = 5;
    // The large negative amount empties the magazine first, so the count that follows does not
    // depend on what the ship was equipped with.
    ship.GetTorpedoSystem()->LoadAmmoType(0, -1000);
    ship.GetTorpedoSystem()->LoadAmmoType(0, 20);
    const std::int32_t magazine = ship.GetTorpedoSystem()->GetNumAvailableTorpsToType(0);
    ASSERT_GT(magazine, 10);

    // The limits remember earlier launches, so the calls below build on one another and their
    // times have to go forward.
    LaunchLimits limits;
    const auto count = [&](ShipSubsystem& weapon, double from, double seconds) {
        int launches = 0;
        for (double now = from; now < from + seconds; now += 0.01)
            launches += limits.Take(weapon, now);
        return launches;
    };
    // Two seconds are shorter than the reload delay of 5, so only the loaded torpedoes may go,
    // with one more allowed as tolerance.
    const int volley = count(tube, 100, 2);
    EXPECT_GE(volley, tube.GetMaxReady());
    EXPECT_LE(volley, tube.GetMaxReady() + 1);
    // The long second stretch leaves ample time for reloading, so what stops the launches is the
    // magazine. Both stretches together must come to exactly its size.
    EXPECT_EQ(volley + count(tube, 102, 1000), magazine);
    // The cannon is tried about 200 times in two seconds, and fewer than 20 of these may be
    // accepted.
    EXPECT_LT(count(cannon, 100, 2), 20);
}

TEST_F(Mirroring, TheChecksumNoticesASmallChangeAtAnyDepth)
{
    ShipClass& ship = TestShips::AddArmed(set, {}, nullptr);
    // The values sit at different levels: in systems of the ship, in one engine below a system,
    // and in single weapons. None may be zero, since the factor below would leave it unchanged.
    float* const values[] = {
        &ship.GetHull()->GetProperty()->maxCondition,
        &ship.GetPowerSubsystem()->GetProperty()->mainBatteryLimit,
        &ship.GetImpulseEngineSubsystem()->GetProperty()->maxSpeed,
        &ship.GetImpulseEngineSubsystem()->GetChildSubsystem(1)->GetProperty()->radius,
        &TestShips::FirstWeaponOf<PhaserBank>(ship.GetPhaserSystem()).GetProperty()->maxDamage,
        &TestShips::FirstWeaponOf<PulseWeapon>(ship.GetPulseWeaponSystem()).GetProperty()->cooldownTime,
        &TestShips::FirstWeaponOf<TorpedoTube>(ship.GetTorpedoSystem()).GetProperty()->reloadDelay,
        &TestShips::FirstWeaponOf<TractorBeamProjector>(ship.GetTractorBeamSystem()).GetProperty()->arcWidthAngles.max,
    };
    const auto fold = [&] { return FoldShipDataChecksum(ComputeShipDataChecksum(ship)); };
    for (float* const& value : values) {
        // Changes are not undone, so the sum is taken anew in each round and compared with the
        // state just before this one change.
        const std::uint16_t before = fold();
        *value *= 1.001f;
        EXPECT_NE(fold(), before) << &value - values;
    }
}

} // namespace
