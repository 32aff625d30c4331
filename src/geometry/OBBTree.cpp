/*
 * Builds the OBB tree of a shape from its vertices and triangles. The Builder does all its work in
 * its constructor: it measures the triangles, then AddNode fits a box to a range of `list`, lets
 * Cut reorder that range and calls itself for the halves. Leaves refer to ranges of `list`, so
 * `order` and `planes` are copied from it only when the last cut is done. The line tree is then
 * made from that same order. OBBRoot runs all this as a background task.
 */
#include "geometry/OBBTree.h"

#include "engine/math/NiMatrix3.h"

#include <algorithm>
#include <array>

// Builds the tree top-down: each box is split at the median of its longest axis.
class OBBTree::Builder {
public:
    // A leaf size below 2 is raised, since a single triangle could not be split further and the
    // estimate for `nodes` divides by the size less one.
    Builder(OBBTree& tree_, std::span<const NiPoint3> vertices_, std::span<const NiTriangle> triangles_, int leafSize_)
        : tree(tree_), vertices(vertices_), triangles(triangles_), leafSize(std::max(leafSize_, 2))
    {
        const std::size_t count = triangles.size();
        parts.resize(count);
        for (std::size_t i = 0; i < count; ++i) {
            const auto [a, b, c] = Corners(triangles[i]);
            parts[i] = {(a + b + c) * 0.33333334f, 0.5f * (b - a).Cross(c - a).Length()};
        }
        list.resize(count);
        for (std::size_t i = 0; i < count; ++i)
            list[i].triangle = static_cast<std::uint16_t>(i);
        tree.nodes.reserve(2 * count / static_cast<std::size_t>(leafSize - 1) + 2);
        // The root is treated as inner even if it has few triangles. Without triangles it still
        // gets a node, which has no children.
        AddNode(0, count, true);

        tree.order.reserve(count);
        tree.planes.reserve(count);
        for (const Entry& entry : list) {
            const auto [a, b, c] = Corners(triangles[entry.triangle]);
            const NiPoint3 normal = (b - a).Cross(c - a).Unitized();
            tree.order.push_back(entry.triangle);
            tree.planes.push_back({normal, normal.Dot(a)});
        }
    }

private:
    struct Part {
        NiPoint3 center;
        float area;
    };
    struct Entry {
        float key; // the triangle's position along the split axis
        std::uint16_t triangle;
        // Equal keys are ordered by triangle number, so the order is total and the same input
        // gives the same tree.
        bool operator<(const Entry& o) const { return key != o.key ? key < o.key : triangle < o.triangle; }
    };

    std::array<NiPoint3, 3> Corners(const NiTriangle& t) const
    {
        return {vertices[t[0]], vertices[t[1]], vertices[t[2]]};
    }

    int AddNode(std::size_t first, std::size_t count, bool isInner)
    {
        // Nodes are addressed by index, since adding children may move the vector's contents and
        // leave a reference dangling.
        const auto index = tree.nodes.size();
        tree.nodes.emplace_back().box = Fit(first, count);
        if (!isInner) {
            tree.nodes[index].first = static_cast<std::uint32_t>(first);
            tree.nodes[index].count = static_cast<std::uint32_t>(count);
            return static_cast<int>(index);
        }
        // With 7 triangles and leaf size 4 the halves are 3 and 4: the first becomes a leaf, the
        // second is split again into 2 and 2. A root with one triangle has an empty first half,
        // which gets no child.
        const std::size_t half = count / 2;
        Cut(tree.nodes[index].box, first, half, count);
        const std::size_t starts[] = {first, first + half}, counts[] = {half, count - half};
        for (int side = 0; side < 2; ++side)
            if (counts[side] > 0) {
                // The child is built before the parent is looked up again, because the call may
                // move the nodes.
                const int child =
                    AddNode(starts[side], counts[side], counts[side] >= static_cast<std::size_t>(leafSize));
                tree.nodes[index].children[side] = child;
            }
        return static_cast<int>(index);
    }

    // Brings the half that lies lower along the longest axis to the front. Halves that become leaves are sorted.
    void Cut(const NiBox& box, std::size_t first, std::size_t half, std::size_t count)
    {
        const auto longest = std::max_element(box.extent, box.extent + 3) - box.extent;
        const NiPoint3 axis = box.axis[longest];
        const auto begin = list.begin() + static_cast<std::ptrdiff_t>(first);
        const auto middle = begin + static_cast<std::ptrdiff_t>(half), end = begin + static_cast<std::ptrdiff_t>(count);
        // Keys hold for this cut only; the next one along another axis overwrites them.
        for (auto entry = begin; entry != end; ++entry)
            entry->key = (parts[entry->triangle].center - box.center).Dot(axis);
        // Puts the lower half before `middle` without sorting either half, which is enough for a
        // half that will be cut again. Within a half the order is left open by the library, hence
        // the sorting of the leaves.
        std::nth_element(begin, middle, end);
        if (half < static_cast<std::size_t>(leafSize))
            std::sort(begin, middle);
        if (count - half < static_cast<std::size_t>(leafSize))
            std::sort(middle, end);
    }

    // Fits a box by the principal axes of the surface's covariance. Sums are formed in double around the mean, or small
    // shapes far from the origin would lose their form to rounding.
    NiBox Fit(std::size_t first, std::size_t count) const
    {
        const std::span<const Entry> range = std::span(list).subspan(first, count);
        double total = 0, mean[3] = {};
        for (const Entry& entry : range) {
            // Triangles count by their area, so a finely divided patch does not pull the box
            // towards itself.
            const Part& part = parts[entry.triangle];
            total += part.area;
            for (int i = 0; i < 3; ++i)
                mean[i] += static_cast<double>(part.area * part.center[i]);
        }
        const bool hasArea = total > 0;
        if (!hasArea) { // then all count alike
            // At least 1, so that an empty range does not divide by zero.
            total = std::max<double>(static_cast<double>(count), 1);
            for (const Entry& entry : range)
                for (int i = 0; i < 3; ++i)
                    mean[i] += static_cast<double>(parts[entry.triangle].center[i]);
        }
        const NiPoint3 center(static_cast<float>(mean[0] / total), static_cast<float>(mean[1] / total),
                              static_cast<float>(mean[2] / total));

        double xx = 0, xy = 0, xz = 0, yy = 0, yz = 0, zz = 0;
        for (const Entry& entry : range) {
            const Part& part = parts[entry.triangle];
            const auto [a, b, c] = Corners(triangles[entry.triangle]);
            const double weight = hasArea ? static_cast<double>(part.area) / total : 1 / total;
            // Three corners and the centroid stand for the triangle's surface; the factor 0.25
            // below averages these four points.
            for (const NiPoint3& corner : {a, b, c, part.center}) {
                const NiPoint3 p = corner - center;
                const double x = p.x, y = p.y, z = p.z;
                xx += weight * x * x, xy += weight * x * y, xz += weight * x * z;
                yy += weight * y * y, yz += weight * y * z, zz += weight * z * z;
            }
        }
        const auto entry = [](double value) { return static_cast<float>(value * 0.25); };
        const NiMatrix3 spread({entry(xx), entry(xy), entry(xz)}, {entry(xy), entry(yy), entry(yz)},
                               {entry(xz), entry(yz), entry(zz)});
        NiBox box;
        float values[3];
        // The principal directions become the axes of the box.
        spread.EigenSolveSymmetric(values, box.axis);

        NiPoint3 low, high;
        for (const Entry& item : range)
            for (const NiPoint3& corner : Corners(triangles[item.triangle])) {
                // The extents come from the corners themselves, since the covariance gives only
                // directions and no limits.
                const NiPoint3 p = corner - center;
                for (int i = 0; i < 3; ++i) {
                    const float along = p.Dot(box.axis[i]);
                    low[i] = std::min(low[i], along);
                    high[i] = std::max(high[i], along);
                }
            }
        box.center = center;
        // The mean is seldom the middle of the box. With limits of -1 and 3 along an axis, the
        // extent is 2 and the center moves by 1.
        for (int i = 0; i < 3; ++i) {
            box.extent[i] = (high[i] - low[i]) / 2;
            box.center += box.axis[i] * ((high[i] + low[i]) / 2);
        }
        return box;
    }

    OBBTree& tree;
    const std::span<const NiPoint3> vertices;
    const std::span<const NiTriangle> triangles;
    const int leafSize;
    std::vector<Part> parts; // by triangle
    std::vector<Entry> list;
};

OBBTree::OBBTree(std::span<const NiPoint3> vertices, std::span<const NiTriangle> triangles, float radius, int leafSize)
{
    // The temporary fills `nodes`, `order` and `planes` at once. It must run first, because the
    // line tree takes the finished `order`, by which its leaves and the planes share the same
    // places.
    Builder(*this, vertices, triangles, leafSize);
    lines = LineTree(vertices, triangles, order, 0.00001f * radius);
}

// The thread works on a copy, since the game thread may change the shape meanwhile.
OBBRoot::OBBRoot(const NiTriShapeData& data, int leafSize)
    : task([vertices = std::vector<NiPoint3>(data.GetVertices().begin(), data.GetVertices().end()),
            triangles = std::vector<NiTriangle>(data.GetTriangles().begin(), data.GetTriangles().end()),
            radius = data.GetBound().radius, leafSize] { return OBBTree(vertices, triangles, radius, leafSize); },
           Background::Priority::HIGH)
{}
