#pragma once

#include "ships/subsystems/ShipSubsystem.h"

#include <array>

// The subsystems of which a ship has one main instance, in the order of its saved record.
enum class Principal {
    POWER,
    HULL,
    SHIELDS,
    TORPEDOES,
    PHASERS,
    PULSE_WEAPONS,
    SENSORS,
    IMPULSE_ENGINES,
    WARP_ENGINE,
    TRACTOR_BEAMS,
    REPAIR,
    CLOAK,
    COUNT,
};

// A ship's subsystems. The table owns the top-level ones, knows the principal ones, and updates them on their cadence.
class ShipSubsystemTable {
public:
    const ShipSubsystem::List& GetTopLevel() const { return topLevel; } // In the order of `Add`. No entry is null.

    // Takes ownership, unless the subsystem has an owner already. Weapons and beam systems are not scheduled here:
    // weapon systems update their weapons, and the set updates the beam systems.
    void Add(ShipSubsystem* subsystem);
    // Makes a top-level subsystem a child of `parent`. If it was scheduled, it stays so.
    void MoveUnder(ShipSubsystem& subsystem, ShipSubsystem& parent);

    // T is the class of that principal subsystem, or a base of it.
    template <class T = ShipSubsystem> T* GetPrincipal(Principal which) const
    {
        return static_cast<T*>(principals[static_cast<std::size_t>(which)].Get());
    }
    // Makes it the principal subsystem of its class, replacing an earlier one. No effect for classes that have none.
    void MakePrincipal(ShipSubsystem& subsystem);

    // One frame of `dt` seconds. `ship` owns this table: a hit runs scripts, which may delete it meanwhile.
    void Update(float dt, const ObjRef<ShipClass>& ship);

    void Fields(Record& record);

private:
    void TopLevelFields(Record& record);
    void UpdateListFields(Record& record);

    ShipSubsystem::List topLevel;
    std::vector<ObjRef<ShipSubsystem>> updateList;
    std::array<ObjRef<ShipSubsystem>, static_cast<std::size_t>(Principal::COUNT)> principals;
};
