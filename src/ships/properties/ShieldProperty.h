/*
 * Keeps a maximum strength and a charge rate for each facing, and one glow for the whole
 * generator. The public accessors all go through Read and Write, which check the facing. Rows
 * covers only the glow, and WriteInit adds the values per facing in loops of its own.
 */
#pragma once

#include "framework/math/RKColorA.h"
#include "ships/properties/PoweredSubsystemProperty.h"

#include <array>

// Describes the shield generator and its six facings.
class ShieldProperty : public PoweredSubsystemProperty {
    RK_CLASS(ShieldProperty, PoweredSubsystemProperty, CT_SHIELD_PROPERTY, Creatable{})
    using PoweredSubsystemProperty::PoweredSubsystemProperty;

    // Opposite facings differ in the lowest bit.
    enum Facing : std::int32_t {
        FRONT_SHIELDS,
        REAR_SHIELDS,
        TOP_SHIELDS,
        BOTTOM_SHIELDS,
        LEFT_SHIELDS,
        RIGHT_SHIELDS,
        // Must stay last: as the count of the facings it sizes both arrays and is the first number
        // that IsFacing rejects.
        NUM_SHIELDS
    };
    static constexpr bool IsFacing(std::int32_t facing) { return facing >= 0 && facing < NUM_SHIELDS; }

    // A number that is no facing reads as 0 and ignores writes.
    float GetMaxShields(std::int32_t facing) const { return Read(maxShields, facing); }
    void SetMaxShields(std::int32_t facing, float value) { Write(maxShields, facing, value); }
    float GetShieldChargePerSecond(std::int32_t facing) const { return Read(chargePerSecond, facing); }
    void SetShieldChargePerSecond(std::int32_t facing, float value) { Write(chargePerSecond, facing, value); }

    RKColorA shieldGlowColor;
    float shieldGlowDecay = 1;

    using Rows = PropertyRows<PropertyRow<"ShieldGlowColor", &ShieldProperty::shieldGlowColor>,
                              PropertyRow<"ShieldGlowDecay", &ShieldProperty::shieldGlowDecay>>;

    void Fields(Record& record) override;
    void WriteInit(RKFileStream& stream, const char* variable) override;

private:
    using PerFacing = std::array<float, NUM_SHIELDS>;

    static float Read(const PerFacing& values, std::int32_t facing)
    {
        // The check has to come before the cast, which would turn -1 into a huge index.
        return IsFacing(facing) ? values[static_cast<std::size_t>(facing)] : 0;
    }
    static void Write(PerFacing& values, std::int32_t facing, float value)
    {
        if (IsFacing(facing))
            values[static_cast<std::size_t>(facing)] = value;
    }

    // An entry left out of these lists would start at 0, so a new facing needs a value in both.
    PerFacing maxShields{1000, 1000, 1000, 1000, 1000, 1000};
    PerFacing chargePerSecond{1, 1, 1, 1, 1, 1};
};
