#pragma once

#include <string>
#include <vector>

// Draws a model with the program's own renderer, from all sides, close up, in the dark, and as small as its class must
// still be known: one picture to look at. Further files are its coarser levels, drawn at the distances where they come.
bool DrawSheet(const std::string& picture, const std::vector<std::string>& models);
