/*
 * Holds what the projectors of a ship share: the mode that their beams follow, and the account of
 * strength that they could spend and have spent. Projectors read the mode each time they move an
 * object and report their spending, and docking changes the mode from within that call. The mode
 * also travels over the network and, like the account, into saved games.
 */
#include "ships/weapons/TractorBeamSystem.h"

#include "framework/objects/Record.h"
#include "framework/properties/RKModelPropertySet.h"
#include "ships/ShipClass.h"
#include "ships/properties/ObjectEmitterProperty.h"
#include "ships/subsystems/ImpulseEngineSubsystem.h"
#include "ships/weapons/TractorBeamProjector.h"

void TractorBeamSystem::SetParentShip(ShipClass* ship)
{
    WeaponSystem::SetParentShip(ship);
    // The spent strength is a load on the engines, so they need to know this system. A ship
    // without engines gets no link.
    if (ImpulseEngineSubsystem* const engines = ship ? ship->GetImpulseEngineSubsystem() : nullptr)
        engines->SetTractorBeamSystem(this);
}

void TractorBeamSystem::Update(float dt)
{
    // Reset before the base class updates, so that spending reported during the update starts from
    // zero.
    strengthUsed = 0;
    WeaponSystem::Update(dt);
    strengthCapacity = GetStrengthCapacity();
}

void TractorBeamSystem::StopFiring()
{
    MirroredOrders::StopFiring();
    // A docking that was broken off does not resume with the next beam.
    mode = TBS_TOW;
}

float TractorBeamSystem::GetStrengthCapacity() const
{
    float capacity = 0;
    for (const auto& child : GetChildSubsystems())
        if (const auto* const projector = Cast<TractorBeamProjector>(child.get()))
            capacity += projector->GetMaxDamage();
    return capacity;
}

NiPoint3 TractorBeamSystem::GetDockPoint() const
{
    const ShipClass* const ship = GetParentShip();
    if (!ship)
        return {};
    if (RKModelPropertySet* const properties = ship->GetPropertySet()) {
        const auto emitters = properties->GetPropertiesByType(CT_OBJECT_EMITTER_PROPERTY);
        for (emitters->RKBeginIteration(); const RKModelPropertyInstance* entry = emitters->RKGetNext();) {
            // The query by type is what makes this cast valid.
            const auto& emitter = static_cast<const ObjectEmitterProperty&>(*entry->GetProperty());
            if (emitter.emittedObjectType == ObjectEmitterProperty::OEP_SHUTTLE)
                return ship->GetNode()->GetWorld().Apply(emitter.position);
        }
    }
    // Reached when the ship has no property set, or no emitter in it launches shuttles.
    return ship->GetWorldLocation();
}

std::int32_t TractorBeamSystem::WriteNetState(RKFileStream& stream)
{
    WeaponSystem::WriteNetState(stream);
    // One signed byte, after the base class's state; ReadNetState relies on both.
    stream.WriteChar(static_cast<std::int8_t>(mode));
    return stream.GetPos();
}

std::int32_t TractorBeamSystem::ReadNetState(RKFileStream& stream)
{
    WeaponSystem::ReadNetState(stream);
    // The error is tested after the read, so a stream that ends early leaves the mode as it was.
    if (const std::int32_t newMode = stream.ReadChar(); !stream.GetError())
        mode = newMode;
    return stream.GetPos();
}

void TractorBeamSystem::Fields(Record& record)
{
    WeaponSystem::Fields(record);
    // Written but not used again: the ship knows its engines.
    const ShipClass* const ship = record.IsSaving() ? GetParentShip() : nullptr;
    // Zero stands for a ship without engines, and is the starting value when loading.
    std::int32_t enginesID =
        ship && ship->GetImpulseEngineSubsystem() ? ship->GetImpulseEngineSubsystem()->GetObjID() : 0;
    record.Values(enginesID, mode, strengthCapacity, strengthUsed);
}

ClassHandlers TractorBeamSystem::Handlers()
{
    using Self = TractorBeamSystem;
    return {
        On<&Self::StartFiringHandler>(ET_START_FIRING, "TractorBeamSystem::StartFiringHandler"),
        On<&Self::StopFiringHandler>(ET_STOP_FIRING, "TractorBeamSystem::StopFiringHandler"),
        On<&Self::StopFiringAtTargetHandler>(ET_STOP_FIRING_AT_TARGET, "TractorBeamSystem::StopFiringAtTargetHandler"),
    };
}
