#pragma once

#include "engine/math/NiPoint3.h"
#include "framework/streams/StreamPacking.h"

#include <optional>

class RKFileStream;

// The motion of an object in world space, as machines exchange it. The speed is along `forward` and may be negative.
struct NetMotion {
    // A longer position or velocity, or one that is not finite, is refused: distances could not be computed.
    static constexpr float LONGEST_VECTOR = 1e15f;

    NiPoint3 position, forward, up;
    float speed = 0;
};

// The fixed part of a SHIP_UPDATE_MESSAGE. These messages are not guaranteed and carry only the sections that have
// changed; once a second they carry all. Ships append CONDITIONS and POWER themselves.
struct StateUpdate {
    enum Section : std::uint8_t {
        POSITION = 0x01,
        DELTA = 0x02, // from the last POSITION, not from the last DELTA
        FORWARD = 0x04,
        UP = 0x08,
        SPEED = 0x10,
        CONDITIONS = 0x20,
        CLOAK = 0x40,
        POWER = 0x80,
    };
    // Only ships have a checksum and a cloak, and other objects pack their speed in hundreds.
    enum class Form { OBJECT, SHIP };

    bool Has(Section section) const { return sections & section; }
    void Add(Section section) { sections |= section; }

    // What follows the opcode. `Read` fails if that is cut short or nonsense.
    void Write(RKFileStream& stream, Form form) const;
    bool Read(RKFileStream& stream, Form form);

    std::int32_t objectID = 0;
    float time = 0; // on the sender's game clock, so compare it only with that sender's earlier ones
    std::uint8_t sections = 0;
    NiPoint3 position = {};
    std::optional<std::uint16_t> checksum = std::nullopt; // travels with POSITION
    PackedDirection deltaDirection = {}, forward = {}, up = {};
    std::uint16_t deltaLength = 0;
    float speed = 0;
    bool isCloakOn = false;
};
