#pragma once

#include "geometry/MetaVolume.h"
#include "geometry/damage/DamageNodes.h"
#include "geometry/damage/TriangleGrid.h"

class DamagePiece;
class TriangleCutter;

// The damage of one shape of a hull.
//
// A triangle that a damage volume reaches becomes a candidate. The next `Rebuild` collapses it to a point in the shape,
// and draws what is left of it in replacement shapes. Triangle numbers never change, so the OBB tree stays valid.
//
// The damage field is kept at each vertex and at the grid points of large candidates, and each new volume is added to
// it. So the cost of a hit does not grow with the number of earlier ones.
class ClipRecord {
public:
    ClipRecord(NiTriShape& shape_, const DamageSettings& settings_);
    // The same damage on a clone of the shape, which has no parent yet. The settings must be equal.
    ClipRecord Clone(const DamageSettings& cloneSettings) const;

    NiTriShape& GetShape() const { return *shape; }

    void AddDamageVolume(const MetaVolume& volume, std::span<const std::uint16_t> reachedTriangles);
    // Removes the triangles that lie outside the voxels, and burns off those that reach out of them. False when no
    // triangle is left.
    bool ClipToVoxels(const DamagePiece& voxels);

    bool IsDirty() const { return isDirty; }
    // When a replacement shape would get too large, everything stays as it was.
    void Rebuild(TriangleCutter& cutter, DamageNodes& nodes, const DamagePiece* voxels);
    void Detach(DamageNodes& nodes); // takes the shape and its replacements out of the model

    // -- For picks ----------------------------------------------------------------------------------------------------
    bool RestoreCandidate(std::size_t triangle, NiTriangle& corners) const; // false for any other triangle
    bool IsVoxelCut(std::size_t triangle) const { return states[triangle].isVoxelCut; }
    bool IsInsideOuterLevel(const NiPoint3& point) const; // that is, in a hole

private:
    struct TriangleState {
        bool isCandidate : 1 = false;
        bool isLarge : 1 = false;    // a candidate that has a field of its own
        bool isVoxelCut : 1 = false; // reaches out of the hull's voxels
        bool isRemoved : 1 = false;  // lies outside them
        std::uint16_t gridField = 0; // of a large candidate: its number in `gridFields`
    };

    TriangleGrid GetGrid(std::size_t triangle) const;
    void AddCandidate(std::uint16_t triangle);
    float BurnOff(float value) const;
    void CutCandidates(TriangleCutter& cutter, const DamagePiece* voxels) const;
    void MarkRemoved(std::size_t triangle);
    void Collapse(std::size_t triangle);

    NiPointer<NiTriShape> shape;
    NiPointer<NiTriShapeData> original; // shared by all ships of the class, and never changed
    const DamageSettings* settings;

    std::vector<MetaVolume> volumes; // that have reached it
    std::vector<float> field;        // at each vertex
    std::vector<TriangleState> states;
    std::vector<std::uint16_t> candidates;
    std::vector<std::vector<float>> gridFields; // at the grid points of each large candidate

    bool isDirty = false;
    std::array<NiPointer<NiTriShape>, DamageNodes::LAYERS> replacements;
};
