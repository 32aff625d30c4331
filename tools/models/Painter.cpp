#include "tools/models/Painter.h"

#include "tools/models/Parallel.h"

#include <algorithm>
#include <cmath>

namespace painter {

using std::size_t;

std::uint8_t ToByte(float v) { return static_cast<std::uint8_t>(std::lround(std::clamp(v, 0.0f, 1.0f) * 255)); }

// How much light reaches a spot: the field along the normal falls behind the distance walked where walls stand near.
float Openness(const Field& shape, const NiPoint3& place, const NiPoint3& normal, float reach)
{
    float shut = 0, weight = 1;
    for (int i = 1; i <= 5; ++i) {
        const float far = reach * static_cast<float>(i * i) / 25;
        shut += weight * std::max(0.0f, 1 - shape(place + normal * far) / far);
        weight *= 0.75f;
    }
    return 1 - std::min(1.0f, shut * 0.42f);
}

class Painter {
public:
    Painter(const Mesh& mesh_, const Atlas& atlas_, const HullSource& source_)
        : mesh(mesh_), atlas(atlas_), source(source_), shape(source_.shape), canvas(atlas_.size)
    {
    }

    Canvas Run()
    {
        Parallel(atlas.size, [&](int y) {
            for (int x = 0; x < atlas.size; ++x) {
                const std::int32_t t = OwnerOf(x, y);
                if (t >= 0)
                    canvas.At(x, y) = Colour(static_cast<size_t>(t), x, y);
            }
        });
        FillBorders();
        return std::move(canvas);
    }

private:
    std::int32_t OwnerOf(int x, int y) const { return atlas.owner[static_cast<size_t>(y) * static_cast<size_t>(atlas.size) + static_cast<size_t>(x)]; }

    Canvas::Texel Colour(size_t t, int x, int y) const
    {
        const std::array<NiPoint2, 3>& at = atlas.texture[t];
        const Mesh::Triangle& corners = mesh.triangles[t];
        const NiPoint3 &a = mesh.points[static_cast<size_t>(corners[0])], &b = mesh.points[static_cast<size_t>(corners[1])],
                       &c = mesh.points[static_cast<size_t>(corners[2])];
        const NiPoint2 ab = at[1] - at[0], ac = at[2] - at[0];
        const float area = ab.x * ac.y - ab.y * ac.x;
        const auto placeAt = [&](float px, float py) {
            const float dx = px - at[0].x, dy = py - at[0].y;
            return a + (b - a) * ((dx * ac.y - dy * ac.x) / area) + (c - a) * ((ab.x * dy - ab.y * dx) / area);
        };
        const float middleX = static_cast<float>(x) + 0.5f, middleY = static_cast<float>(y) + 0.5f, texel = 1 / atlas.scale;

        // From the triangle onto the shape: coarse levels lie well off it.
        const NiPoint3 middle = placeAt(middleX, middleY), face = (b - a).Cross(c - a).Unitized();
        NiPoint3 place = middle;
        for (int step = 0; step < 2; ++step) {
            const float off = shape(place);
            if (std::abs(off) < texel * 0.1f)
                break;
            place -= shape::Normal(shape, place, texel * 0.5f) * off;
        }
        NiPoint3 normal = shape::Normal(shape, place, texel * 0.5f);
        if (normal.Dot(face) < 0.2f)
            normal = face;

        Surface spot{place, normal, texel, 0, 0, source.part ? source.part(place - normal * (texel * 0.1f)) : 0};
        const float deep = std::max(source.cell * 0.8f, texel);
        spot.open = Openness(shape, place + normal * (texel * 0.2f), normal, source.shade);
        spot.edge = std::clamp((shape(place - normal * deep) + deep) / deep * 1.6f - 0.15f, 0.0f, 1.0f) * spot.open;

        // Four spots a texel, so that fine lines come out even.
        float sum[5] = {};
        for (int i = 0; i < 4; ++i) {
            Surface part = spot;
            NiPoint3 offset = placeAt(middleX + (i & 1 ? 0.25f : -0.25f), middleY + (i & 2 ? 0.25f : -0.25f)) - middle;
            part.place += offset - normal * normal.Dot(offset);
            const Paint paint = source.paint(part);
            sum[0] += paint.colour.r, sum[1] += paint.colour.g, sum[2] += paint.colour.b, sum[3] += paint.glow, sum[4] += paint.gloss;
        }
        return {ToByte(sum[0] / 4), ToByte(sum[1] / 4), ToByte(sum[2] / 4), ToByte(sum[3] / 4), ToByte(sum[4] / 4)};
    }

    // Texels beside a chart take the mean of their painted neighbours, ring by ring, so that filtering and the smaller
    // pictures find no foreign colour at its rim.
    void FillBorders()
    {
        std::vector<char> painted(canvas.texels.size());
        for (size_t i = 0; i < painted.size(); ++i)
            painted[i] = atlas.owner[i] >= 0;
        const int size = atlas.size;
        for (int ring = 0; ring < 8; ++ring) {
            const std::vector<char> before = painted;
            const Canvas old = canvas;
            Parallel(size, [&](int y) {
                for (int x = 0; x < size; ++x) {
                    const size_t here = static_cast<size_t>(y) * static_cast<size_t>(size) + static_cast<size_t>(x);
                    if (before[here])
                        continue;
                    int sum[5] = {}, count = 0;
                    for (int ny = std::max(y - 1, 0); ny <= std::min(y + 1, size - 1); ++ny)
                        for (int nx = std::max(x - 1, 0); nx <= std::min(x + 1, size - 1); ++nx) {
                            if (!before[static_cast<size_t>(ny) * static_cast<size_t>(size) + static_cast<size_t>(nx)])
                                continue;
                            const Canvas::Texel& t = old.At(nx, ny);
                            sum[0] += t.r, sum[1] += t.g, sum[2] += t.b, sum[3] += t.glow, sum[4] += t.gloss;
                            ++count;
                        }
                    if (count == 0)
                        continue;
                    const auto mean = [&](int i) { return static_cast<std::uint8_t>(sum[i] / count); };
                    canvas.At(x, y) = {mean(0), mean(1), mean(2), mean(3), mean(4)};
                    painted[here] = 1;
                }
            });
        }
    }

    const Mesh& mesh;
    const Atlas& atlas;
    const HullSource& source;
    const Field shape;
    Canvas canvas;
};

} // namespace painter

Canvas PaintSkin(const Mesh& mesh, const Atlas& atlas, const HullSource& source)
{
    return painter::Painter(mesh, atlas, source).Run();
}
