#pragma once

#include <string>

constexpr double MUSIC_LOUDNESS = -24; // LUFS as a whole: speech has -18

// Plays a piece that is written as text; see game/source/music. A piece that loops comes out without a seam.
void MakeMusic(const std::string& notesFile, const std::string& soundFile);
bool PieceLoops(const std::string& notesFile);
