#pragma once

#include "ships/subsystems/ShipSubsystem.h"

class PoweredSubsystem;
class PowerProperty;

// The power plant. Once a second it adds its output to a main and a backup battery, and opens a new period in which the
// consumers may draw one second's capacity through the conduit of each battery.
//
// Periods start on the plant's own updates, so one of them occasionally lasts 1.32 s. Give the conduits a third more
// capacity than all consumers need, or everything cuts out for a moment.
//
// In a multiplayer game only the host changes the batteries; a client's draws use up the conduit budgets only. A draw
// falls short only on the machine that controls the ship. Elsewhere it always yields the full amount.
class PowerSubsystem : public ShipSubsystem {
    RK_CLASS(PowerSubsystem, ShipSubsystem, CT_POWER_SUBSYSTEM, Creatable{}, OwnHandlersAlone{})

    explicit PowerSubsystem(std::int32_t id = 0);

    PowerProperty* GetProperty() const;
    void SetParentShip(ShipClass* ship) override; // Also fills the batteries and opens the first period.
    void Update(float dt) override;

    // -- Ratings. Output and capacities are per second; damage lowers the output and the main conduit -----------------
    float GetPowerOutput() const;
    float GetMainBatteryLimit() const;
    float GetBackupBatteryLimit() const;
    float GetMaxMainConduitCapacity() const;
    float GetMainConduitCapacity() const { return GetMaxMainConduitCapacity() * GetConditionPercentage(); }
    float GetBackupConduitCapacity() const;

    // -- Batteries ----------------------------------------------------------------------------------------------------
    float GetMainBatteryPower() const { return main.power; }
    void SetMainBatteryPower(float power) { main.power = power; }
    float GetBackupBatteryPower() const { return backup.power; }
    void SetBackupBatteryPower(float power) { backup.power = power; }
    FloatRangeWatcher& GetMainBatteryWatcher() { return main.watcher; } // Both watch the percentage.
    FloatRangeWatcher& GetBackupBatteryWatcher() { return backup.watcher; }
    void AddPower(float amount); // Fills the main battery first. What fits in neither is lost.

    // -- Draws. Each returns the amount delivered ---------------------------------------------------------------------
    float DeductPower(float amount);           // Through the main conduit, then the backup conduit.
    float StealPower(float amount);            // Straight from the main battery, then the backup battery.
    float StealPowerFromReserve(float amount); // Straight from the backup battery.
    float GetAvailablePower() const { return availablePower; } // What the conduits could deliver when the period began.
    void SetAvailablePower(float power) { availablePower = power; }
    float GetPowerDispensed() const { return powerDispensed; } // Through the conduits, in this period.

    // -- Consumers ----------------------------------------------------------------------------------------------------
    std::int32_t AddPoweredSubsystem(PoweredSubsystem* consumer);          // Returns the new count.
    std::int32_t RemovePoweredSubsystem(const PoweredSubsystem* consumer); // The same; 0 if it was not registered.
    const std::vector<ObjRef<PoweredSubsystem>>& GetConsumers() const { return consumers; } // Dead ones read as null.
    float GetPowerWanted(float factor) const; // The sum of what all consumers last asked for, times the factor.

    std::int32_t WriteNetState(RKFileStream& stream) override;
    std::int32_t ReadNetState(RKFileStream& stream) override;
    std::int32_t WriteNetStateTimed(RKFileStream& stream, bool receiverOwnsShip) override;
    std::int32_t ReadNetStateTimed(RKFileStream& stream, float time) override;

    void Fields(Record& record) override;

private:
    struct Battery {
        float power = 0;
        float conduitBudget = 0; // What may still be drawn through its conduit in this period.
        float percentage = 0;    // As of the last update.
        FloatRangeWatcher watcher{&percentage};

        float Charge(float amount, float limit); // Returns what it took.
        void Drain(float amount);
        void OpenConduit(float capacity);
        void Sample(float limit);
    };

    void OpenPeriod(float seconds);
    float GetYield(float found, float amount) const;
    void WriteLevels(RKFileStream& stream) const;
    void ReadLevels(RKFileStream& stream, bool apply);
    void ConsumerFields(Record& record);

    Battery main, backup;
    float availablePower = 0, powerDispensed = 0;
    float periodStart; // seconds of game time
    std::vector<ObjRef<PoweredSubsystem>> consumers;
};
