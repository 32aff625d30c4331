/*
 * Writes and reads a tree of subsystems in two forms, a compact network record and a saved game.
 * Both go down through the children in list order. The network form holds no count or ids, so
 * sender and receiver need the same tree in the same order. The saved form stores a count and
 * whole child objects, and loading rebuilds the list from them, taking over children that already
 * exist.
 */
#include "ships/subsystems/ShipSubsystem.h"
#include "framework/math/ToInt.h"
#include "framework/objects/Record.h"
#include "framework/properties/RKModelPropertySet.h"
#include "ships/ShipClass.h"
#include "ships/properties/SubsystemProperty.h"

#include <algorithm>
#include <utility>

// -- Network state ----------------------------------------------------------------------------------------------------

void ShipSubsystem::WriteFraction(RKFileStream& stream, float value, float maximum)
{
    // A maximum of 0 gives 0 instead of a division by zero. Condition 40 of 200 is 0.2, travels as
    // byte 51 and reads back as 51 / 255 = 0.2. A negative condition is clamped and arrives as 0.
    const float fraction = maximum != 0 ? value / maximum : 0;
    stream.WriteByte(static_cast<std::uint8_t>(std::clamp(ToInt(fraction * 255), 0, 255)));
}

float ShipSubsystem::ReadFraction(RKFileStream& stream) { return static_cast<float>(stream.ReadByte()) / 255; }

std::int32_t ShipSubsystem::WriteNetState(RKFileStream& stream)
{
    WriteFraction(stream, condition, GetMaxCondition());
    for (const auto& child : children)
        child->WriteNetState(stream);
    return stream.GetPos();
}

// Percentages and events follow with the next update.
std::int32_t ShipSubsystem::ReadNetState(RKFileStream& stream)
{
    const float fraction = ReadFraction(stream);
    // After a failed read the old condition stays.
    if (!stream.GetError())
        condition = GetMaxCondition() * fraction;
    for (const auto& child : children)
        child->ReadNetState(stream);
    return stream.GetPos();
}

std::int32_t ShipSubsystem::WriteNetStateTimed(RKFileStream& stream, bool receiverOwnsShip)
{
    WriteFraction(stream, condition, GetMaxCondition());
    for (const auto& child : children)
        child->WriteNetStateTimed(stream, receiverOwnsShip);
    return stream.GetPos();
}

std::int32_t ShipSubsystem::ReadNetStateTimed(RKFileStream& stream, float time)
{
    const float fraction = ReadFraction(stream);
    // The byte is already read at this point, because the records behind it depend on the stream
    // position. A record with the same time as the last one is skipped too. Each child compares
    // the time with its own lastNetTime.
    if (time > lastNetTime && !stream.GetError()) {
        lastNetTime = time;
        condition = GetMaxCondition() * fraction;
    }
    for (const auto& child : children)
        child->ReadNetStateTimed(stream, time);
    return stream.GetPos();
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void ShipSubsystem::Fields(Record& record)
{
    // The same calls serve saving and loading, so their order is the layout of the record.
    RKEventHandlerObject::Fields(record);
    record.TextOrNull(nameCopy);
    PropertyField(record);
    ChildFields(record);
    record.NeededRef(parentSubsystem);
    record.Values(condition, conditionPercentage, combinedPercentage, lastUpdateLength, updateAccumulator);
    record.NeededRef(parentShip);
    conditionWatcher.Fields(record);
    combinedWatcher.Fields(record);
    record.Values(invincible, completelyDisabled);
    for (FloatRangeWatcher::RangeID& range : eventRanges)
        record.Values(range);
    record.Values(damagePoint);
    // The fix-up pass gives the watchers new events, tied to the ranges whose ids were recorded
    // above.
    for (int i = 0; record.IsFixingUp() && i < NUM_CONDITION_EVENTS; ++i)
        GetEventWatcher(i).SetRangeEvent(eventRanges[i], MakeConditionEvent(i));
}

// The ship's property set saves the properties that it contains. Any other property has to be saved here.
void ShipSubsystem::PropertyField(Record& record)
{
    const auto isInShipsSet = [this] {
        const RKModelPropertySet* set = parentShip ? parentShip->GetPropertySet() : nullptr;
        return set && set->Contains(property.Get());
    };
    // While loading, the argument is false and the result of Flag alone picks the branch, so the
    // ship's set is searched only when saving. Without a ship or a set, the property is written
    // whole.
    if (record.Flag(record.IsSaving() && property.Get() && !isInShipsSet()))
        property.WholeField(record);
    else
        property.IDField(record);
    if (!GetPropertyAs<SubsystemProperty>() && property.Get())
        property.Reset(nullptr); // A damaged file named a property of another class.
}

void ShipSubsystem::ChildFields(Record& record)
{
    if (record.IsSaving()) {
        record.GetStream().WriteInt(GetNumChildSubsystems());
        for (const auto& child : children)
            if (!child->Serialize(record.GetStream()))
                record.Fail();
    } else if (record.IsLoading()) {
        // While it counts as owned, a damaged file cannot make this subsystem its own descendant.
        const bool wasOwned = IsOwned();
        SetOwned(true);
        // The old children wait here so that LoadInto can take them back. Those that the stream
        // does not name are released with this list at the end of the block.
        List previous = std::exchange(children, {});
        RKFileStream& stream = record.GetStream();
        for (std::int32_t left = stream.ReadCount(sizeof(std::int32_t)); left > 0 && !stream.GetError(); --left)
            LoadInto(children, previous, stream);
        SetOwned(wasOwned);
    }
}

void ShipSubsystem::LoadInto(List& list, List& previous, RKFileStream& stream)
{
    ShipSubsystem* loaded = LoadObject<ShipSubsystem>(stream);
    if (!loaded)
        return stream.Refuse();
    // If the stream names the same old child twice, the first record moves it to the new list. The
    // second no longer finds it in `previous`, sees that it is owned and is refused, so no child
    // gets two owners.
    if (const auto reused = std::ranges::find(previous, loaded, &List::value_type::get); reused != previous.end())
        list.push_back(std::move(*reused));
    else if (!loaded->IsOwned())
        list.emplace_back(loaded);
    else
        stream.Refuse();
}
