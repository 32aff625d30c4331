#include "platform/audio/AudioClip.h"

#include "platform/audio/AudioDevice.h"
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

static AudioSamples Decode(const std::string& path, bool inSpace)
{
    AudioSamples samples;
    const std::unique_ptr<SoundFile> file = SoundFile::OpenResolved(path);
    // What the file says about its length is not believed: it may be cut off.
    while (file && samples.Append(*file, inSpace, static_cast<std::size_t>(file->GetRate())))
        ;
    return samples;
}

std::shared_ptr<const AudioClip> AudioClip::Load(std::string_view file, bool inSpace)
{
    if (!AudioDevice::IsOpen())
        return nullptr;
    const std::string path = ResolvePath(file), key = (inSpace ? "1" : "2") + path;
    if (const auto it = LivingClips().find(key); it != LivingClips().end())
        return it->second.lock();

    // It is opened again when it is decoded: thousands of sounds may wait, and a process has few open files.
    const std::unique_ptr<SoundFile> reader = SoundFile::OpenResolved(path);
    if (!reader)
        return nullptr;
    std::shared_ptr<AudioClip> clip(new AudioClip);
    clip->key = key;
    clip->inSpace = inSpace;
    clip->rate = reader->GetRate();
    clip->decoding =
        Background::Task<AudioSamples>([path, inSpace] { return Decode(path, inSpace); }, Background::Priority::HIGH);
    LivingClips()[key] = clip;
    return clip;
}

const AudioClip::Contents& AudioClip::Get() const
{
    if (!decoding)
        return contents;
    const AudioSamples samples = decoding.Take();
    if (samples.GetFrames() == 0)
        return contents;
    contents.length = samples.GetFrames();
    contents.size = samples.GetBytes();
    alGenBuffers(1, &contents.buffer);
    samples.Upload(contents.buffer, rate);
    return contents;
}

AudioClip::~AudioClip()
{
    // After the device was reopened, another clip may stand under the same name.
    if (const auto it = LivingClips().find(key); it != LivingClips().end() && it->second.expired())
        LivingClips().erase(it);
    if (contents.buffer)
        alDeleteBuffers(1, &contents.buffer);
}

std::size_t AudioClip::GetTotalSize()
{
    std::size_t size = 0;
    for (const auto& [key, living] : LivingClips())
        if (const auto clip = living.lock())
            size += clip->GetSize();
    return size;
}

void AudioClip::FreeAll()
{
    for (const auto& [key, living] : LivingClips())
        if (const auto clip = std::const_pointer_cast<AudioClip>(living.lock())) {
            clip->decoding = {};
            alDeleteBuffers(1, &clip->contents.buffer);
            clip->contents.buffer = 0;
        }
    LivingClips().clear();
}
