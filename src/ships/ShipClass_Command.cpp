// Orders to the ship as a whole: weapon groups, the alert level, and what happens when its AI is done.

#include "ships/ShipClass.h"
#include "framework/events/TypedEvents.h"
#include "ships/weapons/WeaponSystem.h"

namespace {

// One row serves both directions: GetWeaponSystemGroup goes from group to system,
// GetWeaponGroupForSystem tests the class type to go back.
struct WeaponGroupEntry {
    ShipClass::WeaponGroup group;
    Principal system;
    std::int32_t classType;
};
// The row order is also the order of the array from GetPrincipalWeaponSystems. That method's
// return type is fixed at four, so another row does not compile until it is changed too.
constexpr WeaponGroupEntry WEAPON_GROUPS[] = {
    {ShipClass::WG_PRIMARY, Principal::PHASERS, CT_PHASER_SYSTEM},
    {ShipClass::WG_SECONDARY, Principal::TORPEDOES, CT_TORPEDO_SYSTEM},
    {ShipClass::WG_TERTIARY, Principal::PULSE_WEAPONS, CT_PULSE_WEAPON_SYSTEM},
    {ShipClass::WG_TRACTOR, Principal::TRACTOR_BEAMS, CT_TRACTOR_BEAM_SYSTEM},
};

// Each system is on from this alert level upward.
struct AlertEntry {
    Principal system;
    ShipClass::AlertLevel onFrom;
};

} // namespace

// SetAlertLevel compares these levels with `<`, so the enumerators must rise from green to red.
constexpr AlertEntry ALERT_SYSTEMS[] = {
    {Principal::TRACTOR_BEAMS, ShipClass::GREEN_ALERT}, {Principal::IMPULSE_ENGINES, ShipClass::GREEN_ALERT},
    {Principal::WARP_ENGINE, ShipClass::GREEN_ALERT},   {Principal::SENSORS, ShipClass::GREEN_ALERT},
    {Principal::SHIELDS, ShipClass::YELLOW_ALERT},      {Principal::PHASERS, ShipClass::RED_ALERT},
    {Principal::TORPEDOES, ShipClass::RED_ALERT},       {Principal::PULSE_WEAPONS, ShipClass::RED_ALERT},
};

// -- Weapon systems ---------------------------------------------------------------------------------------------------

std::array<WeaponSystem*, 4> ShipClass::GetPrincipalWeaponSystems() const
{
    std::array<WeaponSystem*, std::size(WEAPON_GROUPS)> systems;
    std::ranges::transform(WEAPON_GROUPS, systems.begin(),
                           [this](const WeaponGroupEntry& entry) { return Get<WeaponSystem>(entry.system); });
    return systems;
}

WeaponSystem* ShipClass::GetWeaponSystemGroup(std::int32_t group) const
{
    // On a ship without phasers the pulse weapons act as the primary group, so WG_PRIMARY and
    // WG_TERTIARY both lead to them.
    if (group == WG_PRIMARY && !GetPhaserSystem<WeaponSystem>())
        group = WG_TERTIARY;
    // The group comes in as a plain integer. A value that no row has ends in null, as does a group
    // whose system is not fitted.
    const auto* const entry = std::ranges::find(WEAPON_GROUPS, group, &WeaponGroupEntry::group);
    return entry != std::end(WEAPON_GROUPS) ? Get<WeaponSystem>(entry->system) : nullptr;
}

ShipClass::WeaponGroup ShipClass::GetWeaponGroupForSystem(const WeaponSystem* system) const
{
    // Mirrors the fallback of GetWeaponSystemGroup: without phasers, a pulse weapon system reports
    // WG_PRIMARY. A null system matches no row and gives WG_INVALID.
    for (const WeaponGroupEntry& entry : WEAPON_GROUPS)
        if (system && system->IsTypeOf(entry.classType))
            return entry.group == WG_TERTIARY && !GetPhaserSystem<WeaponSystem>() ? WG_PRIMARY : entry.group;
    return WG_INVALID;
}

void ShipClass::StopFiringWeapons(const WeaponSystem* except)
{
    const ObjectInUse inUse(this); // A beam that stops deals its last damage, which runs scripts. They may add systems.
    // Goes by index and reads the size anew on each pass, because a system added meanwhile could
    // invalidate iterators.
    for (std::size_t i = 0; i < GetSubsystems().size(); ++i)
        if (auto* const system = Cast<WeaponSystem>(GetSubsystems()[i].get()); system && system != except)
            system->StopFiring();
}

void ShipClass::UpdateBeams(float dt)
{
    if (!GetPhaserSystem<WeaponSystem>() && !GetTractorBeamSystem<WeaponSystem>())
        return;
    const ObjectInUse inUse(this);
    // Done once for both beam systems, so it has to come before their updates, and the targets may
    // be forgotten only after the last of them.
    WeaponSystem::UpdateVisibleTargets(*this);
    for (const Principal beams : {Principal::PHASERS, Principal::TRACTOR_BEAMS})
        if (WeaponSystem* const system = Get<WeaponSystem>(beams))
            system->Update(dt);
    WeaponSystem::ForgetVisibleTargets();
}

// -- Alert level ------------------------------------------------------------------------------------------------------

void ShipClass::SetAlertLevel(std::int32_t level)
{
    // An invalid level changes nothing, and the cast at the end relies on this check.
    if (level < GREEN_ALERT || level > RED_ALERT)
        return;
    for (const AlertEntry& entry : ALERT_SYSTEMS) {
        auto* const system = Get<PoweredSubsystem>(entry.system);
        if (!system)
            continue;
        // On yellow alert, for example, the shields are turned on if they were off, while phasers,
        // torpedoes and pulse weapons are turned off. Going back to green turns the shields off as
        // well.
        if (level < entry.onFrom) {
            system->TurnOff();
        } else if (!system->IsOn()) { // What is on already keeps the engineer's setting.
            system->TurnOn();
            system->SetPowerPercentageWanted(1);
        }
    }
    alertLevel = static_cast<AlertLevel>(level);
}

void ShipClass::HandleChangeAlertLevel(RKEvent* event)
{
    if (const auto* const order = Cast<RKIntEvent>(event))
        SetAlertLevel(order->GetValue());
    CallNextHandler(event);
}

// -- AI ---------------------------------------------------------------------------------------------------------------

void ShipClass::SetNoAIState(RKEvent* event)
{
    // Each count lets one finished AI pass without stopping the ship, which then keeps its speed
    // and turn. Weapons and cloak are dealt with below in either case.
    if (aiDoneIgnoreCount > 0) {
        --aiDoneIgnoreCount;
    } else {
        SetSpeed(0, {}, Spin::WORLD_SPACE);
        SetTargetAngularVelocityDirect({});
    }
    // The player's ship keeps its tractor beams and its cloak when an AI ends. Any other ship
    // ceases all fire and decloaks.
    if (IsLocalPlayerShip()) {
        StopFiringWeapons(GetTractorBeamSystem<WeaponSystem>());
    } else {
        StopFiringWeapons();
        StopCloaking();
    }
    CallNextHandler(event);
}
