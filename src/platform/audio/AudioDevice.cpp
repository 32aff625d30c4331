#include "platform/audio/AudioDevice.h"

#include "platform/Clock.h"
#include "platform/audio/AudioClip.h"
#include "platform/audio/AudioSource.h"
#include "platform/debug/DebugOutput.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <SDL_audio.h>
#include <alsa/asoundlib.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <future>
#include <utility>

// OpenAL only mixes, on a loopback device that depends on no hardware, and SDL plays the mix on the sound card. So
// nothing happens to the sounds when the card goes away or another one comes.
namespace AudioDevice {
constexpr int USUAL_RATE = 48000;
constexpr int PERIOD = 1024;             // frames that the card asks for at a time
constexpr double SEARCH_INTERVAL = 2;    // seconds
constexpr SDL_AudioDeviceID NO_CARD = 0; // nobody hears the mix

static ALCdevice* device = nullptr;
static ALCcontext* context = nullptr;
static LPALCRENDERSAMPLESSOFT renderSamples = nullptr;
static int rate = 0;
static int channels = 2;
static float unitsPerMeter = 1;

static SDL_AudioDeviceID card = NO_CARD;
static std::future<SDL_AudioDeviceID> search;
static double nextSearch = 0; // clock, in seconds

static bool silentWanted = false;
static double renderedSince = 0;        // clock when the card had gone, or at `Open`, in seconds
static std::int64_t renderedFrames = 0; // since then
static bool mixKept = false;
static std::vector<float> mix;

static bool OpenDevice(int speakers)
{
    if (!alcIsExtensionPresent(nullptr, "ALC_SOFT_loopback"))
        return false;
    const auto function = [](const char* name) { return alcGetProcAddress(nullptr, name); };
    const auto openLoopback = reinterpret_cast<LPALCLOOPBACKOPENDEVICESOFT>(function("alcLoopbackOpenDeviceSOFT"));
    renderSamples = reinterpret_cast<LPALCRENDERSAMPLESSOFT>(function("alcRenderSamplesSOFT"));
    device = openLoopback(nullptr);
    if (!device)
        return false;
    const ALCint layout = speakers == 4   ? ALC_QUAD_SOFT
                          : speakers == 6 ? ALC_5POINT1_SOFT
                          : speakers == 8 ? ALC_7POINT1_SOFT
                                          : ALC_STEREO_SOFT;
    channels = layout == ALC_STEREO_SOFT ? 2 : speakers;
    // clang-format off
    const ALCint attributes[] = {
        ALC_FORMAT_CHANNELS_SOFT, layout,
        ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT,
        ALC_FREQUENCY, rate,
        ALC_HRTF_SOFT, ALC_FALSE,
        ALC_OUTPUT_LIMITER_SOFT, !silentWanted,
        0};
    // clang-format on
    context = alcCreateContext(device, attributes);
    return context;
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
}

static void PlayMix(void*, Uint8* target, int bytes)
{
    renderSamples(device, target, bytes / static_cast<int>(sizeof(float)) / channels);
}

// It does not play yet.
static SDL_AudioDeviceID OpenCard()
{
    SDL_AudioSpec wanted{};
    wanted.freq = rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = static_cast<Uint8>(channels);
    wanted.samples = PERIOD;
    wanted.callback = PlayMix;
    return SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
}

// ALSA would print up to ten lines whenever it finds no card.
static void IgnoreAlsaError(const char*, int, const char*, int, const char*, ...) {}

static void StartSilence()
{
    renderedSince = Clock::Seconds();
    renderedFrames = 0;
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
        target.resize(filled + frames * static_cast<std::size_t>(channels));
        renderSamples(device, target.data() + filled, static_cast<ALCsizei>(frames));
        renderedFrames += static_cast<std::int64_t>(frames);
        AudioSource::RefillStreams();
    }
}

// SDL chooses among the sound servers and ALSA when it starts, and then closes what it had open.
static SDL_AudioDeviceID FindCard() { return SDL_AudioInit(nullptr) == 0 ? OpenCard() : NO_CARD; }

// Searches as long as there is no card. That takes up to a tenth of a second, and much longer when a sound server
// hangs, so it has a thread of its own.
static void KeepCard()
{
    const double now = Clock::Seconds();
    if (card && SDL_GetAudioDeviceStatus(card) == SDL_AUDIO_STOPPED) {
        SDL_PauseAudioDevice(card, true); // or SDL would go on asking for the mix
        card = NO_CARD;
        StartSilence();
    }
    if (card || now < nextSearch)
        return;
    if (!search.valid()) {
        search = std::async(std::launch::async, FindCard);
    } else if (search.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
        card = search.get();
        SDL_PauseAudioDevice(card, false);
        nextSearch = now + SEARCH_INTERVAL;
    }
}

bool Open(int leastRate)
{
    if (device)
        return true;
    setenv("ALSOFT_DRIVERS", "null", 0);   // or OpenAL would look for a card, too
    setenv("PULSE_LATENCY_MSEC", "60", 0); // or SDL would keep a single period ahead, which a busy machine misses
    SDL_AudioSpec usual{};
    if (!silentWanted) {
        snd_lib_error_set_handler(IgnoreAlsaError);
        if (SDL_AudioInit(nullptr) == 0)
            SDL_GetDefaultAudioInfo(nullptr, &usual, 0);
    }
    rate = std::max(leastRate, usual.freq ? usual.freq : USUAL_RATE); // at another rate the server would resample
    if (!OpenDevice(usual.channels)) {
        CloseDevice();
        DebugOutput("No sound device could be opened.\n");
        return false;
    }
    alcMakeContextCurrent(context);
    // Sources compute their own distance attenuation, and the listener stays at the origin.
    alDistanceModel(AL_NONE);
    alDopplerFactor(0);
    StartSilence();
    if (silentWanted)
        return true;
    card = OpenCard();
    SDL_PauseAudioDevice(card, false);
    nextSearch = Clock::Seconds() + SEARCH_INTERVAL;
    if (!card)
        std::fputs("No sound card could be opened: the game goes on without sound until there is one.\n", stderr);
    return true;
}

void Close()
{
    if (!device)
        return;
    if (search.valid())
        search.get();
    card = NO_CARD;
    SDL_AudioQuit(); // also closes the card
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
    if (!silentWanted)
        KeepCard();
    if (!card)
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
