#pragma once

#include "engine/math/NiPoint3.h"

#include <string>
#include <vector>

// Draws a model with the program's own renderer, from all sides, close up, in the dark, and as small as its class must
// still be known: one picture to look at. Further files are its coarser levels, drawn at the distances where they come.
bool DrawSheet(const std::string& picture, const std::vector<std::string>& models);

// One picture from a place towards another.
bool DrawView(const std::string& picture, const std::string& model, const NiPoint3& eye, const NiPoint3& target);
