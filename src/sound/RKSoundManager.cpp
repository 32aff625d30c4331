/*
 * Keeps the table of named sounds and the slots in which their copies play, reserves voices on the
 * audio device as a script module configures them, and mixes the category volumes. Initialize
 * reads the configuration and then opens the device; until both have worked, lookups by name give
 * null. From then on Update runs once a frame: it ends finished copies, updates the others, ducks
 * them under speech and lets go of stopped copies. Stopping goes through one template that takes a
 * test for name, group or everything. Sounds are deleted or unloaded before the device closes, in
 * Shutdown as in Reload.
 */
#include "sound/RKSoundManager.h"

#include "framework/EventTypes.h"
#include "framework/ProgramConstants.h"
#include "framework/RKSystemWrapperClass.h"
#include "framework/events/TypedEvents.h"
#include "framework/texts/RKConfigMapping.h"
#include "platform/Format.h"
#include "platform/audio/AudioDevice.h"
#include "platform/debug/DebugOutput.h"
#include "script/PyEmbed_Import.h"

#include <algorithm>
#include <cstdio>
#include <tuple>

// Allocated with new behind a reference, so no destructor runs by itself at program exit; Shutdown
// is what releases the sounds and the device.
RKSoundManager& g_kSoundManager = *new RKSoundManager(RKObject::ID_SOUND_MANAGER);

RKSoundManager::RKSoundManager(std::int32_t id) : RKEventHandlerObject(id), slots(DEFAULT_MAX_SOUNDS_AT_ONCE) {}

// -- Start and end ----------------------------------------------------------------------------------------------------

bool RKSoundManager::Initialize()
{
    // A second call changes nothing, while a failed first one may be repeated.
    if (isStarted)
        return true;
    isStarted = isEnabled = ReadConfiguration() && OpenDevice();
    // The device may be open although no voice could be reserved, so a failure closes it again.
    if (!isStarted)
        CloseDevice();
    return isStarted;
}

void RKSoundManager::Shutdown()
{
    // DeleteAllSounds would do nothing while the manager is switched off, so this goes past its
    // check. It comes before CloseDevice because copies may still hold voices of the device.
    DeleteMatching([](const RKSound&) { return true; });
    if (isStarted)
        CloseDevice();
    isStarted = isEnabled = false;
}

constexpr const char* PROVIDER = "OpenAL";

// Writes only where the player's settings have no value, so a choice made earlier survives.
static void SetDefault(const char* key, std::int32_t value)
{
    if (!g_kConfigMapping.HasValue("Sound", key))
        g_kConfigMapping.SetIntValue("Sound", key, value);
}

static std::string GetReserveListName()
{
    if (!g_kConfigMapping.HasValue("Sound", "ProviderReserveList"))
        g_kConfigMapping.SetStringValue("Sound", "ProviderReserveList", "LowQualitySoftware");
    const char* name = g_kConfigMapping.GetStringValue("Sound", "ProviderReserveList");
    return name ? name : "";
}

// The module's lists and dictionaries are read by their own methods. What they lack reads as empty.
template <class R, class... A> static auto Ask(const ScriptRef& container, const char* method, A... arguments)
{
    return PyEmbed_CallObject<R>(PyEmbed_GetAttr(container.Get(), method).Get(), arguments...);
}

// The module names lists of providers: (most sounds at once, (handles, provider), ...). The player's settings say which
// list counts.
bool RKSoundManager::ReadConfiguration()
{
    g_kConfigMapping.LoadConfigFile("Options.cfg");
    SetDefault("StreamBufferSize", 0);
    SetDefault("StreamMusic", 1);
    SetDefault("StreamVoices", 0);
    SetDefault("OutputRate", 22050);
    SetDefault("OutputBits", 16);
    const std::string listName = GetReserveListName();

    constexpr const char* module = "SoundConfig";
    if (!PyEmbed_HasModule(module)) {
        std::fprintf(stderr, "There is no sound: the script module %s is missing.\n", module);
        return false;
    }
    if (!PyEmbed_ImportModule(module))
        return false;
    const ScriptRef lists = PyEmbed_GetModuleAttr(module, "AllProviderReserveLists");
    const ScriptRef list = Ask<ScriptRef>(lists, "get", listName.c_str());
    // Only the presence of these two names is checked; their values are not used.
    const bool hasTestProviders = PyEmbed_GetModuleValue<std::string>(module, "A3DTestProvider") &&
                                  PyEmbed_GetModuleValue<std::string>(module, "EAXTestProvider");
    // Item 0 is the maximum and providers start at item 1, so a usable list has at least two
    // items: (32, (16, "OpenAL")) has exactly two.
    const std::int32_t length = Ask<std::int32_t>(list, "__len__").value_or(0);
    if (!hasTestProviders || length < 2) {
        std::fprintf(stderr, "There is no sound: SoundConfig has no list \"%s\" of providers.\n", listName.c_str());
        return false;
    }

    configuredMaximum = Ask<std::int32_t>(list, "__getitem__", 0).value_or(DEFAULT_MAX_SOUNDS_AT_ONCE);
    SetMaxSoundsAtOnce(configuredMaximum);
    reserves.clear();
    // An entry without a readable count or provider is skipped and does not make the whole
    // configuration fail.
    for (std::int32_t i = 1; i < length; ++i) {
        const ScriptRef entry = Ask<ScriptRef>(list, "__getitem__", i);
        const auto count = Ask<std::int32_t>(entry, "__getitem__", 0);
        const auto provider = count ? Ask<std::string>(entry, "__getitem__", 1) : std::nullopt;
        if (provider)
            reserves.push_back({*count, *provider});
    }
    // Reached only when the list was usable, so a failed read leaves the file as it was, without
    // the defaults set above.
    g_kConfigMapping.SaveConfigFile("Options.cfg");
    return true;
}

// Returns whether a voice for positional sounds could be reserved.
bool RKSoundManager::OpenDevice()
{
    if (!AudioDevice::Open(g_kConfigMapping.GetIntValue("Sound", "OutputRate")))
        return false;
    // The first entry for this provider that yields a voice decides; later ones are passed over.
    for (const Reserve& reserve : reserves) {
        if (reserve.provider != PROVIDER || !freeHandles.empty())
            continue;
        // With a maximum of 32, a count of 64 gives 32 voices, 16 gives 16 and -1 gives 32.
        const std::int32_t wanted =
            reserve.count == -1 ? configuredMaximum : std::min(reserve.count, configuredMaximum);
        while (static_cast<std::int32_t>(freeHandles.size()) < wanted) {
            const unsigned handle = AudioDevice::CreateHandle();
            // The device may have fewer voices than wanted. That is no failure as long as there is
            // one.
            if (!handle)
                break;
            freeHandles.push_back(handle);
        }
    }
    if (freeHandles.empty())
        std::fprintf(stderr, "There is no sound: SoundConfig reserves nothing of the provider \"%s\".\n", PROVIDER);
    return !freeHandles.empty();
}

void RKSoundManager::CloseDevice()
{
    // Voices in use are deleted too, and all of them before the device closes. With both lists
    // emptied, a handle returned late is no longer found and cannot become free again.
    for (const std::vector<unsigned>* handles : {&freeHandles, &usedHandles})
        for (const unsigned handle : *handles)
            AudioDevice::DeleteHandle(handle);
    freeHandles.clear();
    usedHandles.clear();
    AudioDevice::Close();
}

// Playing sounds are taken off the device and resumed at the same position.
bool RKSoundManager::Reload(bool keepSounds)
{
    if (!isEnabled)
        return false;
    if (!keepSounds)
        DeleteAllSounds();
    // Taken out of the slots first, because setting the maximum while reading the configuration
    // ends whatever plays in them. These pointers keep the copies alive meanwhile.
    std::vector<Slot> playing = std::exchange(slots, {});
    stopped.clear();
    for (Slot& slot : playing)
        if (slot.sound) {
            // Must be read before unloading: without a source the position is just startPosition.
            slot.sound->startPosition = slot.sound->GetPlayPositionSeconds();
            slot.sound->Unload();
            slot.sound->clip = nullptr;
        }
    for (auto& [name, sound] : sounds) {
        sound->Unload();
        sound->clip = nullptr;
    }
    CloseDevice();
    // Reading the configuration overwrites both values even if the device then fails to open, so
    // they are kept for the way back.
    const auto oldConfiguration = std::pair(configuredMaximum, reserves);
    const bool isReloaded = ReadConfiguration() && OpenDevice();
    if (!isReloaded) { // go on with the configuration that worked
        CloseDevice();
        std::tie(configuredMaximum, reserves) = oldConfiguration;
        SetMaxSoundsAtOnce(configuredMaximum);
    }
    // After a failure this opens the device a second time, now with the old reserves. The result
    // still says false then, although sound may go on.
    isStarted = isReloaded || OpenDevice();
    for (auto& [name, sound] : sounds)
        sound->Load();
    // Comes last, since copies can only go on once the device is open again.
    PutIntoSlots(playing);
    return isReloaded;
}

unsigned RKSoundManager::TakeReservedHandle()
{
    if (freeHandles.empty())
        return 0;
    // Taken from the front here and returned at the back, so the voices go round in turn.
    usedHandles.push_back(freeHandles.front()); // the one that has been free for longest: it has faded out
    freeHandles.erase(freeHandles.begin());
    return usedHandles.back();
}

void RKSoundManager::ReturnReservedHandle(unsigned handle)
{
    // A handle that is not in use, such as 0 or one already returned, is ignored, so none gets
    // into the free list twice.
    if (std::erase(usedHandles, handle))
        freeHandles.push_back(handle);
}

bool RKSoundManager::SetUnitsPerMeter(float units)
{
    AudioDevice::SetUnitsPerMeter(units);
    return true;
}

float RKSoundManager::GetUnitsPerMeter() const { return AudioDevice::GetUnitsPerMeter(); }

// -- Each frame -------------------------------------------------------------------------------------------------------

void RKSoundManager::Update(bool updateSounds)
{
    if (!isStarted)
        return;
    bool isSpeaking = false;
    // Stopping a copy can send its end event, and handlers may start or stop other sounds. Hence
    // the index, the size read anew each round, and a pointer of its own that keeps the copy
    // alive.
    for (std::size_t i = 0; i < slots.size(); ++i) {
        const NiPointer<RKSound> sound = slots[i].sound;
        if (!sound)
            continue;
        // A paused copy has not ended and keeps its slot.
        if (!isEnabled || !sound->IsPlayingOrPaused()) {
            sound->Stop();
            continue;
        }
        if (updateSounds)
            sound->Update();
        // A looping voice stream does not count as speech, or it would keep everything else
        // lowered for as long as it runs. A paused voice does count.
        isSpeaking |= sound->settings.isVoice && !(sound->isStreamed && sound->settings.isLooping);
    }
    Duck(isSpeaking);
    // Only after the loop, when no copy is in the middle of its own update any more.
    stopped.clear();
    AudioDevice::Update();
}

// The whole way takes a fifth of a second, down and up.
void RKSoundManager::Duck(bool isSpeaking)
{
    const float wanted = isSpeaking ? sfxAdjustmentMinimum : 1;
    if (sfxAdjustment == wanted)
        return;
    // With a minimum of 0.8 the way is 0.2 long and the speed 1 per second: a frame of 0.05
    // seconds moves 0.05, so four frames do it. The clamping below makes it land exactly on the
    // wanted value, which ends the work at the check above.
    const float step = (1 - sfxAdjustmentMinimum) * 5 * g_kSystemWrapper.GetTimeElapsedInSeconds();
    if (sfxAdjustment > wanted)
        sfxAdjustment = std::max(sfxAdjustment - step, wanted);
    else
        sfxAdjustment = std::min(sfxAdjustment + step, wanted);
    ApplyVolumes();
}

void RKSoundManager::PauseAllSounds()
{
    for (const Slot& slot : slots)
        if (slot.sound && slot.sound->PausesWithGame())
            slot.sound->Pause();
    areAllPaused = true;
}

void RKSoundManager::UnpauseAllSounds()
{
    // Resumes every paused effect or voice, including one that was paused singly before.
    for (const Slot& slot : slots)
        if (slot.sound && slot.sound->isPaused && slot.sound->PausesWithGame())
            slot.sound->Unpause();
    areAllPaused = false;
}

// -- Volumes ----------------------------------------------------------------------------------------------------------

float RKSoundManager::GetHeardVolume(const SoundSettings& sound) const
{
    float volume = masterVolume * sound.volume;
    if (sound.isVoice)
        volume *= isVoiceEnabled ? voiceVolume : 0;
    else if (sound.isSFX)
        volume *= isSFXEnabled ? sfxVolume : 0;
    if (sound.isInterface)
        volume *= isSFXEnabled ? interfaceVolume : 0;
    return sound.isVoice ? volume : volume * sfxAdjustment;
}

void RKSoundManager::ApplyVolumes()
{
    for (const Slot& slot : slots)
        if (slot.sound)
            slot.sound->ApplyVolume();
}

// The first parameter is the member to change, one of the four volumes. Without a running manager
// the call is dropped, not remembered.
void RKSoundManager::SetVolume(float& volume, float value)
{
    if (!IsEnabled())
        return;
    volume = std::clamp(value, 0.0f, 1.0f);
    ApplyVolumes();
}

void RKSoundManager::SetSFXEnabled(bool on)
{
    // The volume itself stays as it is, so switching on again brings back the old level.
    isSFXEnabled = on;
    ApplyVolumes();
}

void RKSoundManager::SetVoiceEnabled(bool on)
{
    isVoiceEnabled = on;
    ApplyVolumes();
}

void RKSoundManager::SetSFXAdjustmentMinimum(float level)
{
    sfxAdjustmentMinimum = std::clamp(level, 0.0f, 1.0f);
    // A raised minimum lifts the present level at once; after a lowered one, Duck moves there
    // gradually.
    sfxAdjustment = std::max(sfxAdjustment, sfxAdjustmentMinimum);
    ApplyVolumes();
}

// -- Sounds by name ---------------------------------------------------------------------------------------------------

void RKSoundManager::EnterSound(RKSound& sound)
{
    NiPointer<RKSound>& entry = sounds[sound.name];
    // The older sound stays alive in this list, so that pointers to it remain valid until it is
    // deleted with its group or with everything.
    if (entry)
        replaced.push_back(entry);
    entry = &sound;
}

RKSound* RKSoundManager::GetSound(const char* name)
{
    const NiPointer<RKSound>* sound = IsEnabled() && name ? sounds.Find(std::string_view(name)) : nullptr;
    return sound ? sound->Get() : nullptr;
}

RKSound* RKSoundManager::GetSoundToPlay(const char* name)
{
    RKSound* sound = GetSound(name);
    // The insertion comes last in the condition, so a name asked for while the manager is off is
    // still reported later.
    if (!sound && IsEnabled() && name && *name && missingSounds.insert(name).second)
        DebugOutput(Format("There is no sound \"%s\".\n", name));
    return sound;
}

std::int32_t RKSoundManager::PlaySound(const char* name)
{
    RKSound* sound = GetSoundToPlay(name);
    return sound ? sound->Play() : 0;
}

template <class Match> void RKSoundManager::StopMatching(Match match)
{
    for (std::size_t i = 0; i < slots.size(); ++i)
        if (const NiPointer<RKSound> sound = slots[i].sound; sound && match(*sound))
            sound->Stop();
}

template <class Match> void RKSoundManager::DeleteMatching(Match match)
{
    // Copies are stopped first, as this may move them to the list of stopped ones, which is
    // cleared of them next.
    StopMatching(match);
    std::erase_if(stopped, [&](const NiPointer<RKSound>& sound) { return match(*sound); });
    std::erase_if(replaced, [&](const NiPointer<RKSound>& sound) { return match(*sound); });
    // Collected first, since removing entries would disturb the loop over the table. The pointers
    // also keep each name valid while it serves as the key of its own removal.
    std::vector<NiPointer<RKSound>> found;
    for (auto& [name, sound] : sounds)
        if (match(*sound))
            found.push_back(sound);
    for (const NiPointer<RKSound>& sound : found)
        sounds.Remove(sound->name);
}

static auto IsNamed(const char* name)
{
    // Keeps only the caller's pointer, so the text must outlive the test. A null name matches
    // nothing.
    return [name](const RKSound& sound) { return name && std::string_view(sound.GetSoundName()) == name; };
}
static auto IsInGroup(const char* group)
{
    // Holds its own copy of the group, so it does not depend on the caller's text while sounds are
    // being deleted. No group equals only no group.
    return [wanted = std::optional<std::string>(OptionalText(group))](const RKSound& sound) {
        return static_cast<const std::optional<std::string>&>(sound.GetSettings().group) == wanted;
    };
}
static bool IsAny(const RKSound&) { return true; }

bool RKSoundManager::StopSound(const char* name)
{
    StopMatching(IsNamed(name));
    return true;
}

bool RKSoundManager::StopAllSounds()
{
    StopMatching(IsAny);
    return true;
}

bool RKSoundManager::StopAllSoundsInGroup(const char* group)
{
    StopMatching(IsInGroup(group));
    return true;
}

bool RKSoundManager::DeleteSound(const char* name)
{
    if (!IsEnabled())
        return false;
    const NiPointer<RKSound> sound = GetSound(name); // the name may be the sound's own text
    if (sound)
        StopMatching(IsNamed(name));
    // Stopped copies of that name go even if the table has no such sound. Older sounds replaced
    // under the name are left alone.
    std::erase_if(stopped, [matches = IsNamed(name)](const NiPointer<RKSound>& copy) { return matches(*copy); });
    return sound && sounds.Remove(std::string_view(name));
}

void RKSoundManager::DeleteAllSounds()
{
    if (IsEnabled())
        DeleteMatching(IsAny);
}

void RKSoundManager::DeleteAllSoundsInGroup(const char* group)
{
    if (IsEnabled())
        DeleteMatching(IsInGroup(group));
}

// -- Events -----------------------------------------------------------------------------------------------------------

ClassHandlers RKSoundManager::Handlers()
{
    return {On<&RKSoundManager::HandleDeleteSoundEvent>(ET_DELETE_SOUND, "RKSoundManager::HandleDeleteSoundEvent")};
}

void RKSoundManager::HandleDeleteSoundEvent(RKEvent* event)
{
    if (const auto* naming = Cast<RKStringEvent>(event))
        DeleteSound(naming->GetValue().GetCString().c_str());
    // Passed on whether or not the event named a sound, so other handlers still get it.
    CallNextHandler(event);
}
