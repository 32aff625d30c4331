/*
 * Keeps the levels and glow textures of one model, and takes and returns the references to its
 * files in the model manager. A request covers the levels present at that time, from the first
 * allowed one on, so levels are added before it. Each level remembers which files it holds, which
 * tells the destructor what to give back.
 */
#include "world/lod/LODModel.h"

#include "framework/objects/Record.h"
#include "models/ImageManagerClass.h"
#include "models/RKModelManager.h"
#include "platform/files/File.h"
#include "world/lod/LODModelManager.h"

#include <algorithm>
#include <cmath>

// Zero, subnormal, infinite and NaN scales fall back to the default 0.01; a negative one loses its
// sign, so -2 becomes 2.
static float UsableScale(float scale) { return std::isnormal(scale) ? std::abs(scale) : LODModel::Settings().scale; }

LODModel::LODModel(const Settings& settings_) : settings(settings_) { settings.scale = UsableScale(settings.scale); }

LODModel::~LODModel()
{
    for (const Level& level : levels) {
        if (level.holdsModelFile)
            g_kModelManager.Unrefer(level.description.modelFile.Get());
        if (level.holdsVoxelCache)
            g_kModelManager.Unrefer(level.description.GetVoxelCacheFile().c_str());
    }
}

void LODModel::AddLOD(LODLevel level)
{
    level.Normalize();
    levels.push_back({std::move(level)});
}

void LODModel::AddGlowPassTexture(const char* targetName, const char* imageFile)
{
    if (NiImage* const image = targetName && imageFile ? g_kImageManager.GetImage(imageFile) : nullptr)
        glowPassTextures.push_back({targetName, imageFile, image});
}

int LODModel::GetFirstLevel() const
{
    // With 3 levels, a drop level of 5 and the default maximum, the minimum is 2, so the coarsest
    // level remains. Without levels it is -1, which is lifted to 0.
    return std::max(std::min({g_kLODModelManager.GetDropLODLevel(), settings.maximumDropLevel, GetLevelCount() - 1}),
                    0);
}

void LODModel::Unrefer()
{
    // Surplus calls leave the count at 0 and never make it negative.
    references = std::max(references - 1, 0);
    if (references == 0)
        referenced = false;
}

// -- Files ------------------------------------------------------------------------------------------------------------

void LODModel::RequestFiles(bool incrementally)
{
    for (auto level = levels.begin() + GetFirstLevel(); level != levels.end(); ++level)
        RequestFiles(*level, incrementally);
}

void LODModel::RequestFiles(Level& level, bool incrementally)
{
    const LODLevel& description = level.description;
    // The flag stands for a single reference, so a level that has it must not ask again.
    if (level.holdsModelFile || !description.modelFile)
        return;
    // A queued request counts as held at once, a direct one only if the load succeeds.
    const auto request = [incrementally](const std::string& file, const char* texturePath) {
        if (incrementally)
            g_kModelManager.LoadModelIncremental(file.c_str(), nullptr, texturePath);
        return incrementally || g_kModelManager.LoadModel(file.c_str(), nullptr, texturePath);
    };
    level.holdsModelFile = request(*description.modelFile, description.GetTexturePath(textureSharePath.Get()).c_str());
    if (level.holdsModelFile && description.voxelSize > 0 && FileExists(description.GetVoxelCacheFile()))
        level.holdsVoxelCache = request(description.GetVoxelCacheFile(), nullptr);
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void LODModel::Fields(Record& record)
{
    constexpr std::int32_t leastLevelBytes = 17 * 4, leastTextureBytes = 2 * 4;

    record.Values(settings.scale, settings.collisionTreeDepth, settings.damageLevelIndex, settings.maximumDropLevel);
    record.TextOrNull(textureSharePath);
    record.List(levels, [&record](Level& level) { level.description.Fields(record); }, leastLevelBytes);
    record.List(
        glowPassTextures,
        [&record](GlowPassTexture& texture) {
            record.TextOrNull(texture.targetName);
            record.TextOrNull(texture.imageFile);
        },
        leastTextureBytes);
    if (!record.IsLoading() || !record.IsOk())
        return;

    settings.scale = UsableScale(settings.scale);
    // Saved entries carry names only. The list is emptied first, then each entry is added again
    // with its image, and those without a readable image drop out.
    for (const GlowPassTexture& texture : std::exchange(glowPassTextures, {}))
        AddGlowPassTexture(texture.targetName.Get(), texture.imageFile.Get());
    // This comes last because the requests need the levels and the texture folder read above.
    Load();
}
