/*
 * Converts between Latin-1 and UTF-8 by shifting bits, without tables: Latin-1 codes equal the
 * first 256 of Unicode, so a character takes one byte below 0x80 and two from there on.
 */
#include "platform/Utf8.h"

std::string ToUtf8(std::string_view latin1)
{
    std::string utf8;
    utf8.reserve(latin1.size());
    for (const char character : latin1) {
        const auto code = static_cast<unsigned char>(character);
        if (code < 0x80) {
            utf8 += character;
            continue;
        }
        // 0xE9 becomes 0xC3 0xA9: the upper two bits, then the lower six.
        utf8 += static_cast<char>(0xC0 | code >> 6);
        utf8 += static_cast<char>(0x80 | (code & 0x3F));
    }
    return utf8;
}

std::optional<std::string> FromUtf8(std::string_view utf8)
{
    std::string latin1;
    latin1.reserve(utf8.size());
    for (std::size_t i = 0; i < utf8.size(); ++i) {
        const auto first = static_cast<unsigned char>(utf8[i]);
        if (first < 0x80) {
            latin1 += utf8[i];
            continue;
        }
        // 0xC2 and 0xC3 begin the characters from 0x80 to 0xFF.
        if ((first != 0xC2 && first != 0xC3) || i + 1 == utf8.size())
            return {};
        const auto second = static_cast<unsigned char>(utf8[++i]);
        if ((second & 0xC0) != 0x80)
            return {};
        // 0xC3 0xA9 gives 0xC0 | 0x29 = 0xE9.
        latin1 += static_cast<char>((first & 0x03) << 6 | (second & 0x3F));
    }
    return latin1;
}
