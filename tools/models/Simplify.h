#pragma once

#include "tools/models/Mesh.h"
#include "tools/models/Shape.h"

// Mesh simplification by edge collapse in the order of least quadric error. It never opens or pinches the surface,
// never flips a face, and makes no edge longer than `longest`: highlights are computed per vertex, so a large face
// would lose them. It may end above the wanted count. Vertices inside of `kept`, if given, stay where they are.
Mesh Simplify(const Mesh& mesh, int triangles, float longest, const Field& kept = {});
