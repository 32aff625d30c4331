#pragma once

#include "engine/math/NiPoint3.h"

#include <cstdint>
#include <memory>
#include <optional>

class RKMessage;
class Torpedo;

// CREATE_TORP_MESSAGE and CREATE_PULSE_MESSAGE: a tube or pulse weapon has fired, and every other machine of the
// multiplayer game makes its own copy of the projectile. The receiver must check that the sender may fire the weapon.
struct LaunchMessage {
    std::uint8_t opcode = 0;
    std::int32_t weaponID = 0;
    std::int8_t playerID = 0;
    bool withSound = false;
    bool isSkewed = false; // Torpedoes only.
    NiPoint3 direction;
    std::int32_t targetID = 0; // 0 for none. Only ships are sent.
    NiPoint3 targetOffset;     // Torpedoes only.

    std::unique_ptr<RKMessage> Write() const;
    // Nothing if it is cut short or of another kind.
    static std::optional<LaunchMessage> Read(const RKMessage& message);

    // Launches the copy. It spends no ammunition or charge and posts no event. Null if the weapon cannot launch it.
    Torpedo* Apply() const;
};
