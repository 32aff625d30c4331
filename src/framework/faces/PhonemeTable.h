#pragma once

#include <array>
#include <cstdint>

// The signs by which lip-sync files name the sounds of speech, and the shape of the mouth for each: 1 silent, 2 half
// open (u, l, r), 3 open (a, o), 4 spread (e, i, s, t), 5 pressed (b, m, p). Lip-sync files hold a sign's place in this
// table.
struct PhonemeSign {
    char name[7]; // the character's code, "0x0041"
    std::int32_t mouth;
};

extern const std::array<PhonemeSign, 149> phonemeTable;
