// Which points a bank can reach, and from where on its strip. Vectors are in the ship's model space.

#include "ships/weapons/PhaserBank.h"
#include "framework/math/RKGeomUtils.h"
#include "ships/ShipClass.h"
#include "ships/properties/PhaserProperty.h"
#include "ships/subsystems/PowerSubsystem.h"
#include "world/sets/SetClass.h"

#include <algorithm>
#include <cmath>
#include <numbers>

static float AngleOfCosine(float cosine) { return std::acos(std::clamp(cosine, -1.0f, 1.0f)); }

static bool IsInHalfOpen(const AngleRange& range, float angle) { return angle >= range.min && angle < range.max; }

static float MiddleOf(const AngleRange& range) { return (range.min + range.max) / 2; }

// From the centre of the ellipse to the emitter at that angle.
static NiPoint3 GetEmitterOffset(const PhaserProperty& strip, float angle)
{
    return strip.GetOrientationRight() * (strip.width * std::sin(angle)) +
           strip.forward * (strip.length * std::cos(angle));
}

// The angle of the target around the centre, from -pi to pi.
static float GetFiringAngle(const PhaserProperty& strip, const NiPoint3& toTarget)
{
    const NiPoint3 inPlane = (toTarget - strip.up * strip.up.Dot(toTarget)).Unitized();
    const float angle = AngleOfCosine(strip.forward.Dot(inPlane));
    return strip.GetOrientationRight().Dot(inPlane) >= 0 ? angle : -angle;
}

// The angle from the emitter's outward direction up to the target, measured across the strip.
static float GetElevation(const PhaserProperty& strip, const NiPoint3& emitterOffset, const NiPoint3& toTarget)
{
    const NiPoint3 outward = emitterOffset.Unitized(), along = outward.Cross(strip.up);
    const NiPoint3 sight = toTarget - emitterOffset;
    const NiPoint3 across = (sight - along * along.Dot(sight)).Unitized();
    const float elevation = AngleOfCosine(outward.Dot(across));
    return across.Dot(strip.up) < 0 ? -elevation : elevation;
}

// The emitter on the target's side fires if it can. Otherwise the opposite one may reach it across the top.
static std::optional<PhaserBank::Emitter> FindEmitter(const PhaserProperty& strip, const NiPoint3& target)
{
    constexpr float halfTurn = std::numbers::pi_v<float>;

    const NiPoint3 toTarget = target - strip.position;
    const float nearSide = GetFiringAngle(strip, toTarget);
    for (const float angle : {nearSide, std::signbit(nearSide) ? nearSide + halfTurn : nearSide - halfTurn}) {
        if (!IsInHalfOpen(strip.arcWidthAngles, angle))
            continue;
        const NiPoint3 offset = GetEmitterOffset(strip, angle);
        if (IsInHalfOpen(strip.arcHeightAngles, GetElevation(strip, offset, toTarget)))
            return PhaserBank::Emitter{strip.position + offset, angle};
    }
    return std::nullopt;
}

std::optional<PhaserBank::Emitter> PhaserBank::CanHitLocal(const NiPoint3& modelPoint) const
{
    const PhaserProperty* const strip = GetProperty();
    const std::optional<Emitter> emitter = strip ? FindEmitter(*strip, modelPoint) : std::nullopt;
    return emitter && IsInRange(modelPoint, emitter->point) && !IsBehindPlanet(modelPoint) ? emitter : std::nullopt;
}

bool PhaserBank::CanHit(const NiPoint3& worldPoint) const
{
    const ShipClass* const ship = GetParentShip();
    return ship && CanHitLocal(ship->ToModelSpace(worldPoint));
}

bool PhaserBank::IsInRange(const NiPoint3& modelPoint, const NiPoint3& emitter) const
{
    if (!IsFiring() && (modelPoint - emitter).SqrLength() > maxPhaserRange * maxPhaserRange)
        return false;
    const ShipClass* const ship = GetParentShip();
    const PowerSubsystem* const plant = ship ? ship->GetPowerSubsystem() : nullptr;
    return plant && GetDischargeRate() <= plant->GetPowerOutput();
}

// Tested from the centre of the ellipse, so that the result does not depend on the emitter.
bool PhaserBank::IsBehindPlanet(const NiPoint3& modelPoint) const
{
    const ShipClass& ship = *GetParentShip();
    if (!ship.GetContainingSet())
        return false;
    const MemberList& planets = ship.GetContainingSet()->GetClassObjectLists().FindClassEntry(CT_PLANET);
    return std::ranges::any_of(planets, [&](const BaseObjectClass* planet) {
        const NiTransform& world = ship.GetNode()->GetWorld();
        const NiPoint3 from = world.Apply(EnergyWeapon::GetPosition()), segment = world.Apply(modelPoint) - from;
        const NiBound bound = static_cast<const ObjectClass*>(planet)->GetWorldBound();
        NiPoint3 entry, exit;
        return RKGeomUtils::LineSphereIntersection(from, segment, bound.center, bound.radius, entry, exit) > 0;
    });
}

RKPoint3 PhaserBank::CalculateRoughDirection() const
{
    const PhaserProperty* const strip = GetProperty();
    if (!strip)
        return {};
    return ToWorldDirection(strip->GetDirection(MiddleOf(strip->arcWidthAngles), MiddleOf(strip->arcHeightAngles)));
}

void PhaserBank::ComputeArcPosition()
{
    arcPosition = EnergyWeapon::GetPosition();
    if (const PhaserProperty* const strip = GetProperty())
        arcPosition += GetEmitterOffset(*strip, MiddleOf(strip->arcWidthAngles));
}
