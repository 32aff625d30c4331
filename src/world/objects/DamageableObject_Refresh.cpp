// Cuts the waiting damage volumes into the model, and lets the parts that they cut off fly away.
//
// `SplitPieces` runs scripts, which may damage the object again, give it another model or delete it. So its callers
// hold the object in use, and look at the model anew afterwards.

#include "world/objects/DamageableObject.h"
#include "framework/LocalMachine.h"
#include "framework/events/TimeSliceProcess.h"
#include "world/lod/ModelInstance.h"
#include "world/objects/DamageableObject_Local.h"
#include "world/sets/SetClass.h"

#include <algorithm>

// -- At once ----------------------------------------------------------------------------------------------------------

void DamageableObject::DamageRefresh(bool allLevels)
{
    const ObjectInUse inUse(this);
    SplitPieces();
    for (int level = 0; instance && level < std::ssize(instance->GetLevels()); ++level)
        if (allLevels || level == 0 || level == instance->GetNode().GetIndex())
            BringLevelUpToDate(level);
}

// The hull is cut as often as it was before. Taken together, the largest part might be one that was lost long ago. What
// the breaks did to the subsystems is in the saved game already, so `OnHullChanged` is not called. The pieces get their
// models with the next slice, when all objects are back in their sets. Damage that still waited for its cut gets it
// there, too.
void DamageableObject::RestoreDamage(std::span<const MetaVolume> volumes, std::span<const std::int32_t> cuts)
{
    RefreshReplacedTextures(); // before the pieces copy them
    std::int32_t count = 0;
    for (const MetaVolume& volume : volumes) {
        AddDamageVolume(volume);
        if (std::ranges::binary_search(cuts, ++count) && refreshProcess)
            CutHull();
    }
    // A ship that is cloaking or warping copies its model before the first slice.
    for (int level = 0; refreshProcess && instance && level < std::ssize(instance->GetLevels()); ++level)
        BringLevelUpToDate(level);
}

// False when there was nothing to do.
bool DamageableObject::BringLevelUpToDate(int level)
{
    HullDamageGeometry* const geometry = instance->GetGeometry(level);
    if (!geometry || geometry->IsUpToDate())
        return false;
    if (geometry != instance->GetHull()) // that one is left to `CutHull`, or its parts would be missed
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

    // Every hit changes all levels. Those that are not on screen wait, so that one rebuild serves many hits. Meanwhile
    // the process runs in every frame, because the camera may come near or cut to the object.
    bool AreHiddenLevelsDue() const
    {
        constexpr float wait = 1; // second of game time
        return gameClock.gameTime - firstHit >= wait;
    }

private:
    DamageableObject& object;
    const float firstHit = gameClock.gameTime;
};

void DamageableObject::ScheduleDamageRefresh()
{
    if (!damageGeometryEnabled || localMachine.IsMultiplayer() || !instance || instance->IsDamageUpToDate())
        return;
    if (!refreshProcess)
        refreshProcess = std::make_unique<RefreshProcess>(*this);
    refreshProcess->SetPriority(TimeSliceProcess::CRITICAL);
}

// The voxels that collisions ask come first, then the level on screen, then the others by their distance from it. Each
// slice finishes at least one level, however late it is. A hull that breaks has finished the one on screen.
void DamageableObject::RefreshDamageSlice(double deadline)
{
    const ObjectInUse inUse(this);
    const bool areHiddenLevelsDue = static_cast<const RefreshProcess&>(*refreshProcess).AreHiddenLevelsDue();
    bool hasWorked = SplitPieces();
    if (instance) {
        const int shown = std::max(instance->GetNode().GetIndex(), 0);
        // Hidden levels are left to the runs of low priority, which a busy frame skips.
        const bool isUrgent = refreshProcess->GetPriority() == TimeSliceProcess::UNSTOPPABLE;
        const std::ptrdiff_t farthest = areHiddenLevelsDue && !isUrgent ? std::ssize(instance->GetLevels()) : 1;
        for (int distance = 0; distance < farthest; ++distance)
            for (const int level : {shown - distance, shown + distance})
                if (!hasWorked || gameClock.GetTimeSinceFrameStart() < deadline)
                    hasWorked |= BringLevelUpToDate(level);
    }
    if (!instance || instance->IsDamageUpToDate())
        refreshProcess.reset();
    else if (!instance->GetHull() || !instance->GetHull()->HasPendingDamage())
        refreshProcess->SetPriority(areHiddenLevelsDue ? TimeSliceProcess::LOW : TimeSliceProcess::UNSTOPPABLE);
}

// -- Pieces -----------------------------------------------------------------------------------------------------------

// Applies the waiting damage to the voxels that decide where the hull breaks. True when it has broken.
bool DamageableObject::CutHull()
{
    if (!instance || !instance->GetHull())
        return false;
    instance->CutHull();
    return breakableComponentsEnabled && !localMachine.IsMultiplayer() && instance->BreakApart();
}

// True when the hull has broken. What breaks off an object that is in no set vanishes. After a load, the pieces that
// had broken off before come first. They are in their places already.
bool DamageableObject::SplitPieces()
{
    if (!instance)
        return false;
    const bool hasNewHoles = instance->GetHull() && instance->GetHull()->HasPendingDamage(), hasBroken = CutHull();
    if (hasBroken) {
        BringLevelUpToDate(std::max(instance->GetNode().GetIndex(), 0)); // `OnHullChanged` may copy it
        ScheduleDamageRefresh();
    }

    SetClass* const set = GetContainingSet();
    std::vector<DamageableObject*> newPieces;
    for (ModelInstance::LoosePiece& loose : instance->TakeLoosePieces())
        if (const std::size_t index = cutPieces++; index >= pieces.size()) {
            DamageableObject* const piece =
                set ? SpawnPiece(std::move(loose.instance), loose.center, loose.share) : nullptr;
            pieces.emplace_back(piece);
            if (piece)
                newPieces.push_back(piece);
        } else if (pieces[index]) {
            pieces[index]->ShowPiece(std::move(loose.instance));
        }

    const ObjectInUse setInUse(set);
    for (DamageableObject* const piece : newPieces)
        set->AddObjectToSet(piece, nullptr);
    if (hasBroken)
        OnHullChanged();
    else if (hasNewHoles)
        OnHolesChanged();
    return hasBroken;
}

void DamageableObject::ShowPiece(std::unique_ptr<ModelInstance> model)
{
    instance = std::move(model);
    InstallModelNode(instance->GetNode());
    SetDead();
    DisableGlowAlphaMaps();
    SetCollisionFlags(CFB_NO_COLLISIONS);
    UpdateNodeOnly();
}

// It starts at that point of the model file's space with that share of the mass, and drifts away from the hull's
// centre.
DamageableObject* DamageableObject::SpawnPiece(std::unique_ptr<ModelInstance> model, const NiPoint3& hullPoint,
                                               float share)
{
    constexpr float pushSpeed = 0.2f;

    auto* const piece = new DamageableObject;
    piece->brokenFrom = this;
    piece->ShowPiece(std::move(model));

    UpdateNodeOnly();
    const NiTransform& world = GetNode()->GetWorld();
    const NiPoint3 center = instance->GetNode().GetWorld().Apply(hullPoint);
    piece->GetNode()->SetLocal({world.rotation, center, world.scale});
    piece->UpdateNodeOnly();

    piece->SetMass(share * GetMass());
    piece->SetRotationalInertia(share * GetRotationalInertia());
    piece->SetStatic(IsStatic());
    piece->SetVelocity(GetVelocity());
    piece->SetAngularVelocity(GetAngularVelocity(), GetAngularDirectionType());
    const NiPoint3 away = (DrawPointInCube() * piece->GetRadius() + center - world.translation).Unitized();
    piece->ApplyForce({world.translation, away * (pushSpeed * piece->GetMass()), {}});
    return piece;
}
