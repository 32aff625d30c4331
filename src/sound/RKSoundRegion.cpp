/*
 * Groups sounds into named regions that mute them together and hold the position and axes of one
 * listener. A static table finds regions by name but does not own them. A sound is in the list of
 * a region exactly when its region pointer names that region; AddSound and RemoveSound change both
 * together.
 */
#include "sound/RKSoundRegion.h"

#include "framework/objects/Record.h"
#include "platform/Format.h"
#include "platform/debug/DebugOutput.h"
#include "sound/RKSound.h"

static HashMap<std::string, RKSoundRegion*> regions;

RKSoundRegion::RKSoundRegion(const char* name_) : name(name_ ? name_ : "")
{
    // The old region must go before Enter, since its destructor removes the table entry of this
    // name.
    delete GetRegion(name.Get());
    Enter();
}

RKSoundRegion::~RKSoundRegion()
{
    while (!sounds.empty())
        RemoveSound(sounds.front());
    // A loaded region may have taken over the name, and its entry must stay.
    if (GetRegion(name.Get()) == this)
        regions.Remove(*name);
}

void RKSoundRegion::Enter()
{
    if (name)
        regions[*name] = this;
}

RKSoundRegion* RKSoundRegion::GetRegion(const char* wanted)
{
    RKSoundRegion** region = wanted ? regions.Find(std::string_view(wanted)) : nullptr;
    return region ? *region : nullptr;
}

bool RKSoundRegion::AddSound(RKSound* sound)
{
    if (!sound || sound->region == this)
        return sound;
    if (RKSoundRegion* old = sound->region)
        old->RemoveSound(sound);
    sound->region = this;
    sounds.push_back(sound);
    sound->SetMuted(filter == FT_MUTE);
    return true;
}

bool RKSoundRegion::RemoveSound(RKSound* sound)
{
    if (!sound || sound->region != this)
        return false;
    std::erase(sounds, sound);
    sound->region = nullptr;
    sound->SetMuted(false);
    return true;
}

bool RKSoundRegion::SetFilter(Filter newFilter)
{
    filter = newFilter;
    for (RKSound* sound : sounds)
        sound->SetMuted(filter == FT_MUTE);
    return true;
}

void RKSoundRegion::StopLoops()
{
    for (RKSound* sound : sounds)
        if (sound->playingID && sound->settings.isLooping)
            sound->Stop();
}

void RKSoundRegion::SetSoundListenerPlacement(const NiPoint3& place, const NiPoint3& forward, const NiPoint3& up)
{
    position = place;
    rotation.SetRow(0, forward);
    rotation.SetRow(1, up);
    // With forward (0, 1, 0) and up (0, 0, 1) this gives (1, 0, 0), the right. Nothing is
    // normalized here, so the two should be perpendicular unit vectors.
    rotation.SetRow(2, forward.Cross(up));
}

void RKSoundRegion::Fields(Record& record)
{
    RKObject::Fields(record);
    record.TextOrNull(name);
    if (record.IsSaving())
        DebugOutput(Format("Saving RKSoundRegion %s\n", name.value_or("").c_str()));
    record.Values(filter, position, rotation);
    if (record.IsLoading())
        Enter();
}
