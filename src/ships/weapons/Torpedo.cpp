/*
 * Sets up, flies and saves a guided projectile. `Create` has a script module fill in a new
 * torpedo, then places it and may put off its homing with a timed event to itself. An update notes
 * the old position, steers while guidance is left, counts down the lifetime and switches the glow
 * on nearby objects, all before the base update. A load runs the module again for the model and
 * then puts the saved values back over it.
 */
#include "ships/weapons/Torpedo.h"

#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/events/RKTimerManager.h"
#include "framework/objects/Record.h"
#include "script/PyEmbed.h"
#include "ships/properties/ProjectileModule.h"

#include <algorithm>

Torpedo::Torpedo(std::int32_t id) : PhysicsObjectClass(id), WeaponPayload(WP_TORPEDO)
{
    SetMass(0.01f);
    // Torpedoes alone are in no group but the second, and do not collide with that one: they pass through each other.
    SetCollisionFlags(CFB_DEFAULTS & ~(CFB_MEMBER_GROUP_1 | CFB_COLLIDES_WITH_GROUP_2 | CFB_MEMBER_GROUP_3));
    BeScenery();
}

Torpedo* Torpedo::Create(const char* module, const NiPoint3& position, std::uint8_t homingDelay)
{
    auto* const torpedo = new Torpedo;
    torpedo->moduleName = module;
    torpedo->RunModule();
    torpedo->SetTranslate(position);
    torpedo->lastPosition = position;
    torpedo->DelayHoming(homingDelay);
    return torpedo;
}

void Torpedo::DelayHoming(std::uint8_t seconds)
{
    homingDelay = seconds;
    // With no delay no event is sent, and `isHoming` keeps its value, which is true for a new
    // torpedo.
    if (seconds == 0)
        return;
    isHoming = false;
    g_kTimerManager.SendAt(gameClock.gameTime + seconds, NewEvent(ET_TORPEDO_START_HOMING, this, this));
}

void Torpedo::HandleStartHomingEvent(RKEvent* event)
{
    isHoming = true;
    CallNextHandler(event);
}

ObjectClass* Torpedo::FindInSet(std::int32_t id) const
{
    // An object counts only while it shares a set with the torpedo, so a torpedo in no set finds
    // nothing.
    auto* const object = GetObjectByID<ObjectClass>(id);
    return object && GetContainingSet() && object->GetContainingSet() == GetContainingSet() ? object : nullptr;
}

// -- Module and model -------------------------------------------------------------------------------------------------

void Torpedo::RunModule()
{
    Owned<Torpedo> held(this); // The module must not delete the torpedo under its maker.
    isDefined = moduleName && PyEmbed_CallFunction(*moduleName, "Create", this);
    held.release();
}

float Torpedo::GetLaunchSpeed() const { return ProjectileModule{GetModuleName()}.GetLaunchSpeed(); }
std::optional<std::string> Torpedo::GetLaunchSound() const
{
    return ProjectileModule{GetModuleName()}.GetLaunchSound();
}
float Torpedo::GetPowerCost() const { return ProjectileModule{GetModuleName()}.GetPowerCost(); }

void Torpedo::SetTorpedoModel(NiAVObject& model, NiLight* glow, float coreSize)
{
    SetNiObject(&model);
    hasBoltModel = false;
    light = glow;
    lightSize = coreSize;
}

void Torpedo::SetBoltModel(NiAVObject& model)
{
    SetNiObject(&model);
    hasBoltModel = true;
}

// -- The frame --------------------------------------------------------------------------------------------------------

void Torpedo::Update(float time)
{
    constexpr float shortestStep = 0.001f;

    const float last = GetLastUpdateTime();
    // A negative last time gives no step to measure. The floor keeps the lifetime falling even if
    // the clock has not moved: from 5.0 to 5.0 still counts as 0.001.
    const float dt = last < 0 ? shortestStep : std::max(time - last, shortestStep);
    lastPosition = GetWorldLocation();
    if (IsUsingPhysics() && isHoming && remainingGuidance > 0) {
        Guide(dt);
        // Guidance is used up here only on steps that home, so a homing delay costs lifetime but
        // no guidance.
        remainingGuidance = std::max(remainingGuidance - dt, 0.0f);
    }

    lifetime -= dt;
    if (lifetime <= 0) {
        SetDeleteMe(true);
    } else {
        if (hasBoltModel)
            OrientAlongVelocity();
        if (light)
            UpdateLighting();
    }
    PhysicsObjectClass::Update(time);
}

void Torpedo::UpdateLighting()
{
    constexpr float parentReach = 100; // In core sizes; the target is lit within one.

    for (const auto& [id, reach] : {std::pair(parentID, parentReach * lightSize), std::pair(targetID, lightSize)}) {
        ObjectClass* const object = FindInSet(id);
        if (!object)
            continue;
        // With a core size of 0.5 the parent is lit within 50 units and the target within 0.5.
        // Squares are compared, which saves a root.
        if ((object->GetWorldLocation() - lastPosition).SqrLength() >= reach * reach)
            object->DetachLight(light);
        else if (!object->IsLitBy(light))
            object->AttachLight(light);
    }
}

void Torpedo::SetContainingSet(SetClass* set)
{
    // The light must go before the base call: once the torpedo has left its set, `FindInSet` finds
    // neither object, and they would stay lit.
    if (!set && light)
        for (const std::int32_t id : {parentID, targetID})
            if (ObjectClass* const object = FindInSet(id))
                object->DetachLight(light);
    PhysicsObjectClass::SetContainingSet(set);
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void Torpedo::Fields(Record& record)
{
    PhysicsObjectClass::Fields(record);
    WeaponPayload::Fields(record);
    record.TextOrNull(moduleName);
    if (record.IsLoading() && record.IsOk()) {
        // The module rebuilds the model. The stored values replace all else that it sets.
        const WeaponPayload stored = *this;
        // The payload was read before the module runs, hence the copy. The fields below are read
        // after it and need none, but moved above this block they would lose the saved damage and
        // lifetime to the module.
        RunModule();
        WeaponPayload::operator=(stored);
    }
    record.Values(targetID, targetOffset, parentID);
    record.Values(maxAngularAccel, lifetime, guidanceLifetime, remainingGuidance, damage);
    record.Values(homingDelay, playerID, lastPosition, lastAimPoint, isHoming);
}

ClassHandlers Torpedo::Handlers()
{
    return {On<&Torpedo::HandleStartHomingEvent>(ET_TORPEDO_START_HOMING, "Torpedo::HandleStartHomingEvent")};
}
