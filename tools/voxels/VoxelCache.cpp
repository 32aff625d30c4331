// Writes the voxel cache of a model file, as the game would:  voxelcache <length> <voxels along it> <model> <cache>

#include "geometry/voxels/NiBinaryVoxelExtraData.h"
#include "geometry/voxels/Voxelizer.h"
#include "models/RKModelManager.h"

#include <cstdio>
#include <cstdlib>

int main(int argc, char** argv)
{
    if (argc != 5) {
        std::fprintf(stderr, "Usage: voxelcache <length> <voxels along it> <model file> <cache file>\n");
        return 2;
    }
    const auto voxelSize = static_cast<float>(std::atof(argv[1]) / std::atof(argv[2]));
    const char *const modelFile = argv[3], *const cacheFile = argv[4];

    NiBinaryVoxelExtraData::RegisterLoader();
    const NiNode* const model = g_kModelManager.GetModel(modelFile);
    const NiPointer<NiBinaryVoxelData> voxels = model ? Voxelizer::Voxelize(*model, voxelSize, modelFile) : nullptr;
    if (!voxels || !NiBinaryVoxelExtraData::WriteCacheFile(*voxels, cacheFile)) {
        std::fprintf(stderr, "%s could not be made from %s.\n", cacheFile, modelFile);
        return 1;
    }
    return 0;
}
