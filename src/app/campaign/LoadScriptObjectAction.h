#pragma once

#include "framework/actions/RKAction.h"
#include "framework/texts/OptionalText.h"

// Actions that load an episode into the game, or a mission into its episode. They complete when it has started, so a
// sequence can continue there; at once if there is nothing to load it into.

class LoadScriptObjectAction : public RKAction {
public:
    using RKAction::RKAction;
    void Fields(Record& record) override;

protected:
    OptionalText module;
};

class LoadEpisodeAction : public LoadScriptObjectAction {
    RK_CLASS(LoadEpisodeAction, RKAction, 33096, Creatable{})
    using LoadScriptObjectAction::LoadScriptObjectAction;
    static LoadEpisodeAction* Create(const char* module);
    void Play() override;
};

class LoadMissionAction : public LoadScriptObjectAction {
    RK_CLASS(LoadMissionAction, RKAction, 33097, Creatable{})
    using LoadScriptObjectAction::LoadScriptObjectAction;
    static LoadMissionAction* Create(const char* module);
    void Play() override; // when it ends, the episode gets ET_MISSION_START
};
