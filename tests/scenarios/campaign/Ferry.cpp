// The player's ship: what becomes of it between missions, when it dies, and when the game ends.

#include "app/campaign/Episode.h"
#include "app/campaign/Game.h"
#include "framework/events/RKEventManager.h"
#include "platform/Format.h"
#include "screens/TopWindow.h"
#include "ships/ShipClass.h"
#include "tests/stage/GameProgram.h"
#include "world/objects/ObjectGroup.h"
#include "world/sets/SetManager.h"

namespace ferry {

// The reference does not keep the ship alive: it turns null when the ship is deleted. That is told
// apart from a ship that exists but lies in no set.
static std::string WhereIs(const ObjRef<ShipClass>& ship)
{
    if (!ship)
        return "nowhere";
    const SetClass* set = ship->GetContainingSet();
    return set ? set->GetName() : "in no set";
}

static Play Command(Stage& stage)
{
    const GameProgram program(stage);
    co_yield 1;
    Game::Create("Lamplight.Lamplight");
    co_yield 4;

    const ObjRef<ShipClass> ship = new ShipClass;
    g_kSetManager.GetSet("Oriswell1")->AddObjectToSet(ship, "Taper");
    const ObjRef<ObjectClass> driftwood = new ObjectClass;
    g_kSetManager.GetSet("Oriswell1")->AddObjectToSet(driftwood, "Driftwood");
    Game* game = Game::GetCurrentGame();
    game->SetPlayer(ship);
    // The same ship is made the player's twice. A second round of registrations would show as a
    // difference in this count.
    const std::size_t handlers = g_kEventManager.GetNumBroadcastHandlers();
    game->SetPlayer(ship);
    stage.Log(Format("the player has a ship: %d, in his group: %d, handlers added by the second time: %zu",
                     game->GetPlayer() == ship, game->GetPlayerGroup()->IsNameInGroup("Taper"),
                     g_kEventManager.GetNumBroadcastHandlers() - handlers));

    // Both references are held across the change of mission, so the log can tell what came along
    // and what was deleted.
    game->GetCurrentEpisode()->LoadMission("Lamplight.Episode1.Mission2.Mission2", nullptr);
    co_yield 5;
    stage.Log("in the next mission it is in " + WhereIs(ship) +
              Format(", what lay in the last one: %d, the new beacon: %d", driftwood != nullptr,
                     ship->GetContainingSet()->GetObject("Dead Beacon") != nullptr));

    // Only the event is sent, the ship itself takes no damage. The 32 ticks that follow are one
    // second.
    g_kEventManager.AddEvent(NewEvent(ET_OBJECT_EXPLODING, nullptr, ship.Get()));
    co_yield 32; // the view stays for a moment
    TopWindow* top = TopWindow::GetTopWindow();
    stage.Log(Format("when it dies the player watches: %d, without subtitles: %d", top->IsWindowActive(MWT_CINEMATIC),
                     !top->IsWindowVisible(MWT_SUBTITLE)));

    // The game is not touched after this call; the top window and the reference to the ship are
    // still asked below.
    game->Terminate(nullptr);
    co_yield 2;
    stage.Log("after the game it is " + WhereIs(ship) + Format(", menu open: %d", top->IsWindowVisible(MWT_OPTIONS)));
}
static const CompiledPart command("campaign", "player", Command);

} // namespace ferry
