#pragma once

#include "ships/subsystems/ShipSubsystem.h"

class PoweredSubsystemProperty;
class PowerSubsystem;

// A subsystem that draws power from its ship's power plant on every update, and can be switched off.
//
// It asks for normal power per second x percentage wanted x elapsed time. Subclasses scale their performance by what
// arrives. A subsystem that is off or disabled asks for nothing; without a power plant it receives nothing.
class PoweredSubsystem : public ShipSubsystem {
    RK_CLASS(PoweredSubsystem, ShipSubsystem, CT_POWERED_SUBSYSTEM, Creatable{}, OwnHandlersAlone{})

    // Which draw operation of the power plant the subsystem uses.
    enum class DrawMode : std::int32_t { CONDUITS, BATTERIES, RESERVE };

    static constexpr float MAX_PERCENTAGE = 1.25f; // what the crew and the AI ask for at most

    explicit PoweredSubsystem(std::int32_t id = 0, DrawMode mode = DrawMode::CONDUITS)
        : ShipSubsystem(id), drawMode(mode)
    {}

    PoweredSubsystemProperty* GetProperty() const;
    void SetParentShip(ShipClass* ship) override;
    void SetPowerSource(PowerSubsystem* plant); // Registers the subsystem as one of the plant's consumers.
    void Update(float dt) override;

    // -- On and off: changes send ET_SUBSYSTEM_STATE_CHANGED to the ship ----------------------------------------------
    bool IsOn() const { return isOn; }
    bool IsOperating() const { return isOn && !IsDisabled(); }
    virtual void TurnOn() { Switch(true); }
    virtual void TurnOff() { Switch(false); }
    void Turn(bool on) { on ? TurnOn() : TurnOff(); }

    // -- Demand -------------------------------------------------------------------------------------------------------
    virtual float GetNormalPowerWanted() const;                         // Per second; 0 while off or disabled.
    float GetPowerPercentageWanted() const { return percentageWanted; } // 1 is normal, more overpowers.
    void SetPowerPercentageWanted(float percentage);
    // For settings from the network: applies it only if `time` is newer than the last state. Returns true.
    virtual bool SetPowerPercentageWantedTimed(float percentage, float time);
    float GetPowerWanted() const { return powerWanted; } // The amount asked for in the last update.
    void SetPowerWanted(float amount);

    // -- Supply in the last update ------------------------------------------------------------------------------------
    float GetPowerReceived() const { return powerReceived; }
    float GetPowerPercentage() const { return powerPercentage; }             // Of what it asked for; 0 if nothing.
    float GetNormalPowerPercentage() const { return normalPowerPercentage; } // Of its normal need; 1 if it has none.

    // The share of the impulse engines' performance that this system takes. Only a tractor beam system has one.
    virtual float GetLoadFraction() const { return 0; }

    std::int32_t WriteNetState(RKFileStream& stream) override;
    std::int32_t ReadNetState(RKFileStream& stream) override;
    std::int32_t WriteNetStateTimed(RKFileStream& stream, bool receiverOwnsShip) override;
    std::int32_t ReadNetStateTimed(RKFileStream& stream, float time) override;

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

protected:
    void StateChangedHandler(RKEvent* event);

    bool isOn = true;
    bool notifyPeers = true; // False while an order from the network is carried out, so that it is not echoed.

private:
    void Switch(bool on);
    float DrawPower(float amount) const;

    float powerReceived = 0, powerWanted = 0;
    float percentageWanted = 1, powerPercentage = 1, normalPowerPercentage = 1;
    DrawMode drawMode;
};
