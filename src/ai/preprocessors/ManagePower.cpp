/*
 * Shares out the ship's power in timed steps and lets the contained AI run regardless. A step
 * describes the managed consumers and the plant's supply to PowerShares, then writes the resulting
 * percentages back to the same consumers.
 */
#include "ai/preprocessors/ManagePower.h"

#include "ai/preprocessors/PowerShares.h"
#include "framework/objects/Record.h"
#include "ships/ShipClass.h"
#include "ships/subsystems/PowerSubsystem.h"
#include "ships/subsystems/PoweredSubsystem.h"

constexpr float POWER_STEP_INTERVAL = 3; // seconds of game time

static bool IsManaged(const PoweredSubsystem* consumer)
{
    return consumer && !consumer->IsTypeOf(CT_CLOAKING_SUBSYSTEM);
}

static float GetPowerWeight(const PoweredSubsystem& consumer)
{
    if (consumer.IsTypeOf(CT_SENSOR_SUBSYSTEM))
        return 0.25f;
    return consumer.IsTypeOf(CT_WARP_ENGINE_SUBSYSTEM) ? 0.05f : 1;
}

void ManagePower::ReadSettings(const ScriptRef& instance)
{
    PyEmbed_GetBoolAttr(instance.Get(), "bConservePower", conservePower);
}

ManagePower::PreprocessStatus ManagePower::Preprocess(double)
{
    // Between steps nothing is written, so a percentage set elsewhere holds until the next step.
    if (!BeginStep())
        return lastStatus;
    const ShipClass* const ship = GetShip();
    if (!ship)
        return PS_DONE;
    if (const PowerSubsystem* const plant = ship->GetPowerSubsystem()) {
        // Only a ship with a power plant gets the three-second wait.
        nextUpdateTime = gameClock.gameTime + POWER_STEP_INTERVAL;
        DistributePower(*plant);
    }
    return PS_NORMAL;
}

void ManagePower::DistributePower(const PowerSubsystem& plant) const
{
    static std::vector<PowerShares::Consumer> shares; // keeps its memory between calls
    // The vector is shared by all nodes, so entries of another ship must go first.
    shares.clear();
    for (const PoweredSubsystem* consumer : plant.GetConsumers())
        if (IsManaged(consumer))
            shares.push_back({GetPowerWeight(*consumer), consumer->GetNormalPowerWanted()});

    const PowerShares::Supply supply{
        .output = plant.GetPowerOutput(),
        .mainBattery = plant.GetMainBatteryPower(),
        .mainBatteryLimit = plant.GetMainBatteryLimit(),
        .mainConduit = plant.GetMainConduitCapacity(),
        .backupBattery = plant.GetBackupBatteryPower(),
        .backupConduit = plant.GetBackupConduitCapacity(),
    };
    PowerShares::Allocate(PowerShares::ComputeBudget(supply, conservePower), shares);

    // A share does not know its consumer, so this loop must use the same order and filter as the
    // one above. With a sensor, a cloak and an engine there are two shares, and the engine takes
    // the second; without the filter the cloak would take it.
    auto share = shares.begin();
    for (PoweredSubsystem* consumer : plant.GetConsumers())
        if (IsManaged(consumer))
            consumer->SetPowerPercentageWanted(share++->percentage);
}

void ManagePower::Fields(Record& record)
{
    PreprocessingAI::Fields(record);
    record.Values(conservePower);
}
