/*
 * Loads a model and rasterises it into a square grid of depth and light. The constructor does all
 * the drawing, so lookups merely read the finished grid. The object tree is walked from the root,
 * corners go from model to world to view space, and a depth test keeps the nearest surface, so the
 * order of triangles hardly matters.
 */
#include "tools/icons/HullView.h"

#include "engine/meshes/NiTriShape.h"
#include "engine/objects/NiStream.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

HullView::HullView(const std::string& file, float span_, Direction direction_) : span(span_), direction(direction_)
{
    NiStream stream;
    auto* const model = stream.Load(file) ? NiDynamicCast<NiAVObject>(stream.GetObjectAt(0)) : nullptr;
    if (!model)
        throw std::runtime_error(file + " holds no model");
    // DrawTree reads world transforms, so they must be brought up to date first.
    model->Update(0);
    DrawTree(*model);
}

HullView::Sample HullView::At(NiPoint2 point) const
{
    // Rounding down before the cast keeps -0.001 out of column 0. Outside the square the default
    // sample means no cover and no light.
    const int x = static_cast<int>(std::floor(point.x * SIZE)), y = static_cast<int>(std::floor(point.y * SIZE));
    return x >= 0 && x < SIZE && y >= 0 && y < SIZE ? samples[static_cast<std::size_t>(y * SIZE + x)] : Sample();
}

// In samples: x to the right, y downward, z away from the viewer.
NiPoint3 HullView::ToView(const NiPoint3& p) const
{
    // Both cases are pure rotations, so the winding that DrawTriangle relies on survives. With a
    // span of 10, x = -5 lands on 0 and x = 5 on 1024.
    const NiPoint3 turned = direction == FROM_ABOVE ? NiPoint3(p.x, -p.y, -p.z) : NiPoint3(p.x, -p.z, p.y);
    return (turned / span + NiPoint3(0.5f, 0.5f, 0)) * SIZE;
}

void HullView::DrawTree(const NiAVObject& object)
{
    if (const auto* shape = NiDynamicCast<NiTriShape>(&object)) {
        const auto* data = static_cast<const NiTriShapeData*>(shape->GetData());
        const auto corner = [&](std::uint16_t i) { return ToView(shape->GetWorld().Apply(data->GetVertices()[i])); };
        for (const NiTriangle& triangle : data->GetTriangles())
            DrawTriangle(corner(triangle[0]), corner(triangle[1]), corner(triangle[2]));
    }
    for (const NiPointer<NiAVObject>& child : object.GetChildren())
        if (child)
            DrawTree(*child);
}

void HullView::DrawTriangle(const NiPoint3& a, const NiPoint3& b, const NiPoint3& c)
{
    const NiPoint3 normal = (b - a).Cross(c - a);
    // Zero is an edge-on triangle; leaving here also keeps the division by normal.z below valid.
    if (normal.z >= 0) // faces away
        return;
    const float light = std::max(normal.Unitized().Dot(NiPoint3(-0.45f, -0.35f, -0.82f)), 0.0f);
    const auto first = [](float p, float q, float r) { return std::max(static_cast<int>(std::min({p, q, r})), 0); };
    const auto last = [](float p, float q, float r) {
        return std::min(static_cast<int>(std::max({p, q, r})), SIZE - 1);
    };
    for (int y = first(a.y, b.y, c.y); y <= last(a.y, b.y, c.y); ++y)
        for (int x = first(a.x, b.x, c.x); x <= last(a.x, b.x, c.x); ++x) {
            const NiPoint3 p(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f, 0);
            // Signed area opposite a corner as a share of the whole; the three add up to 1, and a
            // negative one means outside.
            const auto weight = [&](const NiPoint3& u, const NiPoint3& v) { return (u - p).Cross(v - p).z / normal.z; };
            const float ofA = weight(b, c), ofB = weight(c, a), ofC = weight(a, b);
            const float depth = a.z * ofA + b.z * ofB + c.z * ofC;
            Sample& sample = samples[static_cast<std::size_t>(y * SIZE + x)];
            if (std::min({ofA, ofB, ofC}) >= 0 && depth < sample.depth)
                sample = {depth, std::min(light, 1.0f)};
        }
}
