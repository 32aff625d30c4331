/*
 * Builds a disruptor bolt as a single mesh of two nested teardrops that lie along y and share the
 * point of their heads. AddTeardrop appends to the arrays it is given, so the constructor calls it
 * twice, outer drop first, before it makes the mesh and its normals.
 */
#include "effects/weapons/DisruptorGraphic.h"

#include "effects/Quads.h"
#include "effects/RenderState.h"

#include <algorithm>
#include <numbers>

namespace {

struct Teardrop {
    // The drop runs from headHeight down to headHeight - length. The width is the radius at the
    // thickest ring, so the drop is twice as broad.
    float headHeight, length, width;
    NiColorA color;
};

} // namespace

static void AddTeardrop(NiVertexArrays& arrays, std::vector<NiTriangle>& triangles, int segments, const Teardrop& drop)
{
    // Fractions of the length, counted from the head, and of the width.
    static constexpr struct {
        float depth, radius;
    } rings[] = {{0.0072727f, 0.3846154f}, {0.0272727f, 0.7692308f}, {0.0727273f, 1}, {0.2727273f, 0.6538462f}};
    constexpr int ringCount = std::size(rings);

    // Each drop is stored as head, four rings, tail. With 8 segments that makes 34 vertices, and
    // the tail is head + 33. Indices count from the current size, so a second drop can follow the
    // first.
    const int head = static_cast<int>(arrays.vertices.size()), tail = head + 1 + ringCount * segments;
    arrays.vertices.emplace_back(0.0f, drop.headHeight, 0.0f);
    for (const auto& ring : rings)
        for (int i = 0; i < segments; ++i) {
            const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(segments);
            const float radius = ring.radius * drop.width;
            arrays.vertices.emplace_back(radius * std::cos(angle), drop.headHeight - ring.depth * drop.length,
                                         radius * std::sin(angle));
        }
    arrays.vertices.emplace_back(0.0f, drop.headHeight - drop.length, 0.0f);
    // Fills in colours just for the vertices added here; those of an earlier drop keep theirs.
    arrays.colors.resize(arrays.vertices.size(), drop.color);

    // The remainder joins the last segment to the first without duplicate vertices.
    const auto at = [&](int ring, int segment) { return head + 1 + ring * segments + segment % segments; };
    for (int i = 0; i < segments; ++i) {
        triangles.push_back(Quads::Triangle(head, at(0, i + 1), at(0, i)));
        for (int ring = 0; ring + 1 < ringCount; ++ring) {
            triangles.push_back(Quads::Triangle(at(ring, i), at(ring, i + 1), at(ring + 1, i + 1)));
            triangles.push_back(Quads::Triangle(at(ring + 1, i), at(ring, i), at(ring + 1, i + 1)));
        }
        triangles.push_back(Quads::Triangle(tail, at(ringCount - 1, i), at(ringCount - 1, i + 1)));
    }
}

DisruptorGraphic::DisruptorGraphic(const NiColorA& outerColor, const NiColorA& innerColor, int segments, float length,
                                   float width, float innerWidthScale, float innerLengthScale)
{
    // A segment takes 8 triangles in each drop: one at the head, six between the rings and one at
    // the tail. Two drops make 16, hence the divisor.
    segments = std::clamp(segments, 2, NiTriShapeData::MOST_TRIANGLES / 16);
    NiVertexArrays arrays;
    std::vector<NiTriangle> triangles;
    AddTeardrop(arrays, triangles, segments, {length / 2, length, width, outerColor});
    // The inner drop shrinks toward the common head: with length 10 and a length scale of 0.5 it
    // runs from 5 to 0, the outer one from 5 to -5.
    AddTeardrop(arrays, triangles, segments,
                {length / 2, length * innerLengthScale, width * innerWidthScale, innerColor});
    // Makes room for the normals, which MakeSmoothNormals then computes from the finished
    // triangles.
    arrays.normals.resize(arrays.vertices.size());
    SetData(new NiTriShapeData(std::move(arrays), std::move(triangles)));
    GetData()->MakeSmoothNormals();

    RenderState::MakeLuminous(*this, RenderState::Blend::ADDITIVE);
    AttachProperty(new NiFogProperty);
    UpdateProperties();
}
