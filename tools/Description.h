#pragma once

#include "platform/files/File.h"

#include <cstdint>
#include <cstdio>
#include <sstream>
#include <string>

// Code shared by the sky and movie generators.

// Reads a description file: one keyword with its numbers per line; "#" starts a comment. `take` gets each keyword with
// the rest of its line and returns whether it knows it. False if the file or one of its lines cannot be read.
template <class Take> bool ReadDescription(const std::string& name, const Take& take)
{
    File file(name, File::Mode::READ);
    for (std::string line; file.IsOpen() && file.ReadLine(line);) {
        std::istringstream numbers(line);
        std::string word;
        if (!(numbers >> word) || word[0] == '#' || (take(word, numbers) && numbers))
            continue;
        std::fprintf(stderr, "%s: \"%s\" cannot be understood\n", name.c_str(), line.c_str());
        return false;
    }
    return file.IsOpen();
}

// A hash of the arguments, 0 to 1.
inline float Noise(std::uint32_t a, std::uint32_t b, std::uint32_t c = 0, std::uint32_t seed = 0)
{
    std::uint32_t h = a * 0x8DA6B343u ^ b * 0xD8163841u ^ c * 0xCB1AB31Fu ^ seed * 0x9E3779B9u;
    h = (h ^ h >> 15) * 0x2C1B3C6Du;
    h = (h ^ h >> 12) * 0x297A2D39u;
    return static_cast<float>((h ^ h >> 15) >> 8) / 16777216.0f;
}
