#pragma once

#include "engine/meshes/NiTriangles.h"

// The geometry that shows placements in the editor.
namespace PlacementMarker {

enum Colors { PLAIN, STATIC, NAV_POINT, COLOR_SETS };

// An arrow 10 units long that points forward, with a fin on top. All arrows of a colour set share their vertices.
NiPointer<NiTriangles> Create(Colors colors);
void SetColors(NiTriangles& marker, Colors colors);
void FreeSharedShapes(); // existing markers keep theirs

// Makes a shape show its vertex colours as they are, whatever the lighting. Path lines and grids use this too.
void MakeUnlit(NiAVObject& shape);

} // namespace PlacementMarker
