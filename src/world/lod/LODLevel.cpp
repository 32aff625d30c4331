/*
 * Completes and stores the description of one level of detail, and derives file names and texture
 * folders from it. Loaded values are normalised like those a script gives, so each damage texture
 * ends up with a file or an icon group. Paths are worked out anew at each call and not kept.
 */
#include "world/lod/LODLevel.h"

#include "framework/objects/Record.h"
#include "models/ImageManagerClass.h"

#include <algorithm>
#include <cmath>

std::string InsertBeforeExtension(std::string fileName, std::string_view suffix)
{
    // Without a dot, rfind gives npos, which the minimum turns into the length: "a/b" and "_vox"
    // give "a/b_vox".
    return fileName.insert(std::min(fileName.rfind('.'), fileName.size()), suffix);
}

void LODLevel::Normalize()
{
    // A file wins over an icon group, which is then cleared; the fallback counts only if both are
    // missing.
    const auto complete = [](DamageTexture& texture, const DamageTexture& fallback) {
        if (texture.file)
            texture.iconGroup.reset();
        else if (!texture.iconGroup)
            texture = fallback;
    };
    complete(rimTexture, {"data/Textures/Effects/Damage.tga", nullptr});
    complete(deepTexture, {"data/Damage1.tga", nullptr});
    complete(innerTexture, {nullptr, "DamageTextures"});

    for (float* value : {&switchDistance, &subdivisionLength, &voxelSize, &innerThreshold, &outerThreshold})
        if (!std::isfinite(*value))
            *value = 0;
}

std::string LODLevel::GetVoxelCacheFile() const { return InsertBeforeExtension(modelFile.value_or(""), "_vox"); }

// The folder of the model file comes first, then the shared one.
std::string LODLevel::GetTexturePath(const char* sharePath) const
{
    const auto detailFolderBeside = [](const std::string& file) {
        const std::string path = g_kImageManager.FindDetailPath(file);
        const std::size_t slash = path.rfind('/');
        return slash == std::string::npos ? std::string(".") : path.substr(0, slash);
    };
    const std::string shared = sharePath ? sharePath : "data/Models/SharedTextures";
    // The slash added to the shared path lets the cut at the last slash keep its final folder.
    return detailFolderBeside(modelFile.value_or("")) + ';' + detailFolderBeside(shared + '/');
}

void LODLevel::Fields(Record& record)
{
    // The order is the saved layout. These 11 texts and the 6 numbers below are the 17 entries
    // that LODModel::Fields counts for a level.
    for (OptionalText* text :
         {&modelFile, &glowText, &glossFilter, &specularSuffix, &rimTexture.file, &rimTexture.iconGroup,
          &deepTexture.file, &deepTexture.iconGroup, &innerTexture.file, &innerTexture.iconGroup, &extraName})
        record.TextOrNull(*text);
    record.Values(subdivisionLength, voxelSize, innerThreshold, outerThreshold, switchDistance, leafSize);
    if (record.IsLoading())
        Normalize();
}
