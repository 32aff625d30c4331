/*
 * Computes procedural paint from hashed integers, with no stored state. Chance hashes whole
 * numbers, Noise blends its values between lattice points, and Clouds sums Noise at several
 * scales. Plates and Windows take flat coordinates and return masks with random values for the
 * piece that was hit. Steel combines two layers of plates with clouds into a finished Paint, which
 * AddWindow and Shine then alter in place; Spill supplies a strength for Shine.
 */
#include "tools/models/Brush.h"

namespace brush {

static std::uint32_t Scramble(std::uint32_t x)
{
    x ^= x >> 16, x *= 0x7feb352du, x ^= x >> 15, x *= 0x846ca68bu, x ^= x >> 16;
    return x;
}
// Rounds towards minus infinity; a plain cast would turn -0.5 into 0 and make the cell at the
// origin twice as wide.
static int Floor(float v) { return static_cast<int>(std::floor(v)); }

float Chance(int a, int b, int c)
{
    const std::uint32_t x =
        Scramble(static_cast<std::uint32_t>(a) * 0x8da6b343u ^ static_cast<std::uint32_t>(b) * 0xd8163841u ^
                 static_cast<std::uint32_t>(c) * 0xcb1ab31fu);
    // The top 24 bits fit a float exactly, so the result can be 0 but stays below 1.
    return static_cast<float>(x >> 8) / 16777216.0f;
}

float Noise(const NiPoint3& p)
{
    const int x = Floor(p.x), y = Floor(p.y), z = Floor(p.z);
    const auto ease = [](float t) { return t * t * (3 - 2 * t); };
    const float fx = ease(p.x - static_cast<float>(x)), fy = ease(p.y - static_cast<float>(y)),
                fz = ease(p.z - static_cast<float>(z));
    const auto row = [&](int dy, int dz) {
        return shape::Mix(Chance(x, y + dy, z + dz), Chance(x + 1, y + dy, z + dz), fx);
    };
    return shape::Mix(shape::Mix(row(0, 0), row(1, 0), fy), shape::Mix(row(0, 1), row(1, 1), fy), fz);
}

float Clouds(const NiPoint3& p, int octaves)
{
    float sum = 0, weight = 0.5f, total = 0;
    NiPoint3 q = p;
    for (int i = 0; i < octaves; ++i) {
        sum += weight * Noise(q), total += weight;
        weight *= 0.5f;
        // Other axes, so that the lattice does not show.
        q = {q.y * 2.03f + 7.1f, q.z * 2.03f - 3.7f, q.x * 2.03f + 1.3f};
    }
    // Dividing by the weights used keeps the range at 0 to 1: four octaves add up to only 0.9375.
    // At least one octave is needed, or this is 0 / 0.
    return sum / total;
}

NiColor Mix(const NiColor& a, const NiColor& b, float t) { return a * (1 - t) + b * t; }

Plate Plates(float u, float v, float length, float width, float texel, int seed)
{
    const int course = Floor(v / width);
    const float across = v - static_cast<float>(course) * width;
    const float stretch = 0.75f + 0.5f * Chance(course, seed, 1);
    const float own = length * stretch, shifted = u + Chance(course, seed, 2) * own;
    const int place = Floor(shifted / own);
    float along = shifted - static_cast<float>(place) * own, here = own, high = across, wide = width;
    // The shift leaves 28 bits, so the number is not negative and the + 1 for a second half below
    // cannot overflow. That + 1 gives the two halves tones of their own.
    int number = static_cast<int>(Scramble(static_cast<std::uint32_t>(course * 7919 + place * 104729 + seed)) >> 4);
    const float kind = Chance(number, 3);
    if (kind < 0.22f) { // two short ones
        here = own * 0.5f;
        number += along > here;
        along = along > here ? along - here : along;
    } else if (kind < 0.34f) { // two narrow ones
        wide = width * 0.5f;
        number += high > wide;
        high = high > wide ? high - wide : high;
    }
    const float edge = std::min({along, here - along, high, wide - high});
    // Seams keep at least 0.35 texel to each side, so they survive on coarse pictures: width 10
    // gives 0.12 at texel 0.1, but 0.35 at texel 1.
    const float half = std::max(width * 0.012f, texel * 0.35f);
    return {Chance(number, 5) * 2 - 1, Line(edge, half, texel), Line(edge - half * 3, half * 1.6f, texel), number};
}

Window Windows(float u, float v, const WindowRow& row, float texel)
{
    if (std::abs(v) > row.height)
        return {};
    const int place = Floor(u / row.pitch);
    if (row.group > 0) {
        // Rounds down left of zero too. With row.group 3 a group takes 5 places: place -1 gives 0
        // / 5 - 1 = -1 and becomes place 4 of group -1.
        const int group = place >= 0 ? place / (row.group + 2) : (place + 1) / (row.group + 2) - 1;
        const int inGroup = place - group * (row.group + 2);
        // Drops less than half of the windows, from the group's end: a row.group of 6 keeps 4 to
        // 6.
        const int count =
            row.group - static_cast<int>(Chance(group, row.seed, 9) * 0.5f * static_cast<float>(row.group));
        if (inGroup >= count || Chance(group, row.seed, 10) < 0.25f)
            return {};
    }
    Window window;
    window.middle = (static_cast<float>(place) + 0.5f) * row.pitch;
    const float x = u - window.middle;
    const float inside = std::min(row.width * 0.5f - std::abs(x), row.height * 0.5f - std::abs(v));
    window.pane = shape::Clamp01(inside / texel + 0.5f);
    window.frame = shape::Clamp01((inside + 0.16f) / texel + 0.5f) - window.pane;
    // A lit room gets at least 0.55, so AddWindow can tell lit from dark by light > 0.
    if (Chance(place, row.seed, 11) < row.lit)
        window.light = 0.55f + 0.45f * Chance(place, row.seed, 12);
    return window;
}

void AddWindow(Paint& paint, const Window& window)
{
    paint.colour = Mix(paint.colour, Grey(0.07f), window.frame * 0.6f);
    const NiColor light =
        Mix({1.0f, 0.66f, 0.30f}, {1.0f, 0.90f, 0.66f}, window.light * 2 - 1) * (0.45f + 0.5f * window.light);
    paint.colour = Mix(paint.colour, window.light > 0 ? light : NiColor{0.05f, 0.06f, 0.08f}, window.pane);
    paint.glow = shape::Mix(paint.glow, window.light > 0 ? 1.0f : 0.0f, window.pane);
    paint.gloss = shape::Mix(paint.gloss, 0.8f, window.pane);
}

Paint Steel(const Surface& spot, const NiColor& ground, float u, float v, const Plating& plating)
{
    const int seed = plating.seed;
    const Plate large = Plates(u, v, plating.length, plating.width, spot.texel, seed);
    const Plate small = Plates(u * 1.3f + 5, v, plating.length * 0.37f, plating.width * 0.5f, spot.texel, seed + 17);
    const bool fine = Chance(large.number, seed, 4) < 0.25f;  // some plates are made of small ones
    const bool newer = Chance(large.number, seed, 5) < 0.12f; // and some were replaced
    const NiPoint3& p = spot.place;
    const float dirt = Clouds({p.x * 0.1f, p.y * 0.045f, p.z * 0.1f});
    const float grain = Clouds(p * 0.9f, 3);
    // Down the sides.
    const float runs = Clouds({p.x * 0.9f, p.y * 0.9f, p.z * 0.08f}, 3) * (1 - std::abs(spot.normal.z));
    float tone = 1 + 0.05f * large.tone + (newer ? 0.16f * large.tone : 0) + (fine ? 0.06f * small.tone : 0);
    tone += (dirt - 0.5f) * 0.55f + (grain - 0.5f) * 0.14f - 0.35f * std::max(0.0f, runs - 0.45f);
    // The larger seam counts, not the sum, so a spot where seams of both sizes meet is not
    // darkened twice.
    tone *= 1 - 0.5f * std::max(large.seam, fine ? small.seam * 0.7f : 0);
    tone += 0.05f * large.rim;
    Paint paint{ground * tone, 0, 0.3f + 0.2f * large.tone + 0.5f * (0.5f - dirt) - 0.2f * large.seam};
    const float worn = spot.edge * shape::Step(0.35f, 0.65f, grain * 0.6f + dirt * 0.4f);
    paint.colour = Mix(paint.colour, {0.62f, 0.61f, 0.58f}, worn * 0.55f);
    paint.gloss += worn * 0.3f;
    paint.colour = paint.colour * (0.3f + 0.7f * spot.open);
    return paint;
}

float Spill(const Surface& spot, const NiPoint3& lamp, float reach)
{
    // Unitize returns the old length and leaves a unit vector, so the dot product below is a
    // cosine. The 0.2 lets light wrap round: it ends at a cosine of -0.25.
    NiPoint3 way = lamp - spot.place;
    const float far = way.Unitize();
    return std::max(0.0f, way.Dot(spot.normal) * 0.8f + 0.2f) * std::exp(-far / reach) * spot.open;
}

void Shine(Paint& paint, const NiColor& light, float strength)
{
    // Only the share that does not glow yet takes light, so several lamps approach 1 without
    // passing it: glow 0.6 and strength 0.5 give t = 0.2 and glow 0.8.
    const float t = shape::Clamp01(strength) * (1 - paint.glow);
    paint.colour = Mix(paint.colour, paint.colour * light * 1.4f, t);
    paint.glow += t;
}

} // namespace brush
