#include "ships/ShipClass.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/math/ClampLength.h"
#include "framework/math/RKGeomUtils.h"
#include "ships/subsystems/ImpulseEngineSubsystem.h"
#include "sound/RKSoundManager.h"
#include "world/collision/ProximityManager.h"
#include "world/sets/SetClass.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

constexpr float WARP_SPEED = 75;        // units a second
constexpr float CLEARANCE = 50;         // How close to any hull the warp may take the ship.
constexpr float ON_COURSE = 0.9659258f; // The cosine of 15 degrees.
constexpr const char* WARP_SOUND = "InSystemWarp";

static bool IsObstacle(const ObjectClass& object)
{
    constexpr std::int32_t immaterial[] = {CT_GRID, CT_PLACEMENT, CT_PROXIMITY_CHECK, CT_NEBULA};
    return std::ranges::none_of(immaterial, [&object](std::int32_t type) { return object.IsTypeOf(type); });
}

// How far the ship can fly toward the goal before it comes too close to something. Nothing if it is too close already.
static std::optional<NiPoint3> StopBeforeObstacles(const ShipClass& ship, NiPoint3 goal)
{
    const SetClass* set = ship.GetContainingSet();
    const ProximityManager* proximity = set ? set->GetProximityManager() : nullptr;
    if (!proximity)
        return goal;

    static std::vector<ObjectClass*> nearby; // Static to keep its memory.
    const NiPoint3 start = ship.GetWorldLocation();
    proximity->GetLineIntersectObjects(start, goal, CLEARANCE, nearby);
    for (const ObjectClass* object : nearby) {
        if (object == &ship || !IsObstacle(*object))
            continue;
        const NiPoint3 center = object->GetWorldLocation();
        const float keepOut = object->GetRadius() + CLEARANCE;
        if ((center - start).Length() <= keepOut)
            return {};
        NiPoint3 entry, exit;
        if (RKGeomUtils::LineSphereIntersection(start, goal - start, center, keepOut, entry, exit) &&
            (goal - entry).Length() > 1)
            goal = entry;
    }
    return goal;
}

// Where the warp will end. Nothing if the ship has arrived or cannot warp.
static std::optional<NiPoint3> FindGoal(const ShipClass& ship, const ObjectClass* destination, float distance)
{
    // The current maximum would be the wrong test: a single update without power would end the warp.
    const ImpulseEngineSubsystem* engines = ship.GetImpulseEngineSubsystem();
    if (!destination || !engines || !(engines->GetMaxAccel() > 0))
        return {};
    NiPoint3 direction = destination->GetWorldLocation() - ship.GetWorldLocation();
    const float range = direction.Unitize(), standOff = destination->GetRadius() + distance;
    if (range <= CLEARANCE || range <= standOff)
        return {};
    return StopBeforeObstacles(ship, ship.GetWorldLocation() + direction * (range - standOff));
}

bool ShipClass::InSystemWarp(ObjectClass* destination, float distance)
{
    if (!std::isfinite(distance))
        return false;
    const std::optional<NiPoint3> goal = FindGoal(*this, destination, distance);
    if (!goal) {
        StopInSystemWarp();
        return false;
    }

    if (!inSystemWarp.isActive) {
        g_kEventManager.AddEvent(NewEvent<RKBoolEvent>(ET_IN_SYSTEM_WARP, this, this, true));
        StartInSystemWarpSound();
    }
    inSystemWarp = {true, destination, distance};

    TurnTowardLocation(*goal);
    const NiPoint3 course = (*goal - GetWorldLocation()).Unitized();
    if (GetWorldForward().Dot(course) >= ON_COURSE) {
        SetVelocity(course * WARP_SPEED);
    } else {
        StopInSystemWarp();
        SetImpulse(1, RKPoint3::GetModelForward(), Spin::MODEL_SPACE);
    }
    return true;
}

// A destination that has died or left the set ends the warp.
void ShipClass::ContinueInSystemWarp()
{
    ObjectClass* destination = inSystemWarp.destination;
    const bool isHere = destination && destination->GetContainingSet() == GetContainingSet();
    InSystemWarp(isHere ? destination : nullptr, inSystemWarp.distance);
}

void ShipClass::StopInSystemWarp()
{
    if (!inSystemWarp.isActive)
        return;
    inSystemWarp = {};
    const ImpulseEngineSubsystem* engines = GetImpulseEngineSubsystem();
    SetVelocity(ClampLength(GetVelocity(), engines ? engines->GetCurMaxSpeed() : 0));
    SetImpulse(0, RKPoint3::GetModelForward(), Spin::MODEL_SPACE);
    g_kEventManager.AddEvent(NewEvent<RKBoolEvent>(ET_IN_SYSTEM_WARP, this, this, false));
    StopInSystemWarpSound();
}

void ShipClass::StartInSystemWarpSound()
{
    RKSound* sound = IsLocalPlayerShip() ? g_kSoundManager.GetSoundToPlay(WARP_SOUND) : nullptr;
    if (!sound)
        return;
    ownsWarpSound = true;
    if (g_kSoundManager.GetPlayingSoundByName(WARP_SOUND))
        return;
    sound->SetLooping(true);
    sound->Play();
}

// The ship need not be the player's any more: he may have died or changed ships during the warp.
void ShipClass::StopInSystemWarpSound()
{
    if (!std::exchange(ownsWarpSound, false))
        return;
    if (RKSound* playing = g_kSoundManager.GetPlayingSoundByName(WARP_SOUND))
        playing->Stop();
}
