// Builds instances: prepares each level's file once, and clones it for every object.

#include "world/lod/LODModel.h"
#include "effects/passes/ModelPasses.h"
#include "geometry/MergeModelShapes.h"
#include "geometry/voxels/NiBinaryVoxelExtraData.h"
#include "geometry/voxels/Voxelizer.h"
#include "models/ImageManagerClass.h"
#include "models/ModelTree.h"
#include "models/RKModelManager.h"
#include "movies/LongTask.h"
#include "platform/files/File.h"
#include "ui/drawing/RKIconManager.h"
#include "world/lod/LODModelManager.h"

#include <algorithm>

// With the suffix "_gloss" and the glow text "_glow", "a_glow.tga" has "a_glow_gloss.tga" or else "a_gloss.tga". A
// texture that has neither is its own gloss map.
static NiImage* FindGlossImage(NiImage& base, const LODLevel& level)
{
    if (!g_kLODModelManager.AreSpecularMapsEnabled() || !level.specularSuffix)
        return &base;
    std::string name = base.GetFileName();
    const auto load = [&] {
        return g_kImageManager.GetImage(InsertBeforeExtension(name, *level.specularSuffix).c_str());
    };
    if (NiImage* const gloss = load())
        return gloss;

    const std::size_t glow = level.glowText ? name.find(*level.glowText) : std::string::npos;
    const std::size_t extension = std::min(name.rfind('.'), name.size());
    if (glow >= extension)
        return &base;
    name.erase(glow, extension - glow);
    NiImage* const gloss = load();
    return gloss ? gloss : &base;
}

static void AddGlossMaps(NiNode& model, const LODLevel& level)
{
    ForEachObject(&model, [&level](NiAVObject& object) {
        const auto* const texture = object.GetProperty<NiTextureProperty>();
        NiImage* const base = texture ? texture->GetImage() : nullptr;
        if (!base || base->GetFileName().find(level.glossFilter.value_or("")) == std::string::npos)
            return;
        GetOrAddMultiTexture(object).maps[NiMultiTextureProperty::GLOSS] = {.image = FindGlossImage(*base, level),
                                                                            .textureSet = 1};
    });
}

// One shape for each texture means few draw calls and few trees.
static void MergeShapes(NiNode& model)
{
    const NiPointer<NiAVObject> first = model.GetChildAt(0);
    const NiPointer<NiNode> merged = first ? MergeModelShapes(*first) : nullptr;
    if (!merged || merged->GetChildCount() == 0) // a model without textures stays as it is
        return;
    model.DetachChild(first);
    model.AttachChild(merged, true);
}

// The trees hang on the shapes of the shared model, where they also tell that this has been done.
static NiPointer<OBBModel> PrepareSharedModel(NiNode& model, const LODLevel& level)
{
    if (!OBBModel::HasOBBTrees(&model)) {
        MergeShapes(model);
        AddGlossMaps(model, level);
        model.Update(0);
    }
    return new OBBModel(&model, level.leafSize);
}

static DamageSettings LoadDamageSettings(const LODLevel& level)
{
    const auto load = [](const LODLevel::DamageTexture& texture) {
        return texture.file ? g_kImageManager.GetImage(texture.file.Get()) : nullptr;
    };
    DamageSettings settings{level.subdivisionLength, level.innerThreshold, level.outerThreshold, load(level.rimTexture),
                            load(level.deepTexture)};
    if (level.innerTexture.file) {
        settings.innerTextures = {load(level.innerTexture)};
    } else if (const RKIconGroup* const frames = g_kIconManager.GetIconGroup(level.innerTexture.iconGroup.Get())) {
        for (std::int32_t i = 0; i < frames->GetCount(); ++i)
            settings.innerTextures.push_back(frames->IsNumValid(i) ? frames->GetIcon(i)->texture->GetImage() : nullptr);
    }
    return settings;
}

// Damage goes below the first child, where the highlights and the motion blur find it. It must be in the level's space.
static NiNode& GetDamageRoot(NiNode& level)
{
    auto* const first = NiDynamicCast<NiNode>(level.GetChildAt(0));
    return first && first->GetLocal() == NiTransform() ? *first : level;
}

std::unique_ptr<ModelInstance> LODModel::CreateInstance()
{
    const int first = GetFirstLevel();
    std::vector<ModelInstance::Level> built;
    for (auto level = levels.begin() + first; level != levels.end(); ++level) {
        built.push_back(LoadLevel(*level));
        LongTask::Service(); // a first build can take long enough for peers to time out
    }
    ++references;
    referenced = true;
    return std::make_unique<ModelInstance>(*this, first, std::move(built), GetSwitchRanges(GetLevelCount() - first));
}

// Null when the file cannot be read.
NiNode* LODModel::GetSharedModel(Level& level)
{
    const char* const file = level.description.modelFile.Get();
    // A script has freed the file, or its incremental load has failed.
    if (level.holdsModelFile && !g_kModelManager.IsModelLoaded(file) && !g_kModelManager.IsModelQueued(file))
        level.holdsModelFile = level.holdsVoxelCache = false;
    // Left to itself, the model manager would read the file without this level's texture path.
    RequestFiles(level, false);
    return level.holdsModelFile ? g_kModelManager.GetModel(file) : nullptr;
}

// Voxels take long to compute, so they stay with the shared model, and in a cache file for later runs. A cache that is
// damaged or has another voxel size is replaced.
NiBinaryVoxelData* LODModel::GetVoxels(Level& level, NiNode& sharedModel)
{
    const LODLevel& description = level.description;
    if (!(description.voxelSize > 0))
        return nullptr;
    if (NiBinaryVoxelData* const known = NiBinaryVoxelExtraData::Find(&sharedModel, description.voxelSize))
        return known;

    const std::string cacheFile = description.GetVoxelCacheFile();
    const NiNode* const cache = level.holdsVoxelCache ? g_kModelManager.GetModel(cacheFile.c_str()) : nullptr;
    NiPointer<NiBinaryVoxelData> voxels =
        NiBinaryVoxelExtraData::Find(cache ? cache->GetChildAt(0) : nullptr, description.voxelSize);
    if (!voxels) {
        voxels = Voxelizer::Voxelize(sharedModel, description.voxelSize, *description.modelFile);
        if (!voxels)
            return nullptr;
        g_kModelManager.FreeModel(cacheFile.c_str());
        level.holdsVoxelCache = false;
        if (FileExists(*description.modelFile)) // and not made in memory
            NiBinaryVoxelExtraData::WriteCacheFile(*voxels, cacheFile);
    }
    sharedModel.AddExtraData(new NiBinaryVoxelExtraData(voxels));
    return voxels;
}

NiNode* LODModel::GetPreparedModel(Level& level)
{
    NiNode* const shared = GetSharedModel(level);
    const bool hasTrees = level.sharedTrees && level.sharedTrees->GetModel() == shared;
    if (shared && level.description.leafSize > 0 && !hasTrees)
        level.sharedTrees = PrepareSharedModel(*shared, level.description);
    return shared;
}

bool LODModel::PrepareNextLevel()
{
    return std::any_of(levels.begin() + GetFirstLevel(), levels.end(), [this](Level& level) {
        const bool isWaiting = level.holdsModelFile && level.description.leafSize > 0 && !level.sharedTrees;
        return isWaiting && g_kModelManager.IsModelLoaded(level.description.modelFile.Get()) && GetPreparedModel(level);
    });
}

ModelInstance::Level LODModel::LoadLevel(Level& level)
{
    NiNode* const shared = GetPreparedModel(level);
    if (!shared)
        return {};
    const LODLevel& description = level.description;

    ModelInstance::Level built;
    built.node = g_kModelManager.CloneModel(description.modelFile.Get());
    if (level.sharedTrees)
        built.obbModel = new OBBModel(*built.node, *level.sharedTrees);
    if (level.sharedTrees && description.glowText)
        for (const GlowPassTexture& texture : glowPassTextures)
            MarkGlowingShapes(*built.node, *texture.targetName, *texture.image);
    if (description.subdivisionLength > 0) {
        if (!level.damageSettings)
            level.damageSettings = LoadDamageSettings(description);
        built.geometry = std::make_unique<HullDamageGeometry>(GetDamageRoot(*built.node), built.obbModel,
                                                              GetVoxels(level, *shared), *level.damageSettings);
    }
    AttachPassNodes(*built.node);
    return built;
}

// When fine levels are dropped, the coarser ones take over the near ranges, and the last one still reaches as far.
std::vector<NiLODNode::Range> LODModel::GetSwitchRanges(int levelsUsed) const
{
    std::vector<NiLODNode::Range> ranges;
    float near = 0;
    for (int i = 0; i < levelsUsed; ++i) {
        const float far = GetLevel(i + 1 < levelsUsed ? i : GetLevelCount() - 1).switchDistance / settings.scale;
        ranges.push_back({std::exchange(near, far), far});
    }
    return ranges;
}
