#pragma once

#include "framework/math/RKColorA.h"
#include "ships/properties/ShieldProperty.h"
#include "ships/subsystems/PoweredSubsystem.h"

#include <array>

// The shield generator. It charges six facings from the power that it receives, in steps on every second update.
//
// The facing percentages are samples taken at those steps. Hits and displays read the samples, so that a beam does not
// flicker between shield and hull; only `GetShieldPercentage` and the current values are live.
//
// A generator that is off or disabled reads 0 in every percentage and is breached on every facing. While it is off its
// facings go on charging from the batteries; while it is disabled they are empty.
//
// A number that is no facing reads as 0, false or null and ignores writes.
class ShieldClass : public PoweredSubsystem {
    RK_CLASS(ShieldClass, PoweredSubsystem, CT_SHIELD_SUBSYSTEM, Creatable{}, OwnHandlers{})

    using enum ShieldProperty::Facing; // FRONT_SHIELDS to RIGHT_SHIELDS, and NUM_SHIELDS
    static constexpr std::int32_t NO_SHIELD = -1;

    explicit ShieldClass(std::int32_t id = 0) : PoweredSubsystem(id) {}

    ShieldProperty* GetProperty() const { return GetPropertyAs<ShieldProperty>(); }
    void SetProperty(SubsystemProperty* newProperty) override; // Also fills all facings.
    void Update(float dt) override;
    void TurnOn() override; // Refused while the ship is cloaked, cloaking or decloaking.

    // -- Strength, in shield points -----------------------------------------------------------------------------------
    float GetCurShields(std::int32_t facing) const;
    void SetCurShields(std::int32_t facing, float points); // Limited to the range from 0 to the maximum.
    float GetMaxShields(std::int32_t facing) const;
    float GetShieldChargePerSecond(std::int32_t facing) const;
    // A sixth of the normal power per second buys one second's charge. Returns the power that the facing did not need.
    float BoostShield(std::int32_t facing, float power);
    // Fills all facings to one level, each at most to its maximum, from the points that they hold together.
    void RedistributeShields();

    // -- Percentages --------------------------------------------------------------------------------------------------
    float GetShieldPercentage() const;                          // Of the weakest facing, live.
    float GetSingleShieldPercentage(std::int32_t facing) const; // As sampled.
    FloatRangeWatcher* GetShieldWatcher(std::int32_t facing);   // NUM_SHIELDS watches the weakest facing.

    bool IsShieldBreached(std::int32_t facing) const; // Below one point, or marked as damaged.
    bool IsAnyShieldBreached() const;
    bool IsShieldDamaged(std::int32_t facing) const; // Only scripts set this mark.
    void SetShieldDamaged(std::int32_t facing, bool damaged);

    // -- Geometry -----------------------------------------------------------------------------------------------------
    static std::int32_t GetShieldForDirection(const NiPoint3& direction); // In the ship's model space or shield space.
    // The facing that a shot between two world points meets, or NO_SHIELD.
    std::int32_t GetShieldForSegment(const NiPoint3& start, const NiPoint3& end) const;
    static std::int32_t GetOppositeShield(std::int32_t facing)
    {
        return ShieldProperty::IsFacing(facing) ? facing ^ 1 : NO_SHIELD;
    }

    RKColorA GetShieldGlowColor() const;
    float GetShieldGlowDecay() const;

    std::int32_t WriteNetState(RKFileStream& stream) override;
    std::int32_t ReadNetState(RKFileStream& stream) override;
    std::int32_t WriteNetStateTimed(RKFileStream& stream, bool receiverOwnsShip) override;
    std::int32_t ReadNetStateTimed(RKFileStream& stream, float time) override;

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    struct Sample {
        float percentage = 1;
        FloatRangeWatcher watcher{&percentage};

        void Set(float value)
        {
            percentage = value;
            watcher.CheckValue();
        }
        void Fields(Record& record);
    };
    struct FacingState {
        float points = 1000;
        bool isDamaged = false;
        Sample sample;
    };

    FacingState& At(std::int32_t facing) { return facings[static_cast<std::size_t>(facing)]; }
    const FacingState& At(std::int32_t facing) const { return facings[static_cast<std::size_t>(facing)]; }
    float Boost(const ShieldProperty& ratings, std::int32_t facing, float power);
    void ChargeWhileUp();
    void ChargeWhileDown();
    std::int32_t WriteFacings(RKFileStream& stream) const;
    std::int32_t ReadFacings(RKFileStream& stream, bool apply);
    void HandleSetShieldState(RKEvent* event);

    std::array<FacingState, NUM_SHIELDS> facings;
    Sample weakest;
    float chargeTime = 0;  // Seconds since the last charge step.
    float chargePower = 0; // Received since then.
};
