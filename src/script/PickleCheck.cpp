/*
 * Walks through a pickle opcode by opcode without building any objects. IsWellFormedPickle knows
 * how much data follows each opcode and lets PickleReader skip it; an overrun makes the reader
 * fail for good, which ends the loop.
 */
#include "script/PickleCheck.h"

#include <cstdint>
#include <cstring>

namespace {

// Reads on in the text; what goes past its end ends the reading.
struct PickleReader {
    std::string_view text;
    bool ok = true;

    std::uint32_t Number(std::size_t bytes) // little-endian, at most four
    {
        std::uint32_t number = 0;
        // When too few bytes are left, nothing is copied and the result is 0, with `ok` already
        // false.
        if (const char* from = Skip(bytes))
            std::memcpy(&number, from, bytes);
        return number;
    }
    const char* Skip(std::size_t bytes)
    {
        ok = ok && bytes <= text.size();
        const char* from = ok ? text.data() : nullptr;
        // A failed skip uses up all the text, and since `ok` cannot become true again, later reads
        // fail too.
        text.remove_prefix(ok ? bytes : text.size());
        return from;
    }
    // A line break at position 5 skips 6 characters. Without one, the count is npos, which exceeds
    // any size and so fails.
    void SkipLine() { Skip(text.find('\n') + (text.find('\n') != text.npos)); }
};

} // namespace

bool IsWellFormedPickle(std::string_view text)
{
    constexpr std::string_view bare = "().01NR]abestu}"; // the others have something behind them
    PickleReader reader{text};
    std::uint32_t remembered = 0;
    char step = 0;
    while (reader.ok && !reader.text.empty()) {
        // The loop's condition ensures that one byte is left, so this is never null.
        step = *reader.Skip(1);
        if (bare.find(step) != bare.npos)
            continue;
        switch (step) {
        case 'K':
        case 'h': reader.Skip(1); break;
        case 'M': reader.Skip(2); break;
        case 'J':
        case 'j': reader.Skip(4); break;
        case 'G': reader.Skip(8); break;
        // Four bytes of length, then the string itself: a length of 5 takes 9 bytes after the
        // opcode.
        case 'X': reader.Skip(reader.Number(4)); break;
        case 'I':
        case 'L': reader.SkipLine(); break;
        case 'c': reader.SkipLine(), reader.SkipLine(); break;
        // Memo numbers must count up from 0 without gaps, in both the short and the long form:
        // after 0 and 1, only 2 passes.
        case 'q': reader.ok &= reader.Number(1) == remembered++; break;
        case 'r': reader.ok &= reader.Number(4) == remembered++; break;
        default: return false;
        }
    }
    // The last opcode must be the stop. Empty text leaves `step` at 0 and is refused.
    return reader.ok && step == '.';
}
