// Cuts the waiting damage volumes into the model, and lets the parts that they cut off fly away.
//
// `SplitPieces` runs scripts, which may damage the object again, give it another model or delete it. So its callers
// hold the object in use, and look at the model anew afterwards.

#include "world/objects/DamageableObject.h"
#include "app/VeldanModule.h"
#include "framework/events/TimeSliceProcess.h"
#include "world/lod/ModelInstance.h"
#include "world/objects/DamageableObject_Local.h"
#include "world/sets/SetClass.h"

#include <algorithm>

// -- At once ----------------------------------------------------------------------------------------------------------

void DamageableObject::DamageRefresh(bool allLevels)
{
    const ObjectInUse inUse(this);
    SplitPieces(EqualParts::VANISH);
    for (int level = 0; instance && level < std::ssize(instance->GetLevels()); ++level)
        if (allLevels || level == 0 || level == instance->GetNode().GetIndex())
            BringLevelUpToDate(level);
}

// False when there was nothing to do.
bool DamageableObject::BringLevelUpToDate(int level)
{
    HullDamageGeometry* const geometry = instance->GetGeometry(level);
    if (!geometry || geometry->IsUpToDate())
        return false;
    if (geometry != instance->GetHull()) // that one is left to `SplitPieces`, or its parts would be missed
        geometry->ApplyPendingDamage();
    geometry->UpdateVisibleMesh();
    return true;
}

// -- In time slices ---------------------------------------------------------------------------------------------------

class DamageableObject::RefreshProcess : public TimeSliceProcess {
public:
    explicit RefreshProcess(DamageableObject& object_) : object(object_) {}

    void Update(double deadline) override
    {
        TimeSliceProcess::Update(deadline);
        if (damageGeometryEnabled)
            object.RefreshDamageSlice(deadline); // which may delete this process
    }

private:
    DamageableObject& object;
};

void DamageableObject::ScheduleDamageRefresh()
{
    if (!damageGeometryEnabled || g_kVeldanModule.IsMultiplayer() || !instance || instance->IsDamageUpToDate())
        return;
    if (!refreshProcess)
        refreshProcess = std::make_unique<RefreshProcess>(*this);
    refreshProcess->SetPriority(TimeSliceProcess::CRITICAL);
}

// The voxels that collisions ask come first, then the level on screen, then the others by their distance from it. Each
// slice finishes at least one level, however late it is.
void DamageableObject::RefreshDamageSlice(double deadline)
{
    const ObjectInUse inUse(this);
    SplitPieces(EqualParts::FLY_OFF);
    if (instance) {
        const int shown = std::max(instance->GetNode().GetIndex(), 0);
        bool hasWorked = false;
        for (int distance = 0; distance < std::ssize(instance->GetLevels()); ++distance)
            for (const int level : {shown - distance, shown + distance})
                if (!hasWorked || gameClock.GetTimeSinceFrameStart() < deadline)
                    hasWorked |= BringLevelUpToDate(level);
    }
    if (!instance || instance->IsDamageUpToDate())
        refreshProcess.reset();
    else if (!instance->GetHull() || !instance->GetHull()->HasPendingDamage())
        refreshProcess->SetPriority(TimeSliceProcess::LOW); // what is left is not on screen
}

// -- Pieces -----------------------------------------------------------------------------------------------------------

// The largest part stays. Crumbs vanish, and so does all that breaks off an object which is in no set.
void DamageableObject::SplitPieces(EqualParts equalParts)
{
    constexpr std::int32_t fewestVoxels = 10;

    HullDamageGeometry* const hull = instance ? instance->GetHull() : nullptr;
    if (!hull)
        return;
    hull->ApplyPendingDamage();
    if (!breakableComponentsEnabled || g_kVeldanModule.IsMultiplayer())
        return;
    const std::vector<DamagePiece> parts = hull->FindPieces();
    if (parts.empty())
        return;

    const DamagePiece& largest = *std::ranges::max_element(parts, {}, &DamagePiece::GetVoxelCount);
    const std::int32_t mostVoxels = largest.GetVoxelCount() - (equalParts == EqualParts::VANISH ? 1 : 0);
    SetClass* const set = GetContainingSet();
    UpdateNodeOnly();
    std::vector<DamageableObject*> pieces;
    for (const DamagePiece& part : parts)
        if (set && &part != &largest && part.GetVoxelCount() >= fewestVoxels && part.GetVoxelCount() <= mostVoxels)
            pieces.push_back(SpawnPiece(part));
    instance->KeepLargestPart(largest);
    ScheduleDamageRefresh();

    const ObjectInUse setInUse(set);
    for (DamageableObject* const piece : pieces)
        set->AddObjectToSet(piece, nullptr);
    OnHullChanged();
}

// It starts where the part is, and drifts away from the hull's centre.
DamageableObject* DamageableObject::SpawnPiece(const DamagePiece& part)
{
    constexpr float pushSpeed = 0.2f;

    auto* const piece = new DamageableObject;
    piece->instance = instance->CreatePiece(part);
    piece->InstallModelNode(piece->instance->GetNode());
    piece->SetDead();
    piece->DisableGlowAlphaMaps();
    piece->SetCollisionFlags(CFB_NO_COLLISIONS);

    const NiTransform& world = GetNode()->GetWorld();
    const NiPoint3 center = instance->GetNode().GetWorld().Apply(part.GetCenter());
    piece->GetNode()->SetLocal({world.rotation, center, world.scale});
    piece->UpdateNodeOnly();

    const float share =
        static_cast<float>(part.GetVoxelCount()) / static_cast<float>(instance->GetHull()->GetVoxelCount());
    piece->SetMass(share * GetMass());
    piece->SetRotationalInertia(share * GetRotationalInertia());
    piece->SetStatic(IsStatic());
    piece->SetVelocity(GetVelocity());
    piece->SetAngularVelocity(GetAngularVelocity(), GetAngularDirectionType());
    const NiPoint3 away = (DrawPointInCube() * piece->GetRadius() + center - world.translation).Unitized();
    piece->ApplyForce({world.translation, away * (pushSpeed * piece->GetMass()), {}});
    return piece;
}
