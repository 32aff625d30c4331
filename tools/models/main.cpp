// models SOURCE MODEL     makes a model file from its description: models source/models/Box.cpp data/Models/Misc/Box.NIF
// models sheet PICTURE MODEL ...   draws model files from all sides, into a PNG picture

#include "engine/NiNode.h"
#include "engine/NiProperty.h"
#include "engine/NiStream.h"
#include "engine/NiTriShape.h"
#include "tools/models/HullBuild.h"
#include "tools/models/Parallel.h"
#include "tools/models/Sheet.h"

#include <cstdio>
#include <string_view>
#include <thread>

namespace {

struct Entry {
    std::string_view name;
    const HullSource& source;
};
constexpr Entry models[] = {{"Box", box}, {"Lampwright", lampwright}, {"Lighthall", lighthall}, {"Sedge", sedge}, {"Snuffer", snuffer}};

bool Build(std::string_view source, const std::string& file)
{
    source.remove_prefix(source.rfind('/') + 1);
    for (const Entry& entry : models)
        if (source == std::string(entry.name) + ".cpp")
            return BuildHull(entry.source, file);
    std::fprintf(stderr, "models: %.*s is not in the list of main.cpp.\n", static_cast<int>(source.size()), source.data());
    return false;
}

} // namespace

int main(int argc, char** argv)
{
    NiStream::RegisterLoaders<NiNode, NiTriShape, NiTriShapeData, NiTextureModeProperty, NiTextureProperty, NiMaterialProperty,
                              NiMultiTextureProperty>();
    SetParallelThreads(static_cast<int>(std::thread::hardware_concurrency()) / 3); // several models are made side by side
    if (argc > 3 && std::string_view(argv[1]) == "sheet")
        return DrawSheet(argv[2], {argv + 3, argv + argc}) ? 0 : 1;
    if (argc == 3)
        return Build(argv[1], argv[2]) ? 0 : 1;
    std::fprintf(stderr, "models SOURCE MODEL, or models sheet PICTURE MODEL ...\n");
    return 2;
}
