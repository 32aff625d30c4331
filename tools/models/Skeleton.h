#pragma once

#include "engine/scene/NiBone.h"

#include <vector>

// The skeleton of all characters as a tree of scene nodes, indexed as in the source. Each bone has a keyframe
// controller without keys, because the program animates only nodes that have one.
std::vector<NiPointer<NiBone>> MakeSkeleton();
