#pragma once

#include "network/ScriptHeld.h"

#include <array>
#include <cstdint>
#include <span>
#include <string_view>

// A stream cipher for datagrams, each enciphered on its own. It only obscures the game's traffic and is no protection
// against an attacker: all players have the same key.
class RKEncrypt : public ScriptHeld {
public:
    static constexpr NiRTTI ms_RTTI{"RKEncrypt"};
    const NiRTTI& GetRTTI() const override { return ms_RTTI; }

    static constexpr std::size_t KEY_LENGTH = 10;
    RKEncrypt();                              // with the key of the settings, which all players of a match must share
    explicit RKEncrypt(std::string_view key); // of ten characters

    virtual void Encrypt(std::span<std::uint8_t> bytes) const;
    virtual void Decrypt(std::span<std::uint8_t> bytes) const;

private:
    std::array<std::uint16_t, KEY_LENGTH / 2> words;
};
