/*
 * Loads, aims and launches the torpedoes of one tube. A slot's timer is either idle or counts up
 * toward a reload, which takes one of the parent system's unloaded torpedoes. `Fire` checks
 * readiness and aim, `FireDumb` only readiness, and both go through `Shoot`, which launches, then
 * updates the clocks and counts of tube and system and tells the other machines. Those fly their
 * own copy through `FireFromNetwork`. The ready counts of tube and system must change together.
 */
#include "ships/weapons/TorpedoTube.h"

#include "app/campaign/Game.h"
#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/LocalMachine.h"
#include "framework/ProgramConstants.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/Record.h"
#include "network/PeerMessage.h"
#include "network/RKNetwork.h"
#include "ships/ShipClass.h"
#include "ships/properties/FiringArc.h"
#include "ships/properties/TorpedoTubeProperty.h"
#include "ships/weapons/LaunchMessage.h"
#include "ships/weapons/ProjectileLaunch.h"
#include "ships/weapons/TorpedoSystem.h"

#include <algorithm>

constexpr std::uint8_t SKEWED_HOMING_DELAY = 2; // seconds

// -- Property and system ----------------------------------------------------------------------------------------------

TorpedoTubeProperty* TorpedoTube::GetProperty() const { return GetPropertyAs<TorpedoTubeProperty>(); }
RKPoint3 TorpedoTube::GetDirection() const { return ReadProperty(&TorpedoTubeProperty::direction); }
RKPoint3 TorpedoTube::GetRight() const { return ReadProperty(&TorpedoTubeProperty::right); }
float TorpedoTube::GetImmediateDelay() const { return ReadProperty(&TorpedoTubeProperty::immediateDelay); }
float TorpedoTube::GetReloadDelay() const { return ReadProperty(&TorpedoTubeProperty::reloadDelay); }
std::int32_t TorpedoTube::GetMaxReady() const { return ReadProperty(&TorpedoTubeProperty::maxReady); }

void TorpedoTube::SetProperty(SubsystemProperty* newProperty)
{
    Weapon::SetProperty(newProperty);
    // There is one timer per slot, idle until `EmptySlot` or `UnloadAll` starts it. A null
    // property leaves the timers as they were.
    if (GetProperty())
        reloadTimers.assign(static_cast<std::size_t>(std::clamp(GetMaxReady(), 0, MOST_SLOTS)), IDLE);
}

TorpedoSystem* TorpedoTube::GetTorpedoSystem() const { return Cast<TorpedoSystem>(GetParentSubsystem()); }

void TorpedoTube::SetParentSubsystem(ShipSubsystem* parent)
{
    Weapon::SetParentSubsystem(parent);
    // This resets the whole system to type 0 and loads it at once, not just this tube. Without
    // ammo types it does nothing.
    if (TorpedoSystem* const system = GetTorpedoSystem())
        system->SetAmmoType(0, false);
}

const char* TorpedoTube::GetAmmoModule() const
{
    const TorpedoAmmoType* const ammo = GetTorpedoSystem() ? GetTorpedoSystem()->GetCurrentAmmoType() : nullptr;
    return ammo ? ammo->GetTorpedoScript() : nullptr;
}

// -- Loading ----------------------------------------------------------------------------------------------------------

void TorpedoTube::SetNumReady(std::int32_t number) { numReady = std::clamp(number, -MOST_SLOTS, MOST_SLOTS); }

// A slot that finds the magazine empty keeps counting, and so loads as soon as there is a torpedo.
void TorpedoTube::Update(float dt)
{
    Weapon::Update(dt);
    const TorpedoSystem* const system = GetTorpedoSystem();
    if (!system || numReady >= GetMaxReady())
        return;
    for (float& timer : reloadTimers) {
        if (timer < 0)
            continue;
        // Power scales the time: at a factor of 0.5 a 20 second reload takes about 40 seconds, and
        // at 0 the timers stand still.
        timer += dt * system->GetNormalPowerPercentage();
        if (timer > GetReloadDelay())
            ReloadTorpedo();
    }
}

void TorpedoTube::ReloadTorpedo()
{
    TorpedoSystem* const system = GetTorpedoSystem();
    if (!system || numReady >= GetMaxReady() || !system->HasUnloadedTorpedo())
        return;
    IncNumReady();
    system->IncNumReady();
    // The slot that has waited longest is filled, which need not be the one `Update` is looking
    // at: of timers at 31 and 45 the second goes idle. An empty list has no largest element, hence
    // the check.
    if (!reloadTimers.empty())
        *std::ranges::max_element(reloadTimers) = IDLE;
    g_kEventManager.AddEvent(NewEvent<RKIntEvent>(ET_TORPEDO_RELOAD, nullptr, this));
}

void TorpedoTube::EmptySlot()
{
    // The magazine's count is left alone: an unloaded torpedo goes back to it, and for a launched
    // one `Shoot` has already taken it off.
    DecNumReady();
    if (const auto idle = std::ranges::find(reloadTimers, IDLE); idle != reloadTimers.end())
        *idle = 0;
    if (TorpedoSystem* const system = GetTorpedoSystem())
        system->DecNumReady();
}

void TorpedoTube::UnloadTorpedo()
{
    if (numReady <= 0)
        return;
    EmptySlot();
    g_kEventManager.AddEvent(NewEvent<RKIntEvent>(ET_TORPEDO_FIRED, nullptr, this));
}

void TorpedoTube::ReloadAll()
{
    // After `UnloadAll` the timers are 0, and each call fills one slot. With three slots and two
    // torpedoes the third stays at 0 and keeps waiting.
    for (std::size_t slot = 0; slot < reloadTimers.size(); ++slot)
        ReloadTorpedo();
}

void TorpedoTube::UnloadAll()
{
    while (numReady > 0)
        UnloadTorpedo();
    // Slots already counting start over as well, so the next type takes a full reload.
    std::ranges::fill(reloadTimers, 0.0f);
}

// -- Aiming -----------------------------------------------------------------------------------------------------------

bool TorpedoTube::CanFire() const
{
    const TorpedoSystem* const system = GetTorpedoSystem();
    return numReady > 0 && system && !IsBlockedByLastLaunch(*system) &&
           gameClock.gameTime - lastFireTime >= GetImmediateDelay() && IsFitToFire();
}

// A launch blocks the system's tubes for half a second, except for the skewed ones of the group that fired.
bool TorpedoTube::IsBlockedByLastLaunch(const TorpedoSystem& system) const
{
    constexpr float spacing = 0.5f; // seconds

    if (gameClock.gameTime - system.GetLastFireTime() >= spacing)
        return false;
    // After a launch at 10.0 by group 1, a skewed tube of group 1 is not blocked at 10.2, while
    // other tubes wait until 10.5. If neither the last launch nor the current mode names a group,
    // skewed tubes are not blocked.
    const std::int32_t lastGroup = system.GetLastGroupFired();
    const bool firesInGroups = lastGroup != -1 || system.GetGroupFireMode() != WeaponGroups::ALL;
    return !skewFire || (firesInGroups && !IsMemberOfGroup(lastGroup));
}

bool TorpedoTube::IsInArc(const NiPoint3& worldPoint) const
{
    constexpr AngleRange arc{-0.5235984f, 0.5235984f};

    // Right cross forward is up: (1, 0, 0) and (0, 1, 0) give (0, 0, 1). Both angles get the same
    // range, about 30 degrees to either side.
    const NiPoint3 sight = GetSightLine(worldPoint), forward = GetDirection(), right = GetRight();
    return FiringArc::IsWithin(sight.Dot(forward), sight.Dot(right), sight.Dot(right.Cross(forward)), arc, arc);
}

bool TorpedoTube::CanHit(const NiPoint3& worldPoint) const
{
    const ShipClass* const ship = GetParentShip();
    const TorpedoAmmoType* const ammo = GetTorpedoSystem() ? GetTorpedoSystem()->GetCurrentAmmoType() : nullptr;
    if (!ship || !ammo)
        return false;
    const PhysicsObjectClass* const mover = GetMovingTarget();
    const NiPoint3 drift = mover ? ship->GetVelocity() - mover->GetVelocity() : ship->GetVelocity();
    return drift.Length() + ammo->GetLaunchSpeed() >= 0 && IsInArc(worldPoint);
}

// -- Firing -----------------------------------------------------------------------------------------------------------

bool TorpedoTube::Fire(float, bool withSounds)
{
    if (!CanFire())
        return false;
    const std::optional<NiPoint3> aimPoint = GetAimPoint();
    if (aimPoint && CanHit(*aimPoint))
        return Shoot(GetTarget(), withSounds);
    // Only a tube that was ready but could not aim at its target reports this. One still waiting
    // has returned above, and one without a target fails quietly.
    if (GetTargetID() != 0)
        g_kEventManager.AddEvent(NewEvent(ET_CANT_FIRE, GetTorpedoSystem(), GetParentShip()));
    return false;
}

bool TorpedoTube::FireDumb(float, bool withSounds) { return CanFire() && Shoot({}, withSounds); }

bool TorpedoTube::Shoot(TargetEntry aim, bool withSound)
{
    const ObjectInUse shipInUse(GetOwningObject());
    Torpedo* const torpedo = LaunchTorpedo(withSound);
    // A failed launch leaves before the clocks and counts change, so it costs no torpedo.
    if (!torpedo)
        return false;
    torpedo->SetTarget(aim.object.GetID());
    torpedo->SetTargetOffset(aim.offset);

    lastFireTime = gameClock.gameTime;
    if (TorpedoSystem* const system = GetTorpedoSystem()) {
        system->SetLastFireTime(lastFireTime);
        // Together with `EmptySlot` this keeps the number left to load right: 10 in the magazine
        // with 2 ready become 9 with 1, and 8 remain unloaded.
        system->DecNumAvailableTorps();
    }
    EmptySlot();
    g_kEventManager.AddEvent(NewEvent<RKIntEvent>(ET_TORPEDO_FIRED, torpedo, this));
    PostToShip(ET_WEAPON_FIRED, aim.object);
    if (localMachine.IsMultiplayer())
        SendFireMessage(*torpedo, withSound);
    return true;
}

NiPoint3 TorpedoTube::GetLaunchVelocity(float speed, bool skewed) const
{
    constexpr float skew = 0.033f; // Of the right vector.

    // For unit vectors at right angles the skew turns the aim by about 1.9 degrees. The ship's
    // velocity is added because the launch speed is relative to the ship.
    const NiPoint3 aim = GetDirection() + GetRight() * (skewed ? skew : 0);
    return GetParentShip() ? GetParentShip()->GetVelocity() + ToWorldDirection(aim) * speed : NiPoint3();
}

Torpedo* TorpedoTube::LaunchTorpedo(bool withSound)
{
    ShipClass* const ship = GetParentShip();
    ProjectileLaunch launch(*this, GetAmmoModule(), failedModule, skewFire ? SKEWED_HOMING_DELAY : 0);
    if (!launch)
        return nullptr;
    launch->SetVelocity(GetLaunchVelocity(launch->GetLaunchSpeed(), skewFire));

    // In a single-player game only the local player's damage is scaled: 200 points at a multiplier
    // of 1.5 become 300.
    if (!localMachine.IsMultiplayer()) {
        launch->SetPlayerID(ship->GetObjID());
        if (ship->IsLocalPlayerShip())
            launch->SetDamage(launch->GetDamage() * Game::GetDifficultyMultipliers().offensive);
    } else if (const RKNetwork* const network = RKNetwork::GetCurrent(); network && ship->IsLocalPlayerShip()) {
        launch->SetPlayerID(network->GetLocalID());
    }
    if (const std::optional<std::string> sound = withSound ? launch->GetLaunchSound() : std::nullopt)
        ship->PlaySound(sound->c_str(), GetSoundPriority(0.6f));
    return launch.Release();
}

// -- Other machines ---------------------------------------------------------------------------------------------------

void TorpedoTube::SendFireMessage(const Torpedo& torpedo, bool withSound) const
{
    // The direction is sent without a speed, which the receiver works out itself. The target is
    // read from the torpedo, so it must be set before this call.
    const LaunchMessage message{.opcode = CREATE_TORP_MESSAGE,
                                .weaponID = GetObjID(),
                                .playerID = static_cast<std::int8_t>(torpedo.GetPlayerID()),
                                .withSound = withSound,
                                .isSkewed = skewFire,
                                .direction = torpedo.GetVelocity().Unitized(),
                                .targetID = torpedo.GetTargetID(),
                                .targetOffset = torpedo.GetTargetOffset()};
    PeerMessage::Send(message.Write());
}

Torpedo* TorpedoTube::FireFromNetwork(const LaunchMessage& message)
{
    // There is no `CanFire` here, as the sender has already fired, and this method itself changes
    // neither clocks nor counts.
    ShipClass* const ship = GetParentShip();
    const ObjectInUse shipInUse(ship);
    // The message tells only how it left the tube. When it begins to home follows the tube as it is set on this
    // machine.
    ProjectileLaunch launch(*this, GetAmmoModule(), failedModule, skewFire ? SKEWED_HOMING_DELAY : 0);
    if (!launch)
        return nullptr;
    // The direction already contains the skew and the ship's motion, so the local launch velocity
    // gives only the length: a ship at 5 firing straight ahead at 20 gives 25.
    launch->SetVelocity(message.direction * GetLaunchVelocity(launch->GetLaunchSpeed(), message.isSkewed).Length());
    if (const std::optional<std::string> sound = message.withSound ? launch->GetLaunchSound() : std::nullopt)
        ship->PlaySound(sound->c_str());
    return launch.ReleaseAsCopy(message);
}

void TorpedoTube::Fields(Record& record)
{
    Weapon::Fields(record);
    record.Values(numReady, lastFireTime, skewFire);
    record.List(reloadTimers, [&record](float& timer) { record.Values(timer); }, sizeof(float));
    // A count read from a record passes through the same limits as one set in play.
    SetNumReady(numReady);
}
