#pragma once

#include "app/campaign/ScriptObjectSlot.h"
#include "engine/math/NiPoint3.h"

class CharacterClass;
class Mission;

// A chapter of the game: one mission after another. It also keeps the player's goals, and shows the tooltip of the crew
// member at whom the captain looks.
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

    // A goal is a button in the "Objectives" of the "Commander" menu, with the key's text from the episode's database.
    // When it is pressed, the first officer speaks the line key + "Audio". Without that menu, goals are ignored.
    void RegisterGoal(const char* key);
    void RemoveGoal(const char* key);

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

protected:
    void ClearWorld() override;

private:
    void MissionStarted();
    void LoadMissionHandler(RKEvent* event);

    // _Bridge
    void ReportGoalInfoHandler(RKEvent* event);
    void UpdateToolTips();

    ScriptObjectSlot<Mission> mission{*this, ET_LOAD_MISSION};
    float lastToolTipCheck = 0; // seconds of game time
    NiPoint3 lastGaze;          // where the captain looked then
    ObjRef<CharacterClass> characterInView;
};
