#pragma once

#include <cstdint>

class ObjectClass;

// How often a machine sends state updates over one connection. Slow connections and many players lower the rate.
struct UpdateRate {
    struct Connection {
        bool isHost = false, isDedicated = false;
        bool hostUsesModem = false, clientUsesModem = false;
        std::int32_t players = 0;
    };
    static UpdateRate For(const Connection& connection);

    // The seconds between two updates of an object that is so far from the receiver's ship.
    float GetGap(float distance) const;

    float interval = 0.1f; // seconds, for the nearest objects
    bool isNarrow = false; // the host uses a modem
    bool isBusy = false;   // this machine is such a host, and has more than one client
};

// The machine for which a state update is built.
struct NetPeer {
    static constexpr std::int32_t MAX_COUNT = 16;

    std::int32_t number = 0;             // the player's slot, below MAX_COUNT
    const ObjectClass* ship = nullptr;   // null while the player has none
    const ObjectClass* target = nullptr; // of that ship
    UpdateRate rate;
};
