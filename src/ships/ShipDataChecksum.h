#pragma once

#include <cstdint>

class ShipClass;

// A checksum over the tuning values of a ship's principal subsystems, as they are in memory. In a multiplayer game each
// client sends it for its own ship, and the host boots a player whose value differs from that of the host's copy. So a
// script that changes a property must do so on all machines alike.
std::uint32_t ComputeShipDataChecksum(const ShipClass& ship);

// The 16 bits that are sent.
inline std::uint16_t FoldShipDataChecksum(std::uint32_t checksum)
{
    return static_cast<std::uint16_t>(checksum ^ checksum >> 16);
}
