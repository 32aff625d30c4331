#include "geometry/damage/HullDamageGeometry.h"

#include "geometry/damage/MeshBuilder.h"

HullDamageGeometry::HullDamageGeometry(NiNode& root, OBBModel* trees_, NiBinaryVoxelData* voxelData,
                                       DamageSettings settings_)
    : settings(std::move(settings_)), trees(trees_), nodes(root, settings)
{
    if (voxelData)
        voxels.emplace(*voxelData, settings.GetVoxelDamageThreshold());
    if (trees) {
        clipper.emplace(*trees, nodes, settings);
        trees->SetHitFilter(this);
    }
}

HullDamageGeometry::~HullDamageGeometry()
{
    if (trees)
        trees->SetHitFilter(nullptr);
}

void HullDamageGeometry::SetSwitches(const DamageSwitches& switches)
{
    nodes.SetFlatDamage(!switches.volumeDamageGeometry);
    if (clipper)
        clipper->SetEnabled(switches.damageGeometry);
    if (voxels) {
        voxels->SetMeshEnabled(switches.volumeDamageGeometry);
        voxels->SetPiecesEnabled(switches.breakableComponents);
    }
}

std::int32_t HullDamageGeometry::GetVoxelCount() const { return voxels ? voxels->GetHullVoxels().GetVoxelCount() : 0; }

// -- Damage -----------------------------------------------------------------------------------------------------------

void HullDamageGeometry::AddDamageVolume(const MetaVolume& volume)
{
    if (clipper)
        clipper->AddDamageVolume(volume);
    if (voxels)
        voxels->AddDamageVolume(volume);
}

void HullDamageGeometry::ApplyPendingDamage()
{
    if (voxels)
        voxels->ApplyPendingDamage();
}

void HullDamageGeometry::UpdateVisibleMesh()
{
    static MeshBuilder crater; // all hulls share its memory

    if (clipper)
        clipper->Update();
    if (!voxels || !voxels->HasCraterChanged())
        return;
    crater.Reset();
    voxels->RebuildCraterMesh(crater);
    if (!crater.HasOverflowed())
        nodes.Show(craterShape, DamageNodes::INNER, crater.Build());
}

bool HullDamageGeometry::IsUpToDate() const
{
    return !HasPendingDamage() && !(voxels && voxels->HasCraterChanged()) && !(clipper && clipper->HasChanged());
}

// -- Breaking ---------------------------------------------------------------------------------------------------------

std::vector<DamagePiece> HullDamageGeometry::FindPieces()
{
    return voxels ? voxels->FindPieces() : std::vector<DamagePiece>();
}

std::unique_ptr<HullDamageGeometry> HullDamageGeometry::CloneForPiece(const DamagePiece& piece)
{
    const NiPointer<NiNode> root = new NiNode;
    root->SetName(GetModelRoot().GetName());
    // Its shapes keep all their vertices, so their bounds are still those of the whole hull.
    const NiPoint3 halfDiagonal = (piece.GetMaximum() - piece.GetMinimum()) / 2;
    root->SetFixedBound({piece.GetMinimum() + halfDiagonal, halfDiagonal.Length()});

    auto clone =
        std::make_unique<HullDamageGeometry>(*root, trees ? new OBBModel(*root, *trees) : nullptr, nullptr, settings);
    clone->nodes.SetFlatDamage(nodes.IsFlat());
    clone->voxels = voxels;
    if (clone->voxels)
        clone->voxels->SetPiecesEnabled(false);
    if (clipper)
        clipper->CloneRecords(piece, *clone->clipper);
    clone->RestrictToPiece(piece);
    clone->UpdateVisibleMesh();
    return clone;
}

void HullDamageGeometry::RestrictToPiece(const DamagePiece& piece)
{
    if (!voxels)
        return;
    // Another level's grid and skin lie a little differently, so a voxel more is kept all around its part.
    const VoxelGrid &own = voxels->GetHullVoxels().GetGrid(), &other = piece.GetGrid();
    voxels->RestrictToPiece(piece, own == other ? 0 : std::max(own.cell, other.cell));
    if (clipper)
        clipper->ClipToVoxels(voxels->GetHullVoxels());
}

// -- Collisions and picks ---------------------------------------------------------------------------------------------

const NiTransform& HullDamageGeometry::GetPlace() const
{
    GetModelRoot().CatchUp();
    return GetModelRoot().GetWorld();
}

bool HullDamageGeometry::Contains(const NiPoint3& place) const
{
    return voxels && voxels->TestPoint(GetPlace().ApplyInverse(place));
}

bool HullDamageGeometry::IsCutAway(const NiPoint3& place) const
{
    return voxels && voxels->IsCutAway(GetPlace().ApplyInverse(place));
}

std::optional<NiPoint3> HullDamageGeometry::FindSolidNear(const NiPoint3& place) const
{
    const NiTransform& world = GetPlace();
    const std::optional<NiPoint3> point = voxels ? voxels->FindSolidNear(world.ApplyInverse(place)) : std::nullopt;
    return point ? std::optional(world.Apply(*point)) : std::nullopt;
}

// `state` is the index of the shape's record plus one. A hole counts from the hit that makes it, not from the time when
// it is cut into the shape: that depends on the camera, which must not decide what a weapon meets.
bool HullDamageGeometry::FilterTriangle(NiTriShape& shape, int triangle, NiTriangle& vertices, std::int32_t& state)
{
    if (state == 0)
        state = static_cast<std::int32_t>(clipper->FindRecord(shape)) + 1;
    const auto record = static_cast<std::size_t>(state - 1);
    return record < clipper->GetRecords().size() &&
           clipper->GetRecords()[record].RestoreCandidate(static_cast<std::size_t>(triangle), vertices);
}

// A shot into a hole bursts where the skin was, unless it would go right through.
OBBHitFilter::Answer HullDamageGeometry::ConfirmRayHit(const Line& line, Hit& hit, std::int32_t state)
{
    const ClipRecord& record = clipper->GetRecords()[static_cast<std::size_t>(state - 1)];
    const bool isBrokenOff = record.IsVoxelCut(hit.triangle) && !voxels->GetHullVoxels().Touches(hit.point);
    if (!isBrokenOff && !record.IsInsideOuterLevel(hit.point))
        return RECORD;
    return !voxels || voxels->AcceptRayHit(hit.point, line.direction) ? RECORD_AS_GIVEN : DROP;
}

OBBHitFilter::Answer HullDamageGeometry::ConfirmSegmentHit(const Line& line, Hit& hit, std::int32_t state)
{
    return ConfirmRayHit(line, hit, state);
}
