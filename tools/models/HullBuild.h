#pragma once

#include "tools/models/ModelSource.h"

#include <string>

// Makes a hull's model file with all its levels and skins. "a/Lampwright.NIF" brings "a/LampwrightMid.NIF" and
// "a/LampwrightFar.NIF" with it, and for each of them in "a/High", "a/Medium" and "a/Low" the skin, named like the
// model with "_glow" behind, and its gloss, the same with "_glow_gloss". Prints what came of each level. False, after a
// sentence, when a level is not one closed shell or a file cannot be written.
bool BuildHull(const HullSource& source, const std::string& file);
