/*
 * Takes the helm from the contained AI while a collision threatens. Each step collects nearby
 * solid objects, lets EscapeCourse judge them, and remembers those in the way as sightings. If any
 * sighting is left, the ship turns to the computed direction and the contained AI is skipped;
 * otherwise the engines get their old power back and the contained AI runs.
 */
#include "ai/preprocessors/AvoidObstacles.h"

#include "framework/objects/Record.h"
#include "ships/ShipClass.h"
#include "ships/subsystems/ImpulseEngineSubsystem.h"
#include "world/collision/ProximityManager.h"
#include "world/sets/SetClass.h"

#include <algorithm>

constexpr float OBSTACLE_MEMORY = 1; // seconds; without it the ship would turn back as soon as its course is clear

static bool IsSolid(ObjectClass& object)
{
    // Ships are decided by their cloak alone and never reach the list of passable types below.
    if (const ShipClass* const ship = Cast<ShipClass>(&object))
        return !ship->IsCloaked();
    constexpr std::int32_t passable[] = {CT_PROXIMITY_CHECK, CT_DEBRIS, CT_TORPEDO, CT_ASTEROID_FIELD, CT_NEBULA};
    return std::ranges::none_of(passable, [&](std::int32_t type) { return object.IsTypeOf(type); });
}

static EscapeCourse::Body MakeBody(const ObjectClass& object)
{
    EscapeCourse::Body body{object.GetWorldLocation(), {}, {}, object.GetRadius()};
    // Objects without physics keep the zero velocity and acceleration set above.
    if (object.GetClass().IsKindOf(PhysicsObjectClass::ms_RTTI)) {
        const auto& moving = static_cast<const PhysicsObjectClass&>(object);
        body.velocity = moving.GetVelocity();
        body.acceleration = moving.GetAcceleration();
    }
    return body;
}

AvoidObstacles::PreprocessStatus AvoidObstacles::Preprocess(double)
{
    // Between steps the last answer is repeated, so the contained AI stays paused during an
    // escape.
    if (!BeginStep())
        return lastStatus;
    // Set before the early returns, so that an old PS_SKIP_ACTIVE is not repeated after one of
    // them.
    lastStatus = PS_NORMAL;
    nextUpdateTime = gameClock.gameTime;

    ShipClass* const ship = GetShip();
    if (!ship)
        return PS_DONE;
    const ImpulseEngineSubsystem* const engines = ship->GetImpulseEngineSubsystem();
    if (ship->IsDoingInSystemWarp() || !engines || engines->IsDisabled())
        return PS_NORMAL;

    const std::optional<EscapeCourse::Orders> orders = FindAvoidance(*ship);
    // FindAvoidance has just used the old value as the direction to stay loyal to. Zero means that
    // there is none.
    escapeDirection = orders ? orders->direction : NiPoint3();
    if (!orders) {
        RestoreEngines();
        return PS_NORMAL;
    }
    ship->TurnTowardDirection(orders->direction);
    // Thrust follows the bow, not the escape direction, so the ship flies a curve while it turns.
    ship->SetImpulse(orders->impulse, RKPoint3::GetModelForward(), Spin::MODEL_SPACE);
    if (!ship->IsLocalPlayerShip())
        BoostEngines(*ship);
    return lastStatus = PS_SKIP_ACTIVE;
}

std::optional<EscapeCourse::Orders> AvoidObstacles::FindAvoidance(const ShipClass& ship)
{
    const SetClass* const set = ship.GetContainingSet();
    if (!set || !set->GetProximityManager())
        return {};
    // Both keep their memory between calls.
    static std::vector<ObjectClass*> nearObjects;
    static std::vector<EscapeCourse::Body> obstacles;

    const EscapeCourse course(MakeBody(ship), ship.GetWorldForward());
    set->GetProximityManager()->GetNearObjects(course.GetSearchCenter(), course.GetSearchRadius(), nearObjects);
    for (ObjectClass* object : nearObjects)
        if (object != &ship && IsSolid(*object) && course.IsObstacle(MakeBody(*object)))
            RememberObstacle(*object);
    // This must come before the sightings are dereferenced below, since their objects may be gone.
    // A sighting from time 12 still counts at 13, but not at 13.1.
    std::erase_if(sightings, [set](const Sighting& sighting) {
        return !sighting.object || sighting.object->GetContainingSet() != set ||
               gameClock.gameTime - sighting.time > OBSTACLE_MEMORY;
    });
    if (sightings.empty())
        return {};

    // The bodies are built anew from where the objects are now, not from where they were when
    // sighted. The vector is shared by all nodes, so it must be emptied first.
    obstacles.clear();
    for (const Sighting& sighting : sightings)
        obstacles.push_back(MakeBody(*sighting.object));
    return course.ComputeAvoidance(obstacles, escapeDirection);
}

void AvoidObstacles::RememberObstacle(const ObjectClass& object)
{
    // A known object only gets a new time. A second entry would count its penalty twice in
    // ComputeAvoidance.
    const auto known = std::ranges::find(sightings, ObjRef<ObjectClass>(&object), &Sighting::object);
    (known != sightings.end() ? *known : sightings.emplace_back()) = {&object, gameClock.gameTime};
}

void AvoidObstacles::BoostEngines(const ShipClass& ship)
{
    // Preprocess returns early for a ship without impulse engines, so there is something to
    // dereference.
    ImpulseEngineSubsystem& engines = *ship.GetImpulseEngineSubsystem();
    // Only the first boost saves the power. A later one would save the maximum and lose the value
    // to go back to.
    if (savedEnginePower == NO_SAVED_POWER)
        savedEnginePower = engines.GetPowerPercentageWanted();
    engines.SetPowerPercentageWanted(PoweredSubsystem::MAX_PERCENTAGE);
}

void AvoidObstacles::RestoreEngines()
{
    // The saved value is cleared as it is read, so a second call, as from LostFocus after a clear
    // step, changes nothing.
    const float power = std::exchange(savedEnginePower, NO_SAVED_POWER);
    const ShipClass* const ship = power != NO_SAVED_POWER ? GetShip() : nullptr;
    if (ship && ship->GetImpulseEngineSubsystem())
        ship->GetImpulseEngineSubsystem()->SetPowerPercentageWanted(power);
}

// The branch that takes over runs before this node is deactivated, and must not find the engines boosted.
void AvoidObstacles::LostFocus()
{
    RestoreEngines();
    PreprocessingAI::LostFocus();
}

void AvoidObstacles::Fields(Record& record)
{
    PreprocessingAI::Fields(record);
    record.List(
        sightings,
        [&](Sighting& sighting) {
            record.Ref(sighting.object);
            record.Values(sighting.time);
        },
        8);
    // Saved so that a game loaded in the middle of a boost can still restore the earlier power.
    record.Values(savedEnginePower);
}
