#pragma once

#include <filesystem>

// Makes a working folder for a program from the repository's `game/`: its scripts and what the tools have built, and
// nothing that a player or an earlier run left there. Large built files are shared with the repository; the program
// never writes into a file that stands, it replaces it.
void MakeGameFolder(const std::filesystem::path& game, const std::filesystem::path& to);

// Lays the files of one folder over those of another.
void LayOver(const std::filesystem::path& files, const std::filesystem::path& folder);
