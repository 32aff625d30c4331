#include "geometry/LineTree.h"

#include <bit>
#include <cmath>
#include <limits>

// -- Building ---------------------------------------------------------------------------------------------------------

constexpr std::size_t LARGEST_LEAF = 4;

// A child reference is the index of a node, or the range of a leaf: both numbers fit, as a shape has at most 65,535
// triangles.
constexpr std::uint32_t IS_LEAF = 0x80000000;
static constexpr std::uint32_t MakeLeaf(std::size_t first, std::size_t count)
{
    return IS_LEAF | static_cast<std::uint32_t>(count << 16 | first);
}
static constexpr LineTree::Leaf ReadLeaf(std::uint32_t child) { return {child & 0xFFFF, child >> 16 & 0x7FFF}; }

struct LineTree::Box {
    static constexpr float LARGEST = std::numeric_limits<float>::max();
    Lanes low{LARGEST, LARGEST, LARGEST}, high = -low; // x, y, z and nothing

    void Add(const Box& other)
    {
        low = other.low < low ? other.low : low;
        high = other.high > high ? other.high : high;
    }
};

LineTree::LineTree(std::span<const NiPoint3> vertices, std::span<const NiTriangle> triangles,
                   std::span<const std::uint16_t> order, float margin)
{
    if (order.empty())
        return;
    std::vector<Box> boxes;
    boxes.reserve(order.size());
    for (const std::uint16_t number : order) {
        Box& box = boxes.emplace_back();
        for (const std::uint16_t vertex : triangles[number].vertex) {
            const NiPoint3& p = vertices[vertex];
            const Lanes point{p.x, p.y, p.z};
            box.Add({point - margin, point + margin});
        }
    }
    AddNode(boxes, 0);
}

LineTree::Box LineTree::AddNode(std::span<const Box> triangles, std::size_t first)
{
    const std::size_t index = nodes.size(), count = triangles.size(), half = count / 2;
    const std::size_t borders[] = {0, half / 2, half, half + (count - half) / 2, count};
    nodes.emplace_back();
    Box whole;
    for (std::size_t lane = 0; lane < 4; ++lane) {
        const std::size_t start = borders[lane], size = borders[lane + 1] - start;
        const auto part = triangles.subspan(start, size);
        const bool isLeaf = size <= LARGEST_LEAF;
        const std::size_t child = isLeaf ? MakeLeaf(first + start, size) : nodes.size();
        Box box;
        if (isLeaf)
            for (const Box& triangle : part)
                box.Add(triangle);
        else
            box = AddNode(part, first + start);
        whole.Add(box);
        Node& node = nodes[index];
        node.children[lane] = static_cast<std::int32_t>(child);
        for (std::size_t axis = 0; axis < 3; ++axis)
            node.sides[0][axis][lane] = box.low[axis], node.sides[1][axis][lane] = box.high[axis];
    }
    return whole;
}

// -- Walking ----------------------------------------------------------------------------------------------------------

LineTree::Walk::Walk(const LineTree& tree_, const NiPoint3& start_, const NiPoint3& direction) : tree(tree_)
{
    for (int axis = 0; axis < 3; ++axis) {
        start[axis] = Lanes{} + start_[axis];
        inverse[axis] = 1 / (Lanes{} + direction[axis]); // infinite where the line does not move
        entrySide[axis] = std::signbit(direction[axis]);
    }
    if (!tree.nodes.empty())
        pending[pendingCount++] = 0;
}

void LineTree::Walk::Sort(Entry& farther, Entry& nearer)
{
    const Entry a = farther, b = nearer;
    farther = a > b ? a : b, nearer = a > b ? b : a;
}

// Which children a line enters, and in which order, is as good as random, and a branch that the processor cannot
// predict costs as much as the test of a box. So this always sorts four entries and pushes them all, and counts only
// those that are hit: the others are zero and come last.
LineTree::Leaf LineTree::Walk::Next(float end)
{
    while (pendingCount > 0) {
        const Entry next = pending[--pendingCount];
        const auto child = static_cast<std::uint32_t>(next);
        if (std::bit_cast<float>(static_cast<std::uint32_t>(next >> 32)) > end)
            continue;
        if (child & IS_LEAF)
            return ReadLeaf(child);

        const Node& node = tree.nodes[child];
        Lanes from{}, to = Lanes{} + end;
        for (int axis = 0; axis < 3; ++axis) {
            // On a side and along it, the product is no number: then neither comparison holds, and the side cuts
            // nothing.
            const Lanes in = (node.sides[entrySide[axis]][axis] - start[axis]) * inverse[axis];
            const Lanes out = (node.sides[1 - entrySide[axis]][axis] - start[axis]) * inverse[axis];
            from = in > from ? in : from;
            to = out < to ? out : to;
        }
        const IntLanes isHit = from <= to;
        const IntLanes distances = std::bit_cast<IntLanes>(from) & isHit, children = node.children & isHit;
        Entry* const entries = pending + pendingCount;
        for (int lane = 0; lane < 4; ++lane)
            entries[lane] = static_cast<Entry>(static_cast<std::uint32_t>(distances[lane])) << 32 |
                            static_cast<std::uint32_t>(children[lane]);
        Sort(entries[0], entries[1]), Sort(entries[2], entries[3]);
        Sort(entries[0], entries[2]), Sort(entries[1], entries[3]);
        Sort(entries[1], entries[2]);
        pendingCount -= static_cast<std::size_t>(isHit[0] + isHit[1] + isHit[2] + isHit[3]);
    }
    return {0, 0};
}
