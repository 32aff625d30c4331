#pragma once

#include "framework/events/RKEvent.h"
#include "framework/texts/OptionalText.h"

// Sent to a VarManagerClass as ET_SET_FLOAT_VAR, it sets a number there: so a button can do it without a script.
class SetFloatVarEvent : public RKEvent {
    RK_CLASS(SetFloatVarEvent, RKEvent, CT_SET_FLOAT_VAR_EVENT, Creatable{})
    using RKEvent::RKEvent;

    const char* GetScope() const { return scope.Get(); }
    void SetScope(const char* text) { scope = text; }
    const char* GetName() const { return name.Get(); }
    void SetName(const char* text) { name = text; }
    float GetValue() const { return value; }
    void SetValue(float number) { value = number; }

    void Fields(Record& record) override; // messages carry none of these

private:
    OptionalText scope, name;
    float value = 0;
};
