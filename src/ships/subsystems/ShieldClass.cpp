/*
 * Keeps the points of the six shield facings, charges them, and answers which facing a shot meets.
 * Update gathers time and power until a step is due, then spends them in ChargeWhileUp or
 * ChargeWhileDown; both charge through Boost and refresh the sampled percentages and their
 * watchers. Points and samples are separate state, so a change through SetCurShields or
 * BoostShield shows in the samples only after the next step. Network messages carry fractions of
 * the maximum, which the receiver scales by its own ratings, so the property must be set before
 * they are read.
 */
#include "ships/subsystems/ShieldClass.h"

#include "framework/EventTypes.h"
#include "framework/math/RKGeomUtils.h"
#include "framework/objects/Record.h"
#include "ships/ShieldSpace.h"
#include "ships/ShipClass.h"
#include "ships/subsystems/PowerSubsystem.h"

#include <algorithm>
#include <cmath>
#include <numeric>

constexpr float CHARGE_INTERVAL = 0.5f;    // seconds
constexpr float CHARGE_EFFICIENCY = 0.85f; // The share of the power received that reaches the facings.
constexpr float FACINGS = ShieldClass::NUM_SHIELDS;

constexpr auto IsFacing = &ShieldProperty::IsFacing;

// A facing whose maximum is 0 counts as empty, which also avoids a division by zero. One such
// facing holds the weakest percentage of the whole generator at 0.
static float Fraction(float points, float maximum) { return maximum > 0 ? points / maximum : 0; }

void ShieldClass::SetProperty(SubsystemProperty* newProperty)
{
    // The base class stores the property first, because GetMaxShields reads the ratings from it.
    // With a null property all maxima are 0 and the facings end up empty.
    PoweredSubsystem::SetProperty(newProperty);
    for (std::int32_t facing = 0; facing < NUM_SHIELDS; ++facing) {
        At(facing).points = GetMaxShields(facing);
        At(facing).isDamaged = false;
    }
}

void ShieldClass::TurnOn()
{
    // A generator without a ship has no cloak to wait for and may turn on.
    if (const ShipClass* const ship = GetParentShip(); !ship || !ship->IsCloakEngaged())
        PoweredSubsystem::TurnOn();
}

void ShieldClass::HandleSetShieldState(RKEvent* event)
{
    if (const auto* const state = Cast<RKBoolEvent>(event))
        Turn(state->GetValue());
}

// -- Charging ---------------------------------------------------------------------------------------------------------

// A step spends what was received up to the previous update, and drops the time beyond the interval.
void ShieldClass::Update(float dt)
{
    chargeTime += dt;
    chargePower += GetPowerReceived();
    if (chargeTime >= CHARGE_INTERVAL) {
        if (IsOperating())
            ChargeWhileUp();
        else
            ChargeWhileDown();
        // With updates of 0.3 seconds a step comes at 0.6 and the count restarts at 0, not 0.1.
        // That costs no charge while the generator is up, since the step spends all the gathered
        // power whatever its length.
        chargeTime = 0;
        chargePower = 0;
    }
    PoweredSubsystem::Update(dt);
}

void ShieldClass::ChargeWhileUp()
{
    const ShieldProperty* const ratings = GetProperty();
    // Each facing gets an equal share: of 120 power gathered, 120 / 6 * 0.85 = 17. What a full
    // facing returns from Boost is not passed on to the others.
    const float power = chargePower / FACINGS * CHARGE_EFFICIENCY;
    float lowest = 1;
    for (std::int32_t facing = 0; facing < NUM_SHIELDS; ++facing) {
        float percentage = 0;
        if (ratings) {
            Boost(*ratings, facing, power);
            percentage = Fraction(At(facing).points, ratings->GetMaxShields(facing));
        }
        At(facing).sample.Set(percentage);
        lowest = std::min(lowest, percentage);
    }
    weakest.Set(lowest);
}

// A generator that is merely off buys a whole second's charge at every step, so it charges faster than one that is on.
void ShieldClass::ChargeWhileDown()
{
    const ShieldProperty* const ratings = GetProperty();
    PowerSubsystem* const plant = GetParentShip() ? GetParentShip()->GetPowerSubsystem() : nullptr;
    const bool disabled = IsDisabled();
    for (std::int32_t facing = 0; facing < NUM_SHIELDS; ++facing) {
        if (disabled)
            At(facing).points = 0;
        else if (ratings && plant)
            plant->AddPower(Boost(*ratings, facing, plant->StealPower(ratings->normalPowerPerSecond / FACINGS)));
        // The samples read 0 although the points may be rising, so displays and watchers see the
        // shields as down.
        At(facing).sample.Set(0);
    }
    weakest.Set(0);
}

float ShieldClass::BoostShield(std::int32_t facing, float power)
{
    // Power that is not finite is dropped, and the 0 returned keeps it out of the caller's
    // accounts. For a number that is no facing, or without ratings, all the power comes back
    // unused.
    if (!std::isfinite(power))
        return 0;
    const ShieldProperty* const ratings = GetProperty();
    return ratings && IsFacing(facing) ? Boost(*ratings, facing, power) : power;
}

float ShieldClass::Boost(const ShieldProperty& ratings, std::int32_t facing, float power)
{
    if (ratings.normalPowerPerSecond <= 0)
        return power;
    // At a normal power of 600 and a charge of 10 points per second, one unit of power buys 10 * 6
    // / 600 = 0.1 points. A facing at 995 of 1000 that gets 100 power would reach 1005, so it
    // stops at 1000 and 5 / 0.1 = 50 power comes back. With a charge rate of 0 the points stay and
    // nothing comes back.
    const float pointsPerPower = ratings.GetShieldChargePerSecond(facing) * (FACINGS / ratings.normalPowerPerSecond);
    const float maximum = ratings.GetMaxShields(facing);
    const float wanted = At(facing).points + pointsPerPower * power;
    At(facing).points = std::max(std::min(wanted, maximum), 0.f);
    return wanted > maximum && pointsPerPower > 0 ? (wanted - maximum) / pointsPerPower : 0;
}

// The smallest facing is served first, so what it cannot hold goes to the larger ones.
void ShieldClass::RedistributeShields()
{
    std::array<std::int32_t, NUM_SHIELDS> order;
    std::iota(order.begin(), order.end(), 0);
    // The facing number breaks ties, so equal maxima are served in a fixed order.
    std::ranges::sort(order, {}, [this](std::int32_t facing) { return std::pair(GetMaxShields(facing), facing); });

    float remaining = 0, open = FACINGS;
    for (const FacingState& state : facings)
        remaining += state.points;
    for (const std::int32_t facing : order) {
        // The divisor counts the facings still to be served, this one included. With 900 points,
        // one maximum of 100 and five of 300, the first share is 150 but only 100 fit; the other
        // five then get 800 / 5 = 160 each. The next line must subtract what the facing really
        // took, not its share.
        SetCurShields(facing, remaining / open--);
        remaining -= At(facing).points;
    }
}

// -- Facings ----------------------------------------------------------------------------------------------------------

float ShieldClass::GetCurShields(std::int32_t facing) const { return IsFacing(facing) ? At(facing).points : 0; }

void ShieldClass::SetCurShields(std::int32_t facing, float points)
{
    // NaN would pass through both limits, since every comparison with it is false, so it is
    // refused beforehand. Infinity simply fills the facing.
    if (IsFacing(facing) && !std::isnan(points))
        At(facing).points = std::max(std::min(points, GetMaxShields(facing)), 0.f);
}

float ShieldClass::GetMaxShields(std::int32_t facing) const
{
    const ShieldProperty* const ratings = GetProperty();
    return ratings ? ratings->GetMaxShields(facing) : 0;
}

float ShieldClass::GetShieldChargePerSecond(std::int32_t facing) const
{
    const ShieldProperty* const ratings = GetProperty();
    return ratings ? ratings->GetShieldChargePerSecond(facing) : 0;
}

float ShieldClass::GetShieldPercentage() const
{
    // This works on the current points, so between two steps it can differ from the value that the
    // weakest facing's watcher sees.
    const ShieldProperty* const ratings = IsOperating() ? GetProperty() : nullptr;
    if (!ratings)
        return 0;
    float lowest = 1;
    for (std::int32_t facing = 0; facing < NUM_SHIELDS; ++facing)
        lowest = std::min(lowest, Fraction(At(facing).points, ratings->GetMaxShields(facing)));
    return lowest;
}

float ShieldClass::GetSingleShieldPercentage(std::int32_t facing) const
{
    return IsFacing(facing) ? At(facing).sample.percentage : 0;
}

FloatRangeWatcher* ShieldClass::GetShieldWatcher(std::int32_t facing)
{
    // The watchers are members of this generator, so the pointer is good only as long as the
    // generator lives.
    if (facing == NUM_SHIELDS)
        return &weakest.watcher;
    return IsFacing(facing) ? &At(facing).sample.watcher : nullptr;
}

bool ShieldClass::IsShieldBreached(std::int32_t facing) const
{
    // The points alone do not decide: while the generator is off they may be full, and the facing
    // still counts as breached.
    return IsFacing(facing) && (!IsOperating() || At(facing).points < 1 || At(facing).isDamaged);
}

bool ShieldClass::IsAnyShieldBreached() const
{
    for (std::int32_t facing = 0; facing < NUM_SHIELDS; ++facing)
        if (IsShieldBreached(facing))
            return true;
    return false;
}

bool ShieldClass::IsShieldDamaged(std::int32_t facing) const { return IsFacing(facing) && At(facing).isDamaged; }

void ShieldClass::SetShieldDamaged(std::int32_t facing, bool damaged)
{
    if (IsFacing(facing))
        At(facing).isDamaged = damaged;
}

RKColorA ShieldClass::GetShieldGlowColor() const { return ReadProperty(&ShieldProperty::shieldGlowColor); }

float ShieldClass::GetShieldGlowDecay() const { return ReadProperty(&ShieldProperty::shieldGlowDecay); }

// -- Geometry ---------------------------------------------------------------------------------------------------------

std::int32_t ShieldClass::GetShieldForDirection(const NiPoint3& direction)
{
    // The axis with the largest component wins, so the direction needs no unit length. (-0.2,
    // -0.9, 0.3) gives the rear, as -y is 0.9. A zero vector ties on all axes and gives the front.
    struct Candidate {
        float extent;
        std::int32_t facing;
    };
    // Of equal candidates the first wins.
    const Candidate candidates[] = {{direction.y, FRONT_SHIELDS},   {direction.z, TOP_SHIELDS},
                                    {direction.x, RIGHT_SHIELDS},   {-direction.y, REAR_SHIELDS},
                                    {-direction.z, BOTTOM_SHIELDS}, {-direction.x, LEFT_SHIELDS}};
    return std::ranges::max_element(candidates, {}, &Candidate::extent)->facing;
}

std::int32_t ShieldClass::GetShieldForSegment(const NiPoint3& start, const NiPoint3& end) const
{
    const ShipClass* const ship = GetParentShip();
    if (!ship)
        return NO_SHIELD;
    // In shield space the ship's ellipsoid is a unit sphere around the origin, so a plain sphere
    // test will do and the entry point is its own unit direction. The final sum settles close
    // cases: with entry (0.8, 0.6, 0) and true direction (0.45, 0.89, 0), x adds up to 2.05 and y
    // to 2.09, so the front takes the hit, not the right.
    const ShieldSpace space(*ship);
    const NiPoint3 from = space.FromWorld(start);
    NiPoint3 entry, exit;
    if (RKGeomUtils::LineSphereIntersection(from, space.FromWorld(end) - from, {}, 1, entry, exit) == 0)
        return NO_SHIELD;
    // The point's direction on the sphere counts twice, its true direction on the ellipsoid once.
    return GetShieldForDirection(2 * entry + space.Stretch(entry).Unitized());
}

// -- Records ----------------------------------------------------------------------------------------------------------

std::int32_t ShieldClass::WriteFacings(RKFileStream& stream) const
{
    for (std::int32_t facing = 0; facing < NUM_SHIELDS; ++facing)
        WriteFraction(stream, At(facing).points, GetMaxShields(facing));
    return stream.GetPos();
}

std::int32_t ShieldClass::ReadFacings(RKFileStream& stream, bool apply)
{
    std::array<float, NUM_SHIELDS> fractions;
    // All six are read even when they will not be applied, so that the stream stands behind them
    // for the next reader.
    for (float& fraction : fractions)
        fraction = ReadFraction(stream);
    // After a stream error no facing changes, rather than just some of them. A fraction of 0.5
    // gives 400 points where the local maximum is 800.
    if (apply && !stream.GetError())
        for (std::int32_t facing = 0; const float fraction : fractions) {
            SetCurShields(facing, fraction * GetMaxShields(facing));
            ++facing;
        }
    return stream.GetPos();
}

std::int32_t ShieldClass::WriteNetState(RKFileStream& stream)
{
    PoweredSubsystem::WriteNetState(stream);
    return WriteFacings(stream);
}

std::int32_t ShieldClass::ReadNetState(RKFileStream& stream)
{
    // The base class's part comes first, in the order in which WriteNetState wrote it.
    PoweredSubsystem::ReadNetState(stream);
    return ReadFacings(stream, true);
}

std::int32_t ShieldClass::WriteNetStateTimed(RKFileStream& stream, bool receiverOwnsShip)
{
    PoweredSubsystem::WriteNetStateTimed(stream, receiverOwnsShip);
    return WriteFacings(stream);
}

std::int32_t ShieldClass::ReadNetStateTimed(RKFileStream& stream, float time)
{
    const bool isNewer = time > lastNetTime; // Asked first: the base class stores the time.
    PoweredSubsystem::ReadNetStateTimed(stream, time);
    return ReadFacings(stream, isNewer);
}

void ShieldClass::Sample::Fields(Record& record)
{
    // Holds a place in the record: 1 is written, and what is read back is dropped.
    float reserved = 1;
    record.Values(percentage);
    watcher.Fields(record);
    record.Values(reserved);
}

void ShieldClass::Fields(Record& record)
{
    PoweredSubsystem::Fields(record);
    for (FacingState& state : facings) {
        std::int8_t damaged = state.isDamaged; // A whole byte, also in streams that pack bools.
        record.Values(state.points, damaged);
        state.isDamaged = damaged != 0;
    }
    // A loop of its own, because the record holds the points and marks of all facings before the
    // first sample; merging the loops would change its layout.
    for (FacingState& state : facings)
        state.sample.Fields(record);
    weakest.Fields(record);
    record.Values(chargeTime, chargePower);
}

ClassHandlers ShieldClass::Handlers()
{
    return {On<&ShieldClass::HandleSetShieldState>(ET_SHIELDS_SET_STATE, "ShieldClass::HandleSetShieldState")};
}
