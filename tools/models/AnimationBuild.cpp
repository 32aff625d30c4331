/*
 * Samples a pose table at even steps, solves each pose for the bones and stores the results as
 * keys in a fresh skeleton, which is then saved. Bones and solved poses are matched by index, so
 * both must keep the same order.
 */
#include "tools/models/AnimationBuild.h"

#include "engine/animation/NiKeyframeController.h"
#include "engine/objects/NiStream.h"
#include "tools/models/Rig.h"
#include "tools/models/Skeleton.h"

#include <cstdio>
#include <stdexcept>

static NiPointer<NiBone> MakeAnimatedSkeleton(const PoseTable& table)
{
    constexpr float keysASecond = 30; // with fewer, a planted foot wanders between keys in a quick turn
    const std::vector<NiPointer<NiBone>> bones = MakeSkeleton();
    std::vector<NiPointer<NiKeyframeData>> keys(bones.size());
    // Rounded up, so the spacing is at most 1/30 second: a length of 1.01 gives 31 steps and 32
    // keys, the last exactly at the end.
    const int last = static_cast<int>(std::ceil(table.GetLength() * keysASecond));
    for (int k = 0; k <= last; ++k) {
        const float time = table.GetLength() * static_cast<float>(k) / static_cast<float>(last);
        const std::vector<BonePose> pose = SolvePose(table.GetPose(time));
        for (std::size_t b = 0; b < bones.size(); ++b) {
            const auto& [rotation, translation] = pose[b];
            // Created on first use; a bone that no pose moves keeps a null entry, which the loop
            // below relies on.
            if (!keys[b] && (rotation || translation))
                keys[b] = new NiKeyframeData;
            if (rotation)
                keys[b]->rotations.push_back({time, *rotation});
            if (translation)
                keys[b]->positions.push_back({time, *translation});
        }
    }
    for (std::size_t b = 0; b < bones.size(); ++b) {
        auto* const controller = bones[b]->FindController<NiKeyframeController>();
        keys[b] ? controller->SetData(keys[b]) : controller->SetTarget(nullptr);
    }
    return bones[0];
}

bool BuildAnimation(const std::string& table, const std::string& file)
{
    try {
        NiStream stream;
        stream.AddObject(MakeAnimatedSkeleton(PoseTable(table)));
        if (!stream.Save(file))
            throw std::runtime_error(stream.GetError());
        return true;
    } catch (const std::runtime_error& error) {
        // A parse error and a failed save both arrive here as runtime_error; other exception types
        // pass through.
        std::fprintf(stderr, "%s\n", error.what());
        return false;
    }
}
