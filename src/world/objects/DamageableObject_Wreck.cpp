// The end of an object: its lifetime runs out, it hurts the ships around, and a wreck takes its place.

#include "world/objects/DamageableObject.h"
#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "framework/events/TypedEvents.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/collision/ProximityManager.h"
#include "world/lod/ModelInstance.h"
#include "world/objects/DamageableObject_Local.h"
#include "world/sets/CurrentGame.h"
#include "world/sets/SetManager.h"

#include <algorithm>
#include <cmath>

static void PostDeletion(RKEventHandlerObject& object)
{
    g_kEventManager.AddEvent(NewEvent(ET_DELETE_OBJECT_PUBLIC, nullptr, &object));
}

static RKTimer* StartRemovalChecks(DamageableObject& wreck)
{
    constexpr float interval = 20, forever = -1; // seconds of game time

    auto* const timer = new RKTimer;
    timer->SetEvent(NewEvent(ET_DEAD_OBJECT_REMOVAL_CHECK, nullptr, &wreck));
    timer->SetTimerStart(gameClock.gameTime + interval);
    timer->SetDelay(interval);
    timer->SetDuration(forever);
    g_kTimerManager.AddTimer(timer);
    return timer;
}

static bool IsFarBehind(const CameraObjectClass& camera, const NiPoint3& point)
{
    constexpr float farDistance = 300;

    const NiPoint3 offset = point - camera.GetWorldLocation();
    return offset.Dot(camera.GetWorldForward()) < 0 && offset.SqrLength() >= farDistance * farDistance;
}

// The explosion knocks a wreck off its course, in a random direction.
static NiPoint3 WithSidewaysKick(const NiPoint3& velocity)
{
    constexpr float kick = 0.25f; // of the speed

    const NiPoint3 random = DrawPointInCube(), heading = velocity.Unitized();
    return velocity + (random - heading * random.Dot(heading)).Unitized() * (velocity.Length() * kick);
}

// A wreck that turns at all turns fast enough to be seen tumbling.
static NiPoint3 WithVisibleTumble(const NiPoint3& angularVelocity)
{
    constexpr float atRest = 0.01f, slowestTumble = 0.175f; // radians a second

    const float speed = angularVelocity.Length();
    return speed > atRest && speed < slowestTumble ? angularVelocity * (slowestTumble / speed) : angularVelocity;
}

// -- Dying ------------------------------------------------------------------------------------------------------------

void DamageableObject::SetLifeTime(float seconds)
{
    if (!std::isnan(seconds))
        lifeTime = std::clamp(seconds, std::numeric_limits<float>::lowest(), std::numeric_limits<float>::max());
}

void DamageableObject::SetSplashDamage(float damage, float radius)
{
    if (!std::isfinite(damage) || !std::isfinite(radius))
        return;
    splashDamage = damage;
    splashRadius = radius;
}

void DamageableObject::CountDownLifeTime(float time)
{
    if (dead || !IsDying() || GetLastUpdateTime() <= 0)
        return;
    lifeTime -= time - GetLastUpdateTime();
    if (lifeTime >= 0)
        return;
    const SetClass* const set = GetContainingSet();
    g_kEventManager.AddEvent(
        NewEvent<RKStringEvent>(ET_OBJECT_DESTROYED, nullptr, this, RKString(set ? set->GetName() : "")));
    lifeTime = INFINITE_LIFE;
    dead = true;
    DealSplashDamage();
}

void DamageableObject::DealSplashDamage()
{
    const ProximityManager* const proximity = GetContainingSet() ? GetContainingSet()->GetProximityManager() : nullptr;
    if (splashDamage <= 0 || splashRadius <= 0 || !proximity)
        return;
    const NiPoint3 center = GetWorldLocation();
    std::vector<ObjectClass*> near;
    proximity->GetNearObjects(center, splashRadius, near);

    // A ship that this destroys runs its death script, which may delete the others.
    for (const ObjRef<ObjectClass>& object : std::vector<ObjRef<ObjectClass>>(near.begin(), near.end())) {
        auto* const ship = Cast<DamageableObject>(object);
        if (!ship || !ship->IsTypeOf(CT_SHIP) || ship->IsDeadOrDying())
            continue;
        const float damage = splashDamage * (1 - (ship->GetWorldLocation() - center).Length() / splashRadius);
        const float scale = ship->GetNode()->GetWorld().scale;
        if (damage > 0 && scale > 0)
            ship->TakeSplash(ship->ToModelSpace(center), damage, splashRadius / scale, this);
    }
}

// -- Wrecks -----------------------------------------------------------------------------------------------------------

// Whether the player would notice if this dead object vanished.
bool DamageableObject::IsWorthKeeping() const
{
    if (localMachine.IsMultiplayer() || !modelName || modelName->starts_with("Asteroid"))
        return false;
    const auto* const player = Cast<DamageableObject>(CurrentGame::Get().GetPlayer());
    if (!player)
        return removalTimer; // he has lost his ship, and looks at her wreck and those around
    if (player == this || player->IsTargeting(*this))
        return true;
    const SetClass* const set = GetContainingSet();
    if (!set || set != player->GetContainingSet() || !player->CanSee(*this))
        return false;
    return !set->GetActiveCamera() || !IsFarBehind(*set->GetActiveCamera(), GetWorldLocation());
}

// The wreck takes over by an event of its own, so that the handlers of ET_EXITED_SET still find the object whole.
void DamageableObject::ObjectDestroyedHandler(RKEvent* event)
{
    SetClass* const set = GetContainingSet();
    if (!set) {
        PostDeletion(*this);
    } else if (IsDeleteMe() || !IsWorthKeeping()) {
        SetDeleteMe(true);
    } else {
        set->RemoveObjectByID(GetObjID());
        auto* const wreck = new DamageableObject;
        wreck->removalTimer = StartRemovalChecks(*wreck);
        g_kEventManager.AddEvent(
            NewEvent<RKStringEvent>(ET_OBJECT_CONVERTED_TO_HULK, wreck, this, RKString(set->GetName())));
        PostDeletion(*this);
    }
    CallNextHandler(event);
}

void DamageableObject::ConvertToDeadHulk(RKEvent* event)
{
    const auto* const conversion = Cast<RKStringEvent>(event);
    auto* const wreck = Cast<DamageableObject>(event->GetSource());
    if (GetContainingSet() || !conversion || !wreck || wreck == this)
        return;
    if (SetClass* const set = g_kSetManager.GetSet(conversion->GetValue().GetCString().c_str())) {
        wreck->BecomeWreckOf(*this);
        set->AddObjectToSet(wreck, nullptr);
    } else {
        PostDeletion(*wreck);
    }
    CallNextHandler(event);
}

void DamageableObject::BecomeWreckOf(DamageableObject& destroyed)
{
    dead = true;
    while (destroyed.clonedModelRequests > 0) // it may have died while a cloak or a warp was changing its looks
        destroyed.EndClonedModel();
    destroyed.SetHidden(false);
    SwapAppearanceWith(destroyed);
    modelName.swap(destroyed.modelName);
    instance.swap(destroyed.instance);
    pieces.swap(destroyed.pieces);
    std::swap(cutPieces, destroyed.cutPieces);
    for (DamageableObject* const piece : pieces)
        if (piece)
            piece->brokenFrom = this;
    specularKs = destroyed.specularKs;
    DisableGlowAlphaMaps();
    ScheduleDamageRefresh(); // the killing hit may still be waiting

    SetMass(destroyed.GetMass());
    SetRotationalInertia(destroyed.GetRotationalInertia());
    SetStatic(destroyed.IsStatic());
    SetVelocity(WithSidewaysKick(GetVelocity())); // the velocity has come with the scene node
    SetAngularVelocity(WithVisibleTumble(destroyed.GetAngularVelocity()), destroyed.GetAngularDirectionType());
}

void DamageableObject::DeadObjectRemovalCheck(RKEvent* event)
{
    if (!IsWorthKeeping()) {
        if (GetContainingSet())
            SetDeleteMe(true);
        else
            PostDeletion(*this);
    }
    CallNextHandler(event);
}
