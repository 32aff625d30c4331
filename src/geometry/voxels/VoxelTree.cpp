/*
 * Walks a BSP tree of planes to tell whether a point is solid and which parts of a polygon are. A
 * point follows a single path down. A polygon is split at each plane that it crosses, and the two
 * search functions call each other until a missing child decides.
 */
#include "geometry/voxels/VoxelTree.h"

bool VoxelTree::IsPointSolid(const NiPoint3& point) const
{
    for (const Node* node = &nodes[root];;) {
        const bool isBehind = planes[node->plane].Distance(point) < 0;
        const std::uint32_t child = isBehind ? node->back : node->front;
        if (child == 0)
            return isBehind;
        node = &nodes[child];
    }
}

// Without a list to fill, it stops at the first solid part.
bool VoxelTree::FindSolidParts(std::uint32_t index, const ConvexPolygon& polygon,
                               std::vector<ConvexPolygon>* parts) const
{
    constexpr float tolerance = 0.0001f;

    const Node& node = nodes[index];
    const ConvexPolygon::Sides sides = polygon.FindSides(planes[node.plane], tolerance);
    // A polygon with neither side is also handled here, as if in front.
    if (!sides.back)
        return node.front != 0 && FindSolidParts(node.front, polygon, parts);
    if (!sides.front)
        return FindSolidPartsBehind(node, polygon, parts);

    ConvexPolygon front, back;
    polygon.Split(planes[node.plane], tolerance, front, back);
    const bool isFoundInFront = node.front != 0 && FindSolidParts(node.front, front, parts);
    // With a list, the back is searched even after a find in front, since all parts are wanted.
    return (isFoundInFront && !parts) || FindSolidPartsBehind(node, back, parts) || isFoundInFront;
}

bool VoxelTree::FindSolidPartsBehind(const Node& node, const ConvexPolygon& polygon,
                                     std::vector<ConvexPolygon>* parts) const
{
    if (node.back != 0)
        return FindSolidParts(node.back, polygon, parts);
    if (parts)
        parts->push_back(polygon);
    return true;
}
