#pragma once

#include "engine/math/NiColor.h"
#include "tools/models/Skin.h"

#include <optional>
#include <vector>

// What a paint function is told of the spot that it colours.
struct Surface {
    NiPoint3 place, normal;
    float texel; // width of a texel, in the model's units
    float edge;  // 0 on even ground, 1 on a sharp outer edge
    float open;  // 0 in a deep corner, 1 where nothing stands in the way of light
    int part;    // what the source's `part` says of the place
};

struct Paint {
    NiColor colour;
    float glow = 0;  // how much of the colour shines by itself
    float gloss = 0; // strength of highlights
};

// How a skin shines in the dark.
enum class Lights {
    NONE,
    GLOW,  // its own colours, as far as the ship's glow is on
    TOWNS, // a separate light texture that shows only on the night side of a planet
};

// What makes a ball around the origin a planet.
struct PlanetSource {
    float radius;          // of the ground, which is the model's bound: a planet is scaled by its bound
    float nightBrightness; // how much of the ambient light the ground reflects
    NiColor airColor;      // just above the ground in full light; it fades upward
    float airThickness;    // as a fraction of the radius
};

// A hull as its source file describes it: bow +Y, up +Z, starboard +X.
struct HullSource {
    struct Level {
        int triangles, texture; // the texture's width in texels
    };
    BoundingBox bounds; // holds the whole shape with a little air round it
    float cell;
    float shade; // how far walls keep the light from each other
    Field shape;
    std::function<int(const NiPoint3&)> part; // the piece of the shape that a place belongs to; may be empty
    std::function<Paint(const Surface&)> paint;
    std::vector<Level> levels; // up to three, from near to far
    Field mast = {};           // holds a mast with a light on top, which the third level must not lose
    Lights lights = Lights::GLOW;
    std::optional<PlanetSource> planet = {};
};

extern const HullSource asteroids[4], beacon, box, chain, chandler, coldWick, darkGreatLight, driftingLight, greatLight,
    harbourOffice, lampwright, lighthall, probe, raiderCabin, sedge, snuffer, taper;
