#pragma once

#include "tools/models/DistanceGrid.h"
#include "tools/models/Mesh.h"

// Meshes a distance field by dual marching cubes: one vertex for each piece of surface in a cell, where the tangent
// planes of the cell's crossings meet, so that edges stay sharp. The bounds must contain the whole shape, and nothing
// may be thinner than two cells.
Mesh SkinOf(const Field& field, const BoundingBox& bounds, float cell);
