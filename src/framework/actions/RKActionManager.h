#pragma once

#include "framework/actions/RKAction.h"
#include "framework/events/RKEventHandlerObject.h"

#include <optional>
#include <string>
#include <vector>

// Knows all living actions, in the order in which they were made. It plays and ends them when events tell it to, ends
// them in bulk, and carries them through saved games.
class RKActionManager : public RKEventHandlerObject {
    RK_CLASS(RKActionManager, RKEventHandlerObject, CT_RK_ACTION_MANAGER, OwnHandlers{})
    using RKEventHandlerObject::RKEventHandlerObject;
    void Destroy() override {} // there is one, for as long as the program runs

    // Puts the action into a group, so that `KillActions` reaches it.
    void RegisterAction(const RKAction* action, const char* group = ALL_GROUPS);
    // Ends the actions of a group without their events; their sequences hear that they are over. What was never put
    // into a group lives on.
    void KillActions(const char* group = ALL_GROUPS);
    static constexpr const char* ALL_GROUPS = "Game"; // null means the same

    void SkipEvents();                                 // those that play and may be skipped
    void SkipActionsTargeting(const NiObject* object); // those that work on a node or face that is about to go
    void GlobalAbort(); // at the end of a game: all but its survivors, without their events

    void Shutdown();        // deletes them all
    void ResumeAfterLoad(); // when everything has been mended: playing actions go on

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    friend class RKAction;
    struct Entry {
        RKAction* action;
        std::optional<std::string> group;
    };
    using Actions = std::vector<ObjRef<RKAction>>;

    void Enter(RKAction& action);
    void Leave(const RKAction& action);

    template <class Match> Actions Find(Match match) const;
    static void ForEach(const Actions& actions, void (RKAction::*step)()); // passes by those that have ended meanwhile

    bool Save(RKFileStream& stream) const;
    bool Load(RKFileStream& stream);

    void ActionCompletedHandler(RKEvent* event);
    void ActionSkipHandler(RKEvent* event);
    void PlaySequenceActionHandler(RKEvent* event);
    void PlaySequenceActionDelayedHandler(RKEvent* event);

    std::vector<Entry> entries;
    float savedRealTime = 0; // of the game that was loaded
};

extern RKActionManager& g_kRKActionManager;
