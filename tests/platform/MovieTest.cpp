/*
 * Makes two-second movies with the ffmpeg command and plays them on the clock of SilentDevice,
 * which moves only by Step. Playing goes in a circle: ask IsFrameDue, decode, look at the pixels,
 * then NextFrame. The grey of a picture tells which frame it is, so a skipped, late or wrong frame
 * shows up as a wrong number.
 */
#include "platform/video/Movie.h"
#include "tests/platform/SilentDevice.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace {

// Frame n of 60 (30 a second) is grey 4n; with sound, a tone of 500 Hz and half the full height.
void MakeMovie(const std::string& file, const std::string& codecs)
{
    // N counts from 0, hence N+1. Video levels run from 16 to 235, so grey 4n is scaled by 219/255
    // and raised by 16: frame 60 is 240 in the pixels and about 222 in the file.
    std::string command = "ffmpeg -v error -y -f lavfi -i \"color=black:size=64x48:rate=30:duration=2,"
                          "geq=lum='16+(N+1)*4*219/255':cb=128:cr=128\" ";
    // Sound is an input only when a codec for it is named; otherwise ffmpeg would pick one itself
    // and the silent movie would have sound. Its sine has an eighth of the full height, and four
    // times that is half.
    if (codecs.find("-c:a") != std::string::npos)
        command += "-f lavfi -i \"sine=500:duration=2:sample_rate=48000,volume=4\" ";
    command += codecs + " " + file;
    // A failed ASSERT leaves this helper but not the test that called it.
    ASSERT_EQ(std::system(command.c_str()), 0) << command;
}

// Row 24, column 32 of a picture 64 wide with 4 bytes a pixel: byte 6272. One channel is enough,
// since grey has the same value in red, green and blue.
int Grey(const Movie& movie) { return movie.GetPixels()[(24 * 64 + 32) * 4]; }

const struct {
    const char* file;
    const char* codecs;
} MOVIES[] = {
    {"a.webm", "-c:v libvpx-vp9 -b:v 1M -c:a libopus"},   {"b.mp4", "-c:v libx264 -c:a aac"},
    {"c.avi", "-c:v mpeg4 -q:v 2 -bf 2 -c:a libmp3lame"}, {"d.ogv", "-c:v libtheora -q:v 9 -c:a libvorbis"},
    {"e.mpg", "-c:v mpeg1video -q:v 2 -c:a mp2"},         {"f.webm", "-c:v libvpx-vp9 -b:v 1M"},
};

TEST(Movie, ShowsEachFrameAtItsTime)
{
    SilentDevice device;
    for (const auto& f : MOVIES) {
        SCOPED_TRACE(f.file);
        MakeMovie(f.file, f.codecs);
        const auto movie = Movie::Open(f.file);
        ASSERT_TRUE(movie);
        EXPECT_EQ(movie->GetWidth(), 64);
        EXPECT_EQ(movie->GetHeight(), 48);
        ASSERT_EQ(movie->GetFrameCount(), 60);
        int shown = 0;
        // A tick is shorter than a frame, so no frame is passed over. Frame 60 is due at 59/30 =
        // 1.967 s and the last look is at 63/32 = 1.969 s.
        for (int tick = 0; tick < 64; ++tick) { // 32 a second
            if (movie->IsFrameDue()) {
                EXPECT_EQ(movie->GetFrame(), ++shown);
                EXPECT_TRUE(movie->DecodeFrame());
                EXPECT_NEAR(Grey(*movie), shown * 4, 3) << "frame " << shown;
                movie->NextFrame();
            }
            device.Step(1.0 / 32);
            if (tick == 32 && f.file[0] != 'f') {
                EXPECT_GT(device.Level(500), 0.2);
            }
        }
        EXPECT_EQ(shown, 60);
        EXPECT_EQ(movie->GetFrame(), 1);

        // Jumps back, to the following frame, to the last and to the first. The clock stands
        // still, so a frame that was jumped to has to be due at once.
        for (const int frame : {40, 7, 8, 60, 1}) {
            movie->GoToFrame(frame);
            EXPECT_TRUE(movie->IsFrameDue());
            EXPECT_TRUE(movie->DecodeFrame());
            EXPECT_NEAR(Grey(*movie), frame * 4, 3) << "frame " << frame;
        }
    }
}

TEST(Movie, WaitsAndCatchesUp)
{
    SilentDevice device;
    for (const char* codecs : {"-c:v libvpx-vp9 -b:v 1M -c:a libopus", "-c:v libvpx-vp9 -b:v 1M"}) {
        MakeMovie("movie.webm", codecs);
        const auto movie = Movie::Open("movie.webm");
        ASSERT_TRUE(movie);
        // Time starts with the first IsFrameDue, so this second does not count, and neither does
        // the one spent paused.
        device.Step(1); // nobody has looked yet
        EXPECT_TRUE(movie->IsFrameDue());
        movie->NextFrame();
        EXPECT_FALSE(movie->IsFrameDue());
        movie->SetPaused(true);
        device.Step(1);
        EXPECT_FALSE(movie->IsFrameDue());
        movie->SetPaused(false);
        EXPECT_FALSE(movie->IsFrameDue());
        // Half a second is 15 frames: from frame 1 to 16, whose grey is 64. NextFrame leaves out
        // those between.
        device.Step(0.5); // a slow frame of the game
        EXPECT_TRUE(movie->IsFrameDue());
        movie->NextFrame();
        EXPECT_EQ(movie->GetFrame(), 16);
        EXPECT_TRUE(movie->DecodeFrame());
        EXPECT_NEAR(Grey(*movie), 64, 3);
        device.Step(9);
        movie->NextFrame();
        EXPECT_EQ(movie->GetFrame(), 60); // the last one is never left out
    }
}

// The name says nothing; a damaged movie plays to its end or is refused.
TEST(Movie, CutFilesEnd)
{
    SilentDevice device;
    EXPECT_FALSE(Movie::Open("missing.bik"));
    for (const auto& f : MOVIES) {
        MakeMovie(f.file, f.codecs);
        std::filesystem::rename(f.file, "movie.bik");
        const auto size = std::filesystem::file_size("movie.bik");
        int frames = 60;
        // The body sees 99 down to 0. The same file gets shorter each time, so the frame count may
        // fall but not rise.
        for (std::uintmax_t cut = 100; cut-- > 0;) {
            SCOPED_TRACE(std::string(f.file) + " cut at " + std::to_string(cut) + " %");
            std::filesystem::resize_file("movie.bik", size * cut / 100);
            const auto movie = Movie::Open("movie.bik");
            if (!movie)
                continue;
            EXPECT_LE(movie->GetFrameCount(), frames);
            frames = movie->GetFrameCount();
            // Half of a single frame is 0, a number below the first. The results are ignored,
            // because a damaged frame may fail to decode.
            for (const int frame : {1, frames, frames / 2}) {
                movie->GoToFrame(frame);
                movie->IsFrameDue();
                movie->DecodeFrame();
                device.Step(0.01);
            }
        }
    }
}

} // namespace
