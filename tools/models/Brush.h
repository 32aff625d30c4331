#pragma once

#include "tools/models/ModelSource.h"

// Building blocks of procedural textures: noise, plates, seams and windows. All of it depends only on the position, so
// the same spot looks the same at every level of detail.
namespace brush {

float Chance(int a, int b = 0, int c = 0); // a hash of the arguments, 0 to 1
float Noise(const NiPoint3& p);            // 0 to 1, changes over a distance of about 1
float Clouds(const NiPoint3& p, int octaves = 4);

NiColor Mix(const NiColor& a, const NiColor& b, float t);
inline NiColor Grey(float v) { return {v, v, v}; }

// 1 within `half` of the line at distance 0, fading over a texel.
inline float Line(float distance, float half, float texel)
{
    return shape::Clamp01((half + texel * 0.5f - std::abs(distance)) / texel);
}

// Plates laid in courses, like planks: u runs along a course, v across. Each course is shifted, lengths vary, and some
// plates are divided again.
struct Plate {
    float tone; // -1 to 1, one value a plate
    float seam; // 1 on the line between plates
    float rim;  // 1 just inside it
    int number;
};
Plate Plates(float u, float v, float length, float width, float texel, int seed);

// A row of windows along u, its middle at v = 0. They come in groups with dark places between.
struct Window {
    float pane = 0;   // 1 on the glass
    float frame = 0;  // 1 on the frame round it
    float light = 0;  // how bright the room behind is, 0 dark
    float middle = 0; // where it stands along u: a wall that ends there has no window, rather than half of one
};
struct WindowRow {
    float pitch, width, height; // from window to window; of the glass
    float lit;                  // the share that shines
    int group;                  // windows in a group, wall between; 0 = one long row
    int seed;
};
Window Windows(float u, float v, const WindowRow& row, float texel);
void AddWindow(Paint& paint, const Window& window);

// Painted steel: plates of two sizes, runs of dirt, worn bright edges. u runs along the plates, v across them.
struct Plating {
    float length, width;
    int seed;
};
Paint Steel(const Surface& spot, const NiColor& ground, float u, float v, const Plating& plating);

// Light that a lamp throws on what stands near it: 1 close before it, fading over `reach`.
float Spill(const Surface& spot, const NiPoint3& lamp, float reach);
// Adds such light to a painted spot, in a way that shows in the dark.
void Shine(Paint& paint, const NiColor& light, float strength);

} // namespace brush
