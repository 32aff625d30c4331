// The lines that mark each family of ship properties on the model.

#include "ships/properties/PropertyClasses.h"

#include <cmath>

constexpr NiColorA RED{1, 0, 0, 1}, GREEN{0, 1, 0, 1}, BLUE{0, 0, 1, 1}, WHITE = NiColorA::WHITE;

namespace {

struct Ray {
    NiPoint3 offset;
    NiColorA color = WHITE;
};

} // namespace

// Needs `lines.center` to be set already, since vertices are stored as absolute points. The three
// arrays grow together and so stay equally long.
static void AddVertex(MarkerLines& lines, const NiPoint3& offset, const NiColorA& color, bool joinedToNext)
{
    lines.vertices.push_back(lines.center + offset);
    lines.colors.push_back(color);
    lines.joined.push_back(joinedToNext);
}

// Each ray takes two vertices, and its end is not joined, so that no line runs on to the next ray.
// An empty list gives just the centre and the radii, which `Ellipse` builds on.
static MarkerLines Rays(const NiPoint3& origin, float radius, std::initializer_list<Ray> rays)
{
    MarkerLines lines;
    lines.center = origin;
    lines.initialRadius = lines.radius = radius;
    for (const Ray& ray : rays) {
        AddVertex(lines, {}, ray.color, true);
        AddVertex(lines, ray.offset, ray.color, false);
    }
    return lines;
}

// The vectors carry the drawn lengths; `radius` only sets the bounding sphere.
static MarkerLines Axes(const NiPoint3& origin, float radius, const NiPoint3& forward, const NiPoint3& up,
                        const NiPoint3& right)
{
    return Rays(origin, radius, {{forward, RED}, {up, GREEN}, {right, BLUE}});
}

// Rodrigues' formula, by the right-hand rule. The axis is used as it is, so an arc whose vectors are not of unit length
// looks distorted.
static NiPoint3 Rotated(const NiPoint3& vector, const NiPoint3& axis, float angle)
{
    // Turning (0, 1, 0) by 90 degrees about (0, 0, 1) leaves only the cross product, (-1, 0, 0):
    // forward turns to the left.
    const float cosine = std::cos(angle);
    return cosine * vector + std::sin(angle) * axis.Cross(vector) + (1 - cosine) * axis.Dot(vector) * axis;
}

// Rays to the four corners of a firing arc, and their outline. Positive width angles are drawn to the left, although
// phaser banks count them to the right: an asymmetric arc appears mirrored.
static MarkerLines ArcFrame(const NiPoint3& origin, const FiringArc& arc, float scale)
{
    // Turns the scaled forward vector about the up vector first, then tilts the result about the
    // arc's own right vector, which does not turn along. Swapping the two steps would give other
    // corners.
    const auto corner = [&](float width, float height) {
        return Rotated(Rotated(scale * arc.forward, arc.up, width), arc.GetOrientationRight(), height);
    };
    const AngleRange width = arc.arcWidthAngles, height = arc.arcHeightAngles;
    // The letters run around the frame: a to b changes only the height, b to c only the width.
    const NiPoint3 a = corner(width.min, height.min), b = corner(width.min, height.max);
    const NiPoint3 c = corner(width.max, height.max), d = corner(width.max, height.min);

    MarkerLines lines = Rays(origin, scale, {{a}, {b}, {d}, {c}});
    for (const NiPoint3& point : {a, d, c, b})
        AddVertex(lines, point, WHITE, true);
    // Repeats the first corner to close the outline. With the eight vertices of the rays, the set
    // has 13.
    AddVertex(lines, a, WHITE, false);
    return lines;
}

static MarkerLines Ellipse(const NiPoint3& center, float radius, const NiPoint3& firstAxis, const NiPoint3& secondAxis)
{
    constexpr int VERTICES = 180;
    MarkerLines lines = Rays(center, radius, {});
    for (int i = 0; i < VERTICES; ++i) {
        // Steps of 2 degrees: vertex 0 lies at the end of the first axis, vertex 45 at the end of
        // the second.
        const float angle = static_cast<float>(i) * 2 * std::numbers::pi_v<float> / VERTICES;
        AddVertex(lines, std::cos(angle) * firstAxis + std::sin(angle) * secondAxis, WHITE, true);
    }
    return lines;
}

// The axes are as long as the weapon's radius, while the arc frame uses the scale taken from the
// host, so the frame stays visible on a large ship even if the weapon is small.
static std::vector<MarkerLines> AxesAndArcFrame(const SubsystemProperty& weapon, const FiringArc& arc, float scale)
{
    const float r = weapon.radius;
    return {Axes(weapon.position, r, r * arc.forward, r * arc.up, r * arc.GetOrientationRight()),
            ArcFrame(weapon.position, arc, scale)};
}

void PositionOrientationProperty::ShowOnModel(bool show, NiNode* host, NiNode* parent)
{
    if (!show) {
        marker.Hide();
    } else if (host) {
        // Without a host there is nothing to measure or attach to, so the call has no effect.
        const float scale = PropertyMarker::GetScale(*host);
        const MarkerLines axes = Axes(position, scale, scale * forward, scale * up, scale * right);
        marker.Show(*host, parent, {&axes, 1}, PropertyMarker::Alpha::INHERITED);
    }
}

// The virtual `GetMarkerLines` chooses the shape for each class. It is called anew each time, so
// showing a visible marker again moves it to the current values.
void SubsystemProperty::ShowOnModel(bool show, NiNode* host, NiNode* parent)
{
    if (!show)
        marker.Hide();
    else if (host)
        marker.Show(*host, parent, GetMarkerLines(PropertyMarker::GetScale(*host)), PropertyMarker::Alpha::OPAQUE);
}

// Draws six white arms along the model's axes, each as long as the radius, and ignores the host's
// scale.
std::vector<MarkerLines> SubsystemProperty::GetMarkerLines(float) const
{
    const NiPoint3 forward{0, radius, 0}, up{0, 0, radius}, right{radius, 0, 0};
    MarkerLines cross = Rays(position, radius, {{forward}, {up}, {right}, {-forward}, {-up}, {-right}});
    // Holds from the build until the marker is first moved; after that the subsystem's radius
    // applies.
    cross.initialRadius = 2.f;
    return {cross};
}

std::vector<MarkerLines> TorpedoTubeProperty::GetMarkerLines(float scale) const
{
    MarkerLines lines = Rays(position, scale, {{scale * direction, RED}, {radius * right, GREEN}});
    // Lets the first bounding sphere be computed from the vertices; later moves use `scale`.
    lines.initialRadius.reset();
    return {lines};
}

std::vector<MarkerLines> PhaserProperty::GetMarkerLines(float scale) const
{
    // These are the semi-axes of the ellipse, so the forward and right axes end on its outline.
    // With unit vectors and the default sizes, they are 1.4 and 1.8 long.
    const NiPoint3 along = length * forward, across = width * GetOrientationRight();
    return {Axes(position, std::max({radius, width, length}), along, radius * up, across),
            ArcFrame(position, *this, scale), Ellipse(position, std::max({scale, width, length}), across, along)};
}

std::vector<MarkerLines> PulseWeaponProperty::GetMarkerLines(float scale) const
{
    return AxesAndArcFrame(*this, *this, scale);
}

std::vector<MarkerLines> TractorBeamProperty::GetMarkerLines(float scale) const
{
    return AxesAndArcFrame(*this, *this, scale);
}
