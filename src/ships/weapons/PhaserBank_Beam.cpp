// A shot from its start to its end, and the damage that it deals.

#include "ships/weapons/PhaserBank.h"
#include "effects/weapons/PhaserGraphic.h"
#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/actions/ActionSounds.h"
#include "framework/objects/Ownership.h"
#include "ships/ShipClass.h"
#include "ships/properties/PhaserProperty.h"
#include "ships/weapons/BeamGraphics.h"
#include "ships/weapons/WeaponSystem.h"
#include "world/sets/SetClass.h"

#include <utility>

// In seconds.
constexpr float BEAM_CHARGE_TIME = 0.35f, BEAM_EXTEND_TIME = 0.25f;
// Contact time is dealt as damage once it exceeds this. With frames of 0.2 seconds, the third
// frame deals one hit worth 0.6 seconds.
constexpr float DAMAGE_PORTION_TIME = 0.5f;

// The first successful call starts a shot and later calls carry it on. Each call checks charge,
// aim point and reach again, and a failure ends the running shot through StopFiring.
bool PhaserBank::Fire(float dt, bool withSounds)
{
    ShipClass* const ship = GetParentShip();
    // Hits and events may run scripts that remove the ship, so it is kept in use until the return.
    const ObjectInUse shipInUse(ship);
    const auto ceaseFire = [this] {
        StopFiring();
        return false;
    };
    if (!CanFire())
        return ceaseFire();
    const std::optional<NiPoint3> aimPoint = GetVisibleAimPoint();
    if (!aimPoint)
        return ceaseFire();
    const std::optional<Emitter> emitter = CanHitLocal(ship->ToModelSpace(*aimPoint));
    if (!emitter)
        return ceaseFire();

    if (!IsFiring())
        StartBeam(withSounds);
    else if (!graphic && beamState != BeamState::OFF) // A script's SetFiring starts no beam.
        ResumeBeam();
    // The beam is aimed anew on each call, so it follows both the ship and the target. The length
    // goes back to full range because UpdateHit has cut it to the last hit's distance, and the
    // next test would otherwise stop there.
    beam.Aim(ship->GetWorldLocation() + ToWorldDirection(emitter->point), *aimPoint);
    beam.length = maxPhaserRange;
    AdvanceBeam(dt, emitter->angle);
    // A hit's script may have stopped the shot inside AdvanceBeam, so the flag is asked instead of
    // returning true.
    return IsFiring();
}

// HideBeam comes first, as a beam may still be showing although the firing flag is off. The phase
// time must be set before ShowCharge, which hands it to the graphic.
void PhaserBank::StartBeam(bool withSounds)
{
    HideBeam();
    phaseStartTime = gameClock.gameTime;
    ShowCharge();
    beamState = BeamState::CHARGING;
    SetFiring(true);

    if (withSounds)
        PlayBeamSounds();
    // The events go out last, so that their handlers find the state, the flag and the sounds of a
    // shot under way.
    PostToShip(ET_PHASER_STARTED_FIRING, GetTarget().object);
    PostToShip(ET_WEAPON_FIRED, GetTarget().object);
}

// Takes a new graphic through the phases that a loaded shot has behind it. Its sounds have come back by themselves.
void PhaserBank::ResumeBeam()
{
    // Needed even for a shot that is past its charge, because it creates the graphic. ShowBeam
    // then takes the charge lights off again.
    ShowCharge();
    if (beamState == BeamState::CHARGING)
        return;
    ShowBeam();
    beam.Illuminate(graphic->GetThirdChild());
}

// The graphic is made for the first shot and kept for later ones. During the charge it hangs on
// the ship's node and moves with it.
void PhaserBank::ShowCharge()
{
    ShipClass& ship = *GetParentShip();
    if (!graphic)
        graphic = CreatePhaserGraphic(*GetProperty(), ship);
    ship.GetNode()->AttachChild(graphic, true);
    graphic->UpdateProperties();
    graphic->UpdateEffects();
    graphic->BeginCharge(phaseStartTime, BEAM_CHARGE_TIME);
}

void PhaserBank::ShowBeam()
{
    graphic->DetachChargeLights();
    graphic->BeginBeam(phaseStartTime, BEAM_EXTEND_TIME);
    // The beam is given in world coordinates, so the graphic moves from the ship's node to the
    // effect root of the set.
    GetParentShip()->GetContainingSet()->GetEffectRoot()->AttachChild(graphic, true);
    graphic->UpdateBeam(beam.start, beam.direction, beam.length, gameClock.gameTime);
}

void PhaserBank::PlayBeamSounds()
{
    const std::optional<std::string> start = GetFireStartSound(), loop = GetFireLoopSound();
    if (!start || !ActionSounds::Get().Has(start->c_str()) || !ActionSounds::Get().Has(loop->c_str()))
        return;
    const float priority = GetSoundPriority(0.6f);
    PlayStartSound(start->c_str(), priority - 0.01f);
    PlayLoopSound(loop->c_str(), priority);
}

// Each hit may run a script that stops the beam, so the state is read again after it.
void PhaserBank::AdvanceBeam(float dt, float firingAngle)
{
    const float now = gameClock.gameTime;
    if (beamState == BeamState::CHARGING) {
        // When the charge is complete, the phase clock starts again for the extension. Hits are
        // first tested on the next call.
        if (!graphic->UpdateCharge(now, firingAngle))
            return;
        phaseStartTime = now;
        ShowBeam();
        beamState = BeamState::EXTENDING;
        return;
    }

    // While the beam extends, it already finds what it touches and is shortened to it, but with a
    // time of 0 no damage gathers.
    if (beamState != BeamState::OFF)
        UpdateHit(beamState == BeamState::HITTING ? dt : 0);
    if (beamState != BeamState::OFF)
        graphic->UpdateBeam(beam.start, beam.direction, beam.length, now);
    if (beamState == BeamState::EXTENDING && graphic->IsBeamExtended()) {
        beamState = BeamState::HITTING;
        ApplyHitDamage(); // It carries no damage, but makes the first sparks.
    }
}

// The flag is cleared before anything that may run scripts, so a nested call skips this block.
// Contact time below a full portion, such as 0.3 seconds, is still dealt, and that must happen
// before Release lets go of the victim.
void PhaserBank::StopFiring()
{
    const ObjectInUse shipInUse(IsFiring() ? GetOwningObject() : nullptr);
    if (IsFiring()) {
        SetFiring(false);
        HideBeam();
        StopFireSounds();
        PostToShip(ET_PHASER_STOPPED_FIRING, GetTarget().object);
        ApplyHitDamage();
    }
    beam.Release();
    EnergyWeapon::StopFiring();
}

void PhaserBank::HideBeam()
{
    // The state is switched off first, so a second call does nothing. The old state tells which
    // lights the graphic still carries, since ShowBeam removes the charge lights.
    const BeamState state = std::exchange(beamState, BeamState::OFF);
    if (state == BeamState::OFF || !graphic)
        return;
    if (NiNode* const parent = graphic->GetParent())
        parent->DetachChild(graphic);
    if (state == BeamState::CHARGING)
        graphic->DetachChargeLights();
    else
        graphic->DetachStartLight();
}

// -- Hits -------------------------------------------------------------------------------------------------------------

void PhaserBank::UpdateHit(float dt)
{
    const BeamContact::Hit hit = BeamContact::FindNearest(*GetParentShip(), beam.start, beam.GetEnd());
    const auto* const struckShip = Cast<ShipClass>(hit.object);
    const std::int32_t facing = struckShip ? struckShip->GetLastShieldFacingHit() : -1;

    if (hit.object != beam.GetTouched()) {
        // The former victim gets its gathered time first, with its own hit point, normal and
        // facing, so these are overwritten only further down. Scripts run by that hit may destroy
        // the new object or stop the beam, and both are checked before the new contact begins.
        const ObjRef<DamageableObject> next = hit.object;
        ApplyHitDamage();
        beam.Release();
        if (!next || beamState == BeamState::OFF)
            return;
        beam.Touch(*next, graphic->GetThirdChild());
        hitTime = 0;
    }
    if (!hit.object)
        return;

    hitPoint = hit.point;
    hitNormal = hit.normal;
    hitFacing = facing;
    // The beam is drawn only as far as the contact.
    beam.length = hit.distance;
    hitTime += dt;
    if (hitTime > DAMAGE_PORTION_TIME)
        ApplyHitDamage();
}

// Deals the damage for the contact time that has gathered. What the shields let through goes on to the hull.
void PhaserBank::ApplyHitDamage()
{
    // The second strike looks this far past the first hit point. For a shield hit at distance 40,
    // the segment for the hull ends at 50.
    constexpr float reachBehindShields = 10;

    // Taken out first: the hit's scripts may stop the beam, which strikes once more.
    const float seconds = std::exchange(hitTime, 0.0f);
    const ObjRef<DamageableObject> victim = beam.GetTouched();
    ShipClass* const ship = GetParentShip();
    if (!victim || !ship || ship->IsBeingDestroyed())
        return;

    const ObjectInUse victimInUse(victim);
    // Copied because the first strike's scripts may change the beam before the second one uses it.
    const NiPoint3 start = beam.start, direction = beam.direction;
    const float distance = (hitPoint - start).Length();
    float damage = CalculateDamage(seconds, distance);
    // Other weapons have tested and hit the ship since this beam's last test.
    if (auto* const struckShip = Cast<ShipClass>(victim.Get()))
        struckShip->SetLastShieldFacingHit(hitFacing);
    if (victim->WeaponHit(start, start + direction * distance, hitPoint, hitNormal, damage, beam, this, ship))
        return;

    const NiPoint3 end = start + direction * (distance + reachBehindShields);
    NiPoint3 point, normal;
    if (victim && victim->SegmentHitTest(start, end, point, normal, true))
        victim->WeaponHit(start, end, point, normal, damage, beam, this, ship);
}
