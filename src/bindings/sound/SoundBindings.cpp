/*
 * Binds sounds, their audio sources and sound regions for scripts. The RKSound table mixes direct
 * bindings with adapters: some turn a void call into one that returns 1, some read a single field
 * out of the sound's settings, and some write several values into the caller's arguments. Play
 * positions travel as small blocks of memory instead of numbers. AddSoundBindings registers the
 * three classes.
 */
#include "movies/RKMovieManager.h"
#include "script/binding/Bindings.h"
#include "sound/RKMusic.h"
#include "sound/RKRedbookClass.h"
#include "sound/RKSoundManager.h"

#include <cstring>

// What scripts get of the engine's own: a sound's source, which then lives at least as long as this.
struct NiSourcePtr {
    // Being static, this adds nothing to an instance. A holder consists of the shared pointer
    // alone, so copying one adds an owner of the same source.
    static constexpr NiRTTI ms_RTTI{"NiSourcePtr"};
    std::shared_ptr<AudioSource> source;
};

namespace Bindings {

// Scripts get a 1 from what cannot fail, too.
template <auto Do> struct Succeeding;
// The primary template has no definition, and this specialization matches only void member
// functions. Using succeeds on a function that returns something therefore fails to compile and
// cannot silently lose its result.
template <class... A, void (RKSound::*Do)(A...)> struct Succeeding<Do> {
    // A is deduced from the member function. For a member void F(float), Run becomes a function
    // that takes a sound and a float and returns an integer, which method can bind like any other
    // adapter.
    static std::int32_t Run(RKSound& sound, A... arguments)
    {
        (sound.*Do)(arguments...);
        return 1;
    }
};
template <auto Do> constexpr ScriptFunction succeeds(const char* name) { return method<&Succeeding<Do>::Run>(name); }

// A play position, as four bytes.
static std::uint32_t ReadCell(std::span<std::uint8_t> cell)
{
    // Starting from zero matters for a short cell, because the bytes that are not copied keep this
    // value.
    std::uint32_t value = 0;
    // At most four bytes are read, and never more than the cell has. On a little-endian machine
    // the two bytes 0x10 0x27 give 0x2710, or 10000, and in a cell of eight bytes the last four
    // are ignored. Copying also avoids any demand on the cell's alignment.
    std::memcpy(&value, cell.data(), std::min(cell.size(), sizeof value));
    return value;
}

// Whether an entry uses succeeds or method decides what a script gets back, so swapping one for
// the other changes the result that scripts see. Create goes through a lambda because a new
// expression has no address to bind, and a sound made without flags gets LS_3D. Getters written as
// lambdas read the stored settings, not the state of the playing source.
constexpr ScriptFunction soundFunctions[] = {
    function<+[](const char* file, const char* name, std::int32_t flags) { return new RKSound(file, name, flags); }>(
        "Create", RKSound::LS_3D),
    method<&RKSound::Load>("Load"),
    method<&RKSound::Unload>("Unload"),
    method<&RKSound::IsLoaded>("IsLoaded"),
    method<&RKSound::GetSoundName>("GetSoundName"),
    method<&RKSound::GetFileName>("GetFileName"),
    method<&RKSound::Is3D>("Is3D"),
    method<&RKSound::IsStreamed>("IsStreamed"),
    // playing
    method<&RKSound::Play>("Play", true),
    method<&RKSound::PlayAndNotify>("PlayAndNotify", true),
    succeeds<&RKSound::Stop>("Stop"),
    succeeds<&RKSound::Rewind>("Rewind"),
    method<&RKSound::Pause>("Pause"),
    method<&RKSound::Unpause>("Unpause"),
    method<&RKSound::IsPaused>("IsPaused"),
    method<&RKSound::GetStatus>("GetStatus"),
    succeeds<&RKSound::SetEndEvent>("SetEndEvent"),
    method<&RKSound::GetEndEvent>("GetEndEvent"),
    method<&RKSound::Update>("Update"),
    // settings
    method<&RKSound::SetGroup>("SetGroup"),
    method<+[](const RKSound& sound) { return sound.GetSettings().group.Get(); }>("GetGroup"),
    method<&RKSound::SetSFX>("SetSFX"),
    method<+[](const RKSound& sound) { return sound.GetSettings().isSFX; }>("IsSFX"),
    method<&RKSound::SetVoice>("SetVoice"),
    method<+[](const RKSound& sound) { return sound.GetSettings().isVoice; }>("IsVoice"),
    method<&RKSound::SetInterface>("SetInterface"),
    method<+[](const RKSound& sound) { return sound.GetSettings().isInterface; }>("IsInterface"),
    method<&RKSound::SetSingleShot>("SetSingleShot"),
    method<+[](const RKSound& sound) { return sound.GetSettings().isSingleShot; }>("IsSingleShot"),
    method<&RKSound::SetLooping>("SetLooping"),
    method<+[](const RKSound& sound) { return sound.GetSettings().isLooping; }>("GetLooping"),
    succeeds<&RKSound::SetVolume>("SetVolume"),
    method<+[](const RKSound& sound) { return sound.GetSettings().volume; }>("GetVolume"),
    succeeds<&RKSound::SetPitch>("SetPitch"),
    method<+[](const RKSound& sound) { return sound.GetSettings().pitch; }>("GetPitch"),
    method<&RKSound::SetPitchVariation>("SetPitchVariation"),
    method<+[](RKSound& sound, float priority) {
        // Whatever SetPriority itself may return is dropped, and the script gets the same 1 as
        // from the setters bound with succeeds.
        sound.SetPriority(priority);
        return 1;
    }>("SetPriority"),
    method<+[](const RKSound& sound) { return sound.GetSettings().priority; }>("GetPriority"),
    method<&RKSound::AddFadePoint>("AddFadePoint"),
    method<&RKSound::ClearFadePoints>("ClearFadePoints"),
    // position
    succeeds<&RKSound::AttachToNode>("AttachToNode"),
    method<&RKSound::DetachFromNode>("DetachFromNode"),
    method<&RKSound::GetParentNode>("GetParentNode"),
    method<&RKSound::SetPosition>("SetPosition"),
    method<&RKSound::GetPosition>("GetPosition"),
    succeeds<&RKSound::SetOrientation>("SetOrientation"),
    method<+[](const RKSound& sound, NiPoint3& front, NiPoint3& up) {
        // The script passes in two existing points, and they are overwritten in place. The result
        // is true whatever the sound's state, so it does not tell whether an orientation was ever
        // set.
        front = sound.GetSettings().front;
        up = sound.GetSettings().up;
        return true;
    }>("GetOrientation"),
    succeeds<&RKSound::SetConeData>("SetConeData"),
    method<+[](const RKSound& sound, Receiver<float> inner, Receiver<float> outer, Receiver<float> volume) {
        // No defaults are given for this entry, so a script has to pass all three receivers, in
        // the order inner angle, outer angle, outer volume.
        inner = sound.GetSettings().coneInnerAngle;
        outer = sound.GetSettings().coneOuterAngle;
        volume = sound.GetSettings().coneOuterVolume;
        return true;
    }>("GetConeData"),
    succeeds<&RKSound::SetMinMaxDistance>("SetMinMaxDistance"),
    method<+[](const RKSound& sound, Receiver<float> minimum, Receiver<float> maximum) {
        // Both receivers have the same type, so the compiler would not notice if the minimum and
        // the maximum changed places.
        minimum = sound.GetSettings().minDistance;
        maximum = sound.GetSettings().maxDistance;
        return true;
    }>("GetMinMaxDistance"),
    // time
    succeeds<&RKSound::SetPlayPositionSeconds>("SetPlayPositionSeconds"),
    method<&RKSound::GetPlayPositionSeconds>("GetPlayPositionSeconds"),
    method<+[](RKSound& sound, std::span<std::uint8_t> frame) {
        // The argument is a block of memory such as GetPlayPosition returns, so a script can store
        // a position and pass it back without looking inside.
        sound.SetPlayPosition(ReadCell(frame));
        return 1;
    }>("SetPlayPosition"),
    method<+[](const RKSound& sound) { return ScriptCodes::NewMemory(sound.GetPlayPosition()); }>("GetPlayPosition"),
    method<&RKSound::GetDurationSeconds>("GetDurationSeconds"),
    method<+[](const RKSound& sound) { return NiSourcePtr{sound.GetSource()}; }>("GetNiSourceObj"),
    {"LS_3D", RKSound::LS_3D},
    {"LS_STREAMED", RKSound::LS_STREAMED},
    {"LS_DELAY_LOADING", RKSound::LS_DELAY_LOADING},
    {"SS_PLAYING", RKSound::SS_PLAYING},
    {"SS_STOPPED", RKSound::SS_STOPPED},
    {"SS_UNLOADED", RKSound::SS_UNLOADED},
    {"SS_UNKNOWN", RKSound::SS_UNKNOWN},
};

// A holder that a script constructs itself has no source in it. GetNiSourceObj is the call that
// returns a filled one.
constexpr ScriptFunction sourceFunctions[] = {
    create<NiSourcePtr>(),
};

// Create allocates a new region under the name, while GetRegion is called without an instance, so
// a script can ask for a region by class alone.
constexpr ScriptFunction soundRegionFunctions[] = {
    function<+[](const char* name) { return new RKSoundRegion(name); }>("Create"),
    function<&RKSoundRegion::GetRegion>("GetRegion"),
    method<&RKSoundRegion::AddSound>("AddSound"),
    method<&RKSoundRegion::RemoveSound>("RemoveSound"),
    method<&RKSoundRegion::SetFilter>("SetFilter"),
    {"FT_NONE", RKSoundRegion::FT_NONE},
    {"FT_MUTE", RKSoundRegion::FT_MUTE},
    {"FT_MUFFLE", RKSoundRegion::FT_MUFFLE},
};

void AddSoundBindings()
{
    AddClass(scriptClass<RKSound>(soundFunctions));
    // The holder is a small value made for the script, unlike the sound and the region, which are
    // engine objects and are registered without a flag.
    AddClass(scriptClass<NiSourcePtr>(sourceFunctions, DIES_WITH_SHADOW));
    AddClass(scriptClass<RKSoundRegion>(soundRegionFunctions));
}

} // namespace Bindings
