#include "world/lod/ModelInstance.h"

#include "geometry/ClosedHull.h"
#include "models/ModelTree.h"
#include "world/lod/LODModel.h"
#include "world/lod/LODModelManager.h"

#include <algorithm>

ModelInstance::ModelInstance(LODModel& model_, int firstLevel_, std::vector<Level> levels_,
                             std::vector<NiLODNode::Range> ranges)
    : model(&model_), firstLevel(firstLevel_), levels(std::move(levels_))
{
    AttachLevels();
    node->ranges = std::move(ranges);
    node->SetScale(model->GetSettings().scale);
    node->Update(0);
    node->UpdateProperties();
    if (g_kLODModelManager.AreGlowMapsEnabled())
        ApplyGlowTextures();

    const auto solid = std::ranges::find_if(levels, [](const Level& level) { return level.obbModel != nullptr; });
    if (solid == levels.end())
        return;
    collisionRoot = solid->obbModel;
    hull = std::make_unique<ClosedHull>(*collisionRoot);
}

ModelInstance::~ModelInstance() { model->Unrefer(); }

// A missing level leaves its slot empty, so that the ones after it stay in their ranges.
void ModelInstance::AttachLevels()
{
    for (const Level& level : levels)
        node->AttachChild(level.node ? level.node.Get() : new NiNode);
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

std::int32_t ModelInstance::GetCollisionTreeDepth() const { return model->GetSettings().collisionTreeDepth; }

int ModelInstance::GetDamageLevelIndex() const
{
    return std::max(std::min(model->GetSettings().damageLevelIndex, static_cast<int>(levels.size()) - 1), 0);
}

void ModelInstance::ApplyGlowTextures()
{
    int index = firstLevel;
    for (const Level& level : levels) {
        const char* const glowText = model->GetLevel(index++).glowText.Get();
        if (!level.node || !glowText)
            continue;
        ApplyGlowTextureInTree(level.node, glowText);
        level.node->UpdateProperties();
    }
}
