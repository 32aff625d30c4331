#pragma once

#include <string>

// Whether another copy of the game runs in this folder. Somebody who copies the game copies its settings and saved
// games too, which name the original's folder: the copy must not write there.
bool IsOtherInstallation(const std::string& folder);

// Where the game is installed, and may write: what the settings say, else the working folder, which is then stored.
std::string FindGamePath();
// Where its sounds and models lie: what the settings say, else the game path. A stored folder that has gone does not
// count.
std::string FindDataPath(const std::string& gamePath);
