/*
 * Lets a sequence load an episode or mission by script name and wait for it, by handing the load
 * an event that completes the action.
 */
#include "app/campaign/LoadScriptObjectAction.h"

#include "app/campaign/Episode.h"

void LoadScriptObjectAction::Fields(Record& record)
{
    RKAction::Fields(record);
    record.TextOrNull(module);
}

LoadEpisodeAction* LoadEpisodeAction::Create(const char* module)
{
    auto* action = new LoadEpisodeAction;
    action->module = module;
    return action;
}

void LoadEpisodeAction::Play()
{
    // Loading may run scripts that delete this action; the reference then tests as null, and no
    // member may be touched.
    const ObjRef<RKAction> self = this;
    Game* game = Game::GetCurrentGame();
    if (game)
        game->LoadEpisode(module.Get(), NewCommand(ET_ACTION_COMPLETED));
    if (!self)
        return;
    RKAction::Play();
    // Without a game nobody holds the completion event, so the action has to complete itself.
    if (!game)
        Completed();
}

LoadMissionAction* LoadMissionAction::Create(const char* module)
{
    auto* action = new LoadMissionAction;
    action->module = module;
    return action;
}

void LoadMissionAction::Play()
{
    const ObjRef<RKAction> self = this;
    Episode* episode = Episode::GetCurrent();
    if (episode) {
        AddCompletedEvent(NewEvent(ET_MISSION_START, nullptr, episode));
        episode->LoadMission(module.Get(), NewCommand(ET_ACTION_COMPLETED));
    }
    if (!self)
        return;
    RKAction::Play();
    if (!episode)
        Completed();
}
