/*
 * Keeps numbers and strings in two nested maps, by scope first and then by name. Both getters
 * share one lookup and turn a miss into 0 or null, so a caller cannot tell an unset number from a
 * stored 0. A number can also arrive by event: the handler passes the event's three fields to the
 * plain setter.
 */
#include "app/campaign/VarManagerClass.h"

#include "app/campaign/SetFloatVarEvent.h"
#include "framework/EventTypes.h"

VarManagerClass& g_kVarManager = *new VarManagerClass(RKObject::ID_VAR_MANAGER);

// The value under scope and name, or null.
template <class Scopes> static const auto* FindVariable(const Scopes& scopes, const char* scope, const char* name)
{
    using Value = typename Scopes::mapped_type::mapped_type;
    const Value* none = nullptr;
    // A null key must not reach find, which would compare it with a std::string.
    const auto names = scope && name ? scopes.find(scope) : scopes.end();
    if (names == scopes.end())
        return none;
    const auto variable = names->second.find(name);
    return variable == names->second.end() ? none : &variable->second;
}

float VarManagerClass::GetFloatVariable(const char* scope, const char* name) const
{
    const float* value = FindVariable(numbers, scope, name);
    return value ? *value : 0;
}

void VarManagerClass::SetFloatVariable(const char* scope, const char* name, float value)
{
    if (scope && name)
        numbers[scope][name] = value;
}

const char* VarManagerClass::GetStringVariable(const char* scope, const char* name) const
{
    const std::string* value = FindVariable(texts, scope, name);
    return value ? value->c_str() : nullptr;
}

void VarManagerClass::SetStringVariable(const char* scope, const char* name, const char* value)
{
    if (!scope || !name)
        return;
    // Null unsets the text, so that it reads as null again, whereas an empty string is stored like
    // any other.
    if (value)
        texts[scope][name] = value;
    else
        texts[scope].erase(name);
}

// -- Events that set a number -----------------------------------------------------------------------------------------

ClassHandlers VarManagerClass::Handlers()
{
    return {On<&VarManagerClass::SetFloatVarHandler>(ET_SET_FLOAT_VAR, "VarManagerClass :: SetFloatVarHandler")};
}

void VarManagerClass::SetFloatVarHandler(RKEvent* event)
{
    if (const auto* variable = Cast<SetFloatVarEvent>(event))
        SetFloatVariable(variable->GetScope(), variable->GetName(), variable->GetValue());
}
