// Whether a weapon system fires now, and how it is set up for that.

#include "ai/preprocessors/OptimizedFireScript.h"

#include "ships/ShipClass.h"
#include "ships/properties/PulseWeaponProperty.h"
#include "ships/subsystems/ShieldClass.h"
#include "ships/weapons/PhaserBank.h"
#include "ships/weapons/PhaserSystem.h"
#include "ships/weapons/PulseWeapon.h"
#include "ships/weapons/Torpedo.h"
#include "ships/weapons/TorpedoSystem.h"
#include "ships/weapons/TorpedoTube.h"
#include "ships/weapons/TractorBeamSystem.h"

#include <algorithm>
#include <cmath>
#include <numbers>

// Per second.
constexpr float EAGERNESS_RISE = 0.05f;
// From 0, eagerness needs 20 seconds of passing tests to reach 1, and from 1 it needs 40 seconds
// of failing ones to sink back to 0.
constexpr float EAGERNESS_FALL = 0.025f;

// A docking that has reached its second stage is not sent back to the first.
static void SetTractorMode(TractorBeamSystem& tractors, std::int32_t mode)
{
    // The mode counts only while the beams fire. A system that has stopped in stage 2 can
    // therefore begin again with stage 1.
    const bool isDrawingIn = tractors.IsFiring() && tractors.GetMode() == TractorBeamSystem::TBS_DOCK_STAGE_2;
    if (!isDrawingIn || mode != TractorBeamSystem::TBS_DOCK_STAGE_1)
        tractors.SetMode(mode);
}

static void DumbFireTubesFacing(const TorpedoSystem& torpedoes, const NiPoint3& point)
{
    // Its length does not matter, since only the sign of the dot product is tested: a tube less
    // than 90 degrees off the point fires.
    const NiPoint3 direction = point - torpedoes.GetWorldLocation();
    // The count and the child are fetched anew on each pass, so a script that changes the
    // subsystems leaves no stale iterator behind.
    for (std::int32_t i = 0; i < torpedoes.GetNumChildSubsystems(); ++i) // a launch runs scripts
        if (auto* const tube = Cast<TorpedoTube>(torpedoes.GetWeapon(i));
            tube && tube->CalculateRoughDirection().Dot(direction) > 0)
            tube->FireDumb(0, true);
}

// 1 unless the shot would meet a facing that is stronger than the mean of the others; then it falls from 0.5 to 0.
static float GetShieldWeakness(ObjectClass& target, const NiPoint3& from, const NiPoint3& to)
{
    const ShipClass* const ship = Cast<ShipClass>(&target);
    const ShieldClass* const shields = ship ? ship->GetShields() : nullptr;
    // A target that is no ship, or has no working shields, counts as entirely weak.
    if (!shields || !shields->IsOperating())
        return 1;
    const float struck = shields->GetCurShields(shields->GetShieldForSegment(from, to));
    float total = 0;
    for (std::int32_t facing = 0; facing < ShieldClass::NUM_SHIELDS; ++facing)
        total += shields->GetCurShields(facing);
    const float meanOfOthers = (total - struck) / (ShieldClass::NUM_SHIELDS - 1);
    // A facing of 800 against a mean of 400 gives atan(0.5) * 2 / pi, about 0.3. The value jumps
    // from 1 to 0.5 as soon as the struck facing is the stronger one, and the test for more than 0
    // guards the division.
    return struck > meanOfOthers && struck > 0 ? std::atan(meanOfOthers / struck) * 2 / std::numbers::pi_v<float> : 1;
}

// Of its fastest projectile; 0 for beams.
static float GetProjectileSpeed(WeaponSystem& system)
{
    // Without a current ammo type the speed is 0, which makes the range test in IsAimedAtTarget
    // fail.
    if (const TorpedoSystem* const torpedoes = Cast<TorpedoSystem>(&system))
        return torpedoes->GetCurrentAmmoType() ? torpedoes->GetCurrentAmmoType()->GetLaunchSpeed() : 0;
    float speed = 0;
    for (const auto& child : system.GetChildSubsystems())
        if (const PulseWeapon* const gun = Cast<PulseWeapon>(child.get()))
            speed = std::max(speed, gun->GetLaunchSpeed());
    return speed;
}

// In the ship's model space. Only tubes and pulse weapons have one.
static std::optional<NiPoint3> GetBoreDirection(ShipSubsystem* weapon)
{
    if (const TorpedoTube* const tube = Cast<TorpedoTube>(weapon))
        return tube->GetDirection();
    if (const PulseWeapon* const gun = Cast<PulseWeapon>(weapon); gun && gun->GetProperty())
        return gun->GetProperty()->forward;
    return {};
}

NiPoint3 OptimizedFireScript::Shot::GetAimPoint() const
{
    return subsystem ? NiPoint3(subsystem->GetWorldLocation()) : NiPoint3(target.GetWorldLocation());
}

// The flight time is estimated once, from the present distance to the aim point, and is not
// corrected for the way the target covers meanwhile. At 600 units and a speed of 60, the target is
// taken 10 seconds ahead.
NiPoint3 OptimizedFireScript::Shot::PredictAimPoint(float projectileSpeed) const
{
    const PhysicsObjectClass* const moving = Cast<PhysicsObjectClass>(&target);
    // Beams arrive with a speed of 0, which must not reach the division below. The negated
    // comparison also catches NaN.
    if (!moving || !(projectileSpeed > 0))
        return GetAimPoint();
    const float time = (GetAimPoint() - ship.GetWorldLocation()).Length() / projectileSpeed;
    const NiPoint3 center = PhysicsObjectClass::PredictPosition(moving->GetWorldLocation(), moving->GetVelocity(),
                                                                moving->GetAcceleration(), time);
    // The damage point is an offset in the target's model space, so it has to be turned by the
    // rotation expected at the time of impact, not by the present one.
    return subsystem ? center + moving->GetPredictedRotation(time) * subsystem->GetDamagePoint() : center;
}

void OptimizedFireScript::FireWeaponSystem(WeaponSystem& system, const Shot& shot)
{
    // Preparation comes first, so phaser power, eagerness and tractor mode are kept up even when
    // the aim test then fails.
    if (!PrepareWeaponSystem(system, shot) || !IsAimedAtTarget(system, shot)) {
        system.StopFiringAtTarget(&shot.target);
    } else if (const TorpedoSystem* const torpedoes = Cast<TorpedoSystem>(&system); torpedoes && dumbFiresTorpedoes) {
        // Dumb fire goes by where the target is now, not by the predicted point that
        // IsAimedAtTarget has used.
        DumbFireTubesFacing(*torpedoes, shot.GetAimPoint());
    } else {
        const NiPoint3 offset = shot.subsystem ? NiPoint3(shot.subsystem->GetDamagePoint()) : NiPoint3();
        system.StartFiringAt(&shot.target, &offset);
    }
}

// Returns whether the system may fire.
bool OptimizedFireScript::PrepareWeaponSystem(WeaponSystem& system, const Shot& shot)
{
    // Torpedoes branch off before the test for a dead target, so for them that decision lies with
    // PrepareTorpedoes.
    if (TorpedoSystem* const torpedoes = Cast<TorpedoSystem>(&system))
        return PrepareTorpedoes(*torpedoes, shot);
    if (shot.target.IsDeadOrDying())
        return false;
    if (PhaserSystem* const phasers = Cast<PhaserSystem>(&system))
        return PreparePhasers(*phasers, shot);
    if (TractorBeamSystem* const tractors = Cast<TractorBeamSystem>(&system))
        SetTractorMode(*tractors, tractorBeamMode);
    return true;
}

// The result feeds back on itself: a passing test raises the eagerness, which makes the next test
// easier to pass, and a failing one does the reverse. A decision once made thus tends to last.
bool OptimizedFireScript::PreparePhasers(PhaserSystem& phasers, const Shot& shot)
{
    // Setting the level posts an event, even if it stays the same.
    if (const std::int32_t level = usesHighPower ? PhaserSystem::PP_HIGH : PhaserSystem::PP_LOW;
        changesPhaserPower && phasers.GetPowerLevel() != level)
        phasers.SetPowerLevel(level);
    if (!hasSmartPhasers)
        return true;
    // The test must run before the update, so that it judges by the eagerness built up until the
    // previous call. Its verdict then counts for the whole time since that call: 10 seconds add
    // 0.5 or take away 0.25.
    const bool isWorthwhile = SmartPhaserTest(phasers, shot);
    const float elapsed = gameClock.gameTime - std::exchange(eagernessTime, gameClock.gameTime);
    phaserEagerness =
        std::clamp(phaserEagerness + elapsed * (isWorthwhile ? EAGERNESS_RISE : -EAGERNESS_FALL), 0.0f, 1.0f);
    return isWorthwhile;
}

// Phasers always fire within twice the distance at which they deal full damage, and never beyond six times that. In
// between they save their charge for a weak shield facing.
bool OptimizedFireScript::SmartPhaserTest(const PhaserSystem& phasers, const Shot& shot) const
{
    // The first bank stands for the whole system. Without one the reach is 1 unit, so the phasers
    // hold fire beyond 6 units.
    const PhaserBank* const bank = Cast<PhaserBank>(phasers.GetWeapon(0));
    const float reach = bank ? bank->GetMaxDamageDistance() : 1;
    const NiPoint3 from = phasers.GetWorldLocation(), to = shot.GetAimPoint();
    const float distance = (to - from).Length();
    if (distance < 2 * reach)
        return true;
    // A reach of 0 has to be turned away here, because the next step divides by it.
    if (distance > 6 * reach || !(reach > 0))
        return false;
    // Nearness falls from 1 at twice the reach to 0 at six times. With a reach of 50 and a
    // distance of 200 it is 0.5; a weak facing then gives 1.5, so the eagerness must exceed 0.25.
    // With no eagerness, a weak facing is fired at only within three times the reach, and a strong
    // one not at all.
    const float nearness = (6 * reach - distance) / (4 * reach);
    return GetShieldWeakness(shot.target, from, to) + phaserEagerness + nearness > 1.75f;
}

bool OptimizedFireScript::IsAimedAtTarget(WeaponSystem& system, const Shot& shot) const
{
    if (!system.ShouldBeAimed())
        return true;
    const float speed = GetProjectileSpeed(system);
    const NiPoint3 offset = shot.PredictAimPoint(speed) - shot.ship.GetWorldLocation();
    // Bore directions are in the ship's model space. The transpose of a rotation is its inverse,
    // so this brings the world offset into that space.
    NiPoint3 direction = shot.ship.GetWorldRotation().TransposeTimes(offset);
    // Unitize returns the former length and leaves a unit vector, which the cosine test below
    // relies on. With a speed of 0 the limit is 0 too, and every distance fails.
    if (direction.Unitize() >= Torpedo::MAX_LIFETIME * speed)
        return false;
    // One bore within the cone is enough for the whole system. If no child has a bore, the system
    // never counts as aimed.
    return std::ranges::any_of(system.GetChildSubsystems(), [&](const auto& weapon) {
        const std::optional<NiPoint3> bore = GetBoreDirection(weapon.get());
        return bore && bore->Dot(direction) > fireDotThreshold;
    });
}
