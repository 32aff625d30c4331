#pragma once

#include "tools/models/ModelSource.h"
#include "tools/models/RoomLight.h"

// The parts of a room that the program dims, blinks or switches. Each is a node of the model, found by its name.
enum class Fitting {
    WALLS,       // "Normal": darkens at red alert
    RIBS,        // "Dim Maps": goes dark at red alert
    PROPS,       // "Gamma": as the walls, lit at its vertices
    CHANDELIER,  // "Red Off GlowAlpha": shines except at red alert
    INSTRUMENTS, // "Red On GlowAlpha": shine always
    ALARMS       // "Blinking GlowAlpha": shine with the pulse of the alert
};

// A room is furnished with solids that may stand in one another: what nobody can see is left away.
struct RoomPiece {
    const char* name;
    Fitting fitting;
    HullSource source; // its first level
};

// A flat display panel.
struct Display {
    NiPoint3 lowerLeft, right, up; // seen from before it
    int picture;
};

// A pane of glass, its corners in turn as seen from within. The shapes leave its place open, and the program shows
// there what lies outside the ship.
struct GlassPane {
    NiPoint3 corners[4];
};

struct RoomSource {
    BoundingBox bounds;
    float (*inside)(const NiPoint3&); // negative where people can be
    std::vector<RoomPiece> pieces;
    std::vector<Lamp> lamps;
    std::vector<Display> displays;
    Paint (*display)(int picture, float x, float y, float texel); // x and y from 0 to 1, upward
    std::vector<std::vector<GlassPane>> windows;                  // panes that are seen together are drawn together
};

extern const RoomSource wheelhouse;
