/*
 * Gathers the keys of a node tree into one flat list of tracks that can be searched by node name.
 * The constructor walks the tree depth first through Extract, then sorts the list, and FindTrack
 * relies on that order. Length and root motion come out of the same walk.
 */
#include "models/animation/RKAnimation.h"

#include "engine/animation/NiKeyframeController.h"
#include "engine/scene/NiAVObject.h"
#include "platform/files/Path.h"

#include <algorithm>

RKAnimation::RKAnimation(std::string name_, std::string fileName_, NiAVObject* tree)
    : name(std::move(name_)), fileName(std::move(fileName_))
{
    if (tree)
        Extract(*tree);
    // Stable, so of several nodes with the same name the one met first in the tree stays first,
    // and FindTrack returns that one.
    std::stable_sort(tracks.begin(), tracks.end(),
                     [](const RKAnimTrack& a, const RKAnimTrack& b) { return a.part < b.part; });
    // Comes after the walk, so that the underscore wins over a SAT_MOVES_PELVIS set there.
    if (FileNameOf(NormalPath(fileName)).starts_with('_'))
        rootMotion = SAT_SPECIAL;
}

// The keys are copied: those of a living model may change while it is blended.
void RKAnimation::Extract(NiAVObject& part)
{
    const auto* const keyframes = part.FindController<NiKeyframeController>();
    const auto* const visibility = part.FindController<NiVisController>();
    if (keyframes || visibility) {
        // Not to be used past the recursion below, which may grow the vector and move its tracks.
        RKAnimTrack& track = tracks.emplace_back();
        track.part = part.GetName();
        track.rest = part.GetLocal();
        track.isHidden = part.IsHidden();
        if (keyframes) {
            // A controller without data gives empty keys, not null.
            track.keys = keyframes->GetData() ? keyframes->GetData()->Copy() : NiPointer(new NiKeyframeData);
            length = std::max(length, NiTimesOf(track.keys->rotations, track.keys->positions).high);
            if (track.part == "Bip01" && !track.keys->positions.empty())
                rootMotion = SAT_MOVES_PELVIS;
        }
        if (visibility) {
            track.visibility = new NiVisData;
            if (const NiVisData* const data = visibility->GetData())
                track.visibility->keys = data->keys;
        }
    }
    for (const auto& child : part.GetChildren())
        if (child)
            Extract(*child);
}

const RKAnimTrack* RKAnimation::FindTrack(const std::string& part) const
{
    const auto at =
        std::lower_bound(tracks.begin(), tracks.end(), part,
                         [](const RKAnimTrack& track, const std::string& wanted) { return track.part < wanted; });
    return at != tracks.end() && at->part == part ? &*at : nullptr;
}
