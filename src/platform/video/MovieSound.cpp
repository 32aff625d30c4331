/*
 * Delivers a movie's sound as interleaved stereo floats at the track's own rate. Decode() converts
 * one frame of the track into a buffer, and Read() copies from it, decoding more whenever it is
 * used up. Seek() empties the buffer and uses both to reach the exact sample.
 */
#include "platform/video/MovieSound.h"

extern "C" {
#include <libavutil/channel_layout.h>
#include <libavutil/frame.h>
#include <libswresample/swresample.h>
}

#include <algorithm>
#include <cmath>

std::unique_ptr<MovieSound> MovieSound::Open(std::string_view file)
{
    std::unique_ptr<MovieSound> sound(new MovieSound);
    sound->track = MovieTrack::Open(file, MovieTrack::SOUND);
    // The rate is a divisor in Seek(), so a track without one is refused.
    if (!sound->track || sound->GetRate() < 1)
        return nullptr;
    return sound;
}

MovieSound::~MovieSound() { swr_free(&converter); }

std::int64_t MovieSound::GetLength() const { return std::llround(track->GetDuration() * GetRate()); }

bool MovieSound::Decode()
{
    const AVFrame* frame = track->ReadFrame();
    if (!frame)
        return false;
    // The converter is built from the first frame, and again if the sample format or channel count
    // changes midway.
    if (!converter || frame->format != format || frame->ch_layout.nb_channels != channels) {
        AVChannelLayout stereo = AV_CHANNEL_LAYOUT_STEREO;
        AVChannelLayout layout = frame->ch_layout;
        format = frame->format;
        channels = layout.nb_channels;
        swr_free(&converter);
        if (swr_alloc_set_opts2(&converter, &stereo, AV_SAMPLE_FMT_FLT, GetRate(), &layout,
                                static_cast<AVSampleFormat>(format), GetRate(), 0, nullptr) < 0 ||
            swr_init(converter) < 0) {
            swr_free(&converter);
            return false;
        }
    }
    // swr_get_out_samples gives an upper bound; the buffer is cut to what really came after the
    // conversion.
    decoded.resize(static_cast<std::size_t>(std::max(swr_get_out_samples(converter, frame->nb_samples), 0)) * 2);
    taken = 0;
    auto* target = reinterpret_cast<std::uint8_t*>(decoded.data());
    const int got = swr_convert(converter, &target, static_cast<int>(decoded.size() / 2),
                                const_cast<const std::uint8_t**>(frame->extended_data), frame->nb_samples);
    decoded.resize(static_cast<std::size_t>(std::max(got, 0)) * 2);
    return true;
}

std::size_t MovieSound::Read(float* samples, std::size_t frames)
{
    std::size_t missing = frames * 2;
    while (missing > 0) {
        // A frame that yields no samples leaves the buffer empty, and the loop simply decodes the
        // next.
        if (taken == decoded.size() && !Decode())
            break;
        const std::size_t count = std::min(missing, decoded.size() - taken);
        samples = std::copy_n(decoded.data() + taken, count, samples);
        taken += count;
        missing -= count;
    }
    // Fewer than asked for means that the track gave no more: of 1000 frames with 200 floats
    // missing, 900 were read.
    return frames - missing / 2;
}

bool MovieSound::Seek(std::int64_t frame)
{
    decoded.clear();
    taken = 0;
    const double seconds = static_cast<double>(frame) / GetRate();
    if (!track->Seek(seconds))
        return false;
    // Seeking lands a little early; the surplus samples are dropped.
    if (frame == 0 || !Decode())
        return true;
    const double entered = track->GetFrameTime();
    // A seek to 2.0 s that lands at 1.98 s drops 960 frames at 48000 Hz. Without a time stamp
    // nothing is dropped.
    const double early = entered < 0 ? 0 : std::max(seconds - entered, 0.0);
    std::vector<float> unheard(static_cast<std::size_t>(std::llround(early * GetRate())) * 2);
    // Starts with the frame that Decode() has just buffered, so it counts from the time in
    // entered.
    Read(unheard.data(), unheard.size() / 2);
    return true;
}
