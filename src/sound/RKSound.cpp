/*
 * Keeps a sound in two forms: an original, which holds the file, the clip and the settings but has
 * no source, and copies, which do the playing. PlayAndNotify makes a copy with a source of its
 * own, gives it one of the manager's slots and starts it. Update then runs the fade points and
 * moves the source to where the node is. Stop unloads the copy, sends its end event and frees the
 * slot. Setters store the value and pass it to the source if there is one, so on an original they
 * shape later copies.
 */
#include "sound/RKSound.h"

#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/math/RKPoint3.h"
#include "framework/objects/Record.h"
#include "framework/texts/RKConfigMapping.h"
#include "platform/audio/AudioClip.h"
#include "platform/audio/SoundFile.h"
#include "sound/RKSoundManager.h"

#include <algorithm>
#include <cmath>

std::int32_t RKSound::count = 0, RKSound::weighed = 0;

RKSound::RKSound(const char* fileName_, const char* name_, std::int32_t flags)
    : RKSound(Unlisted(), fileName_ ? fileName_ : "", name_ ? name_ : "", flags)
{
    g_kSoundManager.EnterSound(*this);
}

RKSound::RKSound(Unlisted, std::string fileName_, std::string name_, std::int32_t flags)
    : fileName(std::move(fileName_)), name(std::move(name_)), is3D(flags & LS_3D), isStreamed(flags & LS_STREAMED),
      node(new NiNode)
{
    ++count;
    CountMemory(true);
    if (!(flags & LS_DELAY_LOADING))
        Load();
}

// The manager does not learn of the sound until its file has proved readable; otherwise the only
// reference goes on return and deletes it.
RKSound* RKSound::CreateIfReadable(const char* fileName, const char* name, std::int32_t flags)
{
    const NiPointer<RKSound> sound = new RKSound(Unlisted(), fileName ? fileName : "", name ? name : "", flags);
    if (!sound->IsLoaded())
        return nullptr;
    g_kSoundManager.EnterSound(*sound);
    return sound;
}

// Makes the copy that plays: it shares the clip, takes over settings and start position, and gets
// a node of its own under the same parent. Load comes last because it applies these to the new
// source.
RKSound::RKSound(RKSound& original)
    : fileName(original.fileName), name(original.name), settings(original.settings), is3D(original.is3D),
      isStreamed(original.isStreamed), isCopy(true), isMuted(original.isMuted), clip(original.clip),
      startPosition(original.startPosition), node(new NiNode)
{
    ++count;
    CountMemory(true);
    AttachToNode(original.GetParentNode());
    if (RKSoundRegion* around = original.region)
        around->AddSound(this);
    Load();
}

RKSound::~RKSound()
{
    --count;
    Unload();
    // Unload skips this for a sound that is not loaded.
    CountMemory(false);
    if (RKSoundRegion* around = region)
        around->RemoveSound(this);
    DetachFromNode();
}

// -- Loading ----------------------------------------------------------------------------------------------------------

void RKSound::CountMemory(bool on)
{
    // Adds the difference between the new and the old state, so repeated calls count a sound once:
    // true after true adds 1 - 1 = 0.
    weighed += on - isWeighed;
    isWeighed = on;
}

std::int32_t RKSound::GetRoughMemoryUsage()
{
    constexpr std::int32_t bytes_each = 408;
    return weighed * bytes_each + static_cast<std::int32_t>(AudioClip::GetTotalSize());
}

bool RKSound::Load()
{
    // Refusing here leaves hasLoadFailed alone, so the sound can still load once the manager is
    // enabled. A real failure is remembered and not tried again until Unload clears it.
    if (!g_kSoundManager.IsEnabled() || (isCopy && isMuted))
        return false;
    if (isLoaded || hasLoadFailed)
        return isLoaded;
    isLoaded = isCopy ? LoadSource() : LoadFile();
    hasLoadFailed = !isLoaded;
    return isLoaded;
}

bool RKSound::LoadFile()
{
    // Only tests that the file opens; a copy opens its own stream in LoadSource.
    if (isStreamed)
        return SoundFile::Open(fileName) != nullptr;
    clip = AudioClip::Load(fileName, is3D);
    return clip != nullptr;
}

bool RKSound::LoadSource()
{
    source = std::make_shared<AudioSource>();
    bool isReady;
    if (isStreamed) {
        isReady = source->OpenStream(fileName, is3D, g_kConfigMapping.GetIntValue("Sound", "StreamBufferSize"));
    } else if (is3D) {
        // A 3D source needs one of the manager's reserved handles. Without one the load fails, and
        // if it fails later, DropSource gives the handle back.
        handle = g_kSoundManager.TakeReservedHandle();
        isReady = clip && handle && source->Load(clip, handle);
    } else {
        isReady = clip && source->Load(clip);
    }
    if (isReady)
        ApplySettings();
    else
        DropSource();
    return isReady;
}

void RKSound::ApplySettings()
{
    ApplyVolume();
    source->SetRate(settings.pitch);
    source->SetCone(settings.coneInnerAngle, settings.coneOuterAngle, settings.coneOuterVolume);
    source->SetDistances(settings.minDistance, settings.maxDistance);
    source->SetLooping(settings.isLooping);
    source->SetTime(startPosition);
}

// Others may hold the source.
void RKSound::DropSource()
{
    if (source)
        source->Unload();
    source.reset();
    // Zeroed as it is returned, so that no handle goes back twice.
    g_kSoundManager.ReturnReservedHandle(std::exchange(handle, 0));
}

void RKSound::Unload()
{
    // Cleared even when nothing is loaded, which gives a sound that failed another try.
    hasLoadFailed = false;
    if (!isLoaded)
        return;
    CountMemory(false);
    DropSource();
    isLoaded = false;
}

// -- Playing ----------------------------------------------------------------------------------------------------------

// Spread evenly, and never close to the one before: random ones would repeat themselves now and then.
float RKSound::ChooseCopyPitch()
{
    constexpr double goldenRatio = 0.618034;
    if (settings.isLooping || !(settings.pitchVariation > 0))
        return settings.pitch;
    // With a pitch of 1 and a variation of 0.1, the first three copies get places 0, -0.764 and
    // 0.472, and so pitches of 1, 0.924 and 1.047.
    const double turns = 0.5 + goldenRatio * copiesMade++;
    const double place = 2 * (turns - std::floor(turns)) - 1; // from -1 to 1
    return settings.pitch * static_cast<float>(1 + settings.pitchVariation * place);
}

std::int32_t RKSound::PlayAndNotify(RKEvent* event, bool restart)
{
    // Holds the event through a failed start, so that it can still be sent: by the copy's Stop if
    // one plays, or else from here.
    const EventRef end = event;
    const std::int32_t id = StartCopy(event, restart);
    if (!id && end)
        g_kEventManager.AddEvent(end);
    return id;
}

std::int32_t RKSound::StartCopy(RKEvent* event, bool restart)
{
    if (isCopy || !Load())
        return 0;
    const std::int32_t id = g_kSoundManager.AllocatePlayingSlot(settings.priority);
    if (!id)
        return 0;
    const NiPointer<RKSound> copy = new RKSound(*this);
    if (!copy->isLoaded)
        return 0;
    copy->SetPitch(ChooseCopyPitch());
    SetEndEvent(nullptr);
    g_kSoundManager.AssignPlayingSlot(*copy, id);
    if (!copy->StartPlaying(restart)) {
        copy->Stop();
        return 0;
    }
    // Attached only after the start: had it been there for the Stop above, both that and
    // PlayAndNotify would have sent it.
    copy->SetEndEvent(event);
    return id;
}

bool RKSound::StartPlaying(bool restart)
{
    if (!source)
        return false;
    if (restart)
        source->Rewind();
    source->SetLooping(settings.isLooping);
    // Gives the source its place and volume before anything is heard.
    Update();
    // Under a paused game the sound counts as started and waits for Unpause.
    if (g_kSoundManager.AreAllPaused() && PausesWithGame())
        return isPaused = true;
    return source->Play();
}

bool RKSound::Stop()
{
    const NiPointer<RKSound> kept = isCopy ? this : nullptr; // its slot lets go of it
    if (isCopy)
        Unload();
    if (endEvent)
        g_kEventManager.AddEvent(endEvent);
    // Cleared so that a second Stop does not send it again.
    endEvent = {};
    g_kSoundManager.ReleasePlayingSlot(*this);
    if (settings.isSingleShot)
        g_kEventManager.AddEvent(
            NewEvent<RKStringEvent>(ET_DELETE_SOUND, nullptr, &g_kSoundManager, RKString(name.c_str())));
    return true;
}

bool RKSound::Rewind()
{
    if (source)
        source->Rewind();
    return true;
}

void RKSound::Pause()
{
    if (!source)
        return;
    isPaused = true;
    source->Stop();
}

void RKSound::Unpause()
{
    if (!source)
        return;
    isPaused = false;
    source->Resume();
}

void RKSound::SetMuted(bool on)
{
    if (isMuted == on)
        return;
    isMuted = on;
    // The copy ends and sends its end event, and unmuting does not bring it back. A muted original
    // starts no copies, since they inherit the flag and Load refuses them.
    if (on && playingID)
        Stop();
}

RKSound::Status RKSound::GetStatus() const
{
    if (!isLoaded)
        return SS_UNLOADED;
    if (!source)
        return SS_STOPPED;
    switch (source->GetStatus()) {
    case AudioSource::Status::PLAYING: return SS_PLAYING;
    case AudioSource::Status::DONE: return SS_STOPPED;
    case AudioSource::Status::UNKNOWN: break;
    }
    return SS_UNKNOWN;
}

bool RKSound::SetEndEvent(RKEvent* event)
{
    endEvent = event;
    return true;
}

// -- Settings ---------------------------------------------------------------------------------------------------------

void RKSound::SetLooping(bool on)
{
    settings.isLooping = on;
    // Only a stream takes the change at once; a clip's source gets the setting when it starts.
    if (source && isStreamed)
        source->SetLooping(on);
}

bool RKSound::SetVolume(float volume)
{
    settings.volume = volume;
    ApplyVolume();
    return true;
}

void RKSound::ApplyVolume()
{
    if (source)
        source->SetGain(g_kSoundManager.GetHeardVolume(settings));
}

bool RKSound::SetPitch(float pitch)
{
    settings.pitch = pitch;
    if (source)
        source->SetRate(pitch);
    return true;
}

bool RKSound::SetConeData(float innerAngle, float outerAngle, float outerVolume)
{
    settings.coneInnerAngle = innerAngle;
    settings.coneOuterAngle = outerAngle;
    settings.coneOuterVolume = outerVolume;
    if (source)
        source->SetCone(innerAngle, outerAngle, outerVolume);
    return true;
}

bool RKSound::SetMinMaxDistance(float minimum, float maximum)
{
    settings.minDistance = minimum;
    settings.maxDistance = maximum;
    if (source)
        source->SetDistances(minimum, maximum);
    return true;
}

void RKSound::AddFadePoint(float time, float volume)
{
    const SoundSettings::FadePoint point = {std::max(time, 0.0f), std::clamp(volume, 0.0f, 1.0f)};
    const auto isLater = [](float wanted, const SoundSettings::FadePoint& other) { return wanted < other.time; };
    auto& points = settings.fadePoints;
    // RunFades needs the points in order of time. Of two with the same time, the one added later
    // goes behind.
    points.insert(std::upper_bound(points.begin(), points.end(), point.time, isLater), point);
}

bool RKSound::SetPlayPositionSeconds(float seconds)
{
    if (source)
        source->SetTime(seconds);
    else
        startPosition = seconds;
    return true;
}

bool RKSound::SetPlayPosition(std::uint32_t frame)
{
    if (source)
        source->SetFrame(frame);
    else
        startPosition = 0;
    return true;
}

// -- Position and fades -----------------------------------------------------------------------------------------------

bool RKSound::AttachToNode(NiNode* parent)
{
    DetachFromNode();
    if (parent)
        parent->AttachChild(node);
    // Lets PlaceSource tell a parent that has been destroyed from one that never was or was left
    // on purpose.
    isAttached = parent;
    return true;
}

bool RKSound::DetachFromNode()
{
    isAttached = false;
    NiNode* parent = node->GetParent();
    if (parent)
        parent->DetachChild(node);
    return parent;
}

void RKSound::SetPosition(const NiPoint3& position)
{
    // With a source, the node stays put: PlaceSource derives the heard position from the node, and
    // writing it back would shift the node whenever a region converts it.
    if (!source)
        return node->SetTranslation(position);
    heardPosition = position;
    source->SetPosition(position.x, position.y, position.z);
}

bool RKSound::SetOrientation(const NiPoint3& front, const NiPoint3& up)
{
    settings.front = front;
    settings.up = up;
    if (source)
        source->SetDirection(front.x, front.y, front.z);
    return true;
}

void RKSound::Update()
{
    RunFades();
    if (source)
        PlaceSource();
}

// The volume is interpolated linearly between fade points; before the first, from its current value.
void RKSound::RunFades()
{
    auto& points = settings.fadePoints;
    if (points.empty())
        return;
    const float time = GetPlayPositionSeconds();
    // With points at 2 seconds (volume 0) and 4 seconds (volume 1) and 3 seconds played, `passed`
    // is the first and `ahead` the second; `left` is 0.5 and so is the volume.
    const auto ahead =
        std::find_if(points.begin(), points.end(), [time](const auto& point) { return point.time > time; });
    const auto passed = ahead == points.begin() ? ahead : ahead - 1;
    const SoundSettings::FadePoint from =
        ahead == points.begin() ? SoundSettings::FadePoint{0, settings.volume} : *passed;
    // After the last point both ends are the same, which makes `left` 0 and avoids a division by
    // zero.
    const SoundSettings::FadePoint to = ahead == points.end() ? from : *ahead;
    // The point passed last stays as the start of the interpolation. `from` and `to` are copies,
    // for erasing moves the elements.
    points.erase(points.begin(), passed);

    const float left = to.time > from.time ? (to.time - time) / (to.time - from.time) : 0;
    const float volume = (1 - left) * to.volume + left * from.volume;
    if (points.size() == 1 && points.front().volume == volume)
        points.clear();
    SetVolume(volume);
}

void RKSound::PlaceSource()
{
    // Its node has been destroyed: the sound stays where it was last.
    if (isAttached && !node->GetParent()) {
        // Without a parent the local transform is the world one, so taking over the world
        // transform keeps the place through the Update below.
        node->SetLocal(node->GetWorld());
        isAttached = false;
    }
    node->Update(0);
    const NiTransform& world = node->GetWorld();
    const NiPoint3 front = world.rotation * RKPoint3::GetModelForward(), up = world.rotation * RKPoint3::GetModelUp();
    if (const RKSoundRegion* around = region) {
        SetPosition(around->ToListenerSpace(world.translation));
        SetOrientation(around->GetHeardDirection(front), around->GetHeardDirection(up));
    } else {
        SetPosition(world.translation);
        SetOrientation(front, up);
    }
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void SoundSettings::Fields(Record& record)
{
    record.TextOrNull(group);
    record.Values(isSFX, isVoice, isInterface, isLooping, isSingleShot, volume, pitch, pitchVariation, priority);
    record.Values(coneInnerAngle, coneOuterAngle, coneOuterVolume, minDistance, maxDistance, front, up);
    record.List(fadePoints, [&record](FadePoint& point) { record.Values(point.time, point.volume); }, 8);
}

void RKSound::SavedFields(Record& record)
{
    settings.Fields(record);
    endEvent.Fields(record);
    if (record.IsSaving()) {
        // The node is not recorded; the parent's identity is enough to attach this sound's node
        // there again.
        storedParent = GetParentNode();
        startPosition = GetPlayPositionSeconds();
    }
    record.Identity(storedParent);
    record.Values(startPosition, isPaused, playingID, copiesMade);
    record.Ref(region);
    if (!record.IsFixingUp())
        return;
    AttachToNode(std::exchange(storedParent, nullptr));
    if (RKSoundRegion* around = region) {
        // Cleared first, so that AddSound meets a sound outside any region, as in the copy's
        // constructor.
        region = nullptr;
        around->AddSound(this);
    }
    // Passes the restored settings and position to a source that already exists.
    if (source)
        ApplySettings();
}
