/*
 * Runs a ship's lifetime and its frame, and works out its shield ellipsoid and bounding box from
 * the collision model. In each frame the subsystems go first, then an active in-system warp, the
 * motion and the atmosphere effect, and the base class last. The bounding box is built on the
 * shield ellipsoid, so the two change together. Events reach the private handlers through the
 * table at the end, and two of these handlers maintain the list of tractor beams that touch the
 * ship.
 */
#include "ships/ShipClass.h"

#include "app/campaign/Game.h"
#include "effects/weapons/AtmosphereEffect.h"
#include "effects/weapons/ShieldPatchParticles.h"
#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "geometry/OBBModel.h"
#include "ships/properties/ImpulseEngineProperty.h"
#include "ships/properties/SubsystemProperty.h"
#include "ships/subsystems/ImpulseEngineSubsystem.h"
#include "ships/subsystems/WarpEngineSubsystem.h"
#include "world/lod/ModelInstance.h"

#include <algorithm>
#include <cmath>
#include <numbers>

// These hold until `ApplyShipProperty` replaces both with the values of the ship's property.
constexpr float DEFAULT_MASS = 100, DEFAULT_ROTATIONAL_INERTIA = 100;

ShipClass::ShipClass(std::int32_t id) : DamageableObject(id)
{
    SetMass(DEFAULT_MASS);
    SetRotationalInertia(DEFAULT_ROTATIONAL_INERTIA);
}

ShipClass::ShipClass(const char* model) : DamageableObject(model)
{
    SetMass(DEFAULT_MASS);
    SetRotationalInertia(DEFAULT_ROTATIONAL_INERTIA);
}

ShipClass::~ShipClass()
{
    // Set before the cleanup below, so that whatever the cleanup calls can already tell from
    // `IsBeingDestroyed` that scripts must not see this ship.
    isBeingDestroyed = true;
    RemoveAtmosphere();
    StopFiringWeapons();
    ShipClass::ClearAI(true, nullptr);
    StopInSystemWarpSound();
}

// -- The frame --------------------------------------------------------------------------------------------------------

void ShipClass::Update(float time)
{
    constexpr float shortestStep = 0.001f;

    // The update of the subsystems can end the life of this ship. The reference then reads null,
    // and no member may be touched after that.
    const ObjRef<ShipClass> self = this;
    const float last = GetLastUpdateTime();
    // The step is never below 0.001. A negative last time counts as no earlier update and gives
    // 0.001; times 9.98 and 10 give 0.02; two updates at the same time give 0.001 instead of 0.
    subsystems.Update(last < 0 ? shortestStep : std::max(time - last, shortestStep), self);
    if (!self)
        return;
    if (inSystemWarp.isActive)
        ContinueInSystemWarp();
    UpdateMotion();
    ExpireAtmosphere();
    DamageableObject::Update(time);
}

// -- Subsystems -------------------------------------------------------------------------------------------------------

ShipSubsystem* ShipClass::GetSubsystemByProperty(const SubsystemProperty* property) const
{
    // Compares addresses, not contents, so a copy of a property finds nothing. The children have
    // to be searched because linking moves weapons and engines under their systems.
    for (const auto& subsystem : GetSubsystems()) {
        if (subsystem->GetProperty() == property)
            return subsystem.get();
        for (const auto& child : subsystem->GetChildSubsystems())
            if (child->GetProperty() == property)
                return child.get();
    }
    return nullptr;
}

const char* ShipClass::GetEngineSound() const
{
    const ImpulseEngineSubsystem* engines = GetImpulseEngineSubsystem();
    const ImpulseEngineProperty* property = engines ? engines->GetProperty() : nullptr;
    return property ? property->engineSound.Get() : nullptr;
}

// -- Shape ------------------------------------------------------------------------------------------------------------

// An ellipsoid passes through the corners of a box when its semi-axes are the square root of 3 times the half extents.
ShipClass::Ellipsoid ShipClass::GetShieldEllipsoid() const
{
    // The result depends on the scale but not on the ship's position or rotation; `ShieldSpace`
    // and `GetBoundingBox` add those themselves.
    const OBBModel* shapes = GetCollisionRoot();
    if (!shapes)
        return {};
    const NiBox& box = shapes->GetModelBounds();
    const float scale = GetScale() * GetModelInstance()->GetScale();
    const NiPoint3 halfExtents(box.extent[0], box.extent[1], box.extent[2]);
    // Half extents of 2, 1 and 0.5 at scale 1 give semi-axes of about 3.46, 1.73 and 0.87. At a
    // corner each axis then contributes (1/√3)² = 1/3, and the three add up to 1, which is the
    // surface.
    return {box.center * scale, halfExtents * (std::numbers::sqrt3_v<float> * scale)};
}

BoundingBox ShipClass::GetBoundingBox() const
{
    if (!GetCollisionRoot())
        return DamageableObject::GetBoundingBox();
    const Ellipsoid shield = GetShieldEllipsoid();
    const NiTransform& world = GetNode()->GetWorld();
    NiPoint3 reach;
    // Sums the absolute shares of the three semi-axes along each world axis. That bounds the box
    // around the ellipsoid, so it can be larger than the ellipsoid needs but never smaller.
    // Semi-axes of 2 and 1 turned by 45 degrees reach 1.41 + 0.71 = 2.12, where the ellipsoid
    // itself reaches 1.58.
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            reach[row] += std::abs(world.rotation.m[row][column]) * shield.semiAxes[column];
    // The ellipsoid is already in world units, so only rotation and translation apply here.
    // Applying the node's scale as well would count it twice.
    const NiPoint3 center = world.translation + world.rotation * shield.center;
    return {center - reach, center + reach};
}

// -- State ------------------------------------------------------------------------------------------------------------

bool ShipClass::IsLocalPlayerShip() const { return this == Game::GetCurrentPlayer(); }

bool ShipClass::IsPlayerShip() const { return localMachine.IsMultiplayer() ? netPlayerID != 0 : IsLocalPlayerShip(); }

void ShipClass::SetInvincible(bool on)
{
    if (localMachine.IsMultiplayer() && !localMachine.IsHost())
        return;
    invincible = on;
    // The warp engine gets the new value too, so that it still holds after the warp. A ship
    // without such an engine does not count as warping, hence no null check.
    if (IsWarping())
        GetWarpEngineSubsystem()->SetInvincibleAfterWarp(on);
}

void ShipClass::SetHurtable(bool on)
{
    if (!localMachine.IsMultiplayer() || localMachine.IsHost())
        hurtable = on;
}

// -- Event handlers ---------------------------------------------------------------------------------------------------

void ShipClass::HandleTractorHitStart(RKEvent* event)
{
    // A projector that died while its beam was on leaves a null entry behind. Clearing those here
    // keeps the list from growing.
    std::erase_if(tractorBeamsHitting, [](const ObjRef<ShipSubsystem>& projector) { return !projector; });
    const auto* projector = Cast<ShipSubsystem>(event->GetSource());
    if (projector && projector->IsTypeOf(CT_TRACTOR_BEAM_PROJECTOR))
        tractorBeamsHitting.emplace_back(projector);
}

void ShipClass::HandleTractorHitStop(RKEvent* event)
{
    // If the source is no subsystem, the cast gives null and the search can only match an entry
    // whose projector has died, so no live beam is lost.
    const auto found =
        std::ranges::find(tractorBeamsHitting, Cast<ShipSubsystem>(event->GetSource()), &ObjRef<ShipSubsystem>::Get);
    if (found != tractorBeamsHitting.end())
        tractorBeamsHitting.erase(found);
}

ClassHandlers ShipClass::Handlers()
{
    // `SetNoAIState` serves two events, so a change to it affects both a finished and a dormant
    // AI.
    return {
        On<&ShipClass::WeaponHitHandler>(ET_WEAPON_HIT, "ShipClass::WeaponHitHandler"),
        On<&ShipClass::CollisionEffectHandler>(ET_OBJECT_COLLISION, "ShipClass::CollisionEffectHandler"),
        On<&ShipClass::HostCollisionEffectHandler>(ET_HOST_OBJECT_COLLISION, "ShipClass::HostCollisionEffectHandler"),
        On<&ShipClass::PlanetCollisionHandler>(ET_PLANET_COLLISION, "ShipClass::PlanetCollisionHandler"),
        On<&ShipClass::EnvironmentDamageHandler>(ET_ENVIRONMENT_DAMAGE, "ShipClass::EnvironmentDamageHandler"),
        On<&ShipClass::Destroyed>(ET_OBJECT_DESTROYED, "ShipClass::Destroyed"),
        On<&ShipClass::HandleChangeAlertLevel>(ET_SET_ALERT_LEVEL, "ShipClass::HandleChangeAlertLevel"),
        On<&ShipClass::SetNoAIState>(ET_AI_DONE, "ShipClass::SetNoAIState"),
        On<&ShipClass::SetNoAIState>(ET_AI_DORMANT, "ShipClass::SetNoAIState"),
        On<&ShipClass::StartWarpHandler>(ET_START_WARP, "ShipClass::StartWarpHandler"),
        On<&ShipClass::SetTargetHandler>(ET_SET_TARGET, "ShipClass::SetTargetHandler"),
        On<&ShipClass::HandleTractorHitStart>(ET_TRACTOR_BEAM_STARTED_HITTING, "ShipClass::HandleTractorHitStart"),
        On<&ShipClass::HandleTractorHitStop>(ET_TRACTOR_BEAM_STOPPED_HITTING, "ShipClass::HandleTractorHitStop"),
    };
}
