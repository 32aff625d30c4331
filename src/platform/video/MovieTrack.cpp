/*
 * Reads one track of a movie with FFmpeg: libavformat splits the file into packets and libavcodec
 * turns those into frames. Open builds a State that holds both sides, and the other methods work
 * on its one packet, one frame and one read position. ListFrames therefore uses up the file and
 * has to rewind with Seek before ReadFrame can start from the beginning. ListFrames also decides
 * whether the times in the file can be used, which then steers GetFrameTime and Seek.
 */
#include "platform/video/MovieTrack.h"

#include "platform/Format.h"
#include "platform/debug/DebugOutput.h"
#include "platform/files/File.h"
#include "platform/files/Path.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

#include <algorithm>

constexpr double LONGEST = 24 * 3600;  // seconds
constexpr int SMALL_FRAME = 640 * 480; // pixels

struct MovieTrack::State {
    AVFormatContext* file = nullptr;
    AVCodecContext* decoder = nullptr;
    AVStream* stream = nullptr;
    AVPacket* packet = av_packet_alloc();
    AVFrame* frame = av_frame_alloc();
    std::int64_t firstTime = 0; // of the track, in its own time base: it need not begin at 0
    bool timed = true;          // the file tells the time of each frame
    bool flushed = false;       // everything was read and the decoder knows it

    // The FFmpeg calls accept pointers that are still null, so a State whose OpenFile gave up
    // halfway is released the same way. `stream` is not freed here because it belongs to `file`.
    ~State()
    {
        av_frame_free(&frame);
        av_packet_free(&packet);
        avcodec_free_context(&decoder);
        avformat_close_input(&file);
    }

    // With a time base of 1/1000 and a `firstTime` of 500, a time of 2000 gives 1.5 seconds. Both
    // numbers become doubles before the subtraction because ListFrames may pass AV_NOPTS_VALUE,
    // the lowest 64-bit integer, which could overflow.
    double ToSeconds(std::int64_t time) const
    {
        return (static_cast<double>(time) - static_cast<double>(firstTime)) * av_q2d(stream->time_base);
    }

    // The next packet of this track; false at the end of the file.
    bool ReadPacket()
    {
        for (;;) {
            // The packet may still own the data of the previous read, which av_read_frame would
            // overwrite without releasing.
            av_packet_unref(packet);
            if (av_read_frame(file, packet) < 0)
                return false;
            if (packet->stream_index == stream->index)
                return true;
        }
    }

    // Returns null on success, otherwise the end of the sentence that Open prints.
    const char* OpenFile(const std::string& path, AVMediaType type)
    {
        // Without the prefix a name could be an address on the internet.
        if (avformat_open_input(&file, ("file:" + path).c_str(), nullptr, nullptr) < 0 ||
            avformat_find_stream_info(file, nullptr) < 0)
            return "it is no movie";
        const AVCodec* codec = nullptr;
        const int index = av_find_best_stream(file, type, -1, -1, &codec, 0);
        if (index < 0 || !codec)
            return "it has no track that can be decoded";
        stream = file->streams[index];
        // The demuxer may drop packets of the other streams early. ReadPacket still compares the
        // index, so a stray one does no harm.
        for (unsigned i = 0; i < file->nb_streams; ++i)
            file->streams[i]->discard = file->streams[i] == stream ? AVDISCARD_DEFAULT : AVDISCARD_ALL;
        decoder = avcodec_alloc_context3(codec);
        avcodec_parameters_to_context(decoder, stream->codecpar);
        // For small frames threads cost more than they save. 0: as many as the machine has cores.
        decoder->thread_count = decoder->width * decoder->height <= SMALL_FRAME ? 1 : 0;
        if (avcodec_open2(decoder, codec, nullptr) < 0)
            return "its track cannot be decoded";
        if (stream->start_time != AV_NOPTS_VALUE)
            firstTime = stream->start_time;
        return nullptr;
    }
};

std::unique_ptr<MovieTrack> MovieTrack::Open(std::string_view name, Kind kind)
{
    av_log_set_level(AV_LOG_QUIET); // the sentence below is enough
    const std::string path = ResolvePath(name);
    std::unique_ptr<MovieTrack> track(new MovieTrack);
    track->state = std::make_unique<State>();
    const AVMediaType type = kind == VIDEO ? AVMEDIA_TYPE_VIDEO : AVMEDIA_TYPE_AUDIO;
    const char* problem = FileExists(name) ? track->state->OpenFile(path, type) : "it is missing";
    if (!problem)
        return track;
    if (kind == VIDEO) // a silent movie is not an error
        DebugOutput(Format("Cannot play the movie %s: %s\n", path.c_str(), problem));
    return nullptr;
}

MovieTrack::~MovieTrack() = default;

int MovieTrack::GetWidth() const { return state->decoder->width; }
int MovieTrack::GetHeight() const { return state->decoder->height; }
int MovieTrack::GetRate() const { return state->decoder->sample_rate; }

double MovieTrack::GetDuration() const
{
    // The stream counts in its own time base, the file in units of AV_TIME_BASE: 90000 ticks of
    // 1/15000 are 6 seconds. If neither knows its length, the answer is 0.
    if (state->stream->duration > 0)
        return static_cast<double>(state->stream->duration) * av_q2d(state->stream->time_base);
    return state->file->duration > 0 ? static_cast<double>(state->file->duration) / AV_TIME_BASE : 0;
}

double MovieTrack::GetFrameLength() const
{
    // The length is the inverse of the rate: 30000/1001 frames a second give about 0.0334 seconds.
    // Without a usable rate 30 frames a second are assumed.
    const AVRational rate = av_guess_frame_rate(state->file, state->stream, nullptr);
    return rate.num > 0 && rate.den > 0 ? av_q2d(av_inv_q(rate)) : 1.0 / 30;
}

std::vector<double> MovieTrack::ListFrames()
{
    std::vector<double> times;
    while (state->ReadPacket()) {
        // One packet without a time makes the whole track untimed. Its meaningless entry does not
        // matter, since the loop below then replaces every time.
        state->timed = state->timed && state->packet->pts != AV_NOPTS_VALUE;
        times.push_back(state->ToSeconds(state->packet->pts));
    }
    std::sort(times.begin(), times.end()); // stored in the order of decoding
    if (!times.empty() && times.back() > LONGEST)
        state->timed = false; // a damaged file must not keep anybody waiting
    // Frames stamped before the start of the track are moved to 0. In an untimed track the
    // position counts instead: at 30 frames a second the third frame comes at 2/30 of a second.
    for (std::size_t i = 0; i < times.size(); ++i)
        times[i] = state->timed ? std::max(times[i], 0.0) : static_cast<double>(i) * GetFrameLength();
    // This has to follow the decision about `timed`, which Seek reads.
    Seek(0);
    return times;
}

const AVFrame* MovieTrack::ReadFrame()
{
    // Frames are taken until the decoder wants input, then it gets one more packet. An error
    // before the end of the file only leads to the next packet; once the decoder is flushed, an
    // answer other than EAGAIN ends the track.
    for (;;) {
        const int answer = avcodec_receive_frame(state->decoder, state->frame);
        if (answer == 0)
            return state->frame;
        if (answer != AVERROR(EAGAIN) && state->flushed)
            return nullptr;
        const bool more = !state->flushed && state->ReadPacket();
        state->flushed = !more;
        // The null packet says that no input follows, so the decoder hands out the frames it still
        // holds back.
        avcodec_send_packet(state->decoder, more ? state->packet : nullptr);
    }
}

double MovieTrack::GetFrameTime() const
{
    // Known times are raised to at least 0, so -1 cannot be mistaken for one.
    const std::int64_t time = state->frame->best_effort_timestamp;
    return !state->timed || time == AV_NOPTS_VALUE ? -1 : std::max(state->ToSeconds(time), 0.0);
}

bool MovieTrack::Seek(double seconds)
{
    if (!state->timed)
        seconds = 0; // frame counting must start at the first frame
    // For 2 seconds, a time base of 1/1000 and a `firstTime` of 500 this is 2500.
    const auto time = state->firstTime + static_cast<std::int64_t>(seconds / av_q2d(state->stream->time_base));
    // If seeking by time fails, a rewind may still go to the first byte. Other targets have no
    // such fallback.
    const bool found = av_seek_frame(state->file, state->stream->index, time, AVSEEK_FLAG_BACKWARD) >= 0 ||
                       (seconds <= 0 && av_seek_frame(state->file, state->stream->index, 0, AVSEEK_FLAG_BYTE) >= 0);
    // The decoder may hold frames from the old position. Flushing also lets it take packets again
    // after it has been drained, which is why `flushed` is cleared with it.
    avcodec_flush_buffers(state->decoder);
    state->flushed = false;
    return found;
}
