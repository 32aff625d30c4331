#pragma once

#include "framework/events/RKEvent.h"
#include "framework/texts/RKString.h"

// Events that carry one value.

template <class T> class ValueEvent : public RKEvent {
public:
    using RKEvent::RKEvent;

    const T& GetValue() const { return value; }
    void SetValue(T newValue) { value = std::move(newValue); }

    void Fields(Record& record) override;

private:
    T value{};
};

class RKCharEvent : public ValueEvent<char> {
    RK_CLASS(RKCharEvent, RKEvent, CT_RK_CHAR_EVENT, Creatable{})
    using ValueEvent::ValueEvent;
};

class RKShortEvent : public ValueEvent<std::int16_t> {
    RK_CLASS(RKShortEvent, RKEvent, CT_RK_SHORT_EVENT, Creatable{})
    using ValueEvent::ValueEvent;
};

class RKIntEvent : public ValueEvent<std::int32_t> {
    RK_CLASS(RKIntEvent, RKEvent, CT_RK_INT_EVENT, Creatable{})
    using ValueEvent::ValueEvent;
};

class RKFloatEvent : public ValueEvent<float> {
    RK_CLASS(RKFloatEvent, RKEvent, CT_RK_FLOAT_EVENT, Creatable{})
    using ValueEvent::ValueEvent;
};

class RKStringEvent : public ValueEvent<RKString> {
    RK_CLASS(RKStringEvent, RKEvent, CT_RK_STRING_EVENT, Creatable{})
    using ValueEvent::ValueEvent;
};

// Names an object by its ID; reads as null once that has died.
class RKObjPtrEvent : public ValueEvent<ObjRef<RKObject>> {
    RK_CLASS(RKObjPtrEvent, RKEvent, CT_RK_OBJ_PTR_EVENT, Creatable{})
    using ValueEvent::ValueEvent;
};

// An address, which means nothing elsewhere: never saved or sent.
class RKVoidPtrEvent : public ValueEvent<void*> {
    RK_CLASS(RKVoidPtrEvent, RKEvent, CT_RK_VOID_PTR_EVENT, Creatable{})
    using ValueEvent::ValueEvent;
    bool IsSaved() const override { return false; }
};

// Its value is the flag by which input events tell that they were handled.
class RKBoolEvent : public RKEvent {
    RK_CLASS(RKBoolEvent, RKEvent, CT_RK_BOOL_EVENT, Creatable{})
    using RKEvent::RKEvent;

    bool GetValue() const { return HasFlag(VALUE); }
    void SetValue(bool on) { SetFlag(VALUE, on); }

    void Fields(Record& record) override;
};
