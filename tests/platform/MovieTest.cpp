#include "platform/video/Movie.h"
#include "tests/platform/SilentDevice.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace {

// Frame n of 60 (30 a second) is grey 4n; with sound, a tone of 500 Hz and half the full height.
void MakeFilm(const std::string& file, const std::string& codecs)
{
    std::string command = "ffmpeg -v error -y -f lavfi -i \"color=black:size=64x48:rate=30:duration=2,"
                          "geq=lum='16+(N+1)*4*219/255':cb=128:cr=128\" ";
    if (codecs.find("-c:a") != std::string::npos)
        command += "-f lavfi -i \"sine=500:duration=2:sample_rate=48000,volume=4\" ";
    command += codecs + " " + file;
    ASSERT_EQ(std::system(command.c_str()), 0) << command;
}

int Grey(const Movie& film) { return film.GetPixels()[(24 * 64 + 32) * 4]; }

const struct {
    const char* file;
    const char* codecs;
} FILMS[] = {
    {"a.webm", "-c:v libvpx-vp9 -b:v 1M -c:a libopus"},   {"b.mp4", "-c:v libx264 -c:a aac"},
    {"c.avi", "-c:v mpeg4 -q:v 2 -bf 2 -c:a libmp3lame"}, {"d.ogv", "-c:v libtheora -q:v 9 -c:a libvorbis"},
    {"e.mpg", "-c:v mpeg1video -q:v 2 -c:a mp2"},         {"f.webm", "-c:v libvpx-vp9 -b:v 1M"},
};

TEST(Movie, ShowsEachFrameAtItsTime)
{
    SilentDevice device;
    for (const auto& f : FILMS) {
        SCOPED_TRACE(f.file);
        MakeFilm(f.file, f.codecs);
        const auto film = Movie::Open(f.file);
        ASSERT_TRUE(film);
        EXPECT_EQ(film->GetWidth(), 64);
        EXPECT_EQ(film->GetHeight(), 48);
        ASSERT_EQ(film->GetFrameCount(), 60);
        int shown = 0;
        for (int tick = 0; tick < 64; ++tick) { // 32 a second
            if (film->IsFrameDue()) {
                EXPECT_EQ(film->GetFrame(), ++shown);
                EXPECT_TRUE(film->DecodeFrame());
                EXPECT_NEAR(Grey(*film), shown * 4, 3) << "frame " << shown;
                film->NextFrame();
            }
            device.Step(1.0 / 32);
            if (tick == 32 && f.file[0] != 'f') {
                EXPECT_GT(device.Level(500), 0.2);
            }
        }
        EXPECT_EQ(shown, 60);
        EXPECT_EQ(film->GetFrame(), 1);

        for (const int frame : {40, 7, 8, 60, 1}) {
            film->GoToFrame(frame);
            EXPECT_TRUE(film->IsFrameDue());
            EXPECT_TRUE(film->DecodeFrame());
            EXPECT_NEAR(Grey(*film), frame * 4, 3) << "frame " << frame;
        }
    }
}

TEST(Movie, WaitsAndCatchesUp)
{
    SilentDevice device;
    for (const char* codecs : {"-c:v libvpx-vp9 -b:v 1M -c:a libopus", "-c:v libvpx-vp9 -b:v 1M"}) {
        MakeFilm("film.webm", codecs);
        const auto film = Movie::Open("film.webm");
        ASSERT_TRUE(film);
        device.Step(1); // nobody has looked yet
        EXPECT_TRUE(film->IsFrameDue());
        film->NextFrame();
        EXPECT_FALSE(film->IsFrameDue());
        film->SetPaused(true);
        device.Step(1);
        EXPECT_FALSE(film->IsFrameDue());
        film->SetPaused(false);
        EXPECT_FALSE(film->IsFrameDue());
        device.Step(0.5); // a slow frame of the game
        EXPECT_TRUE(film->IsFrameDue());
        film->NextFrame();
        EXPECT_EQ(film->GetFrame(), 16);
        EXPECT_TRUE(film->DecodeFrame());
        EXPECT_NEAR(Grey(*film), 64, 3);
        device.Step(9);
        film->NextFrame();
        EXPECT_EQ(film->GetFrame(), 60); // the last one is never left out
    }
}

// The name says nothing; a damaged film plays to its end or is refused.
TEST(Movie, CutFilesEnd)
{
    SilentDevice device;
    EXPECT_FALSE(Movie::Open("missing.bik"));
    for (const auto& f : FILMS) {
        MakeFilm(f.file, f.codecs);
        std::filesystem::rename(f.file, "film.bik");
        const auto size = std::filesystem::file_size("film.bik");
        int frames = 60;
        for (std::uintmax_t cut = 100; cut-- > 0;) {
            SCOPED_TRACE(std::string(f.file) + " cut at " + std::to_string(cut) + " %");
            std::filesystem::resize_file("film.bik", size * cut / 100);
            const auto film = Movie::Open("film.bik");
            if (!film)
                continue;
            EXPECT_LE(film->GetFrameCount(), frames);
            frames = film->GetFrameCount();
            for (const int frame : {1, frames, frames / 2}) {
                film->GoToFrame(frame);
                film->IsFrameDue();
                film->DecodeFrame();
                device.Step(0.01);
            }
        }
    }
}

} // namespace
