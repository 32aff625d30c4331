/*
 * Gives a planet its scaled model, notices damageable objects near it and works out what its
 * atmosphere does to them. Joining a set creates a proximity check around ground and atmosphere;
 * its events reach `AtmosphereProximityHandler`, which posts a collision or an environment event.
 * `GetEnvironmentDamage` separately computes the rates for a ship from its height and speed.
 */
#include "world/scenery/Planet.h"

#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/Record.h"
#include "models/RKModelManager.h"
#include "platform/Format.h"
#include "world/collision/ProximityCheck.h"
#include "world/collision/ProximityEvent.h"
#include "world/collision/ProximityManager.h"
#include "world/objects/DamageableObject.h"
#include "world/sets/SetClass.h"

#include <algorithm>

ClassHandlers Planet::Handlers()
{
    return {On<&Planet::AtmosphereProximityHandler>(ET_PROXIMITY_PLANET, "Planet::AtmosphereProximityHandler")};
}

Planet::Planet(float radius_, float atmosphereRadius_, const char* modelFile)
    : modelName(modelFile), radius(std::abs(radius_)), atmosphereRadius(atmosphereRadius_)
{
    SetupModel();
    SetHailable(false);
}

void Planet::SetupModel()
{
    const NiPointer<NiAVObject> model = g_kModelManager.CloneModel(modelName.Get());
    if (!model)
        return;
    // The world bound is only right after an update, so one comes before it is measured and
    // another after the scale has changed.
    model->Update(0);
    // A model that measures 50 at scale 1 gets scale 4 for a radius of 200. An empty bound is left
    // alone, as it would mean a division by zero.
    if (const float builtRadius = model->GetWorldBound().radius; builtRadius > 0)
        model->SetScale(model->GetScale() * radius / builtRadius);
    SetNiObject(model);
    model->Update(0);
}

NiBound Planet::GetWorldBound() const
{
    return GetNiObject() ? ObjectClass::GetWorldBound() : NiBound{GetWorldLocation(), radius};
}

// -- Ground and atmosphere --------------------------------------------------------------------------------------------

void Planet::SetContainingSet(SetClass* set)
{
    // Must be asked before the base class stores the new set.
    const bool stays = set == GetContainingSet(); // as after a load, which has brought the check back
    ObjectClass::SetContainingSet(set);
    if (stays && check)
        return;
    ProximityCheck::Discard(check);
    if (!set || !set->GetProximityManager())
        return;
    check = new ProximityCheck(ET_PROXIMITY_PLANET, this);
    check->AddObjectTypeToCheckList(CT_DAMAGEABLE_OBJECT);
    // With a radius of 200 and an atmosphere of 125 the check reaches 325. A negative thickness
    // does not pull it below the ground.
    check->SetRadius(radius + std::max(atmosphereRadius, 0.0f));
    AttachObject(check);
    // Brings the check to the planet's position before the manager receives it.
    UpdateNodeOnly();
    set->GetProximityManager()->AddObject(*check);
}

void Planet::AtmosphereProximityHandler(RKEvent* event)
{
    const auto* const proximity = Cast<ProximityEvent>(event);
    if (auto* const object = proximity ? Cast<DamageableObject>(proximity->GetObject()) : nullptr) {
        // Measured from the object's near side: at distance 300, an object of radius 5 is 95 above
        // a ground of radius 200, and at 203 it is 2 below.
        const float height = (object->GetWorldLocation() - GetWorldLocation()).Length() - object->GetRadius() - radius;
        if (height < 0)
            g_kEventManager.AddEvent(NewEvent(ET_PLANET_COLLISION, this, object));
        else if (height < atmosphereRadius)
            g_kEventManager.AddEvent(NewEvent(ET_ENVIRONMENT_DAMAGE, this, object));
    }
    CallNextHandler(event);
}

ObjectClass::EnvironmentDamage Planet::GetEnvironmentDamage(const ObjectClass& ship) const
{
    constexpr float harmlessSpeed = 0.5f, fullSpeed = 7.5f;

    NiPoint3 up = ship.GetWorldLocation() - GetWorldLocation();
    // `Unitize` returns the length that `up` had. Unlike in the handler, the height is that of the
    // ship's centre.
    const float height = up.Unitize() - radius;
    const NiPoint3& velocity = ship.GetNode()->GetWorldVelocity();
    const float speed = velocity.Length();
    if (height <= 0 || height >= atmosphereRadius || speed <= harmlessSpeed)
        return {.direction = -velocity};

    // At speed 3.75 friction is 0.5; halfway up the atmosphere the intensity is then 0.25, and a
    // rate of 100 becomes 25. The direction turns from straight up for slow ships to straight
    // against the flight at full speed.
    const float friction = std::min(speed / fullSpeed, 1.0f);
    const float intensity = (1 - height / atmosphereRadius) * friction;
    return {.shieldRate = shieldDamageRate * intensity,
            .hullRate = hullDamageRate * intensity,
            .intensity = intensity,
            .direction = (up * (1 - friction) - velocity * friction).Unitized()};
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void Planet::Fields(Record& record)
{
    ObjectClass::Fields(record);
    if (record.IsSaving() || record.IsLoading())
        DebugLog(Format("%s planet %s\n", record.IsSaving() ? "Saving" : "Loading", GetName() ? GetName() : ""));
    record.TextOrNull(modelName);
    record.Values(radius, atmosphereRadius, hullDamageRate, shieldDamageRate);
    record.Ref(check);
    // The model is not in the record. It needs the name and radius read above, so it is made last,
    // and not from a failed record.
    if (record.IsLoading() && record.IsOk())
        SetupModel();
}
