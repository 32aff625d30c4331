#pragma once

#include <string>

// Where the game is installed, and may write: what the settings say, else the working folder, which is then stored.
std::string FindGamePath();
// Where its sounds and models lie: what the settings say, else the game path. A stored folder that has gone does not
// count.
std::string FindDataPath(const std::string& gamePath);
