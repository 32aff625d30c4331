#pragma once

#include <string>

// Speaks one line of a source, named like the sound file, with the voice of its speaker, and writes beside it the
// ".LIP" file from which faces take the shapes of the mouth.
void MakeSpeech(const std::string& voicesFile, const std::string& linesFile, const std::string& soundFile);
