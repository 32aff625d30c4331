#include "geometry/damage/DamageMeshClipper.h"

#include "geometry/damage/DamagePiece.h"
#include "geometry/damage/TriangleCutter.h"

#include <utility>

static bool IsInSpaceOf(const NiNode& root, const NiAVObject* object)
{
    while (object && object != &root && object->GetLocal() == NiTransform())
        object = object->GetParent();
    return object == &root;
}

static bool ReachesInto(const NiBound& bound, const DamagePiece& piece)
{
    const NiPoint3 minimum = piece.GetMinimum(), maximum = piece.GetMaximum();
    const auto overlaps = [&](int axis) {
        return bound.center[axis] + bound.radius > minimum[axis] && bound.center[axis] - bound.radius < maximum[axis];
    };
    return overlaps(0) && overlaps(1) && overlaps(2);
}

void DamageMeshClipper::CreateRecords()
{
    if (std::exchange(hasRecords, true))
        return;
    for (const NiPointer<NiTriShape>& shape : trees->GetShapes())
        if (IsInSpaceOf(nodes.GetRoot(), shape))
            records.emplace_back(*shape, settings);
}

std::size_t DamageMeshClipper::FindRecord(const NiTriShape& shape) const
{
    const auto isOfShape = [&shape](const ClipRecord& record) { return &record.GetShape() == &shape; };
    return static_cast<std::size_t>(std::ranges::find_if(records, isOfShape) - records.begin());
}

void DamageMeshClipper::AddDamageVolume(const MetaVolume& volume)
{
    if (!enabled)
        return;
    CreateRecords();
    nodes.GetRoot().CatchUp();
    const NiTransform& world = nodes.GetRoot().GetWorld();
    ShapeTriangleLists reached;
    trees->TestSphere(world.Apply(volume.GetCenter()), volume.GetRadius() * world.scale, reached);
    for (const ShapeTriangleList& list : reached)
        if (const std::size_t record = FindRecord(*list.shape); record < records.size())
            records[record].AddDamageVolume(volume, list.triangles);
}

void DamageMeshClipper::ClipToVoxels(const DamagePiece& voxels_)
{
    CreateRecords();
    voxels = &voxels_;
    for (auto record = records.begin(); record != records.end();) {
        if (record->ClipToVoxels(*voxels)) {
            ++record;
        } else {
            record->Detach(nodes);
            record = records.erase(record);
        }
    }
    trees->RefreshShapes();
}

bool DamageMeshClipper::HasChanged() const { return std::ranges::any_of(records, &ClipRecord::IsDirty); }

void DamageMeshClipper::Update()
{
    static TriangleCutter cutter; // all hulls share its memory

    for (ClipRecord& record : records)
        if (record.IsDirty())
            record.Rebuild(cutter, nodes, voxels);
}

void DamageMeshClipper::CloneRecords(const DamagePiece& piece, DamageMeshClipper& clone)
{
    clone.enabled = enabled;
    clone.hasRecords = true;
    for (const ClipRecord& record : records)
        if (ReachesInto(record.GetShape().GetData()->GetBound(), piece))
            clone.nodes.GetRoot().AttachChild(&clone.records.emplace_back(record.Clone(clone.settings)).GetShape());
    clone.nodes.GetRoot().Update(0);
}
