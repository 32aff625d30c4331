#pragma once

#include "tools/models/Atlas.h"
#include "tools/models/ModelSource.h"

// A share of full brightness as a picture holds it.
inline std::uint8_t ToByte(float v) { return static_cast<std::uint8_t>(std::lround(std::clamp(v, 0.0f, 1.0f) * 255)); }

// Bakes a mesh's whole texture. Each texel is projected onto the exact shape, so that all levels of detail show the
// same plates and windows.
Canvas PaintSkin(const Mesh& mesh, const Atlas& atlas, const HullSource& source);
// The same surface in several paints.
std::vector<Canvas> PaintSkins(const Mesh& mesh, const Atlas& atlas, const HullSource& source,
                               const std::vector<std::function<Paint(const Surface&)>>& paints);
