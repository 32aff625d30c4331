/*
 * Works out the light on a surface in two passes. The constructor fills a lattice of air points
 * with the lamps' direct light; then At adds up the direct light at the surface and what a spread
 * of rays picks up from that lattice where they end. Both passes step through the same distance
 * grid. Nothing changes after construction.
 */
#include "tools/models/RoomLight.h"

#include "tools/models/Parallel.h"

RoomLight::RoomLight(const Field& solid, const BoundingBox& bounds_, std::vector<Lamp> lamps_)
    : bounds(bounds_), grid(solid, bounds, 2), lamps(std::move(lamps_))
{
    // The last point lies at or beyond the high bound: 95 wide gives 9 + 2 = 11 points, the last
    // at 100.
    for (int axis = 0; axis < 3; ++axis)
        points[axis] = static_cast<int>((bounds.high[axis] - bounds.low[axis]) / AIR) + 2;
    air.resize(static_cast<std::size_t>(points[0] * points[1] * points[2]));
    // Each z writes its own slice of the air, so slices do not disturb one another.
    Parallel(points[2], [&](int z) {
        for (int y = 0; y < points[1]; ++y)
            for (int x = 0; x < points[0]; ++x)
                air[static_cast<std::size_t>((z * points[1] + y) * points[0] + x)] = Straight(
                    bounds.low + NiPoint3(static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)) * AIR,
                    nullptr);
    });
}

// 1 when nothing stands in the way, less when the way passes close by something.
float RoomLight::Reaches(const NiPoint3& from, const NiPoint3& way, float far) const
{
    constexpr float softness = 9;
    float open = 1;
    for (float along = 1.5f; along < far;) {
        const float free = grid.At(from + way * along);
        if (free < 0.1f)
            return 0;
        // The tightest spot decides: 2 free at 36 along gives 9 * 2 / 36 = 0.5. The least step of
        // 1.2 below keeps the walk from stalling.
        open = std::min(open, softness * free / along);
        along += std::max(free, 1.2f);
    }
    return open;
}

NiColor RoomLight::Straight(const NiPoint3& place, const NiPoint3* normal) const
{
    NiColor sum;
    for (const Lamp& lamp : lamps) {
        NiPoint3 way = lamp.place - place;
        const float far = way.Unitize(), facing = normal ? way.Dot(*normal) : 0.5f;
        // At a distance equal to the reach the divisor is 2. Weak lamps are skipped before the
        // costly walk.
        const float strength = std::max(facing, 0.0f) / (1 + far * far / (lamp.reach * lamp.reach));
        if (strength > 0.003f)
            sum = sum + lamp.color * (strength * Reaches(place, way, far - 3));
    }
    return sum;
}

NiColor RoomLight::Bounced(const NiPoint3& place) const
{
    int low[3];
    float part[3];
    for (int axis = 0; axis < 3; ++axis) {
        // Stops short of the last point, as low + 1 is read too: 11 points give at most 9.999, so
        // 9 and 10.
        const float at =
            std::clamp((place[axis] - bounds.low[axis]) / AIR, 0.0f, static_cast<float>(points[axis]) - 1.001f);
        low[axis] = static_cast<int>(at);
        part[axis] = at - static_cast<float>(low[axis]);
    }
    NiColor sum;
    for (int i = 0; i < 8; ++i) {
        const int x = i & 1, y = i >> 1 & 1, z = i >> 2;
        const float weight = (x ? part[0] : 1 - part[0]) * (y ? part[1] : 1 - part[1]) * (z ? part[2] : 1 - part[2]);
        sum = sum +
              air[static_cast<std::size_t>(((low[2] + z) * points[1] + low[1] + y) * points[0] + low[0] + x)] * weight;
    }
    return sum;
}

NiColor RoomLight::At(const NiPoint3& place, const NiPoint3& normal) const
{
    const NiPoint3 start = place + normal * 1.2f;
    NiColor light = Straight(start, &normal);

    // What comes from all round: rays spread like the surface takes them in, each bringing the light that falls where
    // it ends, in the colour of wood and brass.
    constexpr int rays = 36;
    constexpr float farthest = 260;
    constexpr NiColor walls{0.80f, 0.62f, 0.46f};
    const NiPoint3 side = normal.Cross(std::abs(normal.z) < 0.8f ? NiPoint3::UNIT_Z : NiPoint3::UNIT_X).Unitized(),
                   other = normal.Cross(side);
    for (int i = 0; i < rays; ++i) {
        // The root spreads the rays evenly over a disc; lifted onto the half sphere they crowd
        // round the normal, so all weigh the same.
        const float round = static_cast<float>(i) * 2.3999632f, out = std::sqrt((static_cast<float>(i) + 0.5f) / rays);
        const NiPoint3 way =
            side * (std::cos(round) * out) + other * (std::sin(round) * out) + normal * std::sqrt(1 - out * out);
        float along = 1;
        for (int step = 0; step < 40 && along < farthest; ++step) {
            const float free = grid.At(start + way * along);
            if (free < 0.5f)
                break;
            along += std::max(free, 1.0f);
        }
        // Steps back from the wall into lit air: from 100 to 93, from 10 to 5.
        light = light + Bounced(start + way * std::max(along - 7, along * 0.5f)) * walls * (1.0f / rays);
    }
    // Bends bright light below 1 instead of clipping it: 1 becomes 0.88.
    const auto expose = [](float v) { return 1 - std::exp(-2.1f * v); };
    return {expose(light.r), expose(light.g), expose(light.b)};
}
