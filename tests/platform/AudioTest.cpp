/*
 * Writes small sound files, plays them through AudioSource and measures what would be heard. Most
 * tests use a SilentDevice: Step lets the sound run on by some seconds, after which Level tells
 * how strong a tone was in one channel and heard holds the samples of that step. A short step
 * often comes before the measured one, so that a change of place or gain has settled. The tests
 * about missing or hanging cards open AudioDevice itself and steer SDL by environment variables,
 * with a stepped clock where time matters.
 */
#include "platform/Random.h"
#include "platform/audio/AudioClip.h"
#include "platform/audio/AudioReader.h"
#include "platform/audio/AudioSource.h"
#include "platform/audio/CompactDisc.h"
#include "tests/platform/FullDisk.h"
#include "tests/platform/SilentDevice.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <fcntl.h>
#include <fstream>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

namespace {

using Status = AudioSource::Status;

// Each line goes through the playing test and through a hundred cuts in CutFilesEnd, so a new
// format is covered by adding it here.
const struct {
    const char* file;
    int format;
} FORMATS[] = {
    {"a.wav", PLAIN_WAV},
    {"b.wav", SF_FORMAT_WAV | SF_FORMAT_FLOAT},
    {"c.flac", SF_FORMAT_FLAC | SF_FORMAT_PCM_16},
    {"d.ogg", SF_FORMAT_OGG | SF_FORMAT_VORBIS},
    {"e.opus", SF_FORMAT_OGG | SF_FORMAT_OPUS},
    {"f.mp3", SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III},
};

// The two channels carry different tones, so swapped or mixed channels show up as well as a wrong
// speed.
TEST(Audio, PlaysEveryFormatFromMemoryAndAsStream)
{
    SilentDevice device;
    for (const auto& f : FORMATS) {
        ASSERT_TRUE(WriteTone(f.file, f.format, 1, {440, 700}));
        for (const bool stream : {false, true}) {
            SCOPED_TRACE(std::string(f.file) + (stream ? " as stream" : ""));
            AudioSource source;
            EXPECT_TRUE(stream ? source.OpenStream(f.file, false) : source.Load(AudioClip::Load(f.file, false)));
            EXPECT_NEAR(source.GetDuration(), 1, 0.002);
            // A source that is loaded but has not begun reports the same status as one that has
            // finished.
            EXPECT_EQ(source.GetStatus(), Status::DONE);
            EXPECT_TRUE(source.Play());
            device.Step(0.5);
            EXPECT_NEAR(device.Level(440, 0), 0.5, 0.02);
            EXPECT_NEAR(device.Level(700, 1), 0.5, 0.02);
            EXPECT_LT(device.Level(700, 0), 0.01);
            EXPECT_NEAR(source.GetTime(), 0.5, 0.001);
            EXPECT_EQ(source.GetStatus(), Status::PLAYING);
            // Together 1.1 s, past the end of the file. The time must then stay at the length of 1
            // s and not run on.
            device.Step(0.6);
            EXPECT_EQ(source.GetStatus(), Status::DONE);
            EXPECT_NEAR(source.GetTime(), 1, 0.002);
        }
    }
}

TEST(Audio, RefusesFilesThatWouldStopTheGame)
{
    SilentDevice device;
    // Each case is out of range in one value only: twice the rate, once the number of channels.
    // Clip and stream must both refuse it.
    for (const auto& [rate, channels] : {std::pair(2000000000, 1), {192001, 1}, {48000, 1000}}) {
        ASSERT_TRUE(WriteSound("a.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16, rate, channels, std::vector<float>(1000)));
        EXPECT_FALSE(AudioClip::Load("a.wav", false)) << rate << ' ' << channels;
        EXPECT_FALSE(AudioSource().OpenStream("a.wav", false)) << rate << ' ' << channels;
    }
}

// A file that breaks off plays as far as it goes, or not at all. Its end is reported in any case, also when it loops.
TEST(Audio, CutFilesEnd)
{
    SilentDevice device;
    Random::Seed(1);
    std::vector<float> noise(48000);
    // Noise hardly compresses, so a file cut at 40 % of its bytes still holds roughly 40 % of its
    // second in the packed formats too. The check of the duration below relies on that.
    for (float& sample : noise)
        sample = static_cast<float>(Random::Draw()) / Random::LARGEST - 0.5f;
    for (const auto& f : FORMATS) {
        ASSERT_TRUE(WriteSound(f.file, f.format, 48000, 1, noise));
        const auto size = std::filesystem::file_size(f.file);
        // Runs from 99 down to 0, so the one file only ever gets shorter and need not be written
        // again for each cut. The last round leaves it empty.
        for (std::uintmax_t cut = 100; cut-- > 0;) {
            SCOPED_TRACE(std::string(f.file) + " cut at " + std::to_string(cut) + " %");
            std::filesystem::resize_file(f.file, size * cut / 100);
            AudioSource clip, stream, loop;
            if (clip.Load(AudioClip::Load(f.file, true)))
                clip.Play();
            if (stream.OpenStream(f.file, false))
                stream.Play();
            // Starting at 0.7 s brings the loop to its end soon. With a deeper cut the start
            // already lies beyond what is left of the file.
            if (loop.OpenStream(f.file, true)) {
                loop.SetLooping(true);
                loop.SetTime(0.7f);
                loop.Play();
            }
            // Some formats store half a second as one block.
            EXPECT_GE(clip.GetDuration(), static_cast<double>(cut) / 100 - 0.62);
            // Longer than the whole sound, so clip and stream have to be over. The loop then gets
            // as much time again to finish its last round.
            device.Step(1.1);
            loop.SetLooping(false);
            device.Step(1.1);
            // Not compared with DONE, because a source whose file was refused may have another
            // status.
            for (const AudioSource* source : {&clip, &stream, &loop})
                EXPECT_NE(source->GetStatus(), Status::PLAYING);
        }
    }
}

// The rest of the last round is still told right when the next one finds nothing.
TEST(Audio, LoopsEndWithTheirFile)
{
    // Claims a length of one second and says yes to every Seek, but has only 48000 frames to give
    // in all. The second round therefore begins as usual and reads nothing.
    class OneRound : public AudioReader {
    public:
        int GetRate() const override { return 48000; }
        int GetChannels() const override { return 1; }
        std::int64_t GetLength() const override { return 48000; }
        std::size_t Read(float* samples, std::size_t frames) override
        {
            frames = std::min(frames, left);
            std::fill_n(samples, frames, 0.0f);
            left -= frames;
            return frames;
        }
        bool Seek(std::int64_t) override { return true; }

    private:
        std::size_t left = 48000;
    };

    SilentDevice device;
    AudioSource source;
    ASSERT_TRUE(source.OpenStream(std::make_unique<OneRound>(), false));
    source.SetLooping(true);
    source.Play();
    device.Step(0.5);
    EXPECT_NEAR(source.GetTime(), 0.5, 0.001);
    // 1.1 s in all, which is past the only round there is: the source must end although it is
    // still set to loop.
    device.Step(0.6);
    EXPECT_EQ(source.GetStatus(), Status::DONE);
}

TEST(Audio, IsPositionedRelativeToTheListener)
{
    SilentDevice device;
    ASSERT_TRUE(WriteTone("tone.wav", PLAIN_WAV, 1, {440, 440}));
    AudioSource source;
    ASSERT_TRUE(source.Load(AudioClip::Load("tone.wav", true)));
    source.SetLooping(true);
    source.Play();
    source.SetPosition(0, 0, 1);
    device.Step(0.1);
    device.Step(0.25);
    // The source is one unit to the right, where nothing is taken off yet. This level is the
    // measure for all the others, which are divided by it.
    const double beside = device.Level(440, 1);
    ASSERT_GT(beside, 0.2);

    // Up to the minimum the sound is full, at the maximum it is silent. Between them the gain is
    // (minimum / distance - minimum / maximum) / (1 - minimum / maximum). With 50 and 700 that
    // gives (0.5 - 0.071) / 0.929 = 0.46 at a distance of 100, and 0.077 at 350.
    const struct {
        float forward, up, right, minimum, maximum;
        double left, rightWanted; // -1: not looked at
    } cases[] = {
        {0, 0, 30, 50, 700, 0, 1},
        {0, 0, -30, 50, 700, 1, 0},
        {0, 0, 50, 50, 700, 0, 1},
        {0, 0, 100, 50, 700, 0, (0.5 - 50.0 / 700) / (1 - 50.0 / 700)},
        {0, 0, -350, 50, 700, (50.0 / 350 - 50.0 / 700) / (1 - 50.0 / 700), 0},
        {0, 0, 700, 50, 700, 0, 0},
        {0, 0, 9000, 50, 700, 0, 0},
        {0, 0, 45, 50, 40, 0, 1}, // the maximum below the minimum: silent beyond the minimum
        {0, 0, 51, 50, 40, 0, 0},
        {30, 0, 0, 50, 700, -1, -1},
        {0, 30, 0, 50, 700, -1, -1},
        {-30, 0, 0, 50, 700, -1, -1},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.forward << ' ' << c.up << ' ' << c.right << ", from " << c.minimum);
        source.SetPosition(c.forward, c.up, c.right);
        source.SetDistances(c.minimum, c.maximum);
        device.Step(0.1);
        device.Step(0.25);
        const double left = device.Level(440, 0) / beside, right = device.Level(440, 1) / beside;
        // Straight ahead, above and behind, the sound has no side: both ears must hear the same,
        // and not too little.
        if (c.left < 0) {
            EXPECT_GT(left, 0.3);
            EXPECT_NEAR(left, right, 0.01);
            continue;
        }
        EXPECT_NEAR(left, c.left, 0.01);
        EXPECT_NEAR(right, c.rightWanted, 0.01);
    }

    source.SetPosition(0, 0, 10);
    // The angles are whole widths, so the outer cone reaches 90 degrees to each side. Turned
    // toward the listener the source is full; turned forward it has the listener at the edge, 90
    // degrees off, and is down to 0.25 as when turned away. The distance of 10 stays below the
    // minimum of 50 left by the last case, so only the cone changes the level.
    source.SetCone(90, 180, 0.25f);
    const struct {
        float forward, right;
        double wanted;
    } facing[] = {{0, -1, 1}, {1, 0, 0.25}, {0, 1, 0.25}};
    for (const auto& f : facing) {
        source.SetDirection(f.forward, 0, f.right);
        device.Step(0.1);
        device.Step(0.25);
        EXPECT_NEAR(device.Level(440, 1) / beside, f.wanted, 0.01);
    }
}

TEST(Audio, KeepsItsPlayPosition)
{
    SilentDevice device;
    ASSERT_TRUE(WriteTone("tone.wav", PLAIN_WAV, 6, {440}));
    for (const bool stream : {false, true}) {
        SCOPED_TRACE(stream ? "stream" : "clip");
        AudioSource source;
        ASSERT_TRUE(stream ? source.OpenStream("tone.wav", false, 4096)
                           : source.Load(AudioClip::Load("tone.wav", false)));
        source.SetTime(3);
        EXPECT_FLOAT_EQ(source.GetTime(), 3);
        source.Resume(); // not begun yet: it begins
        device.Step(0.5);
        EXPECT_NEAR(source.GetTime(), 3.5, 0.001);
        source.Stop();
        // A stopped source also counts as DONE. Only its time tells that it has not reached the
        // end.
        EXPECT_EQ(source.GetStatus(), Status::DONE);
        device.Step(1);
        // The first second still contains the moment of stopping, so the silence is measured in
        // another one.
        device.Step(1);
        EXPECT_LT(device.Level(440), 0.001);
        EXPECT_NEAR(source.GetTime(), 3.5, 0.001);
        source.Resume();
        device.Step(0.5);
        EXPECT_NEAR(device.Level(440), 0.5, 0.02);
        EXPECT_NEAR(source.GetTime(), 4, 0.001);
        source.Stop();
        source.SetTime(5.5f);
        source.Resume();
        // At half the rate 0.5 s of listening moves the position by 0.25 s, from 5.5 to 5.75, and
        // the tone of 440 Hz is heard as 220 Hz.
        source.SetRate(0.5f);
        // A negative gain counts as silence, and the position moves on all the same.
        source.SetGain(-1);
        device.Step(0.5);
        EXPECT_NEAR(source.GetTime(), 5.75, 0.001);
        EXPECT_LT(device.Level(220), 0.1);
        source.SetGain(0.5f);
        device.Step(0.1);
        device.Step(0.3);
        EXPECT_NEAR(device.Level(220), 0.25, 0.01);
        // 5.75 s and 1.4 s at half the rate make 6.45 s, beyond the 6 s of the file.
        device.Step(1);
        EXPECT_EQ(source.GetStatus(), Status::DONE);
        // At the end Resume has nothing left to go on with, while Play begins again from the
        // start: 0.1 s at half the rate gives 0.05.
        source.Resume();
        device.Step(0.1);
        EXPECT_EQ(source.GetStatus(), Status::DONE);
        source.Play();
        device.Step(0.1);
        EXPECT_NEAR(source.GetTime(), 0.05, 0.001);
    }
}

// Whole waves in 0.7 s: without a seam the tone never wavers. One frame lasts longer than what a stream keeps ahead.
TEST(Audio, LoopsHaveNoSeam)
{
    SilentDevice device;
    ASSERT_TRUE(WriteTone("tone.wav", PLAIN_WAV, 0.7, {500}));
    for (const bool stream : {false, true}) {
        SCOPED_TRACE(stream ? "stream" : "clip");
        AudioSource source;
        ASSERT_TRUE(stream ? source.OpenStream("tone.wav", false) : source.Load(AudioClip::Load("tone.wav", false)));
        source.SetLooping(true);
        source.Play();
        device.Step(0.1);
        // The step of 5 s goes through the seam seven times at once, the short ones look at the
        // steps before and after it.
        for (const double step : {0.03, 0.03, 5.0, 0.03}) {
            device.Step(step);
            EXPECT_EQ(source.GetStatus(), Status::PLAYING);
            for (std::size_t i = 4; i < device.heard.size(); i += 2) { // a sine bends toward its middle line, evenly
                // Three frames of the left channel in a row. For a sine the bend is its height
                // times about the square of the angle between two frames, here 2 * pi * 500 /
                // 48000 = 0.06545. A seam would break this rule for a frame or two.
                const float bend = device.heard[i] + device.heard[i - 4] - 2 * device.heard[i - 2];
                ASSERT_NEAR(bend, -0.0042836f * device.heard[i - 2], 2e-4f) << "frame " << i / 2;
            }
        }
        // The steps add up to 5.19 s, which is seven rounds and 0.29 s.
        EXPECT_NEAR(source.GetTime(), std::fmod(5.19, 0.7), 0.001);
        source.SetLooping(false); // the round that plays is the last
        // 0.29 + 0.35 = 0.64 s is still inside the round of 0.7 s, and another 0.1 s is past it.
        device.Step(0.35);
        EXPECT_EQ(source.GetStatus(), Status::PLAYING);
        device.Step(0.1);
        EXPECT_EQ(source.GetStatus(), Status::DONE);
    }
}

TEST(Audio, StopsWithoutAClick)
{
    SilentDevice device;
    ASSERT_TRUE(WriteTone("tone.wav", PLAIN_WAV, 1, {500}));
    for (const bool stream : {false, true}) {
        SCOPED_TRACE(stream ? "stream" : "clip");
        AudioSource source;
        ASSERT_TRUE(stream ? source.OpenStream("tone.wav", false) : source.Load(AudioClip::Load("tone.wav", false)));
        source.Play();
        device.Step(0.1);
        // The next step replaces what was heard. Both parts are joined below, so that the border
        // between them is checked too.
        std::vector<float> heard = device.heard;
        source.Unload();
        device.Step(0.1);
        heard.insert(heard.end(), device.heard.begin(), device.heard.end());
        // The tone itself bends by no more than 0.5 * 0.0043 = 0.002 between frames, whereas a
        // sound cut off at its height would jump by 0.5.
        for (std::size_t i = 4; i < heard.size(); i += 2)
            ASSERT_NEAR(heard[i] + heard[i - 4], 2 * heard[i - 2], 0.01) << "frame " << i / 2;
        EXPECT_EQ(heard.back(), 0);
    }
}

TEST(Audio, PausesWithoutAClick)
{
    SilentDevice device;
    ASSERT_TRUE(WriteTone("tone.wav", PLAIN_WAV, 4, {100}));
    for (const bool stream : {false, true}) {
        SCOPED_TRACE(stream);
        AudioSource source;
        ASSERT_TRUE(stream ? source.OpenStream("tone.wav", false) : source.Load(AudioClip::Load("tone.wav", false)));
        source.Play();
        float steepest = 0, last = 0;
        for (int i = 0; i < 20; ++i) {
            // Even rounds play and odd ones pause, so 10 of the 20 steps move the position.
            i % 2 ? source.Stop() : source.Resume();
            device.Step(0.0537);
            // The last sample is carried over from one step to the next, so a jump right at a
            // pause or a start is seen as well.
            for (std::size_t k = 0; k < device.heard.size(); k += 2)
                steepest = std::max(steepest, std::abs(device.heard[k] - std::exchange(last, device.heard[k])));
        }
        EXPECT_LT(steepest, 0.02) << "a wave of 100 Hz and half the height has steps of 0.007";
        // The tolerance leaves 5 ms for each of the ten pauses.
        EXPECT_NEAR(source.GetTime(), 10 * 0.0537, 0.05);
    }
}

TEST(Audio, ClipsAndHandlesAreShared)
{
    SilentDevice device;
    ASSERT_TRUE(WriteTone("Tone.wav", PLAIN_WAV, 1, {440}));
    const auto clip = AudioClip::Load("Tone.wav", true);
    ASSERT_TRUE(clip);
    // Neither case, backslash nor a leading dot makes another clip: the one already held is given
    // back, and its 96000 bytes, 48000 samples of 2, count once.
    EXPECT_EQ(AudioClip::Load(".\\TONE.WAV", true), clip);
    EXPECT_EQ(AudioClip::GetTotalSize(), 96000u);
    EXPECT_FALSE(AudioClip::Load("missing.wav", true));

    std::vector<unsigned> handles;
    // Takes handles until there are none left, which CreateHandle tells by 0. A source then cannot
    // get one of its own, but it can still use one that it is given.
    while (const unsigned handle = AudioDevice::CreateHandle())
        handles.push_back(handle);
    EXPECT_GE(handles.size(), 255u);
    AudioSource without, with;
    EXPECT_FALSE(without.Load(clip));
    EXPECT_EQ(without.GetStatus(), Status::UNKNOWN);
    EXPECT_TRUE(with.Load(clip, handles.front()));
    EXPECT_TRUE(with.Play());

    AudioDevice::Close(); // what is still held falls silent and does no harm
    EXPECT_EQ(with.GetStatus(), Status::UNKNOWN);
    ASSERT_TRUE(AudioDevice::Open(96000));
    EXPECT_EQ(AudioDevice::GetRate(), 96000);
    // A clip from before Close does not fit the device opened anew, even while somebody holds it.
    // Loading the same file again must give one that does.
    EXPECT_FALSE(with.Load(clip));
    EXPECT_TRUE(with.Load(AudioClip::Load("Tone.wav", true)));
}

// A process may have about a thousand open files, and the game loads its sounds long before it plays them.
TEST(Audio, UnplayedClipsKeepNoFileOpen)
{
    // DECODING is how many files may still be open for clips that were loaded but not played.
    constexpr int CLIPS = 30, DECODING = 5;
    // The listing itself needs an open file, which is counted both times and so cancels out.
    const auto countOpenFiles = [] {
        return std::distance(std::filesystem::directory_iterator("/proc/self/fd"),
                             std::filesystem::directory_iterator());
    };
    SilentDevice device;
    ASSERT_TRUE(WriteTone("Tone.wav", PLAIN_WAV, 1, {440}));
    const auto before = countOpenFiles();
    std::vector<std::shared_ptr<const AudioClip>> clips;
    for (int i = 0; i < CLIPS; ++i) {
        const std::string name = std::to_string(i) + ".wav";
        // Thirty names for one file. The same name would give the same clip again, and only one
        // file could ever be open.
        std::filesystem::create_hard_link("Tone.wav", name);
        clips.push_back(AudioClip::Load(name, true));
    }
    EXPECT_LE(countOpenFiles(), before + DECODING);
    EXPECT_EQ(clips.back()->GetLength(), 48000);
}

TEST(Audio, SaysInOneLineThatThereIsNoCard)
{
    setenv("SDL_AUDIODRIVER", "alsa", 1);
    // Without its configuration ALSA finds no card, also on a machine that has one.
    setenv("ALSA_CONFIG_PATH", "/dev/null", 1);
    testing::internal::CaptureStderr();
    EXPECT_TRUE(AudioDevice::Open(22050));
    // Compares all that was written, so a further line from SDL or ALSA would fail the test too.
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "No sound card could be opened: the game goes on without sound until there is one.\n");
    AudioDevice::Close();
}

// SDL can write the mix to a file instead of playing it. A full disk is then a card that goes away.
TEST(Audio, GoesOnWithoutTheCardUntilThereIsOneAgain)
{
    const TestFolder folder;
    SteppedTime time;
    // The clock is given the address of a local variable, so it has to be handed back its own
    // source before the test ends.
    Clock::SetSource(&time);
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", "slot/card", 1);
    std::filesystem::create_directory("slot");
    ASSERT_TRUE(WriteTone("tone.wav", PLAIN_WAV, 10, {440}));
    ASSERT_TRUE(AudioDevice::Open(22050));
    AudioSource source;
    ASSERT_TRUE(source.Load(AudioClip::Load("tone.wav", false)));
    source.Play();

    // Tells how far the source moved while the clock went on by the given time. The short real
    // sleep gives a card, which does not follow the stepped clock, some time to play.
    const auto step = [&](double seconds) {
        const float before = source.GetTime();
        time.Step(seconds);
        AudioDevice::Update();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        return source.GetTime() - before;
    };
    // The file already open stays writable under its new folder name, but the card cannot be
    // opened again as long as there is no folder of the old name.
    std::filesystem::rename("slot", "old slot");
    {
        const FullDisk disk(100000);
        while (std::abs(step(0.5) - 0.5) > 0.01) // the card still sets the pace
            ;
    }
    // The disk has room again, yet without the folder there is still no card: the source has to
    // follow the clock.
    EXPECT_NEAR(step(2), 2, 0.01);
    EXPECT_EQ(source.GetStatus(), Status::PLAYING);

    // The tone lasts only 10 s, and nobody knows how long the card takes to come back.
    source.SetLooping(true);
    constexpr std::size_t heardFrames = 24000;
    std::filesystem::create_directory("slot");
    std::error_code missing;
    // On failure file_size returns the largest number there is, which would look like enough. The
    // loop therefore also goes on while the error is set.
    while (step(0.01), std::filesystem::file_size("slot/card", missing) < heardFrames * 2 * sizeof(float) || missing)
        ;
    AudioDevice::Close();
    Clock::SetSource(nullptr);
    std::vector<float> heard(heardFrames * 2);
    std::ifstream("slot/card", std::ios::binary)
        .read(reinterpret_cast<char*>(heard.data()), static_cast<std::streamsize>(heard.size() * sizeof(float)));
    EXPECT_NEAR(ToneLevel(heard, 48000, 440, 0), 0.5, 0.01);
}

// A pipe is a card whose server hangs: to open it takes for ever while nobody reads from it, and so does writing once
// it is full.
TEST(Audio, GoesOnWhileTheSoundServerHangs)
{
    const TestFolder folder;
    SteppedTime time;
    Clock::SetSource(&time);
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", "card", 1);
    ASSERT_EQ(mkfifo("card", 0600), 0);
    ASSERT_TRUE(WriteTone("tone.wav", PLAIN_WAV, 1, {440}));
    ASSERT_TRUE(AudioDevice::Open(22050));
    AudioSource source;
    ASSERT_TRUE(source.Load(AudioClip::Load("tone.wav", false)));
    source.SetLooping(true);
    source.Play();
    // The tone of 1 s loops, so a step of 0.4 s from 0.8 ends at 0.2 and shows as -0.6.
    const auto followsClock = [&] {
        const float before = source.GetTime();
        time.Step(0.4);
        AudioDevice::Update();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        const float moved = source.GetTime() - before;
        return std::abs(moved - (moved < 0 ? -0.6f : 0.4f)) < 0.001f;
    };
    EXPECT_TRUE(followsClock());
    // Opening for reading without blocking returns at once and lets the writer's open go through.
    // Nobody reads, so the pipe fills up and writing hangs.
    const int server = open("card", O_RDONLY | O_NONBLOCK);
    while (followsClock()) // until there is a card, which sets the pace
        ;
    while (!followsClock()) // until it hangs again
        ;
    // Has to return although the card hangs. The reading end is closed only afterwards, since
    // writing to a pipe without a reader fails instead of waiting.
    AudioDevice::Close();
    EXPECT_FALSE(AudioDevice::IsOpen());
    Clock::SetSource(nullptr);
    close(server);
}

TEST(CompactDisc, IsAFolderOfTracks)
{
    SilentDevice device;
    EXPECT_FALSE(CompactDisc::Open(""));
    std::filesystem::create_directory("disc");
    EXPECT_FALSE(CompactDisc::Open("disc"));
    std::ofstream("disc/1 cover.txt") << "no track";
    // Track 2 is written before track 1, so the numbers must come from the order of the names.
    ASSERT_TRUE(WriteTone("disc/2 b.wav", PLAIN_WAV, 3.2, {600}));
    ASSERT_TRUE(WriteTone("disc/1 a.ogg", SF_FORMAT_OGG | SF_FORMAT_VORBIS, 1, {400}));
    const auto disc = CompactDisc::Open("disc");
    ASSERT_TRUE(disc);
    EXPECT_EQ(disc->GetTrackCount(), 2);
    // Lengths are in frames of 1/75 s, so 3.2 s are 240. Tracks count from 1, and one that does
    // not exist has the length 0.
    EXPECT_EQ(disc->GetTrackLength(2), 3 * 75 + 15);
    EXPECT_EQ(disc->GetTrackLength(3), 0);
    EXPECT_FALSE(disc->Play(0, 0));
    // Starts track 2 at its second 2, which leaves 1.2 s. The steps up to the second measurement
    // use 1.1 s of it, and the next one runs past the end.
    ASSERT_TRUE(disc->Play(2, 2));
    device.Step(0.5);
    EXPECT_NEAR(device.Level(600), 0.5, 0.02);
    CompactDisc::SetVolume(CompactDisc::FULL_VOLUME / 2);
    device.Step(0.1);
    device.Step(0.5);
    EXPECT_NEAR(device.Level(600), 0.25, 0.02);
    device.Step(0.2);
    device.Step(0.2);
    EXPECT_LT(device.Level(600), 0.01);
    // The volume belongs to no single disc and would stay lowered for whatever plays later in this
    // process.
    CompactDisc::SetVolume(CompactDisc::FULL_VOLUME);
}

} // namespace
