/*
 * Unwraps a mesh into a square texture. Triangles are sorted by the main direction they face,
 * joined into flat charts that do not overlap themselves, and packed at the largest scale found by
 * bisection. The builder's construction, packing and placing must run in that order, since each
 * uses what the last one left. The resulting corners, in texels, then serve to find the owner of a
 * texel, its place on the surface, and the vertices of the final mesh.
 */
#include "tools/models/Atlas.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <queue>
#include <tuple>

namespace atlas {

using std::size_t;

// Main directions: +x, -x, +y, -y, +z, -z. What is favoured counts as a seventh and lies like +y.
constexpr int FORWARD = 2, FAVOURED = 6;
// Half the number is the axis and an odd number means its negative side: 3 gives -normal.y. Takes
// 0 to 5 only; callers turn FAVOURED into FORWARD first, as 6 would index past z.
static float Facing(const NiPoint3& normal, int direction)
{
    return direction & 1 ? -normal[direction / 2] : normal[direction / 2];
}

// Projects so that the texture is never mirrored.
static NiPoint2 Flatten(const NiPoint3& p, int direction)
{
    // The two axes after the main one, in cyclic order, so +z gives (x, y) and +y gives (z, x).
    // Seen from the negative side that would be a mirror image, and swapping the two undoes it: -z
    // gives (y, x).
    const NiPoint2 flat{p[(direction / 2 + 1) % 3], p[(direction / 2 + 2) % 3]};
    return direction & 1 ? NiPoint2{flat.y, flat.x} : flat;
}

// Calls visit(x, y) for each texel whose centre lies in the triangle. Of two triangles that share an edge one alone
// gets the centres on it, so neighbours neither overlap nor leave a gap.
template <class Visit>
static void ForEachTexel(const std::array<NiPoint2, 3>& corners, int width, int height, const Visit& visit)
{
    constexpr float steps = 64; // corners are rounded to 1/64 texel, then all is exact
    std::int64_t x[3], y[3];
    for (size_t i = 0; i < 3; ++i) {
        x[i] = std::lround(corners[i].x * steps);
        y[i] = std::lround(corners[i].y * steps);
    }
    // Twice the signed area. Its sign tells the winding, and the swap below makes it positive, so
    // that inside is the positive side of all three edges.
    const std::int64_t area = (x[1] - x[0]) * (y[2] - y[0]) - (y[1] - y[0]) * (x[2] - x[0]);
    if (area == 0)
        return;
    if (area < 0)
        std::swap(x[1], x[2]), std::swap(y[1], y[2]);
    const auto [lowX, highX] = std::minmax({x[0], x[1], x[2]});
    const auto [lowY, highY] = std::minmax({y[0], y[1], y[2]});
    // Shifting by 6 divides by 64 and rounds down for negative values too, where a division would
    // round towards zero.
    const auto texel = [](std::int64_t v) { return static_cast<int>(v >> 6); };
    for (int ty = std::max(texel(lowY), 0); ty <= std::min(texel(highY), height - 1); ++ty)
        for (int tx = std::max(texel(lowX), 0); tx <= std::min(texel(highX), width - 1); ++tx) {
            // The texel's centre in the same 1/64 steps: texel 3 has it at 224.
            const std::int64_t px = tx * 64 + 32, py = ty * 64 + 32;
            bool inside = true;
            for (int i = 0; i < 3 && inside; ++i) {
                const int j = (i + 1) % 3;
                const std::int64_t dx = x[j] - x[i], dy = y[j] - y[i], side = dx * (py - y[i]) - dy * (px - x[i]);
                // A centre exactly on an edge counts if the edge runs towards larger y, or level
                // towards smaller x. The neighbour across it runs the same edge the other way, so
                // the test fails there. GrowChart depends on this: otherwise triangles lying side
                // by side would seem to overlap.
                inside = side > 0 || (side == 0 && (dy > 0 || (dy == 0 && dx < 0)));
            }
            if (inside)
                visit(tx, ty);
        }
}

// A connected piece of the surface, projected along one direction. Direction, triangles and extent
// are fixed once it has grown; the turn and position are rewritten by each packing attempt that
// reaches it.
struct Chart {
    int direction;
    std::vector<std::int32_t> triangles;
    NiPoint2 low, size; // of the flat triangles, in units
    bool turned = false;
    int x = 0, y = 0; // where the lowest corner lies, in texels, inside the border
};

class Builder {
public:
    // Mesh and favoured area are held by reference and must outlive the builder. The steps depend
    // on each other: directions are voted on among neighbours, and charts need both the directions
    // and the rough scale.
    Builder(const Mesh& mesh_, int size_, int border_, const Favoured& favoured_)
        : mesh(mesh_), size(size_), border(border_), favoured(favoured_)
    {
        FindNeighbours();
        ChooseDirections();
        GrowCharts();
    }

    // The largest scale at which all charts fit.
    float Pack()
    {
        // The range starts around the estimate from ChooseDirections. Low is shrunk until it fits
        // and stays a scale that fits throughout; if it fits at once, nine halvings narrow the
        // range to 1/512 of the rough scale.
        float low = roughScale * 0.3f, high = roughScale * 1.3f;
        while (!Fits(low))
            low *= 0.7f;
        for (int step = 0; step < 9; ++step) {
            const float middle = (low + high) * 0.5f;
            (Fits(middle) ? low : high) = middle;
        }
        // The last attempt may have failed and left some charts placed for another scale.
        // Repeating the best one makes the positions match the scale returned, which Place needs.
        Fits(low);
        return low;
    }
    void Place(float scale, std::vector<std::array<NiPoint2, 3>>& texture) const
    {
        texture.resize(mesh.triangles.size());
        for (const Chart& chart : charts)
            for (const std::int32_t t : chart.triangles)
                for (size_t i = 0; i < 3; ++i) {
                    NiPoint2 p = (Corner(t, i, chart.direction) - chart.low) * scale;
                    // A quarter turn, not a mirroring, shifted back to start at zero: in a chart
                    // 10 wide, (10, 1) becomes (1, 0). OutlineOf must turn in the same way, or
                    // charts would leave the space reserved for them.
                    if (chart.turned)
                        p = {p.y, chart.size.x * scale - p.x};
                    texture[static_cast<size_t>(t)][i] =
                        p + NiPoint2{static_cast<float>(chart.x), static_cast<float>(chart.y)};
                }
    }

private:
    NiPoint2 Corner(std::int32_t t, size_t i, int direction) const
    {
        const NiPoint3& p = mesh.points[static_cast<size_t>(mesh.triangles[static_cast<size_t>(t)][i])];
        // Favoured triangles are enlarged here, before any packing, so they get more texels at the
        // same overall scale. All measuring and placing of corners goes through this method and
        // therefore agrees.
        return direction == FAVOURED ? Flatten(p, FORWARD) * favoured.scale : Flatten(p, direction);
    }

    void FindNeighbours()
    {
        // Keyed by the directed side. With consistent winding the neighbour has the same side
        // reversed: (0, 1, 2) contains 1 to 2, and (2, 1, 3) contains 2 to 1. An open side gets
        // -1. If several triangles have the same directed side, the last one is found.
        std::map<std::pair<std::int32_t, std::int32_t>, std::int32_t> sides;
        for (size_t t = 0; t < mesh.triangles.size(); ++t)
            for (size_t i = 0; i < 3; ++i)
                sides[{mesh.triangles[t][i], mesh.triangles[t][(i + 1) % 3]}] = static_cast<std::int32_t>(t);
        neighbours.resize(mesh.triangles.size());
        for (size_t t = 0; t < mesh.triangles.size(); ++t)
            for (size_t i = 0; i < 3; ++i) {
                const auto it = sides.find({mesh.triangles[t][(i + 1) % 3], mesh.triangles[t][i]});
                neighbours[t][i] = it == sides.end() ? -1 : it->second;
            }
    }

    // Each triangle looks where it faces most; then single ones join their neighbours if they face them well enough.
    void ChooseDirections()
    {
        float area = 0;
        for (const Mesh::Triangle& t : mesh.triangles) {
            NiPoint3 normal = mesh.FaceNormal(t);
            // Unitize returns the length before scaling, which for this normal is twice the
            // triangle's area.
            area += normal.Unitize() * 0.5f;
            normals.push_back(normal);
            // On a tie the lower number stays, so a normal halfway between +x and +z goes to +x.
            int best = 0;
            for (int d = 1; d < 6; ++d)
                if (Facing(normal, d) > Facing(normal, best))
                    best = d;
            const NiPoint3 middle = (mesh.points[static_cast<size_t>(t[0])] + mesh.points[static_cast<size_t>(t[1])] +
                                     mesh.points[static_cast<size_t>(t[2])]) /
                                    3;
            // Favoured triangles must also face forward a little, since they are projected that
            // way and would otherwise collapse to slivers. The choice is final: the rounds below
            // neither change them nor add others.
            directions.push_back(
                favoured.contains && Facing(normal, FORWARD) > 0.1f && favoured.contains(middle) ? FAVOURED : best);
        }
        // Lowest cosine at which a triangle may join another direction: about 63 degrees off for
        // large textures, 76 for small ones. The laxer limit gives fewer but more distorted
        // charts.
        const float leastFacing = size >= 1024 ? 0.45f : 0.25f; // a small texture cannot afford many charts
        // A triangle changes only for a strict gain: facing +z with neighbours +x, +x and +z, it
        // goes to +x by two to one. Changes count at once for the triangles after it, and the
        // fixed number of rounds ends the process even if some keep switching.
        for (int round = 0; round < 8; ++round)
            for (size_t t = 0; t < directions.size(); ++t)
                for (int d = 0; d < 6; ++d) {
                    const auto count = [&](int direction) {
                        return std::count_if(neighbours[t].begin(), neighbours[t].end(), [&](std::int32_t n) {
                            return n >= 0 && directions[static_cast<size_t>(n)] == direction;
                        });
                    };
                    if (directions[t] != FAVOURED && d != directions[t] && Facing(normals[t], d) > leastFacing &&
                        count(d) > count(directions[t]))
                        directions[t] = d;
                }
        // The scale at which the surface would fill 70 percent of the texture: size 512 and area
        // 70 give 51.2 texels a unit. It is an estimate, as foreshortening and the favoured
        // enlargement are not counted. The lower bound on the area avoids dividing by zero.
        roughScale = static_cast<float>(size) * std::sqrt(0.7f / std::max(area, 1e-6f));
    }

    // Each chart grows from the triangle that faces best over its neighbours, the better ones first, and leaves out
    // what would lie on top of it: that starts charts of its own.
    void GrowCharts()
    {
        std::vector<char> taken(mesh.triangles.size());
        // A chart may start from a better triangle and leave this one out as overlapping, so it is
        // tried again until taken. This ends because each call takes at least its starting
        // triangle, whose board is still empty.
        for (size_t first = 0; first < mesh.triangles.size(); ++first)
            while (!taken[first])
                GrowChart(first, taken);
        // Long charts are packed first, while there is still room for them; small ones fill what
        // is left. The stable sort keeps equal ones in the order they grew.
        std::stable_sort(charts.begin(), charts.end(), [](const Chart& a, const Chart& b) {
            return std::max(a.size.x, a.size.y) > std::max(b.size.x, b.size.y);
        });
    }
    void GrowChart(size_t first, std::vector<char>& taken)
    {
        constexpr int margin = 4;
        const int direction = directions[first];
        // Visits neighbours of the same direction that no chart has yet. Marking them as seen
        // before the visit lets each enter a list once, even if several triangles lead to it.
        const auto forEachNeighbour = [&](std::int32_t t, std::vector<char>& seen, const auto& visit) {
            for (const std::int32_t n : neighbours[static_cast<size_t>(t)])
                if (n >= 0 && !seen[static_cast<size_t>(n)] && !taken[static_cast<size_t>(n)] &&
                    directions[static_cast<size_t>(n)] == direction) {
                    seen[static_cast<size_t>(n)] = 1;
                    visit(n);
                }
        };
        const auto faces = [&](std::int32_t t) {
            return Facing(normals[static_cast<size_t>(t)], direction == FAVOURED ? FORWARD : direction);
        };

        // All that could belong to it: for the drawing board's extent, and the best of them as the start.
        std::vector<std::int32_t> reach{static_cast<std::int32_t>(first)};
        std::vector<char> seen(mesh.triangles.size());
        seen[first] = 1;
        // The list grows while it is walked, hence the index: an iterator would not survive
        // push_back.
        for (size_t i = 0; i < reach.size(); ++i)
            forEachNeighbour(reach[i], seen, [&](std::int32_t n) { reach.push_back(n); });
        const std::int32_t best = *std::max_element(
            reach.begin(), reach.end(), [&](std::int32_t a, std::int32_t b) { return faces(a) < faces(b); });
        const auto [low, extent] = Extent(reach, direction);
        // The board has one cell per texel at the rough scale, with a margin so that rounded
        // corners stay on it. It must cover the whole reach, as it is not yet known which
        // triangles will be kept.
        const int width = static_cast<int>(extent.x * roughScale) + 2 * margin,
                  height = static_cast<int>(extent.y * roughScale) + 2 * margin;
        std::vector<char> board(static_cast<size_t>(width) * static_cast<size_t>(height));

        Chart chart{direction, {}, {}, {}};
        // The best facing triangle comes out first, so where two would overlap the less distorted
        // one tends to win the space.
        std::priority_queue<std::pair<float, std::int32_t>> next;
        next.emplace(faces(best), best);
        // The second walk starts afresh from the best triangle, so the marks of the first must go.
        std::fill(seen.begin(), seen.end(), char{0});
        seen[static_cast<size_t>(best)] = 1;
        while (!next.empty()) {
            const std::int32_t t = next.top().second;
            next.pop();
            std::array<NiPoint2, 3> corners;
            for (size_t i = 0; i < 3; ++i)
                corners[i] = (Corner(t, i, direction) - low) * roughScale + NiPoint2{margin, margin};
            int covered = 0;
            ForEachTexel(corners, width, height,
                         [&](int x, int y) { covered += board[static_cast<size_t>(y * width + x)]; });
            // Testing before marking means a rejected triangle leaves no trace on the board. It
            // stays marked as seen, so this chart does not try it again, but it is not taken and a
            // later chart picks it up. The chart does not grow on through it either.
            if (covered > 0)
                continue;
            ForEachTexel(corners, width, height, [&](int x, int y) { board[static_cast<size_t>(y * width + x)] = 1; });
            chart.triangles.push_back(t);
            forEachNeighbour(t, seen, [&](std::int32_t n) { next.emplace(faces(n), n); });
        }
        for (const std::int32_t t : chart.triangles)
            taken[static_cast<size_t>(t)] = 1;
        // Measured again, because the board's extent may include triangles that were left out.
        std::tie(chart.low, chart.size) = Extent(chart.triangles, direction);
        charts.push_back(std::move(chart));
    }
    std::pair<NiPoint2, NiPoint2> Extent(const std::vector<std::int32_t>& triangles, int direction) const
    {
        // Starts inside out so that the first corner sets both bounds. The list must not be empty;
        // a chart holds at least its starting triangle.
        NiPoint2 low{1e30f, 1e30f}, high{-1e30f, -1e30f};
        for (const std::int32_t t : triangles)
            for (size_t i = 0; i < 3; ++i) {
                const NiPoint2 p = Corner(t, i, direction);
                low = {std::min(low.x, p.x), std::min(low.y, p.y)};
                high = {std::max(high.x, p.x), std::max(high.y, p.y)};
            }
        return {low, high - low};
    }

    // Skyline packing: each chart is dropped where its lower outline wastes the least space.
    bool Fits(float scale)
    {
        constexpr int step = 2; // columns are two texels wide
        const int columns = size / step;
        // The height already filled in each column. Space below it counts as used, even where a
        // chart left a hole.
        std::vector<int> pile(static_cast<size_t>(columns), 0);
        for (Chart& chart : charts) {
            long leastLost = -1;
            std::vector<int> bestTop;
            int bestColumn = 0, bestY = 0;
            bool bestTurned = false;
            for (const bool turned : {false, true}) {
                std::vector<int> bottom, top;
                OutlineOf(chart, scale, turned, step, bottom, top);
                const int width = static_cast<int>(bottom.size());
                for (int column = 0; column + width <= columns; ++column) {
                    int y = 0;
                    // The lowest position at which the chart clears the pile in all its columns.
                    // Pile heights 10 and 4 under outline bottoms 0 and 5 give max(10, -1) = 10.
                    for (int i = 0; i < width; ++i)
                        y = std::max(y, pile[static_cast<size_t>(column + i)] - bottom[static_cast<size_t>(i)]);
                    long lost = 0;
                    int highest = 0;
                    for (int i = 0; i < width; ++i) {
                        // The hole left beneath the chart; in that example 0 + 11 = 11 in the two
                        // columns.
                        lost += y + bottom[static_cast<size_t>(i)] - pile[static_cast<size_t>(column + i)];
                        highest = std::max(highest, y + top[static_cast<size_t>(i)]);
                    }
                    if (highest > size)
                        continue;
                    lost += static_cast<long>(highest) * width / 2; // low places first
                    // A strict comparison, so among equal places the upright and leftmost one
                    // stays. A negative value means that no place has been found yet.
                    if (leastLost < 0 || lost < leastLost) {
                        leastLost = lost, bestColumn = column, bestY = y, bestTurned = turned;
                        bestTop = top;
                    }
                }
            }
            // Charts before this one have already been moved, so after a failure the positions are
            // of no use until another attempt succeeds.
            if (leastLost < 0)
                return false;
            chart.turned = bestTurned;
            // The outline includes the border on all sides, while the chart's position is that of
            // its lowest corner inside it.
            chart.x = bestColumn * step + border;
            chart.y = bestY + border;
            for (size_t i = 0; i < bestTop.size(); ++i)
                pile[static_cast<size_t>(bestColumn) + i] = bestY + bestTop[i];
        }
        return true;
    }
    // For each column the lowest and highest texel that the chart with its border needs.
    void OutlineOf(const Chart& chart, float scale, bool turned, int step, std::vector<int>& bottom,
                   std::vector<int>& top) const
    {
        const float width = (turned ? chart.size.y : chart.size.x) * scale;
        // Rounded up to whole columns: a width of 9.3 with border 2 needs 10 + 4 texels, so 7
        // columns.
        const int columns = (static_cast<int>(std::ceil(width)) + 2 * border + step - 1) / step;
        // Far above any real texel, so the first edge in a column replaces it.
        bottom.assign(static_cast<size_t>(columns), 1 << 20);
        top.assign(static_cast<size_t>(columns), 0);
        for (const std::int32_t t : chart.triangles) {
            NiPoint2 corners[3];
            for (size_t i = 0; i < 3; ++i) {
                const NiPoint2 p = (Corner(t, i, chart.direction) - chart.low) * scale;
                corners[i] = turned ? NiPoint2{p.y, chart.size.x * scale - p.x} : p;
            }
            // Each edge marks the columns that it crosses, widened by the border.
            for (int i = 0; i < 3; ++i) {
                NiPoint2 a = corners[i], b = corners[(i + 1) % 3];
                if (a.x > b.x)
                    std::swap(a, b);
                // Corners are counted without the border, but the chart will lie shifted by it. An
                // edge therefore reaches from its own x to twice the border further: from 3 to 7
                // with border 2 it marks columns 1 to 5.
                const int first = static_cast<int>(a.x) / step, last = (static_cast<int>(b.x) + 2 * border) / step;
                for (int c = std::max(first, 0); c <= std::min(last, columns - 1); ++c) {
                    // The stretch of the edge whose widened form can touch this column, clipped to
                    // the edge's ends.
                    const float left = std::clamp(static_cast<float>(c * step - 2 * border), a.x, b.x);
                    const float right = std::clamp(static_cast<float>(c * step + step), a.x, b.x);
                    const float slope = b.x > a.x ? (b.y - a.y) / (b.x - a.x) : 0;
                    float y0 = a.y + (left - a.x) * slope, y1 = a.y + (right - a.x) * slope;
                    // On a nearly upright edge the slope is huge and rounding would spoil it, so
                    // its full height is used. That can reserve too much, not too little.
                    if (b.x - a.x < 1)
                        y0 = a.y, y1 = b.y;
                    bottom[static_cast<size_t>(c)] =
                        std::min(bottom[static_cast<size_t>(c)], static_cast<int>(std::min(y0, y1)));
                    // The upper bound is exclusive: the cast rounds down and the 1 makes up for
                    // it. A height of 6.4 with border 2 gives 6 + 4 + 1 = 11.
                    top[static_cast<size_t>(c)] =
                        std::max(top[static_cast<size_t>(c)], static_cast<int>(std::max(y0, y1)) + 2 * border + 1);
                }
            }
        }
    }

    const Mesh& mesh;
    const int size, border;
    const Favoured& favoured;
    // Texels per unit; set by ChooseDirections, then used for the drawing boards and as the start
    // of the search.
    float roughScale = 0;
    std::vector<std::array<std::int32_t, 3>> neighbours;
    std::vector<NiPoint3> normals;
    std::vector<int> directions;
    std::vector<Chart> charts;
};

} // namespace atlas

Atlas::Atlas(const Mesh& mesh, int size_, int border, const Favoured& favoured) : size(size_)
{
    // A border above zero is used as given; otherwise it follows the size, so 512 gets 2. The mesh
    // is not kept: PlaceAt and Dress index by triangle and must be given the same one.
    atlas::Builder builder(mesh, size, border > 0 ? border : size >= 1024 ? 3 : size >= 256 ? 2 : 1, favoured);
    scale = builder.Pack();
    builder.Place(scale, texture);
    // -1 marks texels whose centre lies in no triangle, which includes the borders. Should two
    // triangles claim a texel, the later one owns it.
    owner.assign(static_cast<std::size_t>(size) * static_cast<std::size_t>(size), -1);
    for (std::size_t t = 0; t < texture.size(); ++t)
        atlas::ForEachTexel(texture[t], size, size, [&](int x, int y) {
            owner[static_cast<std::size_t>(y) * static_cast<std::size_t>(size) + static_cast<std::size_t>(x)] =
                static_cast<std::int32_t>(t);
        });
}

NiPoint3 Atlas::PlaceAt(const Mesh& mesh, std::size_t triangle, NiPoint2 texel) const
{
    const std::array<NiPoint2, 3>& at = texture[triangle];
    const NiPoint2 ab = at[1] - at[0], ac = at[2] - at[0], d = texel - at[0];
    // The shares of ab and ac that lead to the texel are applied to the same sides in space. For
    // corners (0, 0), (4, 0), (0, 4) and texel (1, 2) they are 0.25 and 0.5. A texel outside
    // continues the triangle's plane, so borders can be asked for too. The triangle's area in the
    // texture must not be zero.
    const float area = ab.x * ac.y - ab.y * ac.x;
    const auto corner = [&](std::size_t i) {
        return mesh.points[static_cast<std::size_t>(mesh.triangles[triangle][i])];
    };
    const NiPoint3 a = corner(0);
    return a + (corner(1) - a) * ((d.x * ac.y - d.y * ac.x) / area) +
           (corner(2) - a) * ((ab.x * d.y - ab.y * d.x) / area);
}

// Splits a point into several vertices where its corners differ in normal or texture position, as
// at chart edges. Triangles keep their order, so their numbers match those of the mesh.
DressedMesh Atlas::Dress(const Mesh& mesh) const
{
    const std::vector<std::array<NiPoint3, 3>> normals = CornerNormals(mesh);
    struct Key {
        std::int32_t point;
        int values[5]; // normal and UV, rounded: what is closer than that is one vertex
        auto operator<=>(const Key&) const = default;
    };
    std::map<Key, std::int32_t> vertices;
    DressedMesh dressed;
    for (std::size_t t = 0; t < mesh.triangles.size(); ++t) {
        Mesh::Triangle& triangle = dressed.triangles.emplace_back();
        for (std::size_t i = 0; i < 3; ++i) {
            const NiPoint3& n = normals[t][i];
            const NiPoint2& at = texture[t][i];
            const auto round = [](float v, float steps) { return static_cast<int>(std::lround(v * steps)); };
            const Key key{mesh.triangles[t][i],
                          {round(n.x, 256), round(n.y, 256), round(n.z, 256), round(at.x, 64), round(at.y, 64)}};
            // The next free index is offered and used only if the key is new. The first corner's
            // exact values go into the vertex; the rounded ones serve for comparison alone.
            const auto [it, isNew] = vertices.try_emplace(key, static_cast<std::int32_t>(dressed.points.size()));
            if (isNew) {
                dressed.points.push_back(mesh.points[static_cast<std::size_t>(key.point)]);
                dressed.normals.push_back(n);
                // From texels to fractions of the texture: 256 of 512 becomes 0.5.
                dressed.texture.push_back(at * (1 / static_cast<float>(size)));
            }
            triangle[i] = it->second;
        }
    }
    return dressed;
}
