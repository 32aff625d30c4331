#include "platform/files/Seal.h"

#include "platform/Format.h"
#include "platform/files/File.h"

extern "C" {
#include <libavutil/hmac.h>
}
#include <cstdio>
#include <sys/random.h>
#include <sys/stat.h>
#include <utility>

constexpr const char* SEAL_KEY_FILE = ".seal-key";
constexpr std::size_t SEAL_KEY_BYTES = 32;

// Once, not at every save.
static void ReportKey(const char* problem)
{
    static const char* told = nullptr;
    if (std::exchange(told, problem) != problem)
        std::fprintf(stderr, "The game does not know its own saved games, because %s cannot be %s.\n", SEAL_KEY_FILE,
                     problem);
}

// As hexadecimal digits: where scripts can have a file read as settings, they find none in this one.
static std::string MakeSealKey()
{
    unsigned char bytes[SEAL_KEY_BYTES];
    if (getrandom(bytes, sizeof bytes, 0) != sizeof bytes)
        return "";
    std::string key;
    for (const unsigned char byte : bytes)
        key += Format("%02x", byte);
    DeleteFile(SEAL_KEY_FILE); // The new file would have the rights of the old one.
    const mode_t before = umask(S_IRWXG | S_IRWXO);
    const bool isStored = ReplaceFile(SEAL_KEY_FILE, key);
    umask(before);
    if (isStored)
        return key;
    ReportKey("written");
    return "";
}

// Empty when there is none.
static std::string ReadSealKey()
{
    const std::optional<std::string> key = ReadFile(SEAL_KEY_FILE);
    if (!key && FileExists(SEAL_KEY_FILE))
        ReportKey("read");
    return key && key->size() == 2 * SEAL_KEY_BYTES ? *key : "";
}

static std::string HashWith(std::string_view key, std::string_view contents)
{
    AVHMAC* const hash = key.empty() ? nullptr : av_hmac_alloc(AV_HMAC_SHA512);
    if (!hash)
        return "";
    std::string seal(SEAL_SIZE, '\0');
    const auto bytes = [](std::string_view text) { return reinterpret_cast<const std::uint8_t*>(text.data()); };
    av_hmac_calc(hash, bytes(contents), static_cast<unsigned>(contents.size()), bytes(key),
                 static_cast<unsigned>(key.size()), reinterpret_cast<std::uint8_t*>(seal.data()), SEAL_SIZE);
    av_hmac_free(hash);
    return seal;
}

std::string MakeSeal(std::string_view contents)
{
    std::string key = ReadSealKey();
    // One that is there and cannot be read is another user's.
    if (key.empty() && (!FileExists(SEAL_KEY_FILE) || ReadFile(SEAL_KEY_FILE)))
        key = MakeSealKey();
    return HashWith(key, contents);
}

bool IsSealOf(std::string_view contents, std::string_view seal)
{
    return !seal.empty() && seal == HashWith(ReadSealKey(), contents);
}
