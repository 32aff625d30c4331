#pragma once

#include "engine/meshes/NiTriShape.h"
#include "engine/scene/NiNode.h"
#include "engine/scene/NiPick.h"
#include "geometry/OBBTree.h"

#include <array>
#include <cstdint>
#include <vector>

// A callback for each triangle that a query visits, so that a damaged hull is hit as it is now, not as it
// was built.
class OBBHitFilter {
public:
    virtual ~OBBHitFilter() = default;

    enum Answer { DROP, RECORD, RECORD_AS_GIVEN };
    struct Hit { // what the filter may change; points in the space of `object`
        NiAVObject* object;
        NiPoint3 point, normal;
        float distance;
        std::uint16_t triangle = 0;
    };

    // May substitute other vertices. True: hits on this triangle must be confirmed. `state` starts at 0 for each shape.
    virtual bool FilterTriangle(NiTriShape& shape, int triangle, NiTriangle& vertices, std::int32_t& state) = 0;
    // The line once in the shape's space and once in the world.
    struct Line {
        NiPoint3 start, direction, worldStart, worldDirection;
    };
    virtual Answer ConfirmRayHit(const Line& line, Hit& hit, std::int32_t state) = 0;
    virtual Answer ConfirmSegmentHit(const Line& line, Hit& hit, std::int32_t state) = 0;
};

// Triangles of one shape.
struct ShapeTriangleList {
    NiPointer<NiTriShape> shape;
    std::vector<std::uint16_t> triangles;
};
using ShapeTriangleLists = std::vector<ShapeTriangleList>;

// The collision model of an object: its shapes with their OBB trees, for ray, sphere and box queries. All positions are
// in world space, as of the model's last update.
class OBBModel : public NiObject {
public:
    // Builds trees for shapes that have none; with leaf size 0 those are left out.
    OBBModel(NiAVObject* model_, int leafSize);
    // For a clone of the original's model: takes over its boxes, which are slow to fit.
    OBBModel(NiAVObject& clone, const OBBModel& original);

    static bool HasOBBTrees(const NiAVObject* object); // on every triangle shape
    void RefreshShapes();                              // after shapes were taken from the model

    NiAVObject* GetModel() const { return model; }
    const std::vector<NiPointer<NiTriShape>>& GetShapes() const { return shapes; }
    void SetHitFilter(OBBHitFilter* newFilter) { filter = newFilter; } // null for none

    // In the model's own space, as it was built. A model without vertices has boxes without extent.
    const NiBox& GetModelBox() const { return modelBox; }
    const NiBox& GetModelBounds() const { return modelBounds; } // axis-aligned
    NiBox GetWorldBox() const;

    // Append to the pick's records. Distances are parameters along the given vector: below 1 lies within a segment.
    bool PickRay(const NiPoint3& origin, const NiPoint3& direction, NiPick& pick) const;
    bool PickSegment(const NiPoint3& start, const NiPoint3& offset, NiPick& pick) const;

    // Append the triangles within the radius, or those that touch the box. The box is tested against the trees only
    // down to a depth, two levels of which are spent before the first box; deeper subtrees are returned whole.
    void TestSphere(const NiPoint3& center, float radius, ShapeTriangleLists& found) const;
    bool TestTree(const NiBox& box, ShapeTriangleLists& found, int depth) const;

    // The corners of a triangle as the queries see them, through the hit filter. They are in the shape's space.
    using Corners = std::array<NiPoint3, 3>;
    Corners GetCorners(NiTriShape& shape, std::uint16_t number) const;

private:
    void CollectShapes(NiAVObject* object, int leafSize);
    void ComputeModelBox();
    bool Pick(const NiPoint3& origin, const NiPoint3& direction, NiPick& pick, bool isSegment) const;

    NiBox modelBox, modelBounds;
    const NiPointer<NiAVObject> model;
    std::vector<NiPointer<NiTriShape>> shapes;
    OBBHitFilter* filter = nullptr;
};
