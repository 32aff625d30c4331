#include "platform/audio/AudioDevice.h"

#include "platform/Clock.h"
#include "platform/audio/AudioClip.h"
#include "platform/audio/AudioSource.h"
#include "platform/debug/DebugOutput.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <SDL.h>
#include <alsa/asoundlib.h>
#include <pulse/pulseaudio.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <future>
#include <thread>
#include <utility>

// OpenAL only mixes, on a loopback device that depends on no hardware, and SDL plays the mix on the sound card. So
// nothing happens to the sounds when the card goes away or another one comes.
namespace AudioDevice {
constexpr int USUAL_RATE = 48000;
constexpr int PERIOD = 1024;             // frames that the card asks for at a time
constexpr double SEARCH_INTERVAL = 2;    // seconds
constexpr int PATIENCE = 3;              // seconds, with a sound server at the start and at the end
constexpr double LONGEST_PAUSE = 2;      // seconds between requests for the mix, unless the sound server hangs
constexpr SDL_AudioDeviceID NO_CARD = 0; // nobody hears the mix

static ALCdevice* device = nullptr;
static ALCcontext* context = nullptr;
static LPALCRENDERSAMPLESSOFT renderSamples = nullptr;
static int rate = 0;
static int channels = 2;
static float unitsPerMeter = 1;

namespace {

struct Card {
    SDL_AudioDeviceID id = NO_CARD;
    int rate = USUAL_RATE, channels = 2; // of the mix that it plays
};

} // namespace

static SDL_AudioDeviceID card = NO_CARD;
static std::atomic_bool hasAsked; // the card for the mix, since the last look
static double lastRequest = 0;    // clock, in seconds
static std::shared_future<Card> search;
static double nextSearch = 0; // clock, in seconds

static bool silentWanted = false;
static double renderedSince = 0;        // clock when the card had gone, or at `Open`, in seconds
static std::int64_t renderedFrames = 0; // since then
static bool mixKept = false;
static std::vector<float> mix;

static bool OpenDevice()
{
    if (!alcIsExtensionPresent(nullptr, "ALC_SOFT_loopback"))
        return false;
    const auto function = [](const char* name) { return alcGetProcAddress(nullptr, name); };
    const auto openLoopback = reinterpret_cast<LPALCLOOPBACKOPENDEVICESOFT>(function("alcLoopbackOpenDeviceSOFT"));
    renderSamples = reinterpret_cast<LPALCRENDERSAMPLESSOFT>(function("alcRenderSamplesSOFT"));
    device = openLoopback(nullptr);
    if (!device)
        return false;
    const ALCint layout = channels == 4   ? ALC_QUAD_SOFT
                          : channels == 6 ? ALC_5POINT1_SOFT
                          : channels == 8 ? ALC_7POINT1_SOFT
                                          : ALC_STEREO_SOFT;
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

// -- The sound card ---------------------------------------------------------------------------------------------------

static void PlayMix(void*, Uint8* target, int bytes)
{
    hasAsked = true;
    renderSamples(device, target, bytes / static_cast<int>(sizeof(float)) / channels);
}

static void TakeServerInfo(pa_context*, const pa_server_info* info, void* hasOutput)
{
    *static_cast<bool*>(hasOutput) = info && info->default_sink_name && info->default_source_name;
}

// False for a PulseAudio server without any output, with which SDL 2.26 crashes.
static bool HasOutput()
{
    bool hasOutput = true;
    pa_mainloop* loop = pa_mainloop_new();
    pa_context* server = pa_context_new(pa_mainloop_get_api(loop), nullptr);
    pa_context_connect(server, nullptr, PA_CONTEXT_NOFLAGS, nullptr);
    const auto wait = [loop] { return pa_mainloop_iterate(loop, true, nullptr) >= 0; };
    while (pa_context_get_state(server) != PA_CONTEXT_READY && PA_CONTEXT_IS_GOOD(pa_context_get_state(server)) &&
           wait())
        ;
    if (pa_operation* question = pa_context_get_server_info(server, TakeServerInfo, &hasOutput)) {
        while (pa_operation_get_state(question) == PA_OPERATION_RUNNING && wait())
            ;
        pa_operation_unref(question);
    }
    pa_context_disconnect(server);
    pa_context_unref(server);
    pa_mainloop_free(loop);
    return hasOutput;
}

// Opens the sound card for this mix, without playing it yet. A mix that has no channels takes the card's number, and
// its rate unless that is lower.
static Card FindCard(Card found)
{
    // SDL chooses among the sound servers and ALSA when it starts.
    SDL_AudioQuit();
    if (SDL_GetHint(SDL_HINT_AUDIODRIVER) || HasOutput())
        SDL_AudioInit(nullptr);
    if (found.channels == 0) {
        SDL_AudioSpec usual{};
        SDL_GetDefaultAudioInfo(nullptr, &usual, 0);
        const int speakers = usual.channels;
        found.channels = speakers == 4 || speakers == 6 || speakers == 8 ? speakers : 2;
        found.rate = std::max(found.rate, usual.freq ? usual.freq : USUAL_RATE); // at another one the server resamples
    }
    SDL_AudioSpec wanted{};
    wanted.freq = found.rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = static_cast<Uint8>(found.channels);
    wanted.samples = PERIOD;
    wanted.callback = PlayMix;
    found.id = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    return found;
}

// A sound server may hang. So what talks to it has a thread of its own, for which nobody must wait without end.
static void Start(std::function<Card()> work)
{
    std::packaged_task<Card()> task(std::move(work));
    search = task.get_future();
    std::thread(std::move(task)).detach();
}

static bool IsDone(int seconds) // after at most so many
{
    return search.wait_for(std::chrono::seconds(seconds)) == std::future_status::ready;
}

static void Play(const Card& found)
{
    lastRequest = Clock::Seconds();
    nextSearch = lastRequest + SEARCH_INTERVAL;
    if (found.rate == rate && found.channels == channels) // or `Open` did not wait for it, and chose another mix
        card = found.id;
    SDL_PauseAudioDevice(card, false);
}

// Searches as long as there is no card, which takes up to a tenth of a second.
static void KeepCard()
{
    const double now = Clock::Seconds();
    if (hasAsked.exchange(false))
        lastRequest = now;
    if (card && (SDL_GetAudioDeviceStatus(card) == SDL_AUDIO_STOPPED || now - lastRequest > LONGEST_PAUSE)) {
        SDL_PauseAudioDevice(card, true); // or SDL would go on asking for the mix
        card = NO_CARD;
        StartSilence();
    }
    if (card || now < nextSearch)
        return;
    if (!search.valid())
        Start([wanted = Card{NO_CARD, rate, channels}] { return FindCard(wanted); });
    else if (IsDone(0))
        Play(std::exchange(search, {}).get());
}

// -- The program's calls ----------------------------------------------------------------------------------------------

bool Open(int leastRate)
{
    if (device)
        return true;
    setenv("ALSOFT_DRIVERS", "null", 0);   // or OpenAL would look for a card, too
    setenv("PULSE_LATENCY_MSEC", "60", 0); // or SDL would keep a single period ahead, which a busy machine misses
    Card found{.rate = std::max(leastRate, USUAL_RATE)};
    if (!silentWanted) {
        snd_lib_error_set_handler(IgnoreAlsaError);
        Start([leastRate] { return FindCard({NO_CARD, leastRate, 0}); });
        if (IsDone(PATIENCE))
            found = std::exchange(search, {}).get();
    }
    rate = found.rate, channels = found.channels;
    if (!OpenDevice()) {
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
    Play(found);
    if (!card)
        std::fputs("No sound card could be opened: the game goes on without sound until there is one.\n", stderr);
    return true;
}

void Close()
{
    if (!device)
        return;
    SDL_PauseAudioDevice(card, true); // it asks for nothing more, however long it takes to close it
    card = NO_CARD;
    Start([unfinished = search] {
        if (unfinished.valid())
            unfinished.wait();
        SDL_AudioQuit(); // also closes the card
        return Card{};
    });
    IsDone(PATIENCE);
    search = {};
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
