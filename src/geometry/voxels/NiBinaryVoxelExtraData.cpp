/*
 * Finds voxel data among an object's extra data, and saves such data to a file as the extra data
 * of a lone node.
 */
#include "geometry/voxels/NiBinaryVoxelExtraData.h"

#include "engine/objects/NiStream.h"
#include "engine/scene/NiNode.h"

void NiBinaryVoxelExtraData::RegisterLoader()
{
    NiStream::RegisterLoaders<NiBinaryVoxelData, NiBinaryVoxelExtraData>();
}

NiBinaryVoxelData* NiBinaryVoxelExtraData::Find(const NiAVObject* object, float voxelSize)
{
    if (!object)
        return nullptr;
    // The sizes are compared exactly, so a size that was rounded differently finds nothing. The
    // first match wins.
    for (const NiPointer<NiExtraData>& extra : object->GetExtraData())
        if (const auto* const voxels = NiDynamicCast<NiBinaryVoxelExtraData>(extra.Get());
            voxels && voxels->data && voxels->data->GetGrid().cell == voxelSize)
            return voxels->data;
    return nullptr;
}

bool NiBinaryVoxelExtraData::WriteCacheFile(NiBinaryVoxelData& data, const std::string& file)
{
    // Owned by a smart pointer, so the node lives until the save is done.
    const NiPointer<NiNode> node = new NiNode;
    node->SetName("Scene Root");
    node->AddExtraData(new NiBinaryVoxelExtraData(&data));
    NiStream stream;
    stream.AddObject(node);
    return stream.Save(file);
}

void NiBinaryVoxelExtraData::Fields(NiStream& stream)
{
    NiExtraData::Fields(stream);
    stream.Link(data);
}
