#pragma once

#include "engine/math/NiMatrix3.h"
#include "framework/objects/RKObject.h"
#include "framework/texts/OptionalText.h"

#include <vector>

class RKSound;

// A group of sounds with one listener, muted together. Each set has a region of the same name, whose listener is the
// set's active camera.
//
// Muting a region stops what plays in it for good: a loop does not resume later. Names are unique; a new region
// replaces an old one.
class RKSoundRegion : public RKObject {
    RK_CLASS(RKSoundRegion, RKObject, CT_SOUND_REGION, Creatable{})

    enum Filter : std::int32_t { FT_NONE, FT_MUTE, FT_MUFFLE }; // muffled sounds sound like others

    explicit RKSoundRegion(std::int32_t id) : RKObject(id) {} // for loads
    explicit RKSoundRegion(const char* name);
    ~RKSoundRegion() override;

    static RKSoundRegion* GetRegion(const char* name);

    // False for none. The sound leaves the region where it was.
    bool AddSound(RKSound* sound);
    bool RemoveSound(RKSound* sound); // false when it is not here
    bool SetFilter(Filter newFilter);
    void StopLoops(); // when its set is destroyed: nothing else would end them

    void SetSoundListenerPlacement(const NiPoint3& place, const NiPoint3& forward, const NiPoint3& up);
    // A world position relative to the listener: forward, up, right.
    NiPoint3 ToListenerSpace(const NiPoint3& point) const { return rotation * (point - position); }
    NiPoint3 GetHeardDirection(const NiPoint3& direction) const { return rotation * direction; }

    void Fields(Record& record) override;

private:
    void Enter();

    OptionalText name;
    Filter filter = FT_NONE;
    NiPoint3 position;
    NiMatrix3 rotation = NiMatrix3::Identity(); // rows: forward, up, right
    std::vector<RKSound*> sounds;
};
