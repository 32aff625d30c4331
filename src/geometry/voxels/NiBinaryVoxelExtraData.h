#pragma once

#include "engine/objects/NiExtraData.h"
#include "geometry/voxels/NiBinaryVoxelData.h"

#include <string>

class NiAVObject;

// Attaches voxel data to a node: to a model's root, whose clones share it, or to the only node of a voxel cache file.
class NiBinaryVoxelExtraData : public NiExtraData {
    NI_CLASS(NiBinaryVoxelExtraData, NiExtraData)

    explicit NiBinaryVoxelExtraData(NiBinaryVoxelData* data_ = nullptr) : data(data_) {}

    static void RegisterLoader(); // for the voxel data too

    // The voxel data of that voxel size on the object; null when it has none.
    static NiBinaryVoxelData* Find(const NiAVObject* object, float voxelSize);
    // The file is replaced in one step, so programs that share a folder never read half of one.
    static bool WriteCacheFile(NiBinaryVoxelData& data, const std::string& file);

    void Fields(NiStream& stream) override;

private:
    NiPointer<NiBinaryVoxelData> data;
};
