#pragma once

#include "framework/actions/RKAction.h"
#include "framework/events/RKEventHandlerObject.h"

#include <optional>
#include <string>
#include <vector>

// Tracks all live actions in the order of their creation. It plays and ends them on command events, ends them in bulk,
// and resumes them after a load.
class RKActionManager : public RKEventHandlerObject {
    RK_CLASS(RKActionManager, RKEventHandlerObject, CT_RK_ACTION_MANAGER, OwnHandlers{})
    using RKEventHandlerObject::RKEventHandlerObject;

    // Puts the action into a group, so that `KillActions` reaches it.
    void RegisterAction(const RKAction* action, const char* group = ALL_GROUPS);
    // Ends the actions of a group without their events; their sequences are told that they are over. Actions that are
    // in no group are not affected.
    void KillActions(const char* group = ALL_GROUPS);
    static constexpr const char* ALL_GROUPS = "Game"; // null means the same

    void SkipEvents();                                 // those that play and may be skipped
    void SkipActionsTargeting(const NiObject* object); // those that work on a node or face that is about to go
    void GlobalAbort(); // at the end of a game: all but its survivors, without their events

    void Shutdown();        // deletes them all
    void ResumeAfterLoad(); // after the fix-up: playing actions continue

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
    static void ForEach(const Actions& actions, void (RKAction::*step)()); // skips actions that end during the loop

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
