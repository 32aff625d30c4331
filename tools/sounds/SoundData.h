#pragma once

#include "Synth.h"

#include <string>

// One or two channels on their way to or from a sound file.
struct SoundData {
    std::vector<Samples> channels;
    int rate = RATE;

    std::size_t GetLength() const { return channels.empty() ? 0 : channels[0].size(); }
    double GetSeconds() const { return static_cast<double>(GetLength()) / rate; }
    void Scale(double factor);
};

// So that no click is heard: up within half a millisecond, down within ten.
void FadeEnds(SoundData& sound);

// Both throw std::runtime_error with a sentence about the file.
SoundData ReadSound(const std::string& file);
void WriteSound(const std::string& file, const SoundData& sound); // 16 bits, by the name's ending: .wav or .flac
