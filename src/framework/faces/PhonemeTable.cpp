/*
 * Expands a few runs of consecutive character codes into the flat phoneme table at compile time. A
 * sign's place follows from the order of the runs and the characters in them, so inserting or
 * reordering shifts the indices stored in lip-sync files.
 */
#include "framework/faces/PhonemeTable.h"

#include <string_view>

namespace {

struct Signs {
    int first; // code of the first character; the others follow
    std::string_view mouths;
};

} // namespace

constexpr Signs phonemeSigns[] = {
    {0x0000, "1"},
    {0x005F, "1"},
    {0x0041, "35554522345255352244242434"},
    {0x0061, "35553522442255252244242434"},
    {0x00F0, "2"},
    {0x0250, "33353544444244422222222332333223322222222222222"
             "22244444442222222442233343442232222222222222222"},
};

static constexpr std::array<PhonemeSign, 149> MakePhonemeTable()
{
    std::array<PhonemeSign, 149> table{};
    std::size_t place = 0;
    for (const Signs& signs : phonemeSigns)
        for (int i = 0; const char mouth : signs.mouths) {
            PhonemeSign& sign = table[place++];
            const int code = signs.first + i++;
            sign = {{'0', 'x'}, mouth - '0'};
            // Four hex digits, highest first: the second sign of the 0x0041 run becomes "0x0042"
            // with mouth 5.
            for (int digit = 0; digit < 4; ++digit)
                sign.name[2 + digit] = "0123456789abcdef"[code >> (12 - 4 * digit) & 15];
        }
    return table;
}

constinit const std::array<PhonemeSign, 149> phonemeTable = MakePhonemeTable();
