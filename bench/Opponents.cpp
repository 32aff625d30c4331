/*
 * Measures the decisions of computer-controlled ships, from a single avoidance course through the
 * choice of a target to a whole turn of a nested AI. The first works on plain values, while the
 * others build a set of ships and give one of them its AI through a script. Each scene is laid out
 * so that the right decision is known beforehand, and the check after the loop compares the
 * outcome with it. The two with ships clear the scheduler and delete the sets at the end, so the
 * next benchmark starts without them.
 */
#include "bench/Interpreter.h"

#include "ai/AIScheduler.h"
#include "ai/preprocessors/EscapeCourse.h"
#include "ai/preprocessors/OptimizedSelectTarget.h"
#include "bench/Require.h"
#include "bench/RunningEvents.h"
#include "tests/ships/weapons/ArmedShips.h"
#include "tests/world/RoundHullModel.h"
#include "world/collision/ProximityManager.h"
#include "world/sets/SetManager.h"

#include <benchmark/benchmark.h>

#include <vector>

namespace {

// Of 20 drifting objects three lie across the ship's path, and the others far beside it.
void EscapeCourseAmongTwenty(benchmark::State& state)
{
    std::vector<EscapeCourse::Body> nearObjects, obstacles;
    for (int i = 0; i < 20; ++i) {
        // The first three stand at 0, 5 and 10 beside the path, the others from 115 to 195. All
        // are 70 ahead, and those with odd numbers drift towards the ship.
        const float beside = (i < 3 ? 0.0f : 100.0f) + 5 * static_cast<float>(i);
        nearObjects.push_back({{beside, 70, 0}, {0, i % 2 ? -1.0f : 0.0f, 0}, {}, 5});
    }
    EscapeCourse::Body ship{{}, {0, 8, 0}, {0, 1, 0}, 5};
    EscapeCourse::Orders orders{};
    for (auto _ : state) {
        benchmark::DoNotOptimize(ship);
        const EscapeCourse course(ship, NiPoint3::UNIT_Y);
        obstacles.clear();
        for (const EscapeCourse::Body& object : nearObjects)
            if (course.IsObstacle(object))
                obstacles.push_back(object);
        orders = course.ComputeAvoidance(obstacles);
    }
    // Straight on would be a y of 1, so at most 0.5 means a clear turn away.
    Require(state, obstacles.size() == 3 && orders.direction.y <= 0.5f, "the ship does not avoid the objects");
}
BENCHMARK(EscapeCourseAmongTwenty);

// Every ship of the set has a target, and the last candidate is the nearest.
void TargetChoiceAmongTenOfFifty(benchmark::State& state)
{
    StartInterpreter();
    auto* const set = new SetClass;
    g_kSetManager.AddSet(set, "Battle");
    std::vector<ShipClass*> ships;
    for (int i = 0; i < 50; ++i) {
        // Ship 0 is at 500, ship 9 at 410 and the choosing ship 49 at 10, so number 9 is the
        // nearest of the ten candidates. Each candidate is the target of five ships, ship 0
        // counting itself, so popularity favours none.
        const float y = 500 - 10 * static_cast<float>(i);
        ships.push_back(&TestShips::AddEquipped(*set, std::to_string(i).c_str(), {0, y, 0}));
        ships.back()->SetTargetObject(ships[static_cast<std::size_t>(i / 5)]);
    }
    // The target group holds names, not ships: '0' to '9' must match the names given above.
    PyEmbed_RunString(R"(
class SelectTarget:
    fDistanceFactor, fShieldFactor, fHullFactor, fWeaponsFactor, fPopularityFactor = 1.0, 1.0, 1.0, 1.0, 1e-6
chooser, choiceSettings = App.ShipClass_GetObject(None, '49'), SelectTarget()
choiceSettings.pTargetGroup = App.ObjectGroup()
for number in range(10):
    choiceSettings.pTargetGroup.AddName(str(number))
choiceNode = App.PreprocessingAI_Create(chooser, 'select')
choiceNode.SetPreprocessingMethod(choiceSettings, 'Update')
chooser.SetAI(choiceNode)
del choiceSettings
)");
    // The cast is unchecked: the node that the script has just set must be an
    // OptimizedSelectTarget.
    const auto& node = *static_cast<OptimizedSelectTarget*>(ships.back()->GetAI());
    const ObjectClass* target = nullptr;
    for (auto _ : state)
        target = node.SelectBestTarget();
    Require(state, target == ships[9], "the nearest candidate is not chosen");
    AIScheduler::Get().Clear();
    g_kSetManager.DeleteAllSets();
}
BENCHMARK(TargetChoiceAmongTenOfFifty);

// Ten ships are near, and the target's hull is met by the rays that score its subsystems. Each
// turn takes a step of the fire script; in a game with a turn in every frame, only one in six does.
void WholeTurnOfAFightingShip(benchmark::State& state)
{
    // Declared first, so the event system outlives everything below, including the events
    // processed during the cleanup.
    const RunningEvents events;
    StartInterpreter();
    AddRoundHullFile("Fighter", 84, 84);
    DefineHullModel("Fighter");
    auto* const set = new SetClass;
    g_kSetManager.AddSet(set, "Battle");
    set->SetProximityManagerActive(true);
    std::vector<ShipClass*> ships;
    for (int i = 0; i < 10; ++i) {
        ships.push_back(
            &TestShips::AddArmed(*set, {static_cast<float>(i % 3), 20 * static_cast<float>(i), 0}, nullptr, "Fighter"));
        ships.back()->SetName(std::to_string(i).c_str());
    }
    // The loop below updates no set, so the proximity manager has its pass here.
    set->GetProximityManager()->Update();
    // Wrap makes an empty class of the given name, with the settings as its attributes, and puts
    // the contained AI inside the node. From the outside in, the nodes are ManagePower,
    // SelectTarget, FireScript and AvoidObstacles. Ships 3 to 9 are the enemies, and ship 3 is the
    // nearest at 60.
    PyEmbed_RunString(R"(
def Arm(ship):
    def Wrap(className, contained, **settings):
        node = App.PreprocessingAI_Create(ship, className)
        node.SetPreprocessingMethod(type(className, (), settings)(), 'Update')
        node.SetContainedAI(contained)
        return node
    enemies = App.ObjectGroup()
    for number in range(3, 10):
        enemies.AddName(str(number))
    fire = Wrap('FireScript', Wrap('AvoidObstacles', None), fMaxFiringRange=200.0, bEnabled=1, bSmartPhasers=1,
                bChooseSubsystemTargets=1, bAttackDisabledSubsystems=1,
                lWeapons=[ship.GetPhaserSystem(), ship.GetTorpedoSystem(), ship.GetPulseWeaponSystem()])
    select = Wrap('SelectTarget', fire, pTargetGroup=enemies, fDistanceFactor=1.0, bCallSetTargetFunctions=1)
    ship.SetAI(Wrap('ManagePower', select))
Arm(App.ShipClass_GetObject(None, '0'))
)");
    ArtificialIntelligence& root = *ships[0]->GetAI();
    for (auto _ : state) {
        const AICallScope call;
        gameClock.gameTime += 0.125f;
        root.Run(1);
    }
    // The check waits for the third turn, because shorter runs may end before the weapons have
    // their target.
    Require(state, state.iterations() < 3 || ships[0]->GetPhaserSystem()->IsInTargetList(ships[3]), "it does not fire");
    // The AI goes first, then the ships, then the events still queued, and the models last.
    AIScheduler::Get().Clear();
    g_kSetManager.DeleteAllSets();
    g_kEventManager.ProcessEvents();
    g_kLODModelManager.ForgetAll();
    g_kModelManager.FreeAllModels();
}
BENCHMARK(WholeTurnOfAFightingShip);

} // namespace
