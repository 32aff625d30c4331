/*
 * Connects the world code to the running game through the `CurrentGame` interface. Each query is
 * passed on to the game, episode or mission that is current at that moment, so nothing is cached
 * here. `Game::SetCurrent` installs the adapter with a game and removes it with null, which is why
 * its methods use the current game without a check.
 */
#include "app/campaign/Game.h"
#include "app/campaign/Episode.h"
#include "app/campaign/Mission.h"
#include "framework/LocalMachine.h"
#include "ships/ShipClass.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/sets/CurrentGame.h"

namespace {

// What sets and objects see of the present game.
struct GameSeenByWorld : CurrentGame {
    bool IsRunning() const override { return true; }
    ObjectClass* GetPlayer() const override { return Game::GetCurrentPlayer(); }
    SetClass* GetPlayerSet() const override { return Game::GetCurrentGame()->GetPlayerSet(); }
    CameraObjectClass* GetPlayerCamera() const override { return Game::GetCurrentGame()->FindPlayerCamera(); }

    // The getter is a template argument, so that the three sides share one null check for times
    // without a mission.
    template <ObjectGroup* (Mission::*Get)() const> static ObjectGroup* GetGroup()
    {
        const Mission* mission = Mission::GetCurrent();
        return mission ? (mission->*Get)() : nullptr;
    }
    ObjectGroup* GetFriendlyGroup() const override { return GetGroup<&Mission::GetFriendlyGroup>(); }
    ObjectGroup* GetEnemyGroup() const override { return GetGroup<&Mission::GetEnemyGroup>(); }
    ObjectGroup* GetNeutralGroup() const override { return GetGroup<&Mission::GetNeutralGroup>(); }

    const RKLocalizationDatabase* GetDatabase(Level level) const override
    {
        // Indexed by `Level`, so the order must match it: 0 is the mission, 1 the episode, 2 the
        // game.
        const ScriptObject* const parts[LEVELS] = {Mission::GetCurrent(), Episode::GetCurrent(),
                                                   Game::GetCurrentGame()};
        return parts[level] ? parts[level]->GetDatabase() : nullptr;
    }
};

} // namespace

void Game::SetCurrent(Game* game)
{
    // Static because `CurrentGame` is given its address, which must outlive this call.
    static GameSeenByWorld seen;
    current = game;
    localMachine.SetHasGame(game);
    CurrentGame::Set(game ? &seen : nullptr);
}
