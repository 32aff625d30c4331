#include "platform/audio/AudioDevice.h"

#include "platform/Clock.h"
#include "platform/audio/AudioClip.h"
#include "platform/audio/AudioSource.h"
#include "platform/debug/DebugOutput.h"
#include "platform/debug/StderrCapture.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <cstdio>
#include <utility>

namespace AudioDevice {
constexpr int SILENT_RATE = 48000;

static ALCdevice* device = nullptr;
static ALCcontext* context = nullptr;
static int rate = 0;
static float unitsPerMeter = 1;

static bool silentWanted = false;
static bool silent = false;
static LPALCRENDERSAMPLESSOFT renderSamples = nullptr;
static double renderedSince = 0;        // clock at `Open`, in seconds
static std::int64_t renderedFrames = 0; // since then
static bool mixKept = false;
static std::vector<float> mix;

static int AskRate()
{
    ALCint value = 0;
    alcGetIntegerv(device, ALC_FREQUENCY, 1, &value);
    return value;
}

static bool OpenCard(int leastRate)
{
    StderrCapture messages;
    device = alcOpenDevice(nullptr);
    if (!device) {
        DebugOutput(messages.Take()); // up to ten lines of the libraries below OpenAL
        return false;
    }
    context = alcCreateContext(device, nullptr);
    if (context && AskRate() < leastRate) {
        const ALCint attributes[] = {ALC_FREQUENCY, leastRate, 0};
        alcDestroyContext(context);
        context = alcCreateContext(device, attributes);
    }
    return context;
}

static bool OpenSilent(int leastRate)
{
    if (!alcIsExtensionPresent(nullptr, "ALC_SOFT_loopback"))
        return false;
    const auto function = [](const char* name) { return alcGetProcAddress(nullptr, name); };
    const auto openLoopback = reinterpret_cast<LPALCLOOPBACKOPENDEVICESOFT>(function("alcLoopbackOpenDeviceSOFT"));
    renderSamples = reinterpret_cast<LPALCRENDERSAMPLESSOFT>(function("alcRenderSamplesSOFT"));
    device = openLoopback(nullptr);
    if (!device)
        return false;
    // clang-format off
    const ALCint attributes[] = {
        ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT,
        ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT,
        ALC_FREQUENCY, std::max(leastRate, SILENT_RATE),
        ALC_HRTF_SOFT, ALC_FALSE,
        ALC_OUTPUT_LIMITER_SOFT, ALC_FALSE,
        0};
    // clang-format on
    context = alcCreateContext(device, attributes);
    silent = context;
    renderedSince = Clock::Seconds();
    renderedFrames = 0;
    return silent;
}

static void CloseDevice()
{
    alcMakeContextCurrent(nullptr);
    if (context)
        alcDestroyContext(context);
    if (device)
        alcCloseDevice(device);
    context = nullptr;
    device = nullptr;
    silent = false;
}

// Plays what the clock has moved on. In short steps, so that no stream runs dry after a long frame.
static void RenderSilence()
{
    const auto due = static_cast<std::int64_t>((Clock::Seconds() - renderedSince) * rate);
    static std::vector<float> unheard;
    while (renderedFrames < due) {
        const auto frames = static_cast<std::size_t>(std::min<std::int64_t>(due - renderedFrames, rate / 2));
        std::vector<float>& target = mixKept ? mix : unheard;
        const std::size_t filled = mixKept ? mix.size() : 0;
        target.resize(filled + frames * 2);
        renderSamples(device, target.data() + filled, static_cast<ALCsizei>(frames));
        renderedFrames += static_cast<std::int64_t>(frames);
        AudioSource::RefillStreams();
    }
}

bool Open(int leastRate)
{
    if (device)
        return true;
    if (silentWanted || !OpenCard(leastRate)) {
        if (!silentWanted)
            std::fputs("No sound card could be opened: the game goes on without sound.\n", stderr);
        CloseDevice();
        if (!OpenSilent(leastRate)) {
            CloseDevice();
            DebugOutput("No sound device could be opened.\n");
            return false;
        }
    }
    alcMakeContextCurrent(context);
    rate = AskRate();
    // Sources compute their own distance attenuation, and the listener stays at the origin.
    alDistanceModel(AL_NONE);
    alDopplerFactor(0);
    return true;
}

void Close()
{
    if (!device)
        return;
    AudioSource::UnloadAll();
    AudioClip::FreeAll();
    CloseDevice();
}

void Forget()
{
    alcMakeContextCurrent(nullptr);
    context = nullptr;
    device = nullptr;
}

bool IsOpen() { return device; }
int GetRate() { return device ? rate : 0; }

void Update()
{
    if (!device)
        return;
    AudioSource::RefillStreams();
    if (silent)
        RenderSilence();
    AudioSource::EndFades();
}

void SetUnitsPerMeter(float units) { unitsPerMeter = units; }
float GetUnitsPerMeter() { return unitsPerMeter; }

unsigned CreateHandle()
{
    ALuint handle = 0;
    if (!device)
        return 0;
    alGetError();
    alGenSources(1, &handle);
    return alGetError() == AL_NO_ERROR ? handle : 0;
}

void DeleteHandle(unsigned handle)
{
    if (device && handle)
        alDeleteSources(1, &handle);
}

void SetSilent(bool on) { silentWanted = on; }

std::vector<float> TakeMix()
{
    mixKept = true;
    return std::exchange(mix, {});
}

} // namespace AudioDevice
