/*
 * Checks SoundTrack on one second of made-up stereo: a steady 440 Hz tone, louder on the left, and
 * a 480 Hz tone that only the first half of the left channel has.
 */
#include "tests/stage/SoundTrack.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

namespace {

TEST(SoundTrack, TellsTonesApart)
{
    constexpr int RATE = 44100;
    std::vector<float> mix;
    const auto tone = [](double pitch, int frame) { return std::sin(2 * std::numbers::pi * pitch * frame / RATE); };
    for (int frame = 0; frame < RATE; ++frame) {
        const double voice = frame < RATE / 2 ? 0.25 * tone(480, frame) : 0;
        mix.push_back(static_cast<float>(0.8 * tone(440, frame) + voice));
        mix.push_back(static_cast<float>(0.1 * tone(440, frame)));
    }
    SoundTrack track;
    // The track covers 10 to 11, so the 480 Hz tone stops at 10.5.
    track.Add(mix, RATE, 11);
    EXPECT_NEAR(track.GetLevel(440, SoundTrack::LEFT, 10.25), 0.8, 0.005);
    EXPECT_NEAR(track.GetLevel(480, SoundTrack::LEFT, 10.25), 0.25, 0.005);
    EXPECT_NEAR(track.GetLevel(480, SoundTrack::LEFT, 10.75), 0, 0.005);
    EXPECT_NEAR(track.GetLevel(440, SoundTrack::RIGHT, 10.75), 0.1, 0.005);
    // This window would begin at 9.85, before the track does.
    EXPECT_THROW(track.GetLevel(440, SoundTrack::LEFT, 9.9), std::runtime_error);
}

} // namespace
