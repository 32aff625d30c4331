#pragma once

#include <cstdint>
#include <string>

// What the host has chosen for a match. The scripts keep it: the mission in a variable, and the limits as globals of
// Multiplayer.MissionMenusShared.
namespace MatchSettings {

std::string GetMission(); // its module
void SetMission(const std::string& module);
std::string GetMissionModule(const std::string& folder); // for a folder of Scripts/Multiplayer/Episode

std::int32_t Read(const char* global, std::int32_t missing);
std::int32_t GetPlayerLimit();

} // namespace MatchSettings
