#pragma once

#include "engine/math/NiPoint2.h"
#include "engine/math/NiPoint3.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <initializer_list>

// Signed distance functions and their CSG operators. A shape is the distance from a point to its surface, negative
// inside. A combined distance may be too small, but never too large by more than a fifth, or the mesh gets holes.
using Field = std::function<float(const NiPoint3&)>;

namespace shape {

inline float Length(float x, float y) { return std::sqrt(x * x + y * y); }
inline float Mix(float a, float b, float t) { return a + (b - a) * t; }
inline float Clamp01(float t) { return std::clamp(t, 0.0f, 1.0f); }
// 0 up to a, 1 from b on, smooth between.
inline float Step(float a, float b, float x)
{
    const float t = Clamp01((x - a) / (b - a));
    return t * t * (3 - 2 * t);
}
inline NiPoint3 MirrorX(const NiPoint3& p) { return {std::abs(p.x), p.y, p.z}; }
inline NiPoint2 Turn(float x, float y, float angle) // by +angle
{
    const float c = std::cos(angle), s = std::sin(angle);
    return {c * x - s * y, s * x + c * y};
}
// The nearest of `count` equal sectors round the z axis, turned onto the x axis.
inline NiPoint3 Sector(const NiPoint3& p, int count)
{
    const float sector = 6.2831853f / static_cast<float>(count);
    const NiPoint2 q = Turn(p.x, p.y, -std::round(std::atan2(p.y, p.x) / sector) * sector);
    return {q.x, q.y, p.z};
}

// Joining and cutting. The smooth forms round the seam over about the width k.
inline float Union(float a, float b) { return std::min(a, b); }
template <class... More> float Union(float a, float b, More... more) { return Union(std::min(a, b), more...); }
inline float Common(float a, float b) { return std::max(a, b); }
inline float Cut(float a, float tool) { return std::max(a, -tool); }
inline float SmoothUnion(float a, float b, float k)
{
    const float h = std::max(k - std::abs(a - b), 0.0f) / k;
    return std::min(a, b) - h * h * k * 0.25f;
}
inline float SmoothCut(float a, float tool, float k) { return -SmoothUnion(-a, tool, k); }

// Which of some distances is the least.
inline int Nearest(std::initializer_list<float> distances)
{
    return static_cast<int>(std::min_element(distances.begin(), distances.end()) - distances.begin());
}

// Flat shapes.
inline float Box2(float x, float y, float halfX, float halfY)
{
    const float dx = std::abs(x) - halfX, dy = std::abs(y) - halfY;
    return Length(std::max(dx, 0.0f), std::max(dy, 0.0f)) + std::min(std::max(dx, dy), 0.0f);
}
inline float RoundBox2(float x, float y, float halfX, float halfY, float round)
{
    return Box2(x, y, halfX - round, halfY - round) - round;
}

// A flat shape pulled along an axis: `flat` is its distance, `along` the coordinate on the axis.
inline float Extrude(float flat, float along, float half)
{
    const float d = std::abs(along) - half;
    return std::min(std::max(flat, d), 0.0f) + Length(std::max(flat, 0.0f), std::max(d, 0.0f));
}

inline float Sphere(const NiPoint3& p, float radius) { return p.Length() - radius; }
inline float Ellipsoid(const NiPoint3& p, const NiPoint3& radii)
{
    const float k0 = NiPoint3(p.x / radii.x, p.y / radii.y, p.z / radii.z).Length();
    const float k1 = NiPoint3(p.x / (radii.x * radii.x), p.y / (radii.y * radii.y), p.z / (radii.z * radii.z)).Length();
    return k1 > 1e-9f ? k0 * (k0 - 1) / k1 : -std::min({radii.x, radii.y, radii.z});
}
inline float Box(const NiPoint3& p, const NiPoint3& half, float round = 0)
{
    const NiPoint3 d(std::abs(p.x) - half.x + round, std::abs(p.y) - half.y + round, std::abs(p.z) - half.z + round);
    const NiPoint3 out(std::max(d.x, 0.0f), std::max(d.y, 0.0f), std::max(d.z, 0.0f));
    return out.Length() + std::min(std::max({d.x, d.y, d.z}), 0.0f) - round;
}
// Rods along each axis, centred on the origin.
inline float RodX(const NiPoint3& p, float radius, float half) { return Extrude(Length(p.y, p.z) - radius, p.x, half); }
inline float RodY(const NiPoint3& p, float radius, float half) { return Extrude(Length(p.x, p.z) - radius, p.y, half); }
inline float RodZ(const NiPoint3& p, float radius, float half) { return Extrude(Length(p.x, p.y) - radius, p.z, half); }
// Rings around each axis: `radius` to the middle of a round or rectangular band.
inline float RingZ(const NiPoint3& p, float radius, float thick)
{
    return Length(Length(p.x, p.y) - radius, p.z) - thick;
}
inline float BandY(const NiPoint3& p, float radius, float halfDeep, float halfWide, float round = 0)
{
    return RoundBox2(Length(p.x, p.z) - radius, p.y, halfDeep, halfWide, round);
}
inline float BandZ(const NiPoint3& p, float radius, float halfDeep, float halfWide, float round = 0)
{
    return RoundBox2(Length(p.x, p.y) - radius, p.z, halfDeep, halfWide, round);
}

// From a to b, round ends, the radius changing evenly.
inline float Limb(const NiPoint3& p, const NiPoint3& a, const NiPoint3& b, float radiusA, float radiusB)
{
    const NiPoint3 ab = b - a, ap = p - a;
    const float t = Clamp01(ap.Dot(ab) / ab.SqrLength());
    return (ap - ab * t).Length() - Mix(radiusA, radiusB, t);
}
inline float Limb(const NiPoint3& p, const NiPoint3& a, const NiPoint3& b, float radius)
{
    return Limb(p, a, b, radius, radius);
}

// A closed outline in a plane, its points in order. For plates: fins, arms, keels.
template <std::size_t N> float Outline(float x, float y, const NiPoint2 (&points)[N])
{
    float nearest = 1e30f, sign = 1;
    for (std::size_t i = 0, j = N - 1; i < N; j = i++) {
        const NiPoint2 edge = points[j] - points[i];
        const float wx = x - points[i].x, wy = y - points[i].y;
        const float t = Clamp01((wx * edge.x + wy * edge.y) / (edge.x * edge.x + edge.y * edge.y));
        const float bx = wx - edge.x * t, by = wy - edge.y * t;
        nearest = std::min(nearest, bx * bx + by * by);
        const bool above = y >= points[i].y, below = y<points[j].y, left = edge.x * wy> edge.y * wx;
        if ((above && below && left) || (!above && !below && !left))
            sign = -sign;
    }
    return sign * std::sqrt(nearest);
}

// A value that runs smoothly through given stations, without overshooting them; flat beyond the ends.
template <std::size_t N> float Profile(float at, const NiPoint2 (&stations)[N])
{
    if (at <= stations[0].x)
        return stations[0].y;
    if (at >= stations[N - 1].x)
        return stations[N - 1].y;
    std::size_t i = 0;
    while (at > stations[i + 1].x)
        ++i;
    const auto slope = [&](std::size_t k) {
        return (stations[k + 1].y - stations[k].y) / (stations[k + 1].x - stations[k].x);
    };
    const auto tangent = [&](std::size_t k) {
        if (k == 0 || k == N - 1)
            return k == 0 ? slope(0) : slope(N - 2);
        const float a = slope(k - 1), b = slope(k);
        return a * b <= 0 ? 0 : 2 * a * b / (a + b);
    };
    const float width = stations[i + 1].x - stations[i].x, t = (at - stations[i].x) / width;
    const float t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * stations[i].y + (t3 - 2 * t2 + t) * width * tangent(i) +
           (3 * t2 - 2 * t3) * stations[i + 1].y + (t3 - t2) * width * tangent(i + 1);
}

// The direction in which the distance grows: the surface's normal, of length 1.
inline NiPoint3 Normal(const Field& field, const NiPoint3& p, float reach)
{
    const float h = reach * 0.57735027f;
    const float a = field({p.x + h, p.y - h, p.z - h}), b = field({p.x - h, p.y - h, p.z + h});
    const float c = field({p.x - h, p.y + h, p.z - h}), d = field({p.x + h, p.y + h, p.z + h});
    return NiPoint3(a - b - c + d, -a - b + c + d, -a + b - c + d).Unitized();
}

} // namespace shape
