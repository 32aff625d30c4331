#pragma once

#include "app/campaign/ScriptObjectSlot.h"

class Mission;

// A chapter of the game: one mission after another.
class Episode : public ScriptObject {
    RK_CLASS(Episode, ScriptObject, CT_EPISODE, Creatable{}, OwnHandlers{})

    explicit Episode(std::int32_t id = 0);
    explicit Episode(const char* script);

    static Episode* GetCurrent();           // null without one
    static std::int32_t GetNextEventType(); // of the present one; 0 without one

    void OnIdle() override;
    void Terminate(RKEvent* done) override;
    void AddPersistentModule(const char* name) override;

    // The event is sent when the mission has started, or at once when it is the present one already.
    void LoadMission(const char* name, RKEvent* done);
    Mission* GetCurrentMission() const;

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    void MissionStarted();
    void LoadMissionHandler(RKEvent* event);

    ScriptObjectSlot<Mission> mission{*this, ET_LOAD_MISSION};
};
