#include "platform/audio/AudioClip.h"

#include "platform/audio/AudioDevice.h"
#include "platform/audio/AudioSamples.h"
#include "platform/audio/SoundFile.h"
#include "platform/files/Path.h"

#include <AL/al.h>

#include <map>

// Never destroyed: static objects of other files may hold clips until after this one would be gone.
static std::map<std::string, std::weak_ptr<const AudioClip>>& LivingClips()
{
    static auto* const clips = new std::map<std::string, std::weak_ptr<const AudioClip>>;
    return *clips;
}
static std::size_t clipBytes = 0;

std::shared_ptr<const AudioClip> AudioClip::Load(std::string_view file, bool inSpace)
{
    if (!AudioDevice::IsOpen())
        return nullptr;
    const std::string key = (inSpace ? "1" : "2") + ResolvePath(file);
    if (const auto it = LivingClips().find(key); it != LivingClips().end())
        return it->second.lock();

    const std::unique_ptr<SoundFile> reader = SoundFile::Open(file);
    if (!reader)
        return nullptr;
    AudioSamples samples;
    // What the file says about its length is not believed: it may be cut off.
    while (samples.Append(*reader, inSpace, static_cast<std::size_t>(reader->GetRate())))
        ;
    if (samples.GetFrames() == 0)
        return nullptr;

    std::shared_ptr<AudioClip> clip(new AudioClip);
    clip->key = key;
    clip->inSpace = inSpace;
    clip->rate = reader->GetRate();
    clip->length = samples.GetFrames();
    clip->size = samples.GetBytes();
    alGenBuffers(1, &clip->buffer);
    samples.Upload(clip->buffer, clip->rate);
    clipBytes += clip->size;
    LivingClips()[key] = clip;
    return clip;
}

AudioClip::~AudioClip()
{
    // After the device was reopened, another clip may stand under the same name.
    if (const auto it = LivingClips().find(key); it != LivingClips().end() && it->second.expired())
        LivingClips().erase(it);
    clipBytes -= size;
    if (buffer)
        alDeleteBuffers(1, &buffer);
}

std::size_t AudioClip::GetTotalSize() { return clipBytes; }

void AudioClip::FreeAll()
{
    for (const auto& [key, living] : LivingClips())
        if (const auto clip = std::const_pointer_cast<AudioClip>(living.lock())) {
            alDeleteBuffers(1, &clip->buffer);
            clip->buffer = 0;
        }
    LivingClips().clear();
}
