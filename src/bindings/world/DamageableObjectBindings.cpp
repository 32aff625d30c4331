/*
 * Publishes damageable objects to scripts: their models, properties, visible damage, death and
 * collisions. Most entries bind members of DamageableObject directly, and lambdas adapt the few
 * whose script signature differs from the C++ one. The common lookups by name, ID and count come
 * from ClassLookups.h. AddDamageableObjectBindings registers the table.
 */
#include "bindings/world/ClassLookups.h"
#include "framework/properties/RKModelPropertySet.h"
#include "script/binding/Bindings.h"
#include "world/objects/DamageableObject.h"

namespace Bindings {

using Damageable = DamageableObject;
// Create wraps new in a lambda because the address of a constructor cannot be taken. The six
// entries that query or switch damage geometry and breakable components are bound with function,
// so they belong to no single object. DamageRefresh still accepts a second number from scripts but
// forwards the first argument alone; called bare, it refreshes with allLevels true.
constexpr ScriptFunction damageableObjectFunctions[] = {
    function<+[](const char* model) { return new Damageable(model); }>("Create"),
    CLASS_LOOKUPS(Damageable),
    // model
    method<&Damageable::DisableGlowAlphaMaps>("DisableGlowAlphaMaps"),
    method<&Damageable::SetSpecularKs>("SetSpecularKs"),
    method<&Damageable::HasClonedModel>("HasClonedModel"),
    method<&Damageable::GetClonedModelCount>("GetClonedModelCount"),
    method<&Damageable::GetClonedModelRadius>("GetClonedModelRadius"),
    // properties
    method<&Damageable::GetPropertySet>("GetPropertySet"),
    method<&Damageable::SetupProperties>("SetupProperties"),
    // visible damage
    method<&Damageable::AddDamage>("AddDamage"),
    method<+[](Damageable& object, float x, float y, float z, float radius, float strength) {
        // The script passes five separate floats; the braces gather the first three into the one
        // position argument that the member expects.
        object.AddModelDamageVolume({x, y, z}, radius, strength);
    }>("AddObjectDamageVolume"),
    method<&Damageable::SetVisibleDamageRadiusModifier>("SetVisibleDamageRadiusModifier"),
    method<&Damageable::SetVisibleDamageStrengthModifier>("SetVisibleDamageStrengthModifier"),
    method<+[](Damageable& object, bool allLevels, std::int32_t /*ignored*/) { object.DamageRefresh(allLevels); }>(
        "DamageRefresh", true, 0),
    method<&Damageable::RemoveVisibleDamage>("RemoveVisibleDamage"),
    function<&Damageable::IsDamageGeometryEnabled>("IsDamageGeometryEnabled"),
    function<&Damageable::SetDamageGeometryEnabled>("SetDamageGeometryEnabled"),
    function<&Damageable::IsVolumeDamageGeometryEnabled>("IsVolumeDamageGeometryEnabled"),
    function<&Damageable::SetVolumeDamageGeometryEnabled>("SetVolumeDamageGeometryEnabled"),
    function<&Damageable::IsBreakableComponentsEnabled>("IsBreakableComponentsEnabled"),
    function<&Damageable::SetBreakableComponentsEnabled>("SetBreakableComponentsEnabled"),
    // death
    method<&Damageable::GetLifeTime>("GetLifeTime"),
    method<&Damageable::SetLifeTime>("SetLifeTime"),
    method<&Damageable::IsDying>("IsDying"),
    method<&Damageable::IsDead>("IsDead"),
    method<&Damageable::SetDead>("SetDead"),
    method<&Damageable::SetSplashDamage>("SetSplashDamage"),
    method<&Damageable::GetSplashDamage>("GetSplashDamage"),
    method<&Damageable::GetSplashDamageRadius>("GetSplashDamageRadius"),
    // collisions
    method<&Damageable::CanCollide>("CanCollide"),
    method<&Damageable::EnableCollisionsWith>("EnableCollisionsWith"),
    method<&Damageable::SetCollisionsOn>("SetCollisionsOn"),
};

// The table is private to this file, so this call is the one way its entries reach scripts.
void AddDamageableObjectBindings() { AddClass(scriptClass<Damageable>(damageableObjectFunctions)); }

} // namespace Bindings
