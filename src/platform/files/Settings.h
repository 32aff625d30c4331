#pragma once

#include <optional>
#include <string>
#include <string_view>

// What belongs to this installation and not to a player: kept in settings.ini in the working folder, for a person to
// edit. Other preferences live in Options.cfg.
//
//   Install Path    where the game was first started
//   Data Path       where its sounds and models lie, when they lie elsewhere
//   Executable      the program's file
//   Local Address   the address of this machine that the network uses; several hosts on one machine need one each
//                   (127.0.0.2, 127.0.0.3 ...)
//   Listing Key     the game's key at the master server that masterserver.txt names
//   CD Folder       a folder of music tracks that stands for the disc
constexpr const char* SETTINGS_FILE = "settings.ini";
std::optional<std::string> GetSetting(std::string_view name);
// False when the file could not be written; then nothing has changed.
bool SetSetting(std::string_view name, std::string_view value);
