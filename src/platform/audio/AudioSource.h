#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string_view>
#include <vector>

class AudioClip;
class AudioReader;

// One playing voice: a clip, or a stream that is decoded while it plays.
//
// A positional source has a position and a direction relative to the listener: forward, up and right. Others ignore
// both. It is at full volume up to the minimum distance m, then at (m/d - m/M) / (1 - m/M), and silent from the maximum
// distance M on.
class AudioSource {
public:
    enum class Status { PLAYING, DONE, UNKNOWN }; // unknown: nothing is loaded; done: ended, stopped or not begun

    AudioSource();
    ~AudioSource();
    AudioSource(const AudioSource&) = delete;
    AudioSource& operator=(const AudioSource&) = delete;

    // The handle stays the caller's; without one the source takes its own. False when nothing is left to take.
    bool Load(std::shared_ptr<const AudioClip> sound, unsigned reservedHandle = 0);
    // Reads pieces of about `bufferSize` bytes, 0 = a quarter of a second.
    bool OpenStream(std::string_view file, bool inSpace, int bufferSize = 0);
    bool OpenStream(std::unique_ptr<AudioReader> sound, bool inSpace, int bufferSize = 0);
    void Unload(); // a sound that plays fades out in a moment, without a click
    bool IsLoaded() const { return handle != 0; }

    bool Play();   // from where it stands; from the start when it has ended
    void Stop();   // keeps the play position, and fades out like `Unload`
    void Resume(); // plays what was stopped or has not begun, but not what has ended
    void Rewind() { SetFrame(0); }
    // A loop has no seam, streams included. It may be changed while the sound plays.
    void SetLooping(bool on);
    Status GetStatus() const;

    void SetGain(float gain);   // 0 to 1
    void SetRate(float factor); // of the natural rate: 2 is an octave higher and twice as fast
    float GetRate() const { return rateFactor; }

    float GetTime() const; // seconds
    float GetDuration() const;
    void SetTime(float seconds);
    std::int64_t GetFrame() const; // the same in frames of the sound's own rate
    void SetFrame(std::int64_t frame);

    void SetPosition(float forward, float up, float right);
    void SetDirection(float forward, float up, float right); // of the cone's axis
    // Whole angles in degrees; beyond the outer one the sound is at `outerGain`.
    void SetCone(float innerAngle, float outerAngle, float outerGain);
    void SetDistances(float minimum, float maximum);

    // Called by the device: each time it runs, and before it closes.
    static void RefillStreams();
    static void EndFades();
    static void UnloadAll();

private:
    bool TakeHandle(unsigned reservedHandle);
    void ApplyGain();
    int GetMixerState() const;
    std::int64_t GetMixerOffset() const;
    bool IsHeld() const { return heldOffset != NOT_HELD; }
    bool HasEnded() const;
    std::int64_t GetStreamFrame() const;
    void SeekStream(std::int64_t frame);
    void Refill();
    bool QueuePiece();

    std::shared_ptr<const AudioClip> clip;
    std::unique_ptr<AudioReader> reader;
    unsigned handle = 0;
    bool ownsHandle = false;
    bool inSpace = false;
    bool looping = false;
    bool playing = false; // asked to play, and not stopped since
    // A sound that was stopped plays on unheard for a moment, and resumes from the offset at which it was stopped.
    static constexpr std::int64_t NOT_HELD = -1;
    std::int64_t heldOffset = NOT_HELD;
    double holdTime = 0; // of the clock, in seconds: when the mixer is to pause
    int rate = 0;
    std::int64_t length = 0;     // frames
    std::int64_t startFrame = 0; // where a clip begins when it plays; means nothing afterwards

    // Streams only. Their frames are counted on through all rounds of a loop.
    std::vector<unsigned> buffers;
    std::vector<unsigned> freeBuffers;
    std::deque<std::int64_t> queue; // lengths of the pieces that wait in the mixer or play
    std::int64_t queueStart = 0;    // first frame of the queue
    std::int64_t nextFrame = 0;     // read next: the end of the queue
    std::int64_t roundStart = 0;    // first frame of the round that is being read
    std::int64_t pieceLength = 0;
    bool readToEnd = false;

    float gain = 1;
    float rateFactor = 1;
    float position[3] = {};  // forward, up, right
    float direction[3] = {}; // none: the same on all sides
    float cone[3] = {360, 360, 1};
    float minDistance = 3.4028235e38f;
    float maxDistance = 3.4028235e38f;
};
