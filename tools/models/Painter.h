#pragma once

#include "tools/models/Atlas.h"
#include "tools/models/ModelSource.h"

// Paints a surface's whole picture, texel by texel: for each the place on the shape itself is found, so that all levels
// of detail show the same plates and windows.
Canvas PaintSkin(const Mesh& mesh, const Atlas& atlas, const HullSource& source);
// The same surface in several paints.
std::vector<Canvas> PaintSkins(const Mesh& mesh, const Atlas& atlas, const HullSource& source,
                               const std::vector<std::function<Paint(const Surface&)>>& paints);
