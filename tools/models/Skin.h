#pragma once

#include "tools/models/DistanceGrid.h"
#include "tools/models/Mesh.h"

// The surface of a shape as a closed mesh, by dual marching cubes: one vertex for each piece of surface in a cell, at
// the place where the tangent planes of the cell's crossings meet, so that edges stay sharp. The room must hold the
// whole shape; nothing of it may be thinner than two cells.
Mesh SkinOf(const Field& field, const BoundingBox& bounds, float cell);
