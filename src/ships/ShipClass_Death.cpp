// The end of a ship: the explosion, and what is left of its subsystems.

#include "ships/ShipClass.h"
#include "app/campaign/Game.h"
#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/events/RKEventManager.h"
#include "script/PyEmbed.h"
#include "ships/ObjectExplodingEvent.h"
#include "ships/ShipClass_Local.h"
#include "ships/subsystems/PowerSubsystem.h"
#include "ships/subsystems/ShieldClass.h"
#include "ships/weapons/Torpedo.h"
#include "ships/weapons/WeaponSystem.h"

// A player's ID in a multiplayer game, otherwise a ship's object ID. 0 if nobody is credited.
static std::int32_t GetKillerID(RKObject* attacker)
{
    const bool isMultiplayer = localMachine.IsMultiplayer();
    if (isMultiplayer ? !localMachine.IsHost() : !Game::GetCurrentPlayer())
        return 0;
    if (const auto* const torpedo = Cast<Torpedo>(attacker))
        return torpedo->GetPlayerID();
    const auto* const weapon = Cast<Weapon>(attacker);
    const ShipClass* const ship = weapon ? weapon->GetParentShip() : Cast<ShipClass>(attacker);
    if (!ship)
        return 0;
    return isMultiplayer ? ship->GetNetPlayerID() : ship->GetObjID();
}

// The ship counts as dying only once the script has set its lifetime. Until then `isExploding` keeps the last hits of
// beams, and the script itself, from killing it again.
void ShipClass::Explode(RKObject* attacker)
{
    if (isExploding || IsDeadOrDying())
        return;
    const ObjectInUse inUse(this);
    const std::int32_t killerID = GetKillerID(attacker);
    isExploding = true;

    RemoveShieldGlow();
    SetTargetObject(nullptr);
    StopFiringWeapons();
    for (const auto& subsystem : GetSubsystems())
        if (subsystem->IsTypeOf(CT_WEAPON_SYSTEM))
            subsystem->SetCondition(0);
    RunDeathScript();

    auto* const event = NewEvent<ObjectExplodingEvent>(ET_OBJECT_EXPLODING, nullptr, this);
    event->SetLifetime(GetLifeTime());
    event->SetFiringPlayerID(killerID);
    g_kEventManager.AddEvent(event);
    isExploding = false;
}

// It runs on every machine of a match, so this is where each one uncloaks the ship.
bool ShipClass::RunDeathScript()
{
    StopCloaking();
    const std::string path = deathScript.value_or("Effects.ObjectExploding");
    const std::size_t dot = path.rfind('.');
    return PyEmbed_CallFunction(path.substr(0, dot), dot == path.npos ? "" : path.substr(dot + 1), this);
}

// The wreck takes over the ship's scene node, with all that hangs on it.
void ShipClass::Destroyed(RKEvent* event)
{
    RemoveBlinkingLights();
    StopCloaking(); // a script may have ended her life without an explosion
    if (PowerSubsystem* const plant = GetPowerSubsystem()) {
        plant->SetCondition(0);
        plant->SetMainBatteryPower(0);
        plant->SetBackupBatteryPower(0);
        plant->SetAvailablePower(0);
    }
    if (ShieldClass* const shields = GetShields()) {
        shields->SetCondition(0);
        for (std::int32_t facing = 0; facing < ShieldClass::NUM_SHIELDS; ++facing)
            shields->SetCurShields(facing, 0);
    }
    CallNextHandler(event);
}
