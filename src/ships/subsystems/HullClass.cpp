/*
 * Runs the usual subsystem update, then calls `DestroyLostHull` on the parent ship, if any.
 */
#include "ships/subsystems/HullClass.h"

#include "ships/ShipClass.h"

void HullClass::Update(float dt)
{
    ShipSubsystem::Update(dt);
    if (ShipClass* const ship = GetParentShip())
        ship->DestroyLostHull();
}
