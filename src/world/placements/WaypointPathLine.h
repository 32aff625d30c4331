#pragma once

#include "engine/meshes/NiLines.h"

class BezierCurve;
class NiNode;

// A white line that shows a curve in a scene for as long as this object lives.
class WaypointPathLine {
public:
    WaypointPathLine(NiNode& parent, const BezierCurve& curve);
    ~WaypointPathLine();
    WaypointPathLine(const WaypointPathLine&) = delete;
    WaypointPathLine& operator=(const WaypointPathLine&) = delete;

private:
    NiPointer<NiLines> line;
};
