/*
 * Fires bolts paid for from the weapon's charge, and recreates bolts that other machines have
 * fired. An aimed shot first works out a lead direction, while a dumb shot goes straight along the
 * property's forward direction. Both end in Shoot, which launches the bolt, takes the charge and
 * tells the other machines in multiplayer. A shot from the network uses the same launch steps, but
 * neither checks nor spends charge.
 */
#include "ships/weapons/PulseWeapon.h"

#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/LocalMachine.h"
#include "framework/ProgramConstants.h"
#include "framework/objects/Record.h"
#include "network/PeerMessage.h"
#include "ships/ShipClass.h"
#include "ships/properties/ProjectileModule.h"
#include "ships/properties/PulseWeaponProperty.h"
#include "ships/weapons/LaunchMessage.h"
#include "ships/weapons/ProjectileLaunch.h"

namespace {

struct BoltPower {
    float cost = 0; // Times the normal discharge rate.
    float damage = 0;
};

} // namespace

static BoltPower GetBoltPower(std::int32_t setting)
{
    // Weak bolts are poor value: setting 0 pays 0.5 for 0.2 of the damage, a ratio of 2.5, against
    // 2 at the other settings. Outside the table a shot costs nothing and its bolt does no damage.
    constexpr BoltPower bySetting[] = {{0.5f, 0.2f}, {1, 0.5f}, {2, 1}};
    return setting >= 0 && setting < std::ssize(bySetting) ? bySetting[setting] : BoltPower{};
}

PulseWeaponProperty* PulseWeapon::GetProperty() const { return GetPropertyAs<PulseWeaponProperty>(); }
float PulseWeapon::GetCooldownTime() const { return ReadProperty(&PulseWeaponProperty::cooldownTime); }
const char* PulseWeapon::GetModuleName() const { return GetProperty() ? GetProperty()->moduleName.Get() : nullptr; }
float PulseWeapon::GetPowerScaled() const { return GetBoltPower(GetPowerSetting()).cost * GetNormalDischargeRate(); }
float PulseWeapon::GetDamageScale() const { return GetBoltPower(GetPowerSetting()).damage; }

void PulseWeapon::SetProperty(SubsystemProperty* newProperty)
{
    // Asking the module for its speed and sound runs scripts, so the ship is kept in use.
    const ObjectInUse shipInUse(GetOwningObject());
    // Must come first, since GetModuleName reads the name from the new property.
    EnergyWeapon::SetProperty(newProperty);
    launchSpeed = ProjectileModule{GetModuleName()}.GetLaunchSpeed();
    const std::optional<std::string> sound = ProjectileModule{GetModuleName()}.GetLaunchSound();
    launchSound = sound ? sound->c_str() : nullptr;
}

void PulseWeapon::Update(float dt)
{
    if (const std::optional<float> power = GetChargingPower())
        UpdateCharge(dt, *power);
    EnergyWeapon::Update(dt);
}

// -- Aiming -----------------------------------------------------------------------------------------------------------

bool PulseWeapon::CanFire() const
{
    // Beginning a burst takes the minimum firing charge, but going on takes only the cost of a
    // bolt. With a minimum of 3 and a cost of 1, the first bolt waits for 3 and later ones may
    // follow down to 1.
    const float charge = GetChargeLevel();
    return charge >= GetPowerScaled() && (IsFiring() || charge >= GetMinFiringCharge()) &&
           gameClock.gameTime >= lastFireTime + GetCooldownTime() && IsFitToFire();
}

RKPoint3 PulseWeapon::CalculateRoughDirection() const
{
    return GetProperty() ? ToWorldDirection(GetProperty()->GetRoughDirection()) : NiPoint3();
}

bool PulseWeapon::IsInArc(const NiPoint3& worldPoint) const
{
    return GetProperty() && GetProperty()->Contains(GetSightLine(worldPoint));
}

std::optional<NiPoint3> PulseWeapon::CanHitTarget(const NiPoint3& worldPoint) const
{
    const PhysicsObjectClass* const mover = GetMovingTarget();
    return mover ? CanHit(*mover, worldPoint) : std::nullopt;
}

// Works in the ship's frame of motion. At distance 100, with a launch speed of 20 and the ship
// closing at 5, the bolt closes at 25 and needs 4 seconds. A target drifting sideways at 3 is then
// led by 12. The flight time is that to the present point and is not refined for the predicted
// one.
std::optional<NiPoint3> PulseWeapon::CanHit(const PhysicsObjectClass& mover, const NiPoint3& worldPoint) const
{
    constexpr float horizon = 30; // seconds

    if (!GetParentShip())
        return std::nullopt;
    const NiPoint3 muzzle = GetMuzzleLocation(), shipVelocity = GetParentShip()->GetVelocity();
    NiPoint3 sight = worldPoint - muzzle;
    const float distance = sight.Unitize();
    const float closingSpeed = (shipVelocity - mover.GetVelocity()).Dot(sight) + launchSpeed;
    // The bolt would never catch up, or there is no direction to fire in.
    if (closingSpeed <= 0 || distance <= 0)
        return std::nullopt;

    // The bolt inherits the ship's velocity, so the aim point moves against it.
    const float flightTime = distance / closingSpeed;
    const NiPoint3 aim = PhysicsObjectClass::PredictPosition(worldPoint, mover.GetVelocity() - shipVelocity,
                                                             mover.GetAcceleration(), flightTime);
    // With the closing speed of 25, aim points beyond 750 are refused. The lifetime is asked last
    // because that runs a script, which the cheaper tests often spare.
    if ((aim - muzzle).Length() > horizon * closingSpeed || !IsInArc(aim) ||
        ProjectileModule{GetModuleName()}.GetLifetime() < flightTime)
        return std::nullopt;
    return (aim - muzzle).Unitized();
}

// -- Firing -----------------------------------------------------------------------------------------------------------

bool PulseWeapon::Fire(float, bool withSounds)
{
    // A weapon that is merely not ready keeps its firing flag, so the burst can go on. Only a
    // missing aim point ends it.
    if (!CanFire())
        return false;
    const std::optional<NiPoint3> aimPoint = GetAimPoint();
    if (!aimPoint) {
        StopFiring();
        return false;
    }
    const ObjectInUse shipInUse(GetOwningObject());
    const std::optional<NiPoint3> direction = CanHitTarget(*aimPoint);
    return direction && Shoot(*direction, GetTarget(), withSounds);
}

bool PulseWeapon::FireDumb(float, bool withSounds)
{
    const ObjectInUse shipInUse(GetOwningObject());
    return CanFire() && GetProperty() && Shoot(ToWorldDirection(GetProperty()->forward), {}, withSounds);
}

// Call it once for each launch that holds a projectile. The damage is scaled from its present
// value, so a second call at setting 1 would leave a quarter instead of half. The direction must
// have unit length for the speed to be right.
void PulseWeapon::PrepareBolt(ProjectileLaunch& launch, const NiPoint3& direction) const
{
    const NiPoint3 velocity = direction * launch->GetLaunchSpeed();
    launch->SetVelocity(GetParentShip() ? velocity + GetParentShip()->GetVelocity() : velocity);
    launch->SetDamage(launch->GetDamage() * GetDamageScale());
}

bool PulseWeapon::Shoot(const NiPoint3& direction, TargetEntry aim, bool withSound)
{
    ProjectileLaunch launch(*this, GetModuleName(), failedModule);
    if (!launch)
        return false;
    PrepareBolt(launch, direction);
    Torpedo* const bolt = launch.Release();
    if (!bolt)
        return false;
    bolt->SetTarget(aim.object.GetID());
    bolt->SetTargetOffset(aim.offset);
    if (withSound)
        GetParentShip()->PlaySound(launchSound.Get(), GetSoundPriority(0.5f));

    // Paid only after the bolt has entered the set, so a failed launch costs neither charge nor
    // cooldown.
    SetChargeLevel(GetChargeLevel() - GetPowerScaled());
    lastFireTime = gameClock.gameTime;
    SetFiring(true);
    PostToShip(ET_WEAPON_FIRED, aim.object);
    if (localMachine.IsMultiplayer()) {
        // The player must be set before the message is built, because the message takes it from
        // the bolt.
        bolt->SetPlayerID(GetParentShip()->GetNetPlayerID());
        SendFireMessage(*bolt, withSound, direction);
    }
    return true;
}

// -- Other machines ---------------------------------------------------------------------------------------------------

void PulseWeapon::SendFireMessage(const Torpedo& bolt, bool withSound, const NiPoint3& direction) const
{
    // Only the direction is sent, not the velocity or damage. The receiver works these out in
    // PrepareBolt from its own ship and power setting.
    LaunchMessage message;
    message.opcode = CREATE_PULSE_MESSAGE;
    message.weaponID = GetObjID();
    message.playerID = static_cast<std::int8_t>(bolt.GetPlayerID());
    message.withSound = withSound;
    message.direction = direction;
    message.targetID = bolt.GetTargetID();
    PeerMessage::Send(message.Write());
}

Torpedo* PulseWeapon::FireFromNetwork(const LaunchMessage& message)
{
    ShipClass* const ship = GetParentShip();
    const ObjectInUse shipInUse(ship);
    ProjectileLaunch launch(*this, GetModuleName(), failedModule);
    // A launch that holds a projectile has found a ship, so the pointer is not tested again below.
    if (!launch)
        return nullptr;
    PrepareBolt(launch, message.direction);
    if (message.withSound)
        ship->PlaySound(launchSound.Get());
    return launch.ReleaseAsCopy(message);
}

void PulseWeapon::Fields(Record& record)
{
    EnergyWeapon::Fields(record);
    record.Values(lastFireTime, launchSpeed);
    record.TextOrNull(launchSound);
    // The flag passes through the record in both directions, but is applied only on loading.
    const bool isInBurst = record.Flag(IsFiring()); // A burst goes on below the charge that is needed to begin one.
    if (record.IsLoading())
        SetFiring(isInBurst);
}
