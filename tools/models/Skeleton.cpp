/*
 * Walks the bone table once, hanging a bone under its parent and turning joints given in one
 * shared space into offsets from the parent's joint.
 */
#include "tools/models/Skeleton.h"

#include "engine/animation/NiKeyframeController.h"
#include "tools/models/FigureSource.h"

std::vector<NiPointer<NiBone>> MakeSkeleton()
{
    std::vector<NiPointer<NiBone>> bones;
    for (const BoneSource& source : skeleton) {
        NiPointer<NiBone> bone(new NiBone);
        bone->SetName(source.name);
        NiPoint3 joint = source.joint;
        // A parent must precede its children in the table, as its node is taken from `bones`.
        if (source.parent >= 0) {
            joint -= skeleton[static_cast<std::size_t>(source.parent)].joint;
            bones[static_cast<std::size_t>(source.parent)]->AttachChild(bone);
        }
        bone->SetTranslation(joint);
        const NiPointer<NiKeyframeController> controller(new NiKeyframeController);
        controller->SetTarget(bone);
        bones.push_back(std::move(bone));
    }
    return bones;
}
