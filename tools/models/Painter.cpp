/*
 * Bakes textures texel by texel. Run spreads the rows over threads; for each texel that a triangle
 * owns, Colour finds the spot on the exact shape, measures its surroundings once and puts the
 * result to every paint. When all rows are done, the borders are filled. PaintSkin is the same
 * path with a single paint.
 */
#include "tools/models/Painter.h"

#include "tools/models/Parallel.h"

#include <algorithm>
#include <cmath>

namespace painter {

using std::size_t;

// Ambient occlusion: near walls, the distance field along the normal falls behind the distance walked.
static float Openness(const Field& shape, const NiPoint3& place, const NiPoint3& normal, float reach)
{
    // The samples lie at 1, 4, 9, 16 and 25 twenty-fifths of the reach, densest near the surface.
    // Over open flat ground the field equals the distance and nothing is added. If it is half the
    // distance everywhere, `shut` is about 1.53 and the openness about 0.36.
    float shut = 0, weight = 1;
    for (int i = 1; i <= 5; ++i) {
        const float far = reach * static_cast<float>(i * i) / 25;
        shut += weight * std::max(0.0f, 1 - shape(place + normal * far) / far);
        weight *= 0.75f;
    }
    return 1 - std::min(1.0f, shut * 0.42f);
}

// Keeps references to its arguments, which must outlive it.
class Painter {
public:
    Painter(const Mesh& mesh_, const Atlas& atlas_, const HullSource& source_,
            const std::vector<std::function<Paint(const Surface&)>>& paints_)
        : mesh(mesh_), atlas(atlas_), source(source_), shape(source_.shape), paints(paints_),
          canvases(paints.size(), Canvas(atlas_.size))
    {}

    // Moves the canvases out, so it can be called once for each Painter.
    std::vector<Canvas> Run()
    {
        // Each row writes its own texels, which needs no lock. The field, the part function and
        // the paints are called from several threads at once and must bear that.
        Parallel(atlas.size, [&](int y) {
            for (int x = 0; x < atlas.size; ++x)
                if (const std::int32_t t = OwnerOf(x, y); t >= 0)
                    Colour(static_cast<size_t>(t), x, y);
        });
        std::vector<char> painted(atlas.owner.size());
        for (size_t i = 0; i < painted.size(); ++i)
            painted[i] = atlas.owner[i] >= 0;
        for (Canvas& canvas : canvases)
            canvas.FillBorders(painted);
        return std::move(canvases);
    }

private:
    std::int32_t OwnerOf(int x, int y) const
    {
        return atlas.owner[static_cast<size_t>(y) * static_cast<size_t>(atlas.size) + static_cast<size_t>(x)];
    }

    void Colour(size_t t, int x, int y)
    {
        const float middleX = static_cast<float>(x) + 0.5f, middleY = static_cast<float>(y) + 0.5f;

        // From the triangle onto the shape: coarse levels lie well off it.
        const NiPoint3 middle = atlas.PlaceAt(mesh, t, {middleX, middleY}),
                       face = mesh.FaceNormal(mesh.triangles[t]).Unitized();
        // The longer of the steps to the right and down, in the model's units. The offsets below
        // scale with it.
        const float texel = std::max((atlas.PlaceAt(mesh, t, {middleX + 1, middleY}) - middle).Length(),
                                     (atlas.PlaceAt(mesh, t, {middleX, middleY + 1}) - middle).Length());
        NiPoint3 place = middle;
        // The field's value is the distance to go against its normal. The second step corrects
        // what the first leaves on curved ground, unless the place is already within a tenth of a
        // texel.
        for (int step = 0; step < 2; ++step) {
            const float off = shape(place);
            if (std::abs(off) < texel * 0.1f)
                break;
            place -= shape::Normal(shape, place, texel * 0.5f) * off;
        }
        NiPoint3 normal = shape::Normal(shape, place, texel * 0.5f);
        // More than about 78 degrees from the triangle's own normal, the field's is not used: the
        // place may have slipped round an edge or through a thin wall.
        if (normal.Dot(face) < 0.2f)
            normal = face;

        Surface spot{place, normal, texel, 0, 0, source.part ? source.part(place - normal * (texel * 0.1f)) : 0};
        const float deep = std::max(source.cell * 0.8f, texel);
        spot.open = Openness(shape, place + normal * (texel * 0.2f), normal, source.shade);
        // On flat ground the field at this depth is -deep, which gives -0.15 and clamps to 0. If
        // the surface is only half as far, the result is 0.5 * 1.6 - 0.15 = 0.65. Needs `open`
        // from the line above, which fades edges in corners.
        spot.edge = std::clamp((shape(place - normal * deep) + deep) / deep * 1.6f - 0.15f, 0.0f, 1.0f) * spot.open;

        // Four samples per texel, against aliasing of fine lines.
        Surface parts[4];
        for (int i = 0; i < 4; ++i) {
            const NiPoint3 offset =
                atlas.PlaceAt(mesh, t, {middleX + (i & 1 ? 0.25f : -0.25f), middleY + (i & 2 ? 0.25f : -0.25f)}) -
                middle;
            parts[i] = spot;
            // Takes out the part of the offset along the normal, so the samples stay in the plane
            // that touches the shape instead of following a tilted coarse triangle.
            parts[i].place += offset - normal * normal.Dot(offset);
        }
        // Samples are averaged before they are clamped: 2, 0, 0 and 0 give 0.5, stored as 128.
        for (size_t c = 0; c < canvases.size(); ++c) {
            float sum[5] = {};
            for (const Surface& part : parts) {
                const Paint paint = paints[c](part);
                sum[0] += paint.colour.r, sum[1] += paint.colour.g, sum[2] += paint.colour.b, sum[3] += paint.glow,
                    sum[4] += paint.gloss;
            }
            canvases[c].At(x, y) = {ToByte(sum[0] / 4), ToByte(sum[1] / 4), ToByte(sum[2] / 4), ToByte(sum[3] / 4),
                                    ToByte(sum[4] / 4)};
        }
    }

    const Mesh& mesh;
    const Atlas& atlas;
    const HullSource& source;
    const Field& shape;
    const std::vector<std::function<Paint(const Surface&)>>& paints;
    // Must stay below `paints`, whose size its initialiser reads.
    std::vector<Canvas> canvases;
};

} // namespace painter

std::vector<Canvas> PaintSkins(const Mesh& mesh, const Atlas& atlas, const HullSource& source,
                               const std::vector<std::function<Paint(const Surface&)>>& paints)
{
    return painter::Painter(mesh, atlas, source, paints).Run();
}

Canvas PaintSkin(const Mesh& mesh, const Atlas& atlas, const HullSource& source)
{
    return std::move(PaintSkins(mesh, atlas, source, {source.paint})[0]);
}
