#pragma once

#include "engine/math/NiBound.h"
#include "engine/math/NiBox.h"
#include "engine/meshes/NiTriShapeData.h"
#include "engine/objects/NiExtraData.h"
#include "geometry/LineTree.h"
#include "platform/Background.h"

#include <optional>
#include <vector>

// A bounding volume hierarchy of oriented boxes (OBB tree) over the triangles of one shape, in the shape's own space.
// It is built once when a model is loaded and shared by its clones; it does not follow later changes of the vertices.
//
// Lines have a `LineTree` over the same triangles. Any other query is a small visitor class, which `Walk` takes through
// the boxes:
//
//   struct Query {
//       bool Meets(const NiBox& box, int depth);     // false: nothing inside matters
//       void Visit(std::size_t place, int depth);    // a triangle: see GetTriangle and GetPlane
//   };
class OBBTree {
public:
    // Leaves have fewer triangles than `leafSize`, which is at least 2. The radius is that of the shape's bound.
    OBBTree(std::span<const NiPoint3> vertices, std::span<const NiTriangle> triangles, float radius, int leafSize);

    std::size_t GetTriangleCount() const { return order.size(); }
    std::uint16_t GetTriangle(std::size_t place) const { return order[place]; } // its number in the shape
    const NiPlane& GetPlane(std::size_t place) const { return planes[place]; }
    const NiBox& GetBox() const { return nodes.front().box; }
    const LineTree& GetLineTree() const { return lines; } // its leaves are ranges of places

    // `depth` is the root's, and decreases by one per level.
    template <class Query> void Walk(Query& query, int depth = 0) const
    {
        if (!order.empty())
            Walk(query, 0, depth);
    }

private:
    class Builder;
    struct Node {
        NiBox box;
        int children[2] = {-1, -1};
        std::uint32_t first = 0, count = 0; // of a leaf: its range of triangles
    };

    template <class Query> void Walk(Query& query, int index, int depth) const
    {
        const Node& node = nodes[static_cast<std::size_t>(index)];
        if (!query.Meets(node.box, depth))
            return;
        for (std::uint32_t i = 0; i < node.count; ++i)
            query.Visit(node.first + i, depth);
        for (const int child : node.children)
            if (child >= 0)
                Walk(query, child, depth - 1);
    }

    std::vector<Node> nodes; // the root first
    std::vector<std::uint16_t> order;
    std::vector<NiPlane> planes;
    LineTree lines;
};

// Attaches a tree to its shape; clones of the shape share it. A background thread builds it, for hulls take long, and
// whoever asks first takes it.
class OBBRoot : public NiExtraData {
    NI_CLASS(OBBRoot, NiExtraData)

    OBBRoot(const NiTriShapeData& data, int leafSize);
    const OBBTree& GetTree() const
    {
        if (!tree)
            tree = task.Take();
        return *tree;
    }

private:
    mutable Background::Task<OBBTree> task;
    mutable std::optional<OBBTree> tree;
};
