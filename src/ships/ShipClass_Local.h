#pragma once

#include "framework/LocalMachine.h"
#include "ships/ShipClass.h"

// What the sources of ShipClass share about hits and damage.

inline constexpr float THINNEST_SHIELD = 0.1f; // Weapons pass a facing below this fraction of its strength.

// A client of a multiplayer game shows hits but changes nothing: the results come with the host's state messages.
inline bool DecidesDamage() { return !localMachine.IsMultiplayer() || localMachine.IsHost(); }

// A running light goes out with the part of the hull that carried it.
void HideIfCutAway(NiNode& light, const ShipClass& ship);

// Tests skip hidden scene nodes, but a hidden ship can still be hit and rammed.
class ShownForTest {
public:
    explicit ShownForTest(ShipClass& ship_) : ship(ship_), wasHidden(ship.IsHidden()) { ship.SetHidden(false); }
    ~ShownForTest() { ship.SetHidden(wasHidden); }
    ShownForTest(const ShownForTest&) = delete;
    ShownForTest& operator=(const ShownForTest&) = delete;

private:
    ShipClass& ship;
    const bool wasHidden;
};
