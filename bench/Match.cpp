/*
 * Times two pieces of work for network matches: building state updates for the players and
 * computing the checksum of a ship's data. Both run inside an Arena, which registers a set with
 * the global manager and on its end empties the global state again, so that one benchmark does not
 * disturb the next.
 */
#include "bench/Require.h"
#include "bench/RunningEvents.h"
#include "network/RKMessage.h"
#include "ships/ShipDataChecksum.h"
#include "tests/ships/weapons/ArmedShips.h"
#include "world/objects/NetPeer.h"
#include "world/sets/SetManager.h"

namespace {

struct Arena : RunningEvents {
    Arena() { g_kSetManager.AddSet(&set, "Arena"); }
    // The set is freed through the manager, not by this class. Events are processed after the
    // deletion, so that those it may have raised are handled while the base class, destroyed last,
    // still exists. The clock goes back to its start for the next benchmark.
    ~Arena()
    {
        g_kSetManager.DeleteAllSets();
        g_kEventManager.ProcessEvents();
        gameClock = {};
    }

    SetClass& set = *new SetClass;
};

// The host builds what is due for 15 players among 40 ships, which lie 60 units apart.
void MatchStateUpdatesOfAFrame(benchmark::State& state)
{
    constexpr int players = 15, shipCount = 40;

    const Arena arena;
    std::vector<ShipClass*> ships;
    for (int i = 0; i < shipCount; ++i) {
        // Eight ships to a row: ship 10 stands at x = 120, y = 60.
        const NiPoint3 position(static_cast<float>(i % 8 * 60), static_cast<float>(i / 8 * 60), 0);
        ships.push_back(&TestShips::AddArmed(arena.set, position, nullptr));
        ships.back()->SetNetType(1);
    }
    std::int64_t frames = 0, messages = 0;
    for (auto _ : state) {
        // Each round is one frame of 1/60 second. Without the moving clock no further updates
        // would fall due.
        gameClock.gameTime = static_cast<float>(++frames) / 60;
        for (std::int32_t number = 0; number < players; ++number) {
            const NetPeer peer{.number = number, .ship = ships[static_cast<std::size_t>(number)], .rate = {}};
            for (PhysicsObjectClass* object : arena.set.GetClassObjects<PhysicsObjectClass>())
                messages += object->BuildNetUpdateForPeer(peer) != nullptr;
        }
    }
    state.counters["messages"] = static_cast<double>(messages) / static_cast<double>(frames);
    // The integer division comes first and counts whole seconds: 120 frames ask for 2 * 15 * 40 =
    // 1200 messages. Below 60 frames the demand is zero, so short trial runs pass.
    Require(state, messages >= frames / 60 * players * shipCount, "a player hears of a ship less than once a second");
}
BENCHMARK(MatchStateUpdatesOfAFrame)->Unit(benchmark::kMicrosecond);

// The ship has 60 subsystems.
void MatchShipDataChecksum(benchmark::State& state)
{
    const Arena arena;
    const std::unique_ptr<ShipClass> ship = TestShips::MakeUnbuilt();
    TestShips::AddProperty<WeaponSystemProperty>(*ship, "Beams").weaponSystemType = WeaponSystemProperty::WST_PHASER;
    PhaserProperty* last = nullptr;
    for (int bank = 0; bank < 54; ++bank)
        last = &TestShips::AddProperty<PhaserProperty>(*ship, ("Bank " + std::to_string(bank)).c_str());
    ship->SetupProperties();

    std::uint32_t checksum = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(checksum = ComputeShipDataChecksum(*ship));
    // Changed only after the loop, when checksum holds the value of the unchanged ship. A checksum
    // that stopped before the last bank would come out the same and fail the check.
    last->maxDamage += 1;
    Require(state, ComputeShipDataChecksum(*ship) != checksum, "the last bank does not count");
}
BENCHMARK(MatchShipDataChecksum)->Unit(benchmark::kMicrosecond);

} // namespace
