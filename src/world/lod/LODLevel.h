#pragma once

#include "framework/texts/OptionalText.h"

#include <cstdint>
#include <string>

class Record;

// The description of one level of detail, as a script gives it to `LODModel::AddLOD`. Lengths are in the units of the
// model file, except for the switch distance.
struct LODLevel {
    OptionalText modelFile;
    std::int32_t leafSize = 0; // triangles in a leaf of the bounding-box trees; 0: no trees, so the level cannot be hit
    float switchDistance = 0;  // the level is shown up to this distance from the camera, in world units

    float subdivisionLength = 0; // damaged triangles are split until no edge is longer; 0: no damage and no voxels
    float voxelSize = 0;         // 0: no voxels, so the level has no inside and cannot break
    float innerThreshold = 0, outerThreshold = 0; // values of the damage field at which the hull is cut

    OptionalText glowText = {};    // textures whose file name contains it shine by their alpha channel; null: none do
    OptionalText glossFilter = {}; // only textures whose file name contains it get a gloss map; null: all do
    OptionalText specularSuffix = {}; // appended to a texture's name, it gives that of the gloss map

    // Each damage texture is given as a file or, failing that, as an icon group. Only the inner one can be animated by
    // its icon group; the other two groups are merely stored.
    struct DamageTexture {
        OptionalText file, iconGroup;
    };
    DamageTexture rimTexture = {}, deepTexture = {}, innerTexture = {};
    OptionalText extraName = {}; // merely stored

    // Gives the damage textures their defaults and turns numbers that are not finite into 0.
    void Normalize();

    std::string GetVoxelCacheFile() const;                   // "a/b.nif" has "a/b_vox.nif"
    std::string GetTexturePath(const char* sharePath) const; // for the present texture detail

    void Fields(Record& record);
};

// "a/b.tga" and "_gloss" give "a/b_gloss.tga". A name without an extension gets the suffix at its end.
std::string InsertBeforeExtension(std::string fileName, std::string_view suffix);
