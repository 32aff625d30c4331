/*
 * Carries calls from an episode down to the mission in its slot: idle time, termination and
 * persistent modules. A mission is loaded by name or by event, and both ways end in
 * MissionStarted, which lets the slot send the event that waits for it. Goals and tooltips share
 * this class but are handled apart from the mission.
 */
#include "app/campaign/Episode.h"

#include "app/VeldanModule.h"
#include "app/campaign/Mission.h"
#include "framework/LocalMachine.h"
#include "network/PeerMessage.h"
#include "screens/dialogs/HXMissionLog.h"
#include "script/PyEmbed.h"

Episode::Episode(std::int32_t id) : ScriptObject(id) {}
Episode::Episode(const char* script) : ScriptObject(script, ET_FIRST_EPISODE_SCRIPT_EVENT) {}

Episode* Episode::GetCurrent()
{
    const Game* game = Game::GetCurrentGame();
    return game ? game->GetCurrentEpisode() : nullptr;
}

std::int32_t Episode::GetNextEventType()
{
    Episode* episode = GetCurrent();
    return episode ? episode->GetInstanceNextEventType() : 0;
}

void Episode::OnIdle()
{
    // Holds the episode until the method returns: work done in the mission's idle time could end
    // it, and UpdateToolTips still needs its members.
    const ObjectInUse inUse(this);
    ScriptObject::OnIdle();
    if (Mission* present = GetCurrentMission()) {
        present->OnIdle();
        UpdateToolTips();
    } else {
        mission.SendDone();
    }
}

void Episode::Terminate(RKEvent* done)
{
    const ObjectInUse inUse(this);
    // A second call must not close everything again, so it only leaves its event to be sent when
    // the episode is gone.
    if (IsTerminating())
        return SendWhenGone(done);
    // The mission goes first, while the episode it belongs to and the world are still there.
    mission.Close();
    ClearWorld();
    ScriptObject::Terminate(done);
}

void Episode::ClearWorld()
{
    if (HXMissionLog* log = HXMissionLog::GetMissionLog())
        log->ClearLines();
    PyEmbed_CallFunction("MissionLib", "DeleteAllEpisodeTimers");
}

void Episode::AddPersistentModule(const char* name)
{
    ScriptObject::AddPersistentModule(name);
    if (Mission* present = GetCurrentMission())
        present->AddPersistentModule(name);
}

void Episode::LoadMission(const char* name, RKEvent* done)
{
    if (mission.Load(name, done))
        MissionStarted();
}

void Episode::LoadMissionHandler(RKEvent* event)
{
    if (mission.Load(event))
        MissionStarted();
}

void Episode::MissionStarted()
{
    mission.SendDone();
    // In single play and on the host nothing is sent; only a pure client has a host to tell.
    if (localMachine.IsMultiplayer() && !localMachine.IsHost())
        PeerMessage::Send(PeerMessage::Make(
            CLIENT_READY_MESSAGE, [](RKFileStream& stream) { stream.WriteBool(g_kVeldanModule.IsModemConnection()); }));
}

Mission* Episode::GetCurrentMission() const { return mission.Get(); }

void Episode::Fields(Record& record)
{
    ScriptObject::Fields(record);
    record.Values(lastToolTipCheck);
    mission.Fields(record);
}

ClassHandlers Episode::Handlers()
{
    return {
        On<&Episode::LoadMissionHandler>(ET_LOAD_MISSION, "Episode::LoadMissionHandler"),
        On<&Episode::ReportGoalInfoHandler>(ET_REPORT_GOAL_INFO, "Episode::ReportGoalInfoHandler"),
    };
}
