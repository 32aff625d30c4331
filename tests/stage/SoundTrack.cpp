/*
 * Keeps the whole mix as interleaved samples and finds a moment in it by counting back from the
 * end, whose time the last Add has set.
 */
#include "tests/stage/SoundTrack.h"

#include "platform/Format.h"
#include "tests/platform/ToneLevel.h"

#include <cmath>
#include <numeric>
#include <stdexcept>

void SoundTrack::Add(const std::vector<float>& mix, int rate_, double now)
{
    samples.insert(samples.end(), mix.begin(), mix.end());
    rate = rate_;
    end = now;
}

double SoundTrack::GetLevel(double pitch, Channel channel, double time, double length) const
{
    const auto frames = static_cast<long>(samples.size() / 2);
    // For a track of 44100 frames at that rate which ends at 11, 0.1 s around 10.25 begins at
    // 44100 - 0.8 * 44100 = frame 8820 and has 4410 frames.
    const long first = frames - std::lround((end - time + length / 2) * rate);
    const long count = std::lround(length * rate);
    if (!rate || first < 0 || first + count > frames)
        throw std::runtime_error(Format("the sound track has nothing at %g seconds", time));
    return ToneLevel(
        std::span(samples).subspan(static_cast<std::size_t>(first * 2), static_cast<std::size_t>(count * 2)), rate,
        pitch, channel);
}

double SoundTrack::GetLastLoudness(double length) const
{
    // A track that is shorter than this is taken whole.
    const auto count = std::min(samples.size(), static_cast<std::size_t>(2 * std::lround(length * rate)));
    const auto last = std::span(samples).last(count);
    return count
               ? std::sqrt(std::inner_product(last.begin(), last.end(), last.begin(), 0.0) / static_cast<double>(count))
               : 0;
}
