#pragma once

#include <array>
#include <cstdint>

// The phoneme alphabet of lip-sync files, with the viseme (mouth shape) of each sign: 1 silent, 2 half open (u, l, r),
// 3 open (a, o), 4 spread (e, i, s, t), 5 pressed (b, m, p). Lip-sync files store a sign's index in this table.
struct PhonemeSign {
    char name[7]; // the character's code, "0x0041"
    std::int32_t mouth;
};

extern const std::array<PhonemeSign, 149> phonemeTable;
