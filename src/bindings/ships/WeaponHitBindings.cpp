/*
 * Gives scripts access to weapon hit events and to weapon payloads. Two constexpr tables list the
 * callable methods and the constants, and AddWeaponHitBindings registers them. Neither table has a
 * constructor entry, so scripts work on objects that the engine hands to them.
 */
#include "script/binding/Bindings.h"
#include "ships/weapons/WeaponHitEvent.h"
#include "ships/weapons/WeaponPayload.h"
#include "world/objects/ObjectClass.h"

namespace Bindings {

// Only the firing object and the firing player's ID have setters. The target, the hit points, the
// normals, the radius and the damage can be read here but not changed.
constexpr ScriptFunction weaponHitEventFunctions[] = {
    {"PHASER", WeaponHitEvent::PHASER},
    {"TORPEDO", WeaponHitEvent::TORPEDO},
    {"TRACTOR_BEAM", WeaponHitEvent::TRACTOR_BEAM},
    method<&WeaponHitEvent::GetTargetObject>("GetTargetObject"),
    method<&WeaponHitEvent::GetFiringObject>("GetFiringObject"),
    method<&WeaponHitEvent::SetFiringObject>("SetFiringObject"),
    method<&WeaponHitEvent::GetFiringPlayerID>("GetFiringPlayerID"),
    method<&WeaponHitEvent::SetFiringPlayerID>("SetFiringPlayerID"),
    method<&WeaponHitEvent::GetWeaponType>("GetWeaponType"),
    method<&WeaponHitEvent::GetWeaponInstanceID>("GetWeaponInstanceID"),
    method<&WeaponHitEvent::GetObjectHitPoint>("GetObjectHitPoint"),
    method<&WeaponHitEvent::GetObjectHitNormal>("GetObjectHitNormal"),
    method<&WeaponHitEvent::GetWorldHitPoint>("GetWorldHitPoint"),
    method<&WeaponHitEvent::GetWorldHitNormal>("GetWorldHitNormal"),
    method<&WeaponHitEvent::GetRadius>("GetRadius"),
    method<&WeaponHitEvent::GetDamage>("GetDamage"),
    method<&WeaponHitEvent::GetCondition>("GetCondition"),
    method<&WeaponHitEvent::IsHullHit>("IsHullHit"),
};

// These constants are a separate set from those of WeaponHitEvent: five kinds here, three there,
// so a value of one should not be compared with the other. Of the payload's data, only the damage
// radius factor has a setter.
constexpr ScriptFunction weaponPayloadFunctions[] = {
    {"WP_DEFAULT", WeaponPayload::WP_DEFAULT},
    {"WP_PHASER", WeaponPayload::WP_PHASER},
    {"WP_TORPEDO", WeaponPayload::WP_TORPEDO},
    {"WP_PULSE", WeaponPayload::WP_PULSE},
    {"WP_TRACTOR", WeaponPayload::WP_TRACTOR},
    method<&WeaponPayload::GetID>("GetID"),
    method<&WeaponPayload::NextID>("NextID"),
    method<&WeaponPayload::GetPayloadType>("GetPayloadType"),
    method<&WeaponPayload::GetDamageRadiusFactor>("GetDamageRadiusFactor"),
    method<&WeaponPayload::SetDamageRadiusFactor>("SetDamageRadiusFactor"),
};

void AddWeaponHitBindings()
{
    AddClass(scriptClass<WeaponHitEvent>(weaponHitEventFunctions));
    // A payload is a part of its torpedo or weapon, so scripts cannot delete it.
    AddClass(scriptClass<WeaponPayload>(weaponPayloadFunctions, SINGLETON));
}

} // namespace Bindings
