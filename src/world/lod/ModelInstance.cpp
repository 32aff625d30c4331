/*
 * Keeps one object's level clones under a switch node and carries its damage through them.
 * Construction fills one child slot per level and picks the collision trees and the hull from the
 * first levels that have them. Each damage volume is recorded here and queued in the geometries.
 * CutHull then applies the queue to the hull, BreakApart looks for separate parts in the result,
 * and TakeLoosePieces hands those over, so these calls belong in that order.
 */
#include "world/lod/ModelInstance.h"

#include "models/ModelTree.h"
#include "world/lod/LODModel.h"
#include "world/lod/LODModelManager.h"

#include <algorithm>
#include <utility>

ModelInstance::ModelInstance(LODModel& model_, int firstLevel_, std::vector<Level> levels_,
                             std::vector<NiLODNode::Range> ranges)
    : ModelInstance(&model_, firstLevel_, std::move(levels_), std::move(ranges),
                    {.translation = {}, .scale = model_.GetSettings().scale})
{
    if (g_kLODModelManager.AreGlowMapsEnabled())
        ApplyGlowTextures();
}

ModelInstance::ModelInstance(LODModel* model_, int firstLevel_, std::vector<Level> levels_,
                             std::vector<NiLODNode::Range> ranges, const NiTransform& placement)
    : model(model_), firstLevel(firstLevel_), levels(std::move(levels_))
{
    AttachLevels();
    node->ranges = std::move(ranges);
    node->SetLocal(placement);
    node->Update(0);
    node->UpdateProperties();

    // Levels run from fine to coarse, so the first match is the finest. The plain hull pointer
    // stays valid because the level vector is const.
    for (const Level& level : levels) {
        if (!collisionRoot)
            collisionRoot = level.obbModel;
        if (!hull && level.geometry && level.geometry->HasVoxelModel())
            hull = level.geometry.get();
    }
}

ModelInstance::~ModelInstance()
{
    if (model)
        model->Unrefer();
}

// A missing level leaves its slot empty, so that the ones after it stay in their ranges.
void ModelInstance::AttachLevels()
{
    for (const Level& level : levels)
        node->AttachChild(level.node ? level.node.Get() : new NiNode);
    // With files for levels 0 and 2 only, slot 1 held a placeholder while attaching; taking it out
    // by index leaves the third clone in slot 2.
    for (std::size_t i = 0; i < levels.size(); ++i)
        if (!levels[i].node)
            node->DetachChildAt(static_cast<int>(i));
}

NiNode* ModelInstance::GetVisibleLevel() const
{
    if (NiAVObject* const shown = node->GetShownChild())
        return static_cast<NiNode*>(shown);
    const auto finest = std::ranges::find_if(levels, [](const Level& level) { return level.node != nullptr; });
    return finest == levels.end() ? nullptr : finest->node.Get();
}

std::int32_t ModelInstance::GetCollisionTreeDepth() const
{
    return model ? model->GetSettings().collisionTreeDepth : 0;
}

// -- Damage -----------------------------------------------------------------------------------------------------------

void ModelInstance::SetDamageSwitches(const DamageSwitches& switches)
{
    for (const Level& level : levels)
        if (level.geometry)
            level.geometry->SetSwitches(switches);
}

void ModelInstance::AddDamageVolume(const MetaVolume& volume)
{
    damageVolumes.push_back(volume);
    for (const Level& level : levels)
        if (level.geometry)
            level.geometry->AddDamageVolume(volume);
}

void ModelInstance::CutHull()
{
    // Needs a hull. Volumes that number 3 at one cut and 5 at the next give cuts {3, 5}; cutting
    // again without a new volume records nothing.
    hull->ApplyPendingDamage();
    const auto count = static_cast<std::int32_t>(damageVolumes.size());
    if (count > (cuts.empty() ? 0 : cuts.back()))
        cuts.push_back(count);
}

int ModelInstance::GetDamageLevelIndex() const
{
    const int wanted = model ? model->GetSettings().damageLevelIndex : 0;
    // A wanted level 2 with two levels gives 1. With no levels the inner result is -1, which the
    // outer max lifts to 0, and GetGeometry then returns null.
    return std::max(std::min(wanted, static_cast<int>(levels.size()) - 1), 0);
}

HullDamageGeometry* ModelInstance::GetGeometry(int level) const
{
    // A negative level becomes a huge unsigned number, so one comparison rejects both ends.
    const auto index = static_cast<std::size_t>(level);
    return index < levels.size() ? levels[index].geometry.get() : nullptr;
}

bool ModelInstance::IsDamageUpToDate() const
{
    const auto isUpToDate = [](const Level& level) { return !level.geometry || level.geometry->IsUpToDate(); };
    return loosePieces.empty() && std::ranges::all_of(levels, isUpToDate);
}

bool ModelInstance::BreakApart()
{
    constexpr std::int32_t fewestVoxels = 10;

    const std::vector<DamagePiece> parts = hull->FindPieces();
    if (parts.empty())
        return false;
    const DamagePiece& largest = *std::ranges::max_element(parts, {}, &DamagePiece::GetVoxelCount);
    // Parts of 500, 40 and 6 voxels leave the first as the hull, make the second a loose piece and
    // drop the third. Pieces are cloned from the hull before KeepLargestPart narrows it.
    for (const DamagePiece& part : parts)
        if (&part != &largest && part.GetVoxelCount() >= fewestVoxels)
            loosePieces.push_back(CreatePiece(part));
    KeepLargestPart(largest);
    return true;
}

std::vector<ModelInstance::LoosePiece> ModelInstance::TakeLoosePieces() { return std::exchange(loosePieces, {}); }

ModelInstance::LoosePiece ModelInstance::CreatePiece(const DamagePiece& part)
{
    std::unique_ptr<HullDamageGeometry> geometry = hull->CloneForPiece(part);
    std::vector<Level> only;
    // Braced initialisers run left to right, so the root and trees are read before the geometry
    // moves.
    only.push_back({&geometry->GetModelRoot(), geometry->GetOBBModel(), std::move(geometry)});
    // Puts the part's centre at the origin: centre y = 10 at scale 0.5 gives translation -5, and
    // 10 * 0.5 - 5 = 0.
    const NiTransform placement{.translation = part.GetCenter() * -GetScale(), .scale = GetScale()};
    std::unique_ptr<ModelInstance> piece(
        new ModelInstance(nullptr, 0, std::move(only), {{0, node->ranges.back().far}}, placement));
    MetaVolume::CollectOverlapping(part.GetMinimum(), part.GetMaximum(), damageVolumes, piece->damageVolumes);
    const float share = static_cast<float>(part.GetVoxelCount()) / static_cast<float>(hull->GetVoxelCount());
    return {std::move(piece), part.GetCenter(), share};
}

void ModelInstance::KeepLargestPart(const DamagePiece& part)
{
    for (const Level& level : levels)
        if (level.geometry)
            level.geometry->RestrictToPiece(part);
}

// -- Looks ------------------------------------------------------------------------------------------------------------

void ModelInstance::ApplyGlowTextures()
{
    if (!model)
        return;
    // Counts in the model's numbering: an instance that starts at model level 1 reads that level's
    // glow text for levels[0]. It advances before the skip, so a missing level shifts nothing.
    int index = firstLevel;
    for (const Level& level : levels) {
        const char* const glowText = model->GetLevel(index++).glowText.Get();
        if (!level.node || !glowText)
            continue;
        ApplyGlowTextureInTree(level.node, glowText);
        level.node->UpdateProperties();
    }
}
