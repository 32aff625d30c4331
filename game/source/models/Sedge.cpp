/*
 * Models a planet as a plain sphere, with everything else painted on. The paint depends only on
 * the direction from the centre and goes on in layers: sea, land, ice, then cloud. The masks made
 * on the way also dim the gloss and the town lights, so the order of the steps matters.
 */
#include "tools/models/Brush.h"

// The planet below Helmsreach: dark seas, reed-green coasts, ice at the poles and weather, harbour towns
// that shine at night, and a thin blue atmosphere.
namespace sedge_source {

using namespace shape;

constexpr float RADIUS = 100;

static float Shape(const NiPoint3& p) { return Sphere(p, RADIUS); }

static Paint Skin(const Surface& s)
{
    const NiPoint3 n = s.place.Unitized();
    const float north = std::abs(n.z);
    // Three noises push the point about before the height is read, which bends the coastlines;
    // their offsets and scales differ so that the three are not alike.
    const NiPoint3 bent = n * 2.1f + NiPoint3(brush::Clouds(n * 3.1f), brush::Clouds(n * 3.3f + NiPoint3(9, 0, 0)),
                                              brush::Clouds(n * 2.9f + NiPoint3(0, 9, 0))) *
                                         0.9f;
    const float height = brush::Clouds(bent, 7) + 0.05f * (brush::Clouds(n * 24, 3) - 0.5f);
    const float land = Step(0.525f, 0.535f, height);

    // the sea is lighter over the shelves
    Paint paint{brush::Mix({0.012f, 0.045f, 0.10f}, {0.05f, 0.20f, 0.24f}, Step(0.46f, 0.535f, height)), 0, 0.7f};
    const float dry = Clamp01(Step(0.35f, 0.65f, brush::Clouds(n * 4.7f, 5)) * 0.9f - 0.4f * north + 0.1f);
    NiColor ground = brush::Mix({0.10f, 0.17f, 0.06f}, {0.40f, 0.31f, 0.17f}, dry);
    ground = brush::Mix(ground, {0.23f, 0.19f, 0.15f}, Step(0.60f, 0.70f, height));
    ground = ground * (0.75f + 0.5f * brush::Clouds(n * 40, 3));
    paint.colour = brush::Mix(paint.colour, ground, land);
    // With neutral noise and low ground, ice starts at north = 0.80, about 53 degrees of latitude,
    // and is full at 0.87; ground higher than 0.56 freezes sooner.
    const float ice =
        Step(0.80f, 0.87f, north + 0.16f * (brush::Clouds(n * 6, 5) - 0.5f) + 0.25f * std::max(0.0f, height - 0.56f));
    paint.colour =
        brush::Mix(paint.colour, NiColor{0.80f, 0.86f, 0.90f} * (0.85f + 0.3f * brush::Clouds(n * 14, 4)), ice);
    // Land, ice and, further down, cloud each take the shine away, so it stays on open sea.
    paint.gloss *= (1 - land) * (1 - ice);

    // weather runs in bands with the planet's turning, torn by whirls
    const NiPoint3 wind =
        NiPoint3(n.x * 2.2f, n.y * 2.2f, n.z * 4.2f) + NiPoint3(brush::Clouds(n * 2.6f + NiPoint3(3, 1, 7)),
                                                                brush::Clouds(n * 2.6f + NiPoint3(7, 3, 1)),
                                                                brush::Clouds(n * 2.6f + NiPoint3(1, 7, 3))) *
                                                           2.6f;
    const float cloud = Step(0.50f, 0.72f, brush::Clouds(wind, 7) + 0.05f * std::sin(n.z * 9));
    paint.colour = brush::Mix(paint.colour, {0.88f, 0.90f, 0.92f}, cloud * 0.94f);
    paint.gloss *= 1 - cloud;

    // harbours: lights along the coasts, seen where it is night
    const float coast = land * (1 - Step(0.535f, 0.575f, height)) * (1 - ice);
    const float town = Step(0.55f, 0.66f, brush::Clouds(n * 9, 3)),
                street = Step(0.56f, 0.70f, brush::Clouds(n * 75, 2));
    // A product, so one zero puts the light out: the strip fades inland from height 0.535 to
    // 0.575, and ice or cloud hides it.
    paint.glow = coast * town * street * (1 - cloud);
    return paint;
}

} // namespace sedge_source

const HullSource sedge{
    .bounds = {{-104, -104, -104}, {104, 104, 104}},
    .cell = 2.5f,
    .shade = 1,
    .shape = sedge_source::Shape,
    .part = nullptr,
    .paint = sedge_source::Skin,
    .levels = {{6000, 2048}},
    .lights = Lights::TOWNS,
    .planet =
        PlanetSource{
            .radius = sedge_source::RADIUS,
            .nightBrightness = 0.32f,
            .airColor = {0.36f, 0.64f, 1.1f},
            .airThickness = 0.04f,
        },
};
