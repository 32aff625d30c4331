/*
 * Walks a ship's principal subsystems and folds the values of their properties into one 32-bit
 * number. Each subsystem, with its children, gets a `DataChecksum` of its own, whose result is
 * then mixed into that of its parent. Weapon systems take a longer path, which adds the values of
 * each weapon and the torpedo types. Because every step also rotates the sum, the order of the
 * calls is part of the result: machines agree only if they add the same values in the same order.
 */
#include "ships/ShipDataChecksum.h"

#include "ships/ShipClass.h"
#include "ships/properties/ImpulseEngineProperty.h"
#include "ships/properties/PhaserProperty.h"
#include "ships/properties/PowerProperty.h"
#include "ships/properties/PulseWeaponProperty.h"
#include "ships/properties/RepairSubsystemProperty.h"
#include "ships/properties/SensorProperty.h"
#include "ships/properties/ShieldProperty.h"
#include "ships/properties/TorpedoSystemProperty.h"
#include "ships/properties/TorpedoTubeProperty.h"
#include "ships/properties/TractorBeamProperty.h"

#include <bit>

namespace {

// Each value is XORed into the sum, which then rotates left by 5 bits, so swapped values give
// another result. Mixing the bits 1 into a fresh sum turns 0x4C616D70 into 0x4C616D71 and then
// into 0x8C2DAE29.
class DataChecksum {
public:
    // The comma fold runs from left to right, so the order of the arguments counts.
    template <class... T> void Add(const T&... values) { (Mix(values), ...); }
    std::uint32_t Get() const { return sum; }

private:
    static constexpr std::uint32_t SEED = 0x4C616D70;
    static constexpr int ROTATION = 5;

    void MixBits(std::uint32_t bits) { sum = std::rotl(sum ^ bits, ROTATION); }

    // Small values are scaled up, so that their decimals count.
    void Mix(float value)
    {
        constexpr double small = 10, smallScale = 1e6, mediumScale = 1e4;

        // Works in double, so that scaling does not round the float's digits away. 0.3 becomes
        // 300000 and 25 becomes 250000, while 20000 stays as it is; 10 itself already takes the
        // medium scale.
        double size = std::abs(value);
        size *= size < small ? smallScale : size < mediumScale ? mediumScale : 1;
        // The test precedes the cast because converting a double that does not fit is undefined.
        // NaN, infinity and sizes from 2^63 up count as 0. Of larger integers the low 32 bits
        // remain.
        const auto bits = static_cast<std::uint32_t>(size < 0x1p63 ? static_cast<std::int64_t>(size) : 0);
        // The sign survives as a wrapped negation: -25 gives 2^32 - 250000.
        MixBits(value < 0 ? 0 - bits : bits);
    }
    // By its bits: read as a float, most sums would be too large or too small to leave a trace.
    void Mix(const DataChecksum& nested) { MixBits(nested.sum); }
    // Both states mix in a nonzero number, 7250000 or 3500000.
    void Mix(bool flag) { Mix(flag ? 7.25f : 3.5f); }
    void Mix(std::int32_t count) { Mix(static_cast<float>(count)); }
    void Mix(const NiPoint3& point) { Add(point.x, point.y, point.z); }
    void Mix(const AngleRange& range) { Add(range.max, range.min); }

    std::uint32_t sum = SEED;
};

} // namespace

// Visits the product of each character with its counterpart from the other end.
static void ForEachCharacterProduct(std::string_view text, auto visit)
{
    // For "abc" the products are 97 * 99, 98 * 98 and 99 * 97. The casts make bytes above 127
    // negative whether or not the platform's char is signed.
    for (std::size_t i = 0; i < text.size(); ++i)
        visit(static_cast<std::int8_t>(text[i]) * static_cast<std::int8_t>(text[text.size() - 1 - i]));
}

static DataChecksum SumSubsystem(const ShipSubsystem& subsystem)
{
    // Starts from the seed again, so a subsystem's sum does not depend on where it hangs in the
    // tree.
    DataChecksum sum;
    SubsystemProperty* const property = subsystem.GetProperty();
    if (property)
        sum.Add(property->maxCondition, property->disabledPercentage, property->position, property->radius,
                property->repairComplexity);
    // The children come between the two halves of the parent's values, and are counted even if the
    // parent has no property.
    for (const auto& child : subsystem.GetChildSubsystems())
        sum.Add(SumSubsystem(*child));
    if (property)
        sum.Add(property->critical, subsystem.IsInvincible(), property->targetable, property->primary);
    if (const auto* const powered = Cast<PoweredSubsystemProperty>(property))
        sum.Add(powered->normalPowerPerSecond);
    return sum;
}

static void AddFiringArc(DataChecksum& sum, const FiringArc& arc)
{
    // The height angles go in before the width angles, and each range puts its maximum first.
    sum.Add(arc.forward, arc.up, arc.GetOrientationRight(), arc.arcHeightAngles, arc.arcWidthAngles);
}

static DataChecksum SumWeapon(const ShipSubsystem& weapon)
{
    DataChecksum sum;
    sum.Add(SumSubsystem(weapon));
    SubsystemProperty* const property = weapon.GetProperty();
    // A separate test, not part of the chain below, since a weapon can have these values as well
    // as those of its own kind.
    if (const auto* const energy = Cast<EnergyWeaponProperty>(property))
        sum.Add(energy->damageRadiusFactor, energy->maxCharge, energy->maxDamage, energy->maxDamageDistance,
                energy->minFiringCharge, energy->normalDischargeRate, energy->rechargeRate);

    if (const auto* const bank = Cast<PhaserProperty>(property)) {
        sum.Add(bank->forward, bank->up, bank->width, bank->length, bank->arcHeightAngles, bank->arcWidthAngles);
    } else if (const auto* const tube = Cast<TorpedoTubeProperty>(property)) {
        sum.Add(tube->direction, tube->right, tube->immediateDelay, tube->reloadDelay, tube->maxReady);
    } else if (const auto* const projector = Cast<TractorBeamProperty>(property)) {
        AddFiringArc(sum, *projector);
    } else if (const auto* const gun = Cast<PulseWeaponProperty>(property)) {
        AddFiringArc(sum, *gun);
        // The products are summed first and mixed in once, unlike those of the torpedo names. "ab"
        // gives 97 * 98 twice, thus 19012. Without a module name a 0 is mixed in, which still
        // rotates the sum.
        float module = 0;
        if (gun->moduleName)
            ForEachCharacterProduct(*gun->moduleName, [&](int product) { module += static_cast<float>(product); });
        sum.Add(gun->cooldownTime, module);
    }
    return sum;
}

static void AddAmmoType(DataChecksum& sum,
                        const TorpedoAmmoType ammo) // A copy, because asking for its name runs a script.
{
    const auto add = [&sum](std::int32_t product) { sum.Add(product); };
    sum.Add(ammo.GetMaxTorpedoes());
    ForEachCharacterProduct(ammo.m_pcModule.value_or(""), add);
    ForEachCharacterProduct(ammo.GetAmmoName().value_or(""), add);
    // The maximum count enters a second time here, as a factor of the launch speed.
    sum.Add(ammo.GetLaunchSpeed() * static_cast<float>(ammo.GetMaxTorpedoes()));
}

static DataChecksum SumWeaponSystem(const ShipSubsystem& system)
{
    DataChecksum sum;
    sum.Add(SumSubsystem(system));
    if (const auto* const property = Cast<WeaponSystemProperty>(system.GetProperty()))
        sum.Add(property->singleFire, property->aimedWeapon);
    // `SumSubsystem` has already covered the weapons as children. This second pass adds what is
    // particular to weapons.
    for (const auto& weapon : system.GetChildSubsystems())
        sum.Add(SumWeapon(*weapon));
    const ObjRef<TorpedoSystemProperty> magazine = Cast<TorpedoSystemProperty>(system.GetProperty());
    // `magazine` is tested before each type, since adding the previous one may have run a script.
    // The first slot without a type ends the loop: if slot 2 of 4 is empty, only 0 and 1 count.
    for (std::int32_t type = 0; magazine && type < magazine->numAmmoTypes && magazine->GetAmmoType(type); ++type)
        AddAmmoType(sum, *magazine->GetAmmoType(type));
    return sum;
}

// The values that only this kind of principal subsystem has.
static void AddPrincipalValues(DataChecksum& sum, SubsystemProperty* property)
{
    // A property of none of these classes adds nothing.
    if (const auto* const shields = Cast<ShieldProperty>(property)) {
        for (std::int32_t facing = 0; facing < ShieldProperty::NUM_SHIELDS; ++facing)
            sum.Add(shields->GetMaxShields(facing), shields->GetShieldChargePerSecond(facing));
    } else if (const auto* const plant = Cast<PowerProperty>(property)) {
        sum.Add(plant->backupBatteryLimit, plant->mainBatteryLimit, plant->backupConduitCapacity,
                plant->mainConduitCapacity, plant->powerOutput);
    } else if (const auto* const sensors = Cast<SensorProperty>(property)) {
        sum.Add(sensors->baseSensorRange);
    } else if (const auto* const engines = Cast<ImpulseEngineProperty>(property)) {
        sum.Add(engines->maxAccel, engines->maxAngularAccel, engines->maxAngularVelocity, engines->maxSpeed);
    } else if (const auto* const repair = Cast<RepairSubsystemProperty>(property)) {
        sum.Add(repair->maxRepairPoints);
    }
}

std::uint32_t ComputeShipDataChecksum(const ShipClass& ship)
{
    using enum Principal;
    const ShipSubsystemTable& table = ship.GetSubsystemTable();
    DataChecksum sum;
    // This order differs from that of the enum and must stay fixed. A principal subsystem that the
    // ship lacks is skipped without a trace in the sum.
    for (const Principal which : {HULL, SHIELDS, POWER, SENSORS, IMPULSE_ENGINES, WARP_ENGINE, REPAIR, CLOAK}) {
        if (const ShipSubsystem* const subsystem = table.GetPrincipal(which)) {
            sum.Add(SumSubsystem(*subsystem));
            AddPrincipalValues(sum, subsystem->GetProperty());
        }
    }
    for (const Principal which : {TORPEDOES, PHASERS, PULSE_WEAPONS, TRACTOR_BEAMS})
        if (const ShipSubsystem* const system = table.GetPrincipal(which))
            sum.Add(SumWeaponSystem(*system));
    return sum.Get();
}
