#pragma once

#include "tools/models/Mesh.h"
#include "tools/models/Shape.h"

// A box of space, from its lowest to its highest corner.
struct Room {
    NiPoint3 low, high;
};

// The surface of a shape as a closed mesh, by dual marching cubes: one vertex for each piece of surface in a cell, at
// the place where the tangent planes of the cell's crossings meet, so that edges stay sharp. The room must hold the
// whole shape; nothing of it may be thinner than two cells.
Mesh SkinOf(const Field& field, const Room& room, float cell);
