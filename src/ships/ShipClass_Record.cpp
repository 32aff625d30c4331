/*
 * Lists a ship's state for saved games in one function that serves both saving and loading, so the
 * order of the calls is the layout of the record. The base class comes first in both functions,
 * and `FixupPtrs` restores what the record leaves out.
 */
#include "ships/ShipClass.h"
#include "framework/objects/Record.h"

void ShipClass::Fields(Record& record)
{
    DamageableObject::Fields(record);
    record.Values(impulse.isSet, angularOrder.isSet, docked);
    record.Values(angularOrder.velocity, angularOrder.frame);
    record.Values(impulse.level, disabledEngineDeceleration, impulse.direction, impulse.frame);
    record.Values(inSystemWarp.isActive);
    record.Ref(inSystemWarp.destination);
    record.Values(inSystemWarp.distance);

    record.Ref(target);
    record.Ref(targetSubsystem);
    record.Values(useTargetOffset, targetOffset, affiliation, alertLevel);

    // The ellipsoid is written but never used again: it follows from the model.
    Ellipsoid shield = record.IsSaving() ? GetShieldEllipsoid() : Ellipsoid{};
    // On loading, the ellipsoid is read into the local and dropped, but it must be read to keep
    // the later fields in step.
    record.Values(atmosphereSound, lastShieldFacingHit, shield.semiAxes, shield.center);
    record.List(
        tractorBeamsHitting, [&record](ObjRef<ShipSubsystem>& projector) { record.Ref(projector); },
        sizeof(std::int32_t));

    subsystems.Fields(record);
    // The flag is stored too, so loading takes the same branch as saving did and clears a property
    // the saved ship lacked.
    if (record.Flag(shipProperty.Get() != nullptr))
        shipProperty.WholeField(record);
    else
        shipProperty.Reset(nullptr);

    record.Values(targetable, invincible, hurtable, destroyBrokenSystems);
    record.TextOrNull(script);
    record.TextOrNull(deathScript);
    record.Values(aiDoneIgnoreCount, collisionDamageDisabled, ownsWarpSound);
}

void ShipClass::FixupPtrs()
{
    DamageableObject::FixupPtrs();
    RebuildBlinkingLights();
}
