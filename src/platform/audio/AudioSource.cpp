#include "platform/audio/AudioSource.h"

#include "platform/Clock.h"
#include "platform/audio/AudioClip.h"
#include "platform/audio/AudioDevice.h"
#include "platform/audio/AudioSamples.h"
#include "platform/audio/SoundFile.h"

#include <AL/al.h>
#include <AL/alext.h>

#include <algorithm>
#include <cmath>
#include <utility>

constexpr int SECONDS_AHEAD = 2;
constexpr std::int64_t MIN_PIECE = 1024; // frames

// Never destroyed: static objects of other files may hold sources until after this one would be gone.
static std::vector<AudioSource*>& LoadedSources()
{
    static auto* const sources = new std::vector<AudioSource*>;
    return *sources;
}

namespace {

// A handle that was given up while it was heard. Stopped at once it would end with a click. So its gain is set to 0,
// which the mixer does gradually over its next period, and it is stopped after that.
struct FadingHandle {
    unsigned handle;
    bool isOwned;
    std::shared_ptr<const AudioClip> clip;
    std::vector<unsigned> buffers; // of a stream
    double end;                    // of the clock, in seconds

    void Stop() const
    {
        alSourceRewind(handle);
        alSourcei(handle, AL_BUFFER, 0);
        alDeleteBuffers(static_cast<ALsizei>(buffers.size()), buffers.data());
        if (isOwned)
            AudioDevice::DeleteHandle(handle);
    }
};

} // namespace

constexpr double FADE_TIME = 0.05; // longer than any mixer's period

static std::vector<FadingHandle>& FadingHandles()
{
    static auto* const handles = new std::vector<FadingHandle>;
    return *handles;
}

template <class Match> static void StopFading(Match match)
{
    std::erase_if(FadingHandles(), [&match](const FadingHandle& fading) {
        const bool isOver = match(fading);
        if (isOver)
            fading.Stop();
        return isOver;
    });
}

AudioSource::AudioSource() = default;
AudioSource::~AudioSource() { Unload(); }

bool AudioSource::TakeHandle(unsigned reservedHandle)
{
    handle = reservedHandle ? reservedHandle : AudioDevice::CreateHandle();
    ownsHandle = !reservedHandle;
    if (!handle)
        return false;
    StopFading([this](const FadingHandle& fading) { return fading.handle == handle; });
    LoadedSources().push_back(this);
    playing = false;
    heldOffset = NOT_HELD;
    startFrame = 0;
    // A reserved handle comes as its last user left it.
    alSource3f(handle, AL_POSITION, 0, 0, 0);
    alSource3f(handle, AL_DIRECTION, 0, 0, 0);
    alSourcei(handle, AL_SOURCE_RELATIVE, AL_TRUE);
    alSourcei(handle, AL_DIRECT_CHANNELS_SOFT, !inSpace);
    alSourcef(handle, AL_PITCH, rateFactor);
    SetPosition(position[0], position[1], position[2]);
    SetDirection(direction[0], direction[1], direction[2]);
    SetCone(cone[0], cone[1], cone[2]);
    return true;
}

bool AudioSource::Load(std::shared_ptr<const AudioClip> sound, unsigned reservedHandle)
{
    Unload();
    if (!sound || !sound->GetBuffer())
        return false;
    inSpace = sound->IsInSpace();
    if (!TakeHandle(reservedHandle))
        return false;
    clip = std::move(sound);
    rate = clip->GetRate();
    length = clip->GetLength();
    alSourcei(handle, AL_BUFFER, static_cast<ALint>(clip->GetBuffer()));
    alSourcei(handle, AL_LOOPING, looping);
    return true;
}

bool AudioSource::OpenStream(std::string_view file, bool isInSpace, int bufferSize)
{
    return OpenStream(SoundFile::Open(file), isInSpace, bufferSize);
}

bool AudioSource::OpenStream(std::unique_ptr<AudioReader> sound, bool isInSpace, int bufferSize)
{
    Unload();
    inSpace = isInSpace;
    if (!sound || !AudioReader::CanPlay(sound->GetRate(), sound->GetChannels()) || !TakeHandle(0))
        return false;
    reader = std::move(sound);
    rate = reader->GetRate();
    length = reader->GetLength();
    alSourcei(handle, AL_LOOPING, AL_FALSE); // the stream wraps by itself

    const std::int64_t ahead = std::int64_t{rate} * SECONDS_AHEAD;
    const std::int64_t wanted = bufferSize > 0 ? bufferSize / (inSpace ? 2 : 4) : ahead / 8;
    pieceLength = std::clamp(wanted, std::min(MIN_PIECE, ahead / 2), ahead / 2);
    buffers.resize(static_cast<std::size_t>((ahead + pieceLength - 1) / pieceLength));
    alGenBuffers(static_cast<ALsizei>(buffers.size()), buffers.data());
    SeekStream(0);
    return true;
}

void AudioSource::Unload()
{
    if (!handle)
        return;
    std::erase(LoadedSources(), this);
    const bool isHeard = GetMixerState() == AL_PLAYING;
    FadingHandle given{std::exchange(handle, 0), ownsHandle, std::exchange(clip, nullptr), std::exchange(buffers, {}),
                       Clock::Seconds() + FADE_TIME};
    reader = nullptr;
    if (!isHeard)
        return given.Stop();
    alSourcef(given.handle, AL_GAIN, 0);
    FadingHandles().push_back(std::move(given));
}

void AudioSource::UnloadAll()
{
    while (!LoadedSources().empty())
        LoadedSources().back()->Unload();
    StopFading([](const FadingHandle&) { return true; });
}

bool AudioSource::Play()
{
    if (!handle)
        return false;
    if (HasEnded())
        SetFrame(0);
    if (playing)
        return true;
    playing = true;
    if (IsHeld()) {
        alSourceRewind(handle); // a handle that starts fades in
        alSourcei(handle, AL_SAMPLE_OFFSET, static_cast<ALint>(std::exchange(heldOffset, NOT_HELD)));
        ApplyGain();
    }
    if (reader)
        Refill();
    alSourcePlay(handle);
    return true;
}

void AudioSource::Stop()
{
    if (!handle || !playing || HasEnded())
        return;
    if (reader)
        Refill(); // for the mixer, a stream that has run dry stands at its start
    playing = false;
    heldOffset = GetMixerOffset();
    holdTime = Clock::Seconds() + FADE_TIME;
    ApplyGain();
}

void AudioSource::Resume()
{
    if (!playing)
        Play();
}

void AudioSource::SetLooping(bool on)
{
    if (looping == on)
        return;
    looping = on;
    if (!handle)
        return;
    if (!reader) {
        alSourcei(handle, AL_LOOPING, on);
        return;
    }
    if (on)
        readToEnd = readToEnd && HasEnded();
    else if (GetStreamFrame() < roundStart) // the next round waits in the queue already
        SetFrame(GetFrame());
}

int AudioSource::GetMixerState() const
{
    ALint state = AL_INITIAL;
    alGetSourcei(handle, AL_SOURCE_STATE, &state);
    return state;
}

// Into what the mixer has got of the sound, in frames.
std::int64_t AudioSource::GetMixerOffset() const
{
    ALint offset = 0;
    alGetSourcei(handle, AL_SAMPLE_OFFSET, &offset);
    return IsHeld() ? heldOffset : offset;
}

// A stream that ran dry is stopped for the mixer too, but goes on with the next piece.
bool AudioSource::HasEnded() const { return playing && GetMixerState() == AL_STOPPED && (!reader || readToEnd); }

AudioSource::Status AudioSource::GetStatus() const
{
    if (!handle)
        return Status::UNKNOWN;
    return playing && !HasEnded() ? Status::PLAYING : Status::DONE;
}

// From the first frame of the round that is being read; below 0 while an earlier round still plays.
std::int64_t AudioSource::GetStreamFrame() const
{
    const int state = GetMixerState();
    if (state == AL_STOPPED && !IsHeld())
        return nextFrame;
    return queueStart + (state == AL_INITIAL ? 0 : GetMixerOffset());
}

std::int64_t AudioSource::GetFrame() const
{
    if (!handle)
        return 0;
    if (reader) {
        const std::int64_t frame = GetStreamFrame();
        return frame >= roundStart ? frame - roundStart : length - 1 - (roundStart - 1 - frame) % length;
    }
    const int state = GetMixerState();
    if (state == AL_INITIAL)
        return startFrame;
    return state == AL_STOPPED && !IsHeld() ? length : GetMixerOffset();
}

void AudioSource::SetFrame(std::int64_t frame)
{
    if (!handle)
        return;
    frame = std::clamp<std::int64_t>(frame, 0, std::max<std::int64_t>(length - 1, 0));
    const bool goesOn = playing && !HasEnded();
    alSourceRewind(handle);
    heldOffset = NOT_HELD;
    ApplyGain();
    if (reader)
        SeekStream(frame);
    else
        alSourcei(handle, AL_SAMPLE_OFFSET, static_cast<ALint>(frame));
    startFrame = frame;
    playing = false;
    if (goesOn)
        Play();
}

void AudioSource::SeekStream(std::int64_t frame)
{
    alSourcei(handle, AL_BUFFER, 0);
    queue.clear();
    freeBuffers = buffers;
    if (!reader->Seek(frame)) {
        reader->Seek(0);
        frame = 0;
    }
    queueStart = nextFrame = frame;
    roundStart = 0;
    readToEnd = false;
}

// Reads one piece of the stream, round the end of a loop if need be, and queues it. False when nothing came.
bool AudioSource::QueuePiece()
{
    static AudioSamples samples;
    samples.Clear();
    bool atStart = false;
    while (samples.GetFrames() < pieceLength) {
        const auto missing = static_cast<std::size_t>(pieceLength - samples.GetFrames());
        const std::size_t got = samples.Append(*reader, inSpace, missing);
        nextFrame += static_cast<std::int64_t>(got);
        if (samples.GetFrames() == pieceLength)
            break;
        if (!atStart)
            length = nextFrame - roundStart; // a file that was cut off is shorter than it says
        if (!looping || (atStart && got == 0) || !reader->Seek(0)) {
            readToEnd = true;
            break;
        }
        roundStart = nextFrame;
        atStart = true;
    }
    if (samples.GetFrames() == 0)
        return false;
    const unsigned buffer = freeBuffers.back();
    freeBuffers.pop_back();
    samples.Upload(buffer, rate);
    alSourceQueueBuffers(handle, 1, &buffer);
    queue.push_back(samples.GetFrames());
    return true;
}

// Replaces what has been played. A new stream gets half a second at a time, as all of it together would take longer
// than a frame.
void AudioSource::Refill()
{
    ALint played = 0;
    alGetSourcei(handle, AL_BUFFERS_PROCESSED, &played);
    std::int64_t piecesToQueue = std::max<std::int64_t>(played, rate / 2 / pieceLength + 1);
    for (; played > 0; --played) {
        ALuint buffer = 0;
        alSourceUnqueueBuffers(handle, 1, &buffer);
        freeBuffers.push_back(buffer);
        queueStart += queue.front();
        queue.pop_front();
    }
    while (piecesToQueue-- > 0 && !freeBuffers.empty() && !readToEnd && QueuePiece())
        ;
    if (playing && !queue.empty() && GetMixerState() == AL_STOPPED)
        alSourcePlay(handle);
}

void AudioSource::RefillStreams()
{
    for (AudioSource* source : LoadedSources())
        if (source->reader && source->playing)
            source->Refill();
}

void AudioSource::EndFades()
{
    const double now = Clock::Seconds();
    StopFading([now](const FadingHandle& fading) { return now >= fading.end; });
    for (const AudioSource* source : LoadedSources())
        if (source->IsHeld() && now >= source->holdTime && source->GetMixerState() == AL_PLAYING)
            alSourcePause(source->handle);
}

float AudioSource::GetTime() const { return handle ? static_cast<float>(static_cast<double>(GetFrame()) / rate) : 0; }
float AudioSource::GetDuration() const { return handle ? static_cast<float>(static_cast<double>(length) / rate) : 0; }

void AudioSource::SetTime(float seconds)
{
    if (handle)
        SetFrame(std::llround(std::clamp<double>(seconds, 0, GetDuration()) * rate));
}

void AudioSource::ApplyGain()
{
    if (!handle)
        return;
    float heard = IsHeld() ? 0 : gain;
    if (inSpace) {
        const float distance = std::hypot(position[0], position[1], position[2]);
        if (distance >= maxDistance && distance > minDistance)
            heard = 0;
        else if (distance > minDistance)
            heard *= (minDistance / distance - minDistance / maxDistance) / (1 - minDistance / maxDistance);
    }
    alSourcef(handle, AL_GAIN, heard);
}

void AudioSource::SetGain(float value)
{
    gain = std::clamp(value, 0.0f, 1.0f);
    ApplyGain();
}

void AudioSource::SetRate(float factor)
{
    rateFactor = std::max(factor, 0.0f);
    if (handle)
        alSourcef(handle, AL_PITCH, rateFactor);
}

// The mixer's axes: x to the right, y up, z backward.
void AudioSource::SetPosition(float forward, float up, float right)
{
    position[0] = forward, position[1] = up, position[2] = right;
    if (handle && inSpace)
        alSource3f(handle, AL_POSITION, right, up, -forward);
    ApplyGain();
}

void AudioSource::SetDirection(float forward, float up, float right)
{
    direction[0] = forward, direction[1] = up, direction[2] = right;
    if (handle && inSpace)
        alSource3f(handle, AL_DIRECTION, right, up, -forward);
}

void AudioSource::SetCone(float innerAngle, float outerAngle, float outerGain)
{
    cone[0] = innerAngle, cone[1] = outerAngle, cone[2] = outerGain;
    if (!handle || !inSpace)
        return;
    alSourcef(handle, AL_CONE_INNER_ANGLE, std::clamp(innerAngle, 0.0f, 360.0f));
    alSourcef(handle, AL_CONE_OUTER_ANGLE, std::clamp(outerAngle, 0.0f, 360.0f));
    alSourcef(handle, AL_CONE_OUTER_GAIN, std::clamp(outerGain, 0.0f, 1.0f));
}

void AudioSource::SetDistances(float minimum, float maximum)
{
    minDistance = minimum;
    maxDistance = maximum;
    ApplyGain();
}
