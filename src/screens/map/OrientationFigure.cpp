/*
 * Builds the figure from coloured triangles: two rings, the ticks and the disc, joined under one
 * node. All four meshes take their points from Station, which divides a circle into equal steps
 * starting at the bow, so the parts meet exactly. Mesh collects vertices and index triples and
 * hands them to a NiTriShape at the end.
 */
#include "screens/map/OrientationFigure.h"

#include "engine/meshes/NiTriShape.h"
#include "engine/scene/NiProperty.h"
#include "world/placements/PlacementMarker.h"

#include <cmath>
#include <numbers>

namespace OrientationFigure {
// CreateTicks needs a multiple of 8 here, or its longest ticks would not be evenly spaced. With 32
// they stand at 0, 8, 16 and 24: bow, side, stern and side.
constexpr int STATIONS = 32; // around each ring
constexpr NiPoint3 RIGHT{1, 0, 0}, FORWARD{0, 1, 0}, UP{0, 0, 1};
// The rings' cross-section is an equilateral triangle: from its centre to a corner, to a side, and half a side.
constexpr float TO_CORNER = 1.25f, TO_SIDE = 0.625f, HALF_SIDE = 1.0825f;

namespace {

struct Station {
    // The ring lies in the plane of the bow and `side`.
    Station(int index, const NiPoint3& side)
    {
        // Index 0 is the bow with whiteness 1, index 8 is a quarter turn towards `side` with 0.5,
        // and index 16 is the stern with 0, which leaves pure blue.
        const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(index) / STATIONS;
        const float whiteness = (std::cos(angle) + 1) / 2;
        outward = FORWARD * std::cos(angle) + side * std::sin(angle);
        tangent = side * std::cos(angle) - FORWARD * std::sin(angle);
        point = outward * RADIUS;
        color = {whiteness, whiteness, 1, 1};
    }

    NiPoint3 point, outward, tangent;
    NiColorA color;
};

struct Mesh {
    void AddVertex(const NiPoint3& point, const NiColorA& color)
    {
        arrays.vertices.push_back(point);
        arrays.colors.push_back(color);
        // The texture coordinates are not used for a picture; they keep the three arrays equally
        // long.
        arrays.textures.emplace_back(0.0f, 0.0f);
    }
    void AddTriangle(int a, int b, int c)
    {
        triangles.push_back(
            {{static_cast<std::uint16_t>(a), static_cast<std::uint16_t>(b), static_cast<std::uint16_t>(c)}});
    }
    // Moves both arrays out, so a Mesh can be finished once.
    NiTriShape* Finish() { return new NiTriShape(std::move(arrays), std::move(triangles)); }

    NiVertexArrays arrays;
    std::vector<NiTriangle> triangles;
};

} // namespace

static NiTriShape* CreateRing(bool isPitchRing)
{
    Mesh mesh;
    for (int i = 0; i < STATIONS; ++i) {
        const Station station(i, isPitchRing ? UP : RIGHT);
        // The roles swap between the rings so that ridge, across and tangent keep the same
        // handedness. One winding order below therefore faces outward on both.
        const NiPoint3 ridge = isPitchRing ? station.outward : UP, across = isPitchRing ? RIGHT : station.outward;
        mesh.AddVertex(station.point + ridge * TO_CORNER, station.color);
        mesh.AddVertex(station.point - ridge * TO_SIDE + across * HALF_SIDE, station.color);
        mesh.AddVertex(station.point - ridge * TO_SIDE - across * HALF_SIDE, station.color);
        // Station i owns vertices 3i to 3i + 2, and the last joins the first: for i = 31, here is
        // 93 and next is 0. A triangle may name vertices that are added in the next turn.
        const int here = 3 * i, next = 3 * ((i + 1) % STATIONS);
        for (int corner = 0; corner < 3; ++corner) {
            const int following = (corner + 1) % 3;
            mesh.AddTriangle(next + corner, next + following, here + corner);
            mesh.AddTriangle(next + following, here + following, here + corner);
        }
    }
    return mesh.Finish();
}

// Three-sided spikes that point inward from the heading ring, the longest at the four quarters.
static NiTriShape* CreateTicks()
{
    Mesh mesh;
    for (int i = 0; i < STATIONS; ++i) {
        const Station station(i, RIGHT);
        const float length = i % 8 == 0 ? 0.5f : i % 4 == 0 ? 0.3f : i % 2 == 0 ? 0.175f : 0.1f; // of the radius
        // This is the lower inner corner of the heading ring's cross-section. With the upper
        // corner it puts the base of the spike on the ring's inner face, so the base needs no
        // triangle.
        const NiPoint3 base = station.point - UP * TO_SIDE - station.outward * HALF_SIDE;
        // The tip lies one unit further in than the length says: at a quarter, 250 * 0.5 - 1 = 124
        // from the centre.
        mesh.AddVertex(station.point * (1 - length) - station.outward, {0.5f, 0.5f, 0.5f, 1});
        mesh.AddVertex(station.point + UP * TO_CORNER, station.color);
        mesh.AddVertex(base + station.tangent * TO_CORNER, station.color);
        mesh.AddVertex(base - station.tangent * TO_CORNER, station.color);
        const int tip = 4 * i;
        for (int side = 0; side < 3; ++side)
            mesh.AddTriangle(tip, tip + 1 + (side + 1) % 3, tip + 1 + side);
    }
    return mesh.Finish();
}

static NiTriShape* CreateDisc()
{
    constexpr NiColorA grey{0.375f, 0.375f, 0.375f, 0.5f};
    Mesh mesh;
    mesh.AddVertex({0, 0, 0}, grey);
    for (int i = 0; i < STATIONS; ++i) {
        mesh.AddVertex(Station(i, RIGHT).point, grey);
        // Vertex 0 is the centre and the rim starts at 1, so for i = 31 here is 32 and next wraps
        // to 1.
        const int here = i + 1, next = (i + 1) % STATIONS + 1;
        // Each sector is added in both windings, so that the disc can be seen from above and from
        // below.
        mesh.AddTriangle(0, next, here);
        mesh.AddTriangle(0, here, next);
    }
    NiTriShape* disc = mesh.Finish();
    disc->AttachProperty(new NiAlphaProperty(NiAlphaProperty::ALPHA_SRCALPHA, NiAlphaProperty::ALPHA_INVSRCALPHA));
    // Tests depth without writing it; otherwise the translucent disc would hide things behind it
    // that are drawn later. It takes the place of the property on the whole figure.
    disc->AttachProperty(new NiZBufferProperty(true, false));
    return disc;
}

NiPointer<NiNode> Create()
{
    const NiPointer<NiNode> figure = new NiNode;
    for (NiTriShape* shape : {CreateRing(false), CreateRing(true), CreateTicks(), CreateDisc()})
        figure->AttachChild(shape);
    figure->AttachProperty(new NiZBufferProperty(true, true));
    // The meshes have colours but no normals, so lighting could not shade them.
    PlacementMarker::MakeUnlit(*figure);
    return figure;
}

} // namespace OrientationFigure
