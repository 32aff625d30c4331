/*
 * Turns a power setting into a draw on the ship's plant and keeps what came back as two ratios for
 * subclasses to scale their work by. An update computes the demand, DrawPower passes it to one of
 * three plant operations, and the result stays in the fields until the next update. Switching
 * posts events rather than calling the ship. The percentage wanted can also arrive over the
 * network, where lastNetTime keeps an old state from overriding a newer one.
 */
#include "ships/subsystems/PoweredSubsystem.h"

#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/events/RKEventManager.h"
#include "framework/math/ToInt.h"
#include "framework/objects/Record.h"
#include "ships/ShipClass.h"
#include "ships/properties/PoweredSubsystemProperty.h"
#include "ships/subsystems/PowerSubsystem.h"

#include <algorithm>
#include <cmath>

PoweredSubsystemProperty* PoweredSubsystem::GetProperty() const { return GetPropertyAs<PoweredSubsystemProperty>(); }

void PoweredSubsystem::SetParentShip(ShipClass* ship)
{
    ShipSubsystem::SetParentShip(ship);
    // An amount for a whole second, since no time has elapsed yet. The next update replaces it
    // with one scaled by dt.
    powerWanted = GetNormalPowerWanted() * percentageWanted;
}

void PoweredSubsystem::SetPowerSource(PowerSubsystem* plant)
{
    // Registering does not choose the source of power: DrawPower asks the parent ship for its
    // plant on each draw.
    if (plant)
        plant->AddPoweredSubsystem(this);
}

// -- Power ------------------------------------------------------------------------------------------------------------

void PoweredSubsystem::Update(float dt)
{
    ShipSubsystem::Update(dt);
    // With 100 per second, dt 0.1 and 1.25 wanted, normal is 10 and powerWanted 12.5. If 10
    // arrives, powerPercentage is 0.8 and normalPowerPercentage 1.
    const float normal = GetNormalPowerWanted() * dt;
    powerWanted = percentageWanted * normal;
    powerReceived = DrawPower(powerWanted);
    powerPercentage = powerWanted > 0 ? powerReceived / powerWanted : 0;
    normalPowerPercentage = normal > 0 ? powerReceived / normal : 1;
}

float PoweredSubsystem::DrawPower(float amount) const
{
    const ShipClass* ship = GetParentShip();
    PowerSubsystem* plant = ship ? ship->GetPowerSubsystem() : nullptr;
    if (!plant)
        return 0;
    switch (drawMode) {
    case DrawMode::CONDUITS: return plant->DeductPower(amount);
    case DrawMode::BATTERIES: return plant->StealPower(amount);
    default: return plant->StealPowerFromReserve(amount);
    }
}

float PoweredSubsystem::GetNormalPowerWanted() const
{
    return IsOperating() ? ReadProperty(&PoweredSubsystemProperty::normalPowerPerSecond) : 0;
}

void PoweredSubsystem::SetPowerPercentageWanted(float percentage)
{
    // NaN or infinity would spread into powerWanted and the ratios, so the old setting stays.
    if (!std::isfinite(percentage))
        return;
    // Rescales the current demand to match before the next update: 10 at 1.0 becomes 12.5 at 1.25.
    // It needs the old percentage, so the assignment comes last. From 0 there is no ratio, and the
    // demand waits for the update.
    if (percentageWanted != 0)
        SetPowerWanted(powerWanted * percentage / percentageWanted);
    percentageWanted = percentage;
}

bool PoweredSubsystem::SetPowerPercentageWantedTimed(float percentage, float time)
{
    if (time > lastNetTime) {
        lastNetTime = time;
        SetPowerPercentageWanted(percentage);
    }
    return true;
}

void PoweredSubsystem::SetPowerWanted(float amount)
{
    if (std::isfinite(amount))
        powerWanted = amount;
}

// -- On and off -------------------------------------------------------------------------------------------------------

void PoweredSubsystem::Switch(bool on)
{
    if (isOn == on)
        return;
    isOn = on;
    g_kEventManager.AddEvent(NewEvent<RKBoolEvent>(ET_SUBSYSTEM_STATE_CHANGED, this, GetParentShip(), on));
    if (notifyPeers && localMachine.IsMultiplayer())
        g_kEventManager.AddEvent(NewEvent<RKBoolEvent>(ET_SUBSYSTEM_STATE_CHANGED_NOTIFY, nullptr, this, on));
}

void PoweredSubsystem::StateChangedHandler(RKEvent* event)
{
    if (const auto* state = Cast<RKBoolEvent>(event)) {
        // Switch reads the flag while Turn is still running, so it must be down before the call
        // and up again after it. Turn goes through the virtual TurnOn and TurnOff, so overrides
        // take part.
        notifyPeers = false;
        Turn(state->GetValue());
        notifyPeers = true;
    }
    CallNextHandler(event);
}

ClassHandlers PoweredSubsystem::Handlers()
{
    return {
        On<&PoweredSubsystem::StateChangedHandler>(ET_SUBSYSTEM_STATE_CHANGED, "PoweredSubsystem::StateChangedHandler"),
    };
}

// -- Network state and saved games ------------------------------------------------------------------------------------

// The percentage wanted travels in hundredths, in a signed byte.
static std::int8_t ToHundredths(float percentage)
{
    // MAX_PERCENTAGE gives 125, which fits. Limiting to 127 on both sides lets WriteNetState flip
    // the sign without overflow.
    return static_cast<std::int8_t>(std::clamp(ToInt(percentage * 100), -127, 127));
}

static float FromHundredths(int hundredths) { return static_cast<float>(hundredths) / 100; }

// The sign tells on from off.
std::int32_t PoweredSubsystem::WriteNetState(RKFileStream& stream)
{
    ShipSubsystem::WriteNetState(stream);
    // At 0.8 this sends 80 when on and -80 when off, so the setting survives being switched off.
    stream.WriteChar(ToHundredths(isOn ? percentageWanted : -percentageWanted));
    return stream.GetPos();
}

std::int32_t PoweredSubsystem::ReadNetState(RKFileStream& stream)
{
    ShipSubsystem::ReadNetState(stream);
    const int hundredths = stream.ReadChar();
    if (!stream.GetError()) {
        // Set directly, not through Switch, so taking over a state posts no events.
        isOn = hundredths > 0;
        percentageWanted = FromHundredths(std::abs(hundredths));
    }
    return stream.GetPos();
}

// A player decides the power settings of his own ship, so they are not sent back to him.
std::int32_t PoweredSubsystem::WriteNetStateTimed(RKFileStream& stream, bool receiverOwnsShip)
{
    ShipSubsystem::WriteNetStateTimed(stream, receiverOwnsShip);
    // Tells the reader whether a percentage byte follows.
    stream.WriteBool(!receiverOwnsShip);
    if (!receiverOwnsShip)
        stream.WriteChar(ToHundredths(percentageWanted));
    return stream.GetPos();
}

std::int32_t PoweredSubsystem::ReadNetStateTimed(RKFileStream& stream, float time)
{
    // Compared before the base class reads its part, against lastNetTime as it stood when this
    // state arrived.
    const bool isNewer = time > lastNetTime;
    ShipSubsystem::ReadNetStateTimed(stream, time);
    if (stream.ReadBool()) {
        // Read even from an outdated state, or whatever follows in the stream would be misread.
        const int hundredths = stream.ReadChar();
        if (isNewer && !stream.GetError())
            SetPowerPercentageWanted(FromHundredths(hundredths));
    }
    return stream.GetPos();
}

void PoweredSubsystem::Fields(Record& record)
{
    ShipSubsystem::Fields(record);
    record.Values(powerReceived, powerWanted, percentageWanted, powerPercentage, normalPowerPercentage, isOn, drawMode);
}
