// Which ships are near the field. Its proximity check watches every ship of the set: for coming inside while it is far,
// and for going outside while it is near.

#include "world/scenery/AsteroidField.h"
#include "framework/EventTypes.h"
#include "framework/events/TypedEvents.h"
#include "world/collision/ProximityCheck.h"
#include "world/collision/ProximityEvent.h"
#include "world/collision/ProximityManager.h"
#include "world/sets/SetClass.h"

// Gives null for everything that is not a ship, so the handlers below need to test only one
// pointer.
static ObjectClass* AsShip(RKObject* object)
{
    auto* const ship = Cast<ObjectClass>(object);
    return ship && ship->IsTypeOf(CT_SHIP) ? ship : nullptr;
}

bool AsteroidField::IsShipInside(const ObjectClass* ship) const
{
    // This is a sphere, not the cube of cells: a ship in a corner of the cube, up to 1.73 radii
    // out, is not inside.
    return ship && (ship->GetWorldLocation() - GetWorldLocation()).Length() <= innerRadius;
}

void AsteroidField::SetOuterFieldRadius(float radius)
{
    outerRadius = radius;
    // With the defaults the check reaches (20 + 400) * 1.42 = 596.4 units. Without a check the
    // radius is just kept, and WatchShips applies it later.
    if (check)
        check->SetRadius((outerRadius + ACTIVATION_DISTANCE) * 1.42f);
}

void AsteroidField::WatchShips(SetClass& set)
{
    check = new ProximityCheck(ET_PROXIMITY_ASTEROID_FIELD, this);
    SetOuterFieldRadius(outerRadius);
    for (const BaseObjectClass* ship : set.GetClassObjectLists().FindClassEntry(CT_SHIP))
        check->AddObjectToCheckListByID(ship->GetObjID(), ProximityCheck::TT_INSIDE);
    // Attached and updated before the manager gets it, so that the check already stands where the
    // field does.
    AttachObject(check);
    UpdateNodeOnly();
    set.GetProximityManager()->AddObject(*check);
}

void AsteroidField::StopWatchingShips()
{
    ProximityCheck::Discard(check);
    nearShips.clear();
}

// A warping ship brings no rocks.
void AsteroidField::CollectShipPositions()
{
    shipPositions.clear();
    // Ships that no longer exist leave null references, which the loop would dereference.
    std::erase(nearShips, nullptr);
    // A warping ship stays in `nearShips`, so it counts again as soon as its warp ends.
    for (const ObjectClass* ship : nearShips)
        if (!ship->IsWarping())
            shipPositions.push_back(ship->GetWorldLocation());
}

void AsteroidField::HandleShipEnterSet(RKEvent* event)
{
    const ObjectClass* const ship = AsShip(event->GetDestination());
    // The broadcast reports arrivals in any set, hence the comparison. A ship that WatchShips has
    // already listed is not added twice.
    if (ship && check && ship->GetContainingSet() == GetContainingSet() && !check->IsObjectInCheckList(*ship))
        check->AddObjectToCheckList(*ship, ProximityCheck::TT_INSIDE);
}

void AsteroidField::HandleShipExitSet(RKEvent* event)
{
    const ObjectClass* const ship = AsShip(event->GetDestination());
    const auto* const exit = Cast<RKStringEvent>(event);
    // The event carries the name of the set that was left; exits from other sets do not concern
    // the field.
    if (!ship || !exit || !GetContainingSet() || exit->GetValue() != RKString(GetContainingSet()->GetName()))
        return;
    if (check)
        check->RemoveObjectFromCheckList(*ship);
    std::erase(nearShips, ship);
}

void AsteroidField::HandleProximityEvent(RKEvent* event)
{
    const auto* const proximity = Cast<ProximityEvent>(event);
    const ObjectClass* const ship = proximity ? AsShip(proximity->GetObject()) : nullptr;
    if (ship && check && !ship->IsWarping()) {
        // Each crossing flips the trigger, so the next event for this ship is the opposite
        // crossing. The trigger thus also tells which way the ship has just gone.
        if (check->GetTriggerType(*ship) == ProximityCheck::TT_INSIDE) {
            check->SetTriggerType(*ship, ProximityCheck::TT_OUTSIDE);
            nearShips.emplace_back(ship);
        } else {
            check->SetTriggerType(*ship, ProximityCheck::TT_INSIDE);
            std::erase(nearShips, ship);
        }
    }
    CallNextHandler(event);
}
