/*
 * Runs the charge of a phaser bank, decides whether it may fire, and saves and loads its state.
 * Update first changes the charge according to the state of the beam, then lets the base class
 * derive the percentage from the new level. A beam that uses up its charge is ended from within
 * UpdateCharge.
 */
#include "ships/weapons/PhaserBank.h"

#include "effects/weapons/PhaserGraphic.h"
#include "framework/LocalMachine.h"
#include "framework/objects/Record.h"
#include "ships/ShipClass.h"
#include "ships/properties/PhaserProperty.h"
#include "ships/weapons/PhaserSystem.h"

#include <algorithm>

PhaserBank::PhaserBank(std::int32_t id)
    : EnergyWeapon(id), beam(*this, ET_PHASER_STARTED_HITTING, ET_PHASER_STOPPED_HITTING)
{}

PhaserBank::~PhaserBank()
{
    // The parent node holds a reference of its own, so merely dropping this pointer would leave
    // the beam in the scene.
    if (graphic && graphic->GetParent())
        graphic->GetParent()->DetachChild(graphic);
}

PhaserProperty* PhaserBank::GetProperty() const { return GetPropertyAs<PhaserProperty>(); }

void PhaserBank::SetProperty(SubsystemProperty* newProperty)
{
    EnergyWeapon::SetProperty(newProperty);
    beam.SetDamageRadiusFactor(GetDamageRadiusFactor());
    ComputeArcPosition();
}

void PhaserBank::SetPowerSetting(std::int32_t setting)
{
    EnergyWeapon::SetPowerSetting(setting);
    beam.SetDamageRadiusFactor(GetDamageRadiusFactor() * (setting == EW_LOW ? 0.5f : 1));
}

// -- Charge -----------------------------------------------------------------------------------------------------------

void PhaserBank::Update(float dt)
{
    const ObjectInUse shipInUse(GetOwningObject());
    // While the system is disabled there is no value, and the charge neither rises nor drains.
    if (const std::optional<float> power = GetChargingPower())
        UpdateCharge(dt, *power);
    EnergyWeapon::Update(dt);
}

void PhaserBank::UpdateCharge(float dt, float powerFraction)
{
    // The copy of another machine's ship must not run dry while the original still fires.
    constexpr float remoteRechargeBonus = 1.25f;

    if (!IsFiring()) {
        const bool isRemote = localMachine.IsMultiplayer() && !IsOnLocalPlayerShip();
        // At a power of 0.8 the bank of a remote ship recharges as if at 1.0.
        EnergyWeapon::UpdateCharge(dt, powerFraction * (isRemote ? remoteRechargeBonus : 1));
    } else if (beamState == BeamState::EXTENDING || beamState == BeamState::HITTING) {
        // A beam that is still charging drains nothing. The clamp makes the comparison with 0
        // below exact: a charge of 0.1 with 0.2 to drain gives 0, not -0.1.
        SetChargeLevel(std::max(GetChargeLevel() - dt * GetDischargeRate(), 0.0f));
        if (GetChargeLevel() == 0)
            StopFiring();
    }
}

float PhaserBank::GetDischargeRate() const
{
    const auto* const system = Cast<PhaserSystem>(GetParentSubsystem());
    return system ? system->GetBeamRates().discharge : 0;
}

float PhaserBank::CalculateDamage(float seconds, float distance) const
{
    const auto* const system = Cast<PhaserSystem>(GetParentSubsystem());
    return system ? GetStrengthAt(distance) * system->GetBeamRates().damageFactor * seconds : 0;
}

bool PhaserBank::CanFire() const
{
    // With a minimum of 3, a bank at 2 may go on firing but not begin.
    const bool isCharged = IsFiring() ? GetChargeLevel() > 0 : GetChargeLevel() >= GetMinFiringCharge();
    return isCharged && IsFitToFire();
}

void PhaserBank::Fields(Record& record)
{
    EnergyWeapon::Fields(record);
    beam.LineFields(record);
    record.Values(beamState);
    beam.ContactField(record);
    record.Values(hitPoint, hitNormal, hitTime, arcPosition, hitFacing, phaseStartTime);
    if (!record.IsLoading())
        return;
    // A loaded number can lie outside the enumeration.
    if (beamState < BeamState::OFF || beamState > BeamState::HITTING)
        record.Fail();
    // The firing flag is set from the loaded state, so that the two agree.
    SetFiring(beamState != BeamState::OFF);
}
