/*
 * Reads and writes the host's choices where the scripts keep them, so that no second copy in C++
 * can fall out of step.
 */
#include "match/lobby/MatchSettings.h"

#include "app/campaign/VarManagerClass.h"
#include "match/MultiplayerGame.h"
#include "script/PyEmbed.h"

namespace MatchSettings {

std::string GetMission()
{
    // Without a mission the result is empty, not null.
    const char* module = g_kVarManager.GetStringVariable("Multiplayer", "Mission");
    return module ? module : "";
}

void SetMission(const std::string& module)
{
    g_kVarManager.SetStringVariable("Multiplayer", "Mission", module.c_str());
}

// The folder Abc gives Multiplayer.Episode.Abc.Abc; callers append Name or Menus to reach its
// companion modules.
std::string GetMissionModule(const std::string& folder) { return "Multiplayer.Episode." + folder + "." + folder; }

std::int32_t Read(const char* global, std::int32_t missing)
{
    return PyEmbed_GetModuleValue<std::int32_t>("Multiplayer.MissionMenusShared", global).value_or(missing);
}

std::int32_t GetPlayerLimit() { return Read("g_iPlayerLimit", MultiplayerGame::MAX_PLAYERS); }

} // namespace MatchSettings
