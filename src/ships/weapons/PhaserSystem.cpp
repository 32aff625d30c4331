/*
 * Holds the power level of the phaser system and passes it on to the banks. A level arrives by a
 * direct call, an event or the network stream, and each way ends in AdoptPowerLevel. Only the
 * direct call posts an event, so handling one does not raise another.
 */
#include "ships/weapons/PhaserSystem.h"

#include "framework/objects/Record.h"
#include "ships/weapons/PhaserBank.h"

static bool IsPhaserPowerLevel(std::int32_t level)
{
    return level >= PhaserSystem::PP_LOW && level <= PhaserSystem::PP_HIGH;
}

PhaserSystem::BeamRates PhaserSystem::GetBeamRates() const
{
    // Indexed by power level, so the rows must follow the enum. Low deals half the damage of the
    // others for 0.35 of their discharge.
    constexpr BeamRates byLevel[] = {{0.25f, 0.35f}, {0.5f, 1}, {0.5f, 1}};
    return IsPhaserPowerLevel(powerLevel) ? byLevel[powerLevel] : BeamRates{};
}

void PhaserSystem::SetPowerLevel(std::int32_t level)
{
    g_kEventManager.AddEvent(NewEvent<RKCharEvent>(ET_SET_PHASER_LEVEL, nullptr, this, static_cast<char>(level)));
    AdoptPowerLevel(level);
}

void PhaserSystem::AdoptPowerLevel(std::int32_t level)
{
    // A level out of range is kept too, which makes GetBeamRates return zeros, while the banks
    // stay at their last valid setting.
    powerLevel = level;
    if (!IsPhaserPowerLevel(level))
        return;
    for (const auto& child : GetChildSubsystems())
        if (auto* const bank = Cast<PhaserBank>(child.get()))
            bank->SetPowerSetting(level);
}

void PhaserSystem::SetPhaserLevelHandler(RKEvent* event)
{
    // The cast to a signed byte brings a negative level back even where char is unsigned: -1 may
    // travel as 255 and is -1 again here.
    if (const auto* const level = Cast<RKCharEvent>(event))
        AdoptPowerLevel(static_cast<std::int8_t>(level->GetValue()));
    CallNextHandler(event);
}

std::int32_t PhaserSystem::WriteNetState(RKFileStream& stream)
{
    WeaponSystem::WriteNetState(stream);
    stream.WriteChar(static_cast<std::int8_t>(powerLevel));
    return stream.GetPos();
}

std::int32_t PhaserSystem::ReadNetState(RKFileStream& stream)
{
    WeaponSystem::ReadNetState(stream);
    // A failed read leaves the present level in force.
    if (const std::int32_t level = stream.ReadChar(); !stream.GetError())
        AdoptPowerLevel(level);
    return stream.GetPos();
}

void PhaserSystem::Fields(Record& record)
{
    WeaponSystem::Fields(record);
    record.Values(powerLevel);
}

ClassHandlers PhaserSystem::Handlers()
{
    using Self = PhaserSystem;
    return {
        On<&Self::StartFiringHandler>(ET_START_FIRING, "PhaserSystem::StartFiringHandler"),
        On<&Self::StopFiringHandler>(ET_STOP_FIRING, "PhaserSystem::StopFiringHandler"),
        On<&Self::StopFiringAtTargetHandler>(ET_STOP_FIRING_AT_TARGET, "PhaserSystem::StopFiringAtTargetHandler"),
        On<&Self::SetPhaserLevelHandler>(ET_SET_PHASER_LEVEL, "PhaserSystem::SetPhaserLevelHandler"),
    };
}
