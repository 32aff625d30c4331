/*
 * Runs a power plant with a main and a backup battery, each of which feeds the consumers through a
 * conduit with a budget per period. When more than a second has passed, `Update` charges the
 * batteries with the plant's output and opens new budgets from what they hold. `DeductPower`
 * spends budgets and stored power together, while the two steal methods go straight to the
 * batteries. In multiplayer only the host charges and drains batteries; the other machines take
 * over the levels that they receive, but count down budgets of their own.
 */
#include "ships/subsystems/PowerSubsystem.h"

#include "framework/GameClock.h"
#include "framework/LocalMachine.h"
#include "framework/objects/Record.h"
#include "ships/ShipClass.h"
#include "ships/properties/PowerProperty.h"
#include "ships/subsystems/PoweredSubsystem.h"

#include <algorithm>
#include <cmath>

static bool OwnsBatteries() { return !localMachine.IsMultiplayer() || localMachine.IsHost(); }

// Starts one second back, so that the first update after the clock has moved closes a period.
PowerSubsystem::PowerSubsystem(std::int32_t id) : ShipSubsystem(id), periodStart(gameClock.gameTime - 1) {}

PowerProperty* PowerSubsystem::GetProperty() const { return GetPropertyAs<PowerProperty>(); }

float PowerSubsystem::GetPowerOutput() const
{
    return ReadProperty(&PowerProperty::powerOutput) * GetConditionPercentage();
}
float PowerSubsystem::GetMainBatteryLimit() const { return ReadProperty(&PowerProperty::mainBatteryLimit); }
float PowerSubsystem::GetBackupBatteryLimit() const { return ReadProperty(&PowerProperty::backupBatteryLimit); }
float PowerSubsystem::GetMaxMainConduitCapacity() const { return ReadProperty(&PowerProperty::mainConduitCapacity); }
float PowerSubsystem::GetBackupConduitCapacity() const { return ReadProperty(&PowerProperty::backupConduitCapacity); }

// -- Batteries --------------------------------------------------------------------------------------------------------

float PowerSubsystem::Battery::Charge(float amount, float limit)
{
    // A negative amount can only empty the battery. With 30 stored, -50 becomes -30, and the
    // caller passes the other -20 on to the next battery.
    amount = std::max(amount, -power);
    const float room = limit - power;
    power = amount < room ? power + amount : limit;
    // Returns what was taken up: at 80 of 100, an amount of 50 fills the battery and gives 20.
    return std::min(amount, room);
}

// A conduit budget can outlast its battery, which `StealPower` may have emptied since the period began.
void PowerSubsystem::Battery::Drain(float amount)
{
    if (OwnsBatteries())
        power = std::max(power - amount, 0.0f);
}

// A plant whose condition is below 0 has a negative capacity, which must not drain its consumers.
void PowerSubsystem::Battery::OpenConduit(float capacity) { conduitBudget = std::max(std::min(power, capacity), 0.0f); }

void PowerSubsystem::Battery::Sample(float limit)
{
    // Without a limit there is nothing to divide by, so the bare level is used.
    percentage = limit > 0 ? power / limit : power;
    watcher.CheckValue();
}

void PowerSubsystem::AddPower(float amount)
{
    if (!OwnsBatteries() || !std::isfinite(amount))
        return;
    const float toMain = main.Charge(amount, GetMainBatteryLimit());
    // The backup battery gets what the main one had no room for. What neither can hold is lost and
    // does not count as available.
    availablePower += toMain + backup.Charge(amount - toMain, GetBackupBatteryLimit());
}

// -- Periods ----------------------------------------------------------------------------------------------------------

void PowerSubsystem::SetParentShip(ShipClass* ship)
{
    ShipSubsystem::SetParentShip(ship);
    // The batteries start full, and must be filled before the period opens, since a budget is
    // never larger than the stored power.
    main.power = GetMainBatteryLimit();
    backup.power = GetBackupBatteryLimit();
    OpenPeriod(1); // Consumers may be updated before the plant is.
}

void PowerSubsystem::OpenPeriod(float seconds)
{
    powerDispensed = 0;
    main.OpenConduit(GetMainConduitCapacity() * seconds);
    backup.OpenConduit(GetBackupConduitCapacity() * seconds);
    availablePower = main.conduitBudget + backup.conduitBudget;
}

void PowerSubsystem::Update(float dt)
{
    ShipSubsystem::Update(dt);

    const float now = gameClock.gameTime;
    // If the clock has been set back, the period starts again from now instead of waiting until
    // the old time is reached.
    periodStart = std::min(periodStart, now);
    if (const float elapsed = now - periodStart; elapsed > 1) {
        // Only whole seconds are settled. After 2.3 seconds, the plant delivers output for 2, the
        // budgets cover 2, and the remaining 0.3 counts towards the next period.
        const float seconds = std::floor(elapsed);
        // A disabled plant adds nothing, but the period still opens, so consumers can go on living
        // off the batteries. Charging comes first so that the new power counts towards the
        // budgets.
        if (!IsDisabled())
            AddPower(GetPowerOutput() * seconds);
        OpenPeriod(seconds);
        periodStart = now - (elapsed - seconds);
    }
    main.Sample(GetMainBatteryLimit());
    backup.Sample(GetBackupBatteryLimit());
}

// -- Draws ------------------------------------------------------------------------------------------------------------

// What a draw of `amount` yields when there was only `found`.
float PowerSubsystem::GetYield(float found, float amount) const
{
    if (!localMachine.IsMultiplayer())
        return found;
    const ShipClass* ship = GetParentShip();
    // This machine controls its own player's ship and, if it is the host, the ships without a
    // player. For other ships a shortage is ignored, and the draw counts as met in full.
    const bool isControlledHere =
        ship && (ship->IsLocalPlayerShip() || (localMachine.IsHost() && !ship->IsPlayerShip()));
    return isControlledHere ? found : amount;
}

float PowerSubsystem::DeductPower(float amount)
{
    if (!std::isfinite(amount))
        return 0;
    // To draw 50 with a main budget of 30 and a backup budget of 25 yields 50 and leaves 0 and 5.
    // With a backup budget of 10, the rest of 20 cannot be met: the draw yields 30, and the backup
    // battery keeps its power.
    const float fromMain = std::min(amount, main.conduitBudget), rest = amount - fromMain;
    // The budget shrinks on every machine, whereas `Drain` changes the stored power only where the
    // batteries are owned.
    main.conduitBudget -= fromMain;
    main.Drain(fromMain);

    // The backup conduit delivers all of the rest or nothing, and a draw that it cannot meet uses up its budget.
    const bool isMet = rest <= 0 || rest <= backup.conduitBudget;
    backup.conduitBudget = isMet ? backup.conduitBudget - rest : 0;
    if (isMet)
        backup.Drain(rest);
    if (OwnsBatteries())
        powerDispensed += isMet ? amount : fromMain;
    return isMet ? amount : GetYield(fromMain, amount);
}

float PowerSubsystem::StealPower(float amount)
{
    if (!std::isfinite(amount))
        return 0;
    // Read before the drains, which change both levels. Conduit budgets neither limit this draw
    // nor shrink by it. With 20 and 5 stored, stealing 40 empties both batteries and finds 25.
    const float stored = main.power + backup.power, fromMain = std::min(amount, main.power);
    main.Drain(fromMain);
    backup.Drain(amount - fromMain);
    return amount <= stored ? amount : GetYield(stored, amount);
}

float PowerSubsystem::StealPowerFromReserve(float amount)
{
    if (!std::isfinite(amount))
        return 0;
    const float stored = backup.power;
    backup.Drain(amount);
    return amount <= stored ? amount : GetYield(stored, amount);
}

// -- Consumers --------------------------------------------------------------------------------------------------------

std::int32_t PowerSubsystem::AddPoweredSubsystem(PoweredSubsystem* consumer)
{
    // Null is not added, but the count is returned all the same. A consumer added twice is listed
    // twice, and removal takes out one entry at a time.
    if (consumer)
        consumers.emplace_back(consumer);
    return static_cast<std::int32_t>(consumers.size());
}

std::int32_t PowerSubsystem::RemovePoweredSubsystem(const PoweredSubsystem* consumer)
{
    const auto found = std::ranges::find(consumers, consumer, &ObjRef<PoweredSubsystem>::Get);
    // The result 0 also occurs when the last consumer has been removed.
    if (found == consumers.end())
        return 0;
    consumers.erase(found);
    return static_cast<std::int32_t>(consumers.size());
}

float PowerSubsystem::GetPowerWanted(float factor) const
{
    float sum = 0;
    for (const PoweredSubsystem* consumer : consumers)
        sum += consumer ? consumer->GetPowerWanted() : 0;
    return sum * factor;
}

// -- Network state ----------------------------------------------------------------------------------------------------

void PowerSubsystem::WriteLevels(RKFileStream& stream) const
{
    WriteFraction(stream, main.power, GetMainBatteryLimit());
    WriteFraction(stream, backup.power, GetBackupBatteryLimit());
}

void PowerSubsystem::ReadLevels(RKFileStream& stream, bool apply)
{
    // Both levels are read even if they will not be applied, so that the stream stands at the
    // right place for what follows.
    const float mainLevel = ReadFraction(stream);
    const float backupLevel = ReadFraction(stream);
    if (!apply || stream.GetError())
        return;
    main.power = GetMainBatteryLimit() * mainLevel;
    backup.power = GetBackupBatteryLimit() * backupLevel;
}

// The host announces every ship with full batteries. The real levels follow in the timed records.
std::int32_t PowerSubsystem::WriteNetState(RKFileStream& stream)
{
    ShipSubsystem::WriteNetState(stream);
    if (localMachine.IsHost()) {
        WriteFraction(stream, 1, 1);
        WriteFraction(stream, 1, 1);
    } else {
        WriteLevels(stream);
    }
    return stream.GetPos();
}

std::int32_t PowerSubsystem::ReadNetState(RKFileStream& stream)
{
    ShipSubsystem::ReadNetState(stream);
    ReadLevels(stream, true);
    return stream.GetPos();
}

std::int32_t PowerSubsystem::WriteNetStateTimed(RKFileStream& stream, bool receiverOwnsShip)
{
    ShipSubsystem::WriteNetStateTimed(stream, receiverOwnsShip);
    WriteLevels(stream);
    return stream.GetPos();
}

std::int32_t PowerSubsystem::ReadNetStateTimed(RKFileStream& stream, float time)
{
    // Compared before the base class reads the record, as that may change `lastNetTime`.
    const bool isNewer = time > lastNetTime;
    ShipSubsystem::ReadNetStateTimed(stream, time);
    ReadLevels(stream, isNewer);
    return stream.GetPos();
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void PowerSubsystem::Fields(Record& record)
{
    ShipSubsystem::Fields(record);
    // The order of these calls is the layout of the saved data, so loading and saving must share
    // it.
    record.Values(availablePower, main.conduitBudget, backup.conduitBudget, main.power, backup.power);
    ConsumerFields(record);
    record.Values(powerDispensed, periodStart);
    for (Battery* battery : {&main, &backup}) {
        battery->watcher.Fields(record);
        record.Values(battery->percentage);
    }
}

// The IDs of the living consumers, ended by 0.
void PowerSubsystem::ConsumerFields(Record& record)
{
    // Loading only stores the IDs; the references are resolved later. The list has no count, so
    // reading goes on until the closing 0.
    if (record.IsLoading()) {
        consumers.clear();
        while (const std::int32_t id = record.GetStream().ReadID())
            consumers.emplace_back().SetStoredID(id);
        return;
    }
    for (ObjRef<PoweredSubsystem>& consumer : consumers)
        if (!consumer.IsGone() && !consumer.IsNone())
            record.NeededRef(consumer);
    if (record.IsSaving())
        record.GetStream().WriteID(0);
}
