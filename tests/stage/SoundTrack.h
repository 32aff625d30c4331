#pragma once

#include <vector>

// A recording of the audio mix that can be analysed for single frequencies. Test sounds are steady tones, each of its
// own pitch, so one can tell how loud each is in the mix.
class SoundTrack {
public:
    // The next piece of the mix (left, right, left ...), which ends now. Time is in seconds, the rate in frames a
    // second.
    void Add(const std::vector<float>& mix, int rate, double now);

    enum Channel { LEFT, RIGHT };
    // The tone's amplitude, 0 to 1, around that time: over 0.1 s unless told, which tells tones apart that lie 40 Hz or
    // more from each other. Throws when the track does not reach so far.
    double GetLevel(double pitch, Channel channel, double time, double length = 0.1) const;
    // The same over what was heard last.
    double GetLastLevel(double pitch, Channel channel, double length = 0.1) const
    {
        return GetLevel(pitch, channel, end - length / 2, length);
    }
    // The root mean square of both channels, 0 to 1, over so many seconds of what was heard last.
    double GetLastLoudness(double length) const;

private:
    std::vector<float> samples;
    int rate = 0;
    double end = 0; // the time at which the track ends
};
