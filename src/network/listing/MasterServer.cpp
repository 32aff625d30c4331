/*
 * Finds the listing service's host and the game's key, and turns a challenge into the answer that
 * depends on that key. A missing file or setting gives an empty string, not an error.
 */
#include "network/listing/MasterServer.h"

#include "platform/files/File.h"
#include "platform/files/Settings.h"

#include <algorithm>

namespace MasterServer {

std::string GetHost()
{
    constexpr std::size_t longestName = 63;
    const std::string text = ReadTextFile("masterserver.txt").value_or("");
    // Without a line end `find` gives npos, so the limit of 63 characters applies.
    return text.substr(0, std::min(text.find('\n'), longestName));
}

std::string GetSecretKey() { return GetSetting("Listing Key").value_or(""); }

// Each byte of the answer is the top byte of an FNV-1a hash over the key and the challenge so far.
std::string AnswerChallenge(std::string_view challenge, std::string_view secretKey)
{
    constexpr std::string_view alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::uint32_t hash = 2166136261;
    const auto mix = [&hash](char byte) { hash = (hash ^ static_cast<std::uint8_t>(byte)) * 16777619; };
    std::ranges::for_each(secretKey, mix);

    std::string answer;
    std::uint32_t bits = 0;
    int bitCount = 0;
    for (const char byte : challenge) {
        mix(byte);
        // Used bits need no clearing, as the mask takes six at a time. Three bytes give four
        // characters: 8, 10 and 12 bits are at hand in turn, and 2, 4 and 0 are left over.
        bits = bits << 8 | hash >> 24;
        for (bitCount += 8; bitCount >= 6; bitCount -= 6)
            answer += alphabet[bits >> (bitCount - 6) & 63];
    }
    if (bitCount > 0)
        answer += alphabet[bits << (6 - bitCount) & 63];
    return answer;
}

} // namespace MasterServer
