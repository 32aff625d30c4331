#pragma once

#include "framework/events/FloatRangeWatcher.h"
#include "framework/events/RKEventHandlerObject.h"
#include "framework/math/RKPoint3.h"
#include "framework/objects/Ownership.h"
#include "framework/properties/HeldProperty.h"
#include "framework/texts/OptionalText.h"

#include <vector>

class ShipClass;
class SubsystemProperty;

// A part of a ship that has its own condition: hull, power plant, engine, weapon, or a system that groups such parts as
// its children. A ship owns its top-level subsystems, and a subsystem owns its children. One that is in use when its
// ship is deleted (see ObjectInUse) stays until that use ends, and has no parent ship meanwhile.
//
// Tuning values come from the property that the subsystem was built from. Without one (a subsystem made by a script)
// they read 0 or false, and the maximum condition is 1.
//
// Condition changes are reported to the parent ship by queued events:
//   ET_SUBSYSTEM_DAMAGED                  whenever the condition is set below its maximum, repairs included
//   ..._DISABLED, ..._OPERATIONAL         when the condition crosses the disabled percentage
//   ..._DESTROYED                         when it reaches 0
//   ..._COMPLETELY_DESTROYED, ..._REBUILT               the same with the children counted in; sent by `Update`
//   ..._COMPLETELY_DISABLED, ..._PARTIALLY_OPERATIONAL  when `IsDisabled` changes; sent by `Update`
//
// All percentages are fractions: 1 is full.
class ShipSubsystem : public RKEventHandlerObject {
    RK_CLASS(ShipSubsystem, RKEventHandlerObject, CT_SHIP_SUBSYSTEM, Creatable{}, OwnHandlersAlone{})

    using List = std::vector<Owned<ShipSubsystem>>;

    explicit ShipSubsystem(std::int32_t id = 0);
    ~ShipSubsystem() override;

    // -- Property -----------------------------------------------------------------------------------------------------
    SubsystemProperty* GetProperty() const;
    virtual void SetProperty(SubsystemProperty* newProperty); // Also restores the condition to its maximum.

    const char* GetName() const;     // Null without a property. Valid until the next call.
    RKString GetDisplayName() const; // The localized name, or the name itself.
    float GetMaxCondition() const;
    bool IsCritical() const;
    bool IsTargetable() const;
    float GetRepairComplexity() const;
    float GetDisabledPercentage() const;
    float GetRadius() const;

    // -- Condition ----------------------------------------------------------------------------------------------------
    float GetCondition() const { return condition; }
    float GetConditionPercentage() const { return conditionPercentage; }
    // The mean over the children and, if it can be targeted, the subsystem itself.
    float GetCombinedConditionPercentage() const;
    void SetCondition(float value); // Limited to the maximum, but not to 0.
    void SetConditionPercentage(float percentage) { SetCondition(GetMaxCondition() * percentage); }
    void Repair(float points);
    float GetDamage() const { return GetMaxCondition() - condition; }
    float GetRepairPointsNeeded() const { return GetDamage() * GetRepairComplexity(); }
    // True below the disabled percentage, and when there are children and all of them are disabled.
    bool IsDisabled() const;

    bool IsInvincible() const { return invincible; }
    void SetInvincible(bool on); // Applies to all descendants too.

    FloatRangeWatcher& GetConditionWatcher() { return conditionWatcher; }
    FloatRangeWatcher& GetCombinedPercentageWatcher() { return combinedWatcher; }

    // -- Tree ---------------------------------------------------------------------------------------------------------
    ShipClass* GetParentShip() const;
    virtual void SetParentShip(ShipClass* ship); // Directs the condition events to that ship.
    ShipSubsystem* GetParentSubsystem() const { return parentSubsystem; }
    virtual void SetParentSubsystem(ShipSubsystem* parent) { parentSubsystem = parent; }

    // Takes ownership. Ignores a subsystem that already has an owner, or that contains this one.
    void AddChildSubsystem(ShipSubsystem* child);
    const List& GetChildSubsystems() const { return children; } // No entry is null.
    std::int32_t GetNumChildSubsystems() const { return static_cast<std::int32_t>(children.size()); }
    ShipSubsystem* GetChildSubsystem(std::int32_t index) const;            // Null when out of range.
    std::int32_t GetChildSubsystemIndex(const ShipSubsystem* child) const; // -1 when it is no child.
    std::int32_t GetLastChildSubsystemIndex() const { return GetNumChildSubsystems() - 1; }
    bool HasTargetableChildSubsystem() const;
    // The next child that is targetable and not destroyed, wrapping around. Never `current` itself.
    ShipSubsystem* GetNextTargetableChildSubsystem(const ShipSubsystem* current) const;

    // -- Position -----------------------------------------------------------------------------------------------------
    virtual RKPoint3 GetPosition() const; // In the ship's model space.
    RKPoint3 GetWorldLocation() const;
    // Whether a line from that world position first meets the hull within the subsystem's radius.
    bool IsHittableFromLocation(const NiPoint3& location) const;
    // The point in or on the hull where damage shows and weapons aim, in the ship's model space. It moves to the edge
    // of the hole when that part of the hull is shot away.
    RKPoint3 GetDamagePoint() const;
    void UpdateDamagePoint();

    // -- Updating -----------------------------------------------------------------------------------------------------
    static constexpr float UPDATE_INTERVAL = 0.33f; // seconds

    // `dt` is the time since the previous update, in seconds. Overrides call the base version first.
    virtual void Update(float dt);
    float GetLastUpdateLength() const { return lastUpdateLength; }

    // The owner calls this every frame. Once more than UPDATE_INTERVAL has gathered, `Update` gets a whole multiple of
    // it and the remainder is kept, so that power and recharge rates do not depend on the frame rate.
    void UpdateWhenDue(float dt)
    {
        updateAccumulator += dt;
        if (updateAccumulator > UPDATE_INTERVAL || forceUpdate)
            UpdateWholeIntervals();
    }
    void UpdateNow(float dt); // Passes all the gathered time to `Update`.
    // The warp engine and the cloaking device return true while they change state.
    virtual bool NeedsUpdateEveryFrame() const { return false; }

    // -- Network state ------------------------------------------------------------------------------------------------
    // A record is the condition byte, the children's records, and then what the subclass adds. All four return the
    // stream position. A timed record that is older than the last one applied is read to its end but changes nothing.
    virtual std::int32_t WriteNetState(RKFileStream& stream);
    virtual std::int32_t ReadNetState(RKFileStream& stream);
    virtual std::int32_t WriteNetStateTimed(RKFileStream& stream, bool receiverOwnsShip);
    virtual std::int32_t ReadNetStateTimed(RKFileStream& stream, float time);

    void Fields(Record& record) override;

protected:
    bool IsOnLocalPlayerShip() const;
    RKObject* GetOwningObject(); // What must be in use to keep this subsystem alive: its ship, or else itself.

    // The property as the class that a subclass needs; null when a script has set one of another class.
    template <class Property> Property* GetPropertyAs() const { return Cast<Property>(property.Get()); }
    // One tuning value, as in `ReadProperty(&PowerProperty::powerOutput)`; 0 or false without a property of that class.
    template <class Property, class Value> Value ReadProperty(Value Property::* member) const
    {
        const Property* typed = GetPropertyAs<Property>();
        return typed ? typed->*member : Value{};
    }

    // Fractions travel as one byte, 255 for 1.
    static void WriteFraction(RKFileStream& stream, float value, float maximum);
    static float ReadFraction(RKFileStream& stream);

    bool forceUpdate = false; // Makes the next `UpdateWhenDue` run `Update` early. The subclass clears it.
    float lastNetTime = 0;    // Time stamp of the last timed record applied, in seconds of game time.

private:
    friend class ShipSubsystemTable;

    // Appends the next record's subsystem to `list`. If that object was in `previous`, it moves over.
    static void LoadInto(List& list, List& previous, RKFileStream& stream);
    bool Contains(const ShipSubsystem* other) const;
    void RefreshConditionPercentage();
    void UpdateWholeIntervals();
    NiPoint3 FindDamagePoint() const;
    void PropertyField(Record& record);
    void ChildFields(Record& record);

    float updateAccumulator; // Starts at a random phase, which spreads the updates of many ships over the frames.
    float lastUpdateLength = 0.001f;

    FloatRangeWatcher& GetEventWatcher(int i) { return i < 3 ? conditionWatcher : combinedWatcher; }
    RKFloatEvent* MakeConditionEvent(int i);

    HeldProperty property;
    mutable OptionalText nameCopy;

    List children;
    ObjRef<ShipSubsystem> parentSubsystem;
    ObjRef<ShipClass> parentShip;

    float condition = 1, conditionPercentage = 1;
    mutable float combinedPercentage = 1; // The last result of `GetCombinedConditionPercentage`, for its watcher.
    bool invincible = false;
    bool completelyDisabled = false; // As last reported.
    FloatRangeWatcher conditionWatcher{&conditionPercentage}, combinedWatcher{&combinedPercentage};
    static constexpr int NUM_CONDITION_EVENTS = 5;
    FloatRangeWatcher::RangeID eventRanges[NUM_CONDITION_EVENTS] = {}; // The last two are of `combinedWatcher`.

    NiPoint3 damagePoint;
};
