#pragma once

#include "tools/models/Mesh.h"

// The same surface with fewer triangles, by edge collapse in the order of the least quadric error. Never opens or
// pinches the surface, never turns a face over, and makes no edge longer than `longest`: highlights are worked out per
// vertex, so a large face would lose them. May end above the wanted count when nothing more can go.
Mesh Simplify(const Mesh& mesh, int triangles, float longest);
