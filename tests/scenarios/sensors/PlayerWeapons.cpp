// The weapon rules that hold for the player's ship alone, and a firing chain that a script keeps beyond its ship.

#include "app/campaign/Game.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "script/PyEmbed.h"
#include "ships/subsystems/ShieldClass.h"
#include "ships/weapons/PhaserSystem.h"
#include "ships/weapons/TractorBeamSystem.h"
#include "tests/ships/TestShips.h"
#include "tests/ships/weapons/TestWeapons.h"
#include "tests/stage/GameProgram.h"
#include "world/sets/SetManager.h"

namespace player_weapons {

using namespace TestWeapons;

static Play Command(Stage& stage)
{
    const GameProgram program(stage);
    co_yield 1;
    Game* const game = Game::Create("EmptyGame");
    auto* const lane = new SetClass;
    g_kSetManager.AddSet(lane, "Lane");
    ShipClass& target = TestShips::AddEquipped(*lane, "Target", {});
    ShipClass& player = TestShips::AddEquipped(*lane, "Player", {0, 50, 0});
    ShipClass& other = TestShips::AddEquipped(*lane, "Other", {0, -50, 0});
    game->SetPlayer(&player);
    co_yield 1;

    for (ShipClass* const ship : {&player, &other}) {
        const std::string name = ship->GetName();
        WeaponSystem& phasers = AddSystem<PhaserSystem>(*ship);
        WeaponSystem& tractors = AddSystem<TractorBeamSystem>(*ship);
        phasers.StartFiring(&target);
        tractors.StartFiring(&target);
        ship->SetTargetSubsystem(target.GetShields());
        const bool follows = phasers.FindTargetEntry(&target)->offset == target.GetShields()->GetDamagePoint();
        stage.Log(name + (follows ? " aims at the chosen subsystem" : " still aims at the hull"));

        g_kEventManager.AddEvent(NewEvent(ET_AI_DONE, nullptr, ship));
        co_yield 1;
        stage.Log(name + " after its AI is done: phasers " + (phasers.IsTryingToFire() ? "on" : "off") +
                  ", tractor beams " + (tractors.IsTryingToFire() ? "on" : "off"));
    }

    WeaponSystem* const chained = &AddSystem(other, false, "1;Fore");
    stage.Log(PyEmbed_CallFunction<std::string>("Chains", "OutliveShip", chained).value());
}
static const CompiledPart command("sensors", "command", Command);

} // namespace player_weapons
