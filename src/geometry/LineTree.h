#pragma once

#include "engine/meshes/NiTriShapeData.h"

#include <cstdint>
#include <span>
#include <vector>

// Finds the triangles of a shape that a line may hit. Lines are by far the most frequent query, so they have this tree
// beside that of the oriented boxes: a node tests four axis-aligned boxes at once, in vector registers.
class LineTree {
    using Lanes [[gnu::vector_size(16)]] = float;
    using IntLanes [[gnu::vector_size(16)]] = std::int32_t;

public:
    LineTree() = default; // without triangles
    // `order` lists the triangles so that each half of it lies together in space, and each half of a half, and so on.
    // `margin` enlarges the boxes, against rounding.
    LineTree(std::span<const NiPoint3> vertices, std::span<const NiTriangle> triangles,
             std::span<const std::uint16_t> order, float margin);

    struct Leaf {
        std::size_t first, count; // a range of `order`
    };

    // A walk along one line through the leaves, roughly from the nearest to the farthest.
    class Walk {
    public:
        Walk(const LineTree& tree_, const NiPoint3& start_, const NiPoint3& direction);
        // The next leaf that the line enters before `end`, in multiples of its direction. After the last, an empty one.
        Leaf Next(float end);

    private:
        // An entry is a child reference below the distance at which the line enters it: so they sort as numbers.
        using Entry = std::uint64_t;
        static void Sort(Entry& farther, Entry& nearer);

        const LineTree& tree;
        Lanes start[3], inverse[3]; // by axis, the same in all lanes; `inverse` is 1 / direction
        int entrySide[3];           // by axis: the side of a box at which the line enters it
        Entry pending[32];          // a level leaves at most three; 65,536 triangles need seven
        std::size_t pendingCount = 0;
    };

private:
    struct Node {
        Lanes sides[2][3]; // low and high x, y and z of the four children's boxes
        IntLanes children; // an index into `nodes`, or a leaf: see `MakeLeaf`
    };
    struct Box;

    Box AddNode(std::span<const Box> triangles, std::size_t first);

    std::vector<Node> nodes; // the root first
};
