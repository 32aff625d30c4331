/*
 * Turns a key of ten characters into five words and XORs each byte with a key stream that depends
 * on the key and on the plain bytes before it. Both directions therefore have to feed the same
 * plain bytes in the same order. Each call starts a new KeyStream, so a lost or reordered datagram
 * does not disturb the next.
 */
#include "network/RKEncrypt.h"

#include "framework/texts/RKConfigMapping.h"

#include <cstdio>

namespace cipher {

constexpr std::string_view USUAL_KEY = "PemvKorax!";

static std::string_view KeyFromSettings()
{
    const char* key = g_kConfigMapping.GetStringValue("Multiplayer Options", "Cipher Key");
    if (!key)
        return USUAL_KEY;
    if (std::string_view(key).size() == RKEncrypt::KEY_LENGTH)
        return key;
    std::fputs("The setting \"Cipher Key\" needs ten characters; the usual key is used.\n", stderr);
    return USUAL_KEY;
}

// Each byte of the plain text goes into all bytes of the key, so what has changed in them is one value.
class KeyStream {
public:
    explicit KeyStream(const std::array<std::uint16_t, 5>& words_) : words(words_) {}

    std::uint8_t Next() // to be followed by Feed
    {
        // The word runs on from one key word to the next within a call, while `sum` and `carry`
        // also last from byte to byte.
        std::uint32_t word = 0, mixed = 0;
        for (std::uint32_t i = 0; i < words.size(); ++i) {
            word ^= words[i] ^ changed;
            const std::uint32_t product = 346 * word;
            sum = product + 20021 * (sum + i) + carry;
            carry = product;
            word = 20021 * word + 1;
            mixed ^= word ^ sum;
        }
        return static_cast<std::uint8_t>(mixed >> 8 ^ mixed);
    }
    // Puts the byte into both halves of the word: 0x41 changes it by 0x4141.
    void Feed(std::uint8_t plain) { changed ^= plain * 0x0101u; }

private:
    const std::array<std::uint16_t, 5>& words;
    std::uint32_t changed = 0, sum = 0, carry = 0; // only the lower 16 bits count
};

} // namespace cipher

RKEncrypt::RKEncrypt() : RKEncrypt(cipher::KeyFromSettings()) {}

RKEncrypt::RKEncrypt(std::string_view key)
{
    // The first character of a pair is the high byte: "AB" becomes 0x4142. Without the inner
    // casts, a negative char would spill its sign bits over the high byte.
    for (std::size_t i = 0; i < words.size(); ++i)
        words[i] = static_cast<std::uint16_t>(static_cast<std::uint8_t>(key[2 * i]) << 8 |
                                              static_cast<std::uint8_t>(key[2 * i + 1]));
}

void RKEncrypt::Encrypt(std::span<std::uint8_t> bytes) const
{
    cipher::KeyStream stream(words);
    for (std::uint8_t& byte : bytes) {
        // Kept because the next line overwrites it, and Feed needs the plain byte, not the
        // enciphered one.
        const std::uint8_t plain = byte;
        byte = plain ^ stream.Next();
        stream.Feed(plain);
    }
}

void RKEncrypt::Decrypt(std::span<std::uint8_t> bytes) const
{
    cipher::KeyStream stream(words);
    for (std::uint8_t& byte : bytes) {
        byte ^= stream.Next();
        // The byte is plain by now, so this feeds what Encrypt has fed.
        stream.Feed(byte);
    }
}
