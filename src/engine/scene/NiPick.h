#pragma once

#include "engine/math/NiColor.h"
#include "engine/math/NiPoint2.h"
#include "engine/math/NiPoint3.h"
#include "engine/scene/NiAVObject.h"

#include <cstdint>
#include <vector>

// One ray hit.
struct NiPickRecord {
    NiPointer<NiAVObject> object;
    NiPoint3 point;
    // The ray parameter. The direction is not normalised: the point is origin + distance * direction, and less than 1
    // means before the end of a segment.
    float distance = 0;
    std::uint16_t triangle = 0;
    NiPoint2 texture; // 0 unless asked for, like the normal
    NiPoint3 normal;
    NiColorA color{0, 0, 0, 0}; // for callers; never filled
};

// Ray casting against a scene graph: finds the shapes that a ray hits, with the requested details of each hit.
//
// Only triangles are picked, no lines or particles, and nothing that is hidden, below something hidden, or not selected
// by its switch. The tree must be up to date.
//
// The collision trees in src/geometry fill the same records: `AddRecord` for each hit, `SortRecords` at the end. Picks
// reuse their storage, so create one wherever it is needed.
class NiPick {
public:
    enum PickType { PICK_ALL, PICK_FIRST }; // PICK_FIRST leaves one record: the nearest, or without sorting any
    enum SortType { SORT_BY_DISTANCE, NO_SORT };
    enum Intersection { BOUND_INTERSECT, TRIANGLE_INTERSECT }; // the spheres around the shapes, or their triangles
    enum Coordinates { MODEL_COORDINATES, WORLD_COORDINATES }; // of points and normals; the former are the shape's

    explicit NiPick(NiAVObject* target_ = nullptr);
    ~NiPick();
    NiPick(const NiPick&) = delete;
    NiPick& operator=(const NiPick&) = delete;

    NiPointer<NiAVObject> target; // the root of the tree
    PickType pickType = PICK_ALL;
    SortType sortType = SORT_BY_DISTANCE;
    Intersection intersection = TRIANGLE_INTERSECT;
    Coordinates coordinates = WORLD_COORDINATES;
    bool frontOnly = false; // skips back faces
    bool returnTexture = false, returnNormal = true;
    bool smoothNormal = false; // the mean of the vertices' normals, where there are such, not the triangle's own

    // Picks along origin + t * direction for all t from 0 on, after emptying the records. True when something was hit.
    bool PickObjects(const NiPoint3& origin, const NiPoint3& direction);

    const std::vector<NiPickRecord>& GetRecords() const { return records; }
    void ClearRecords() { records.clear(); }
    NiPickRecord& AddRecord() { return records.emplace_back(); }
    // Brings the records, earlier ones too, into the order and number that the settings ask for.
    void SortRecords();

private:
    std::vector<NiPickRecord> records;
};
