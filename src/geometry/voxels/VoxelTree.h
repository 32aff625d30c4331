#pragma once

#include "geometry/voxels/ConvexPolygon.h"

#include <cstdint>
#include <vector>

// The solid-leaf BSP tree of the hull's surface inside one voxel: a view into the arrays of an `NiBinaryVoxelData`. Its
// results mean nothing outside that voxel.
class VoxelTree {
public:
    static constexpr int MOST_LEVELS = 1024; // bounds the recursion

    // Child 0 means none. A missing front child is empty space, and a missing back child is solid.
    struct Node {
        std::uint32_t front = 0, back = 0, plane = 0;
    };

    VoxelTree(const Node* nodes_, const NiPlane* planes_, std::uint32_t root_)
        : nodes(nodes_), planes(planes_), root(root_)
    {}

    // What lies exactly on the surface is outside.
    bool IsPointSolid(const NiPoint3& point) const;
    bool HitsSolid(const ConvexPolygon& polygon) const { return FindSolidParts(root, polygon, nullptr); }
    // Appends the parts of the polygon that lie inside the hull.
    void ClipPolygonToSolid(const ConvexPolygon& polygon, std::vector<ConvexPolygon>& parts) const
    {
        FindSolidParts(root, polygon, &parts);
    }

private:
    bool FindSolidParts(std::uint32_t index, const ConvexPolygon& polygon, std::vector<ConvexPolygon>* parts) const;
    bool FindSolidPartsBehind(const Node& node, const ConvexPolygon& polygon, std::vector<ConvexPolygon>* parts) const;

    const Node* nodes;
    const NiPlane* planes;
    std::uint32_t root;
};
