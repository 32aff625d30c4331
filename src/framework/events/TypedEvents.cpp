/*
 * Passes an event's one value through a `Record` after the base event's fields, with the `Record`
 * call chosen at compile time by the value's type.
 */
#include "framework/events/TypedEvents.h"

#include "framework/objects/Record.h"

template <class T> void ValueEvent<T>::Fields(Record& record)
{
    RKEvent::Fields(record);
    if constexpr (std::is_same_v<T, RKString>) {
        record.WideText(value);
    } else if constexpr (std::is_same_v<T, ObjRef<RKObject>>) {
        record.Ref(value);
    } else if constexpr (std::is_same_v<T, void*>) {
        record.OnlyCopied(value);
        if ((record.IsSaving() || record.IsLoading()) && !record.IsMessage())
            record.Fail();
    } else {
        record.Values(value);
    }
}

// The template's body is visible only here, so a new value type needs its own line or linking
// fails.
template class ValueEvent<char>;
template class ValueEvent<std::int16_t>;
template class ValueEvent<std::int32_t>;
template class ValueEvent<float>;
template class ValueEvent<RKString>;
template class ValueEvent<ObjRef<RKObject>>;
template class ValueEvent<void*>;

void RKBoolEvent::Fields(Record& record)
{
    RKEvent::Fields(record);
    if (record.IsCopying())
        return; // came with the flags
    std::int8_t value = GetValue();
    record.Values(value);
    // A stored byte other than 1 reads as false.
    SetValue(value == 1);
}
