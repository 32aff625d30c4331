#pragma once

#include <filesystem>

// Creates a working folder from the repository's `game/`: scripts and built content, but nothing that a player or an
// earlier run left there. Large built files are shared with the repository, which is safe because the program replaces
// files and never writes into them.
void MakeGameFolder(const std::filesystem::path& game, const std::filesystem::path& to);

// Lays the files of one folder over those of another.
void LayOver(const std::filesystem::path& files, const std::filesystem::path& folder);
