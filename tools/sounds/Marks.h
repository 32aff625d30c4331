#pragma once

#include "SoundData.h"

#include <string>
#include <vector>

// Quality measurements of a sound. Loudness is in LUFS, as broadcasters measure it.
double LoudestMoment(const SoundData& sound); // of 0.4 s
double LoudnessAsAWhole(const SoundData& sound);
double Peak(const SoundData& sound); // dB below full scale

// Normalises the loudest moment, or the whole, to a level; peaks above -1.5 dB are limited softly.
void SetLoudness(SoundData& sound, double loudness, bool asAWhole);

struct Marks {
    double loudestMoment, whole, peak;
    double beep; // seconds that one partial above 150 Hz holds more than half of what is heard, while it is loud
    double beepPitch;
    double hiss;      // share of what is heard that lies from 2,000 to 5,500 Hz
    double ends;      // the louder of the first and last 2 ms, in dB below full scale
    double start;     // the first sample, in dB below full scale
    double seam;      // change of level across the seam of a loop, in dB
    double elsewhere; // the greatest such change inside
};
Marks Measure(const SoundData& sound);

// What a sound is measured against. Notes and vowels are single tones by nature: only effects must not beep.
struct Wanted {
    double loudness;
    bool asAWhole; // else its loudest moment counts
    bool loops;
    bool mayRing;
};
// What is wrong with it, in words; empty when all is well.
std::vector<std::string> FindFaults(const Marks& marks, const Wanted& wanted);

// Time to the right, pitch upward from 60 to 16,000 Hz in even steps of proportion, 80 dB from black to white.
void DrawSpectrogram(const SoundData& sound, const std::string& pngFile);
