/*
 * Runs one tractor beam from its start to its end. Each call of Fire checks the line to the
 * target, aims the beam, starts it if need be, and then hands the touched object to the current
 * mode, which spends strength on moving it. The contact, the graphic and the reference to a
 * docking object last from call to call, and StopFiring winds them up. While docking, collisions
 * between the ship and the object are off, and some projector has to switch them on again.
 */
#include "ships/weapons/TractorBeamProjector.h"

#include "effects/weapons/TractorBeamGraphic.h"
#include "framework/GameClock.h"
#include "framework/objects/Record.h"
#include "ships/ShipClass.h"
#include "ships/properties/TractorBeamProperty.h"
#include "ships/subsystems/ImpulseEngineSubsystem.h"
#include "ships/subsystems/PowerSubsystem.h"
#include "ships/weapons/TractorBeamSystem.h"
#include "world/sets/SetClass.h"

#include <algorithm>
#include <utility>

TractorBeamProjector::TractorBeamProjector(std::int32_t id)
    : EnergyWeapon(id), beam(*this, ET_TRACTOR_BEAM_STARTED_HITTING, ET_TRACTOR_BEAM_STOPPED_HITTING)
{}

TractorBeamProjector::~TractorBeamProjector()
{
    // The scene holds the graphic as well, so it would stay there after the projector is gone.
    if (graphic && graphic->GetParent())
        graphic->GetParent()->DetachChild(graphic);
}

TractorBeamProperty* TractorBeamProjector::GetProperty() const { return GetPropertyAs<TractorBeamProperty>(); }

TractorBeamSystem* TractorBeamProjector::GetTractorSystem() const
{
    return Cast<TractorBeamSystem>(GetParentSubsystem());
}

void TractorBeamProjector::SetProperty(SubsystemProperty* newProperty)
{
    EnergyWeapon::SetProperty(newProperty);
    // The beam has a factor of its own, which has to follow each change of property.
    beam.SetDamageRadiusFactor(GetDamageRadiusFactor());
}

void TractorBeamProjector::Update(float dt)
{
    // The charge also limits the reach, so it is filled up before the rest of the update.
    SetChargeLevel(GetMaxCharge());
    EnergyWeapon::Update(dt);
}

// -- Reach ------------------------------------------------------------------------------------------------------------

bool TractorBeamProjector::CanFire() const
{
    const ShipClass* const ship = GetParentShip();
    const PowerSubsystem* const plant = ship ? ship->GetPowerSubsystem() : nullptr;
    // The lower limit for a running beam stops it from flickering near the threshold. With a
    // battery limit of 1000, a beam starts at 50 and holds out down to 10.
    return plant && IsFitToFire() &&
           plant->GetMainBatteryPower() >= plant->GetMainBatteryLimit() * (IsFiring() ? 0.01f : 0.05f);
}

RKPoint3 TractorBeamProjector::CalculateRoughDirection() const
{
    return GetProperty() ? ToWorldDirection(GetProperty()->GetRoughDirection()) : NiPoint3();
}

NiPoint3 TractorBeamProjector::GetWorldEmitter() const
{
    return GetParentShip()->GetNode()->GetWorld().Apply(GetDamagePoint());
}

bool TractorBeamProjector::IsInReach(const NiPoint3& modelOffset) const
{
    constexpr float reachPerCharge = 500;

    // A charge of 3 gives 1500 units, but a maximum distance of 1000 would cut that to 1000.
    const float reach = std::min(GetChargeLevel() * reachPerCharge, GetMaxDamageDistance());
    return GetProperty() && modelOffset.SqrLength() <= reach * reach && GetProperty()->Contains(modelOffset);
}

bool TractorBeamProjector::HasClearShot() const
{
    // Fire has made sure that there is a ship. In turn, the checks below let the rest of Fire use
    // the tractor system and the property without testing them.
    const ShipClass& ship = *GetParentShip();
    const std::optional<NiPoint3> aimPoint = GetVisibleAimPoint();
    return aimPoint && GetTractorSystem() && IsInReach(ship.ToModelSpace(*aimPoint) - GetDamagePoint()) &&
           BeamContact::FindNearest(ship, GetWorldEmitter(), *aimPoint).object == GetTarget().object.Get();
}

// -- The beam ---------------------------------------------------------------------------------------------------------

bool TractorBeamProjector::Fire(float dt, bool withSounds)
{
    // The set is needed too, because a new beam attaches its graphic to the set's effect root.
    if (!GetParentShip() || !GetParentShip()->GetContainingSet())
        return false;
    if (!HasClearShot()) {
        StopFiring();
        return false;
    }

    auto& object = static_cast<DamageableObject&>(*GetTarget().object); // Nothing else can be hit.
    // The clear shot was tested to the aim point, but the beam goes to the center of the bound.
    // UpdateHit therefore searches again and may find something else, or nothing.
    beam.Aim(GetWorldEmitter(), object.GetWorldBound().center);
    if (!IsFiring() || !graphic)
        StartBeam(withSounds);
    // Comes before the object is moved, so that the hulls do not collide on the way into the bay.
    if (GetTractorSystem()->IsDocking())
        SuspendCollisions(object);
    UpdateHit(dt);
    if (IsFiring()) // A completed docking ends the beam.
        graphic->UpdateBeam(beam.start, beam.direction, beam.length, gameClock.gameTime);
    return IsFiring();
}

void TractorBeamProjector::StartBeam(bool withSounds)
{
    constexpr float growthSpeed = 500; // units a second

    beam.Release(); // A contact may be left from a saved game.
    ShipClass& ship = *GetParentShip();
    if (!graphic)
        graphic = new TractorBeamGraphic(GetProperty()->tractorBeamWidth, ship);
    // The graphic is reused for later beams, but StopFiring detaches it, so each beam attaches it
    // again.
    ship.GetContainingSet()->GetEffectRoot()->AttachChild(graphic, true);
    graphic->UpdateProperties();
    graphic->UpdateEffects();
    // A beam of 250 units takes half a second to grow.
    graphic->BeginBeam(gameClock.gameTime, beam.length / growthSpeed);
    SetFiring(true);

    if (withSounds)
        PlayLoopSound(GetFireSound(), GetSoundPriority(0.5f));
    PostToShip(ET_TRACTOR_BEAM_STARTED_FIRING, GetTarget().object);
    PostToShip(ET_WEAPON_FIRED, GetTarget().object);
}

void TractorBeamProjector::UpdateHit(float dt)
{
    const ShipClass& ship = *GetParentShip();
    const BeamContact::Hit hit = BeamContact::FindNearest(ship, beam.start, beam.GetEnd());
    if (!hit.object)
        return beam.Release();
    // Ends the drawn beam at the object.
    beam.length = hit.distance;
    // Only a change of object counts as a new touch; otherwise the object would be told of a hit
    // in every update.
    if (hit.object != beam.GetTouched())
        beam.Touch(*hit.object, graphic->GetThirdChild());

    const ImpulseEngineSubsystem* const engines = ship.GetImpulseEngineSubsystem();
    // With 200 at this distance, engines at half condition and a dt of 0.1, the strength is 200 *
    // 0.5 * 0.1 = 10. A ship without engines has no reduction.
    const float strength = GetStrengthAt(hit.distance) * (engines ? engines->GetCombinedConditionPercentage() : 1) * dt;
    // The mode returns what it did not spend. If 4 of 10 comes back, the system is charged 6.
    GetTractorSystem()->AddStrengthUsed(strength - MoveTarget(*hit.object, strength, dt));
}

void TractorBeamProjector::StopFiring()
{
    if (IsFiring()) {
        // Has to come before RestoreCollisions, which looks for another firing projector and could
        // otherwise pick this one.
        SetFiring(false);
        RestoreCollisions();
        if (graphic)
            graphic->StopBeam();
        if (graphic && graphic->GetParent())
            graphic->GetParent()->DetachChild(graphic);
        StopFireSounds();
        PostToShip(ET_TRACTOR_BEAM_STOPPED_FIRING, GetTarget().object);
    }
    beam.Release();
    EnergyWeapon::StopFiring();
}

// -- Collisions while docking -----------------------------------------------------------------------------------------

// What a script or another projector has switched off is left to them.
void TractorBeamProjector::SuspendCollisions(DamageableObject& object)
{
    ShipClass& ship = *GetParentShip();
    // This is also the way out in later updates of the same docking, when the collisions are
    // already off.
    if (!ship.CanCollide(&object))
        return;
    // The projector remembers one object, so the former one gets its collisions back before it is
    // forgotten.
    if (docking != &object)
        RestoreCollisions();
    ship.EnableCollisionsWith(object, false);
    docking = &object;
}

// Another projector that goes on with the docking takes over, so that the hulls do not touch in between.
void TractorBeamProjector::RestoreCollisions()
{
    // Clearing the reference first makes a second call harmless.
    DamageableObject* const object = std::exchange(docking, nullptr);
    if (!object || !GetParentShip())
        return;
    if (const TractorBeamSystem* const system = GetTractorSystem(); system && system->IsDocking()) {
        for (const auto& child : system->GetChildSubsystems()) {
            auto* const other = Cast<TractorBeamProjector>(child.get());
            // A projector that already answers for an object is passed over, since taking this one
            // would make it forget the other.
            if (other && other->IsFiring() && other->IsAimingAt(*object) && !other->docking) {
                other->docking = object;
                return;
            }
        }
    }
    GetParentShip()->EnableCollisionsWith(*object, true);
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void TractorBeamProjector::Fields(Record& record)
{
    EnergyWeapon::Fields(record);
    record.Flag(docking.Get() != nullptr); // Whether it owes collisions. A load uses the reference below instead.
    beam.LineFields(record);
    beam.ContactField(record);
    record.Ref(docking);
}

// A loaded projector is not firing. If the docking goes on, its next beam suspends the collisions again.
void TractorBeamProjector::FixupPtrs()
{
    // The base class goes first, because restoring needs the ship and the system.
    EnergyWeapon::FixupPtrs();
    RestoreCollisions();
}
