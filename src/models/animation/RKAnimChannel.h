#pragma once

#include "engine/animation/NiKeyframeController.h"
#include "engine/animation/NiVisController.h"

class RKAnimation;
struct RKAnimTrack;

// One animated node of a model, as a blender sees it. The blender gives keys to the node's own controllers, which then
// run by themselves. Several blenders may have a channel for the same node; one at a time owns it.
class RKAnimChannel {
public:
    // The part must have a controller of either kind.
    explicit RKAnimChannel(NiAVObject& part);
    static bool HasControllers(const NiAVObject& part);

    NiAVObject* GetPart() const; // null when it is gone
    const RKAnimTrack* FindTrack(const RKAnimation& animation) const;
    bool IsFor(const NiAVObject& part) const { return GetPart() == &part; }

    // Plays the track, whose key time 0 lies at `start`.
    void Play(const RKAnimTrack& track, float start);
    void StartAt(float time); // the same keys anew
    // Blends from the current pose into the track within `seconds`, in `count` keys. `useRest`: what has no keys goes
    // to the track's rest pose.
    void Blend(const RKAnimTrack& track, float start, float seconds, int count, bool useRest);
    void BringUpTo(float time); // to where the keys have the part then
    void Release();             // the part stays as it is
    void ReleaseToFirstKey();   // its visibility too: that of the first key

    // Sets the part to the track's rest pose, or to its first keys.
    void TakeRest(const RKAnimTrack* track);
    void TakeFirstKeys(const RKAnimTrack* track);

    void CopyFrom(const RKAnimChannel& original);

    bool isOwned = false;

private:
    NiPointer<NiKeyframeController> keyframes; // may be null, like the other
    NiPointer<NiVisController> visibility;
    NiPointer<NiKeyframeData> blendKeys; // made with the first blend, then used again
};
