#pragma once

#include "engine/scene/NiBone.h"

#include <vector>

// The skeleton of all figures as scene nodes, each below its parent, by their numbers in the source. Every one has a
// keyframe controller without keys: the program moves only what has one.
std::vector<NiPointer<NiBone>> MakeSkeleton();
