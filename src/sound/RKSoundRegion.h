#pragma once

#include "engine/math/NiMatrix3.h"
#include "framework/objects/RKObject.h"
#include "framework/texts/OptionalText.h"

#include <vector>

class RKSound;

// Sounds that are heard from one place, and muted together. Each set has a region of its own name, whose listener is
// the set's active camera.
//
// A muted region ends what plays in it, for good: a loop does not come back with the region. There is one region of a
// name; a new one takes the place of the old.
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
    void StopLoops(); // when its place goes: nobody else would end them

    void SetSoundListenerPlacement(const NiPoint3& place, const NiPoint3& forward, const NiPoint3& up);
    // How far ahead, above and to the right something lies.
    NiPoint3 GetHeardPlace(const NiPoint3& place) const { return rotation * (place - position); }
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
