#pragma once

#include "framework/objects/RKObject.h"
#include "script/ScriptRef.h"
#include "script/binding/ScriptTable.h"

#include <optional>
#include <span>
#include <string>
#include <type_traits>

// Calls from C++ into Python: functions by module and name, methods, and globals that are read as settings.
//
//   std::optional<int> on = PyEmbed_CallFunction<int>("MissionLib", "IsViewscreenOn");
//   PyEmbed_CallFunction("MissionLib", "SetPlayerAI", "Helm", ai);        // true when it ran
//
// Arguments and results are C++ values, converted as in ScriptTable.h; program objects arrive as instances of their own
// class, and a ScriptRest is unpacked. A float is truncated where an integer is wanted; None is not a number. Strings
// are returned as copies.
//
// Failures are reported here, once, and the caller gets an empty result. Scripts run in the sandbox and may do anything
// to the program meanwhile, so look up what you hold again afterwards.

// An interned name of a module, function or attribute. Constructing one costs a lookup, so keep those that are used
// every frame.
class ScriptName {
public:
    ScriptName(const char* text);
    ScriptName(const std::string& text) : ScriptName(text.c_str()) {}
    _object* Get() const { return name.Get(); }

private:
    ScriptRef name;
};

namespace ScriptCalls {

struct Argument {
    ScriptType type;
    ScriptValue value;
};

// The program object as an instance of its own class; RKObjects know it.
Argument ObjectArgument(RKObject* object);

template <class T> Argument Pack(const T& value)
{
    using Plain = std::decay_t<T>;
    if constexpr (std::is_pointer_v<Plain> && std::is_convertible_v<Plain, const RKObject*>) {
        return ObjectArgument(const_cast<RKObject*>(static_cast<const RKObject*>(value)));
    } else {
        Argument argument;
        if constexpr (std::is_same_v<Plain, ScriptRef>) {
            argument.type = {ScriptKind::SCRIPT};
            argument.value.script = ScriptRef(value).Release();
        } else if constexpr (std::is_same_v<Plain, ScriptRest>) {
            argument.type = {ScriptKind::REST};
            argument.value.script = value.tuple;
        } else if constexpr (std::is_same_v<Plain, char*> || std::is_same_v<Plain, const char*>) {
            argument.type = {ScriptKind::TEXT};
            argument.value.text = value;
        } else {
            argument.type = ScriptCodes::Code<Plain>::result;
            ScriptCodes::Code<Plain>::Set(argument.value, value);
        }
        return argument;
    }
}

using Arguments = std::span<Argument>;
// Empty when there is none, which is reported unless it is optional.
ScriptRef FindFunction(const ScriptName& module, const ScriptName& function, bool optional = false);
ScriptRef CallFunction(const ScriptName& module, const ScriptName& function, Arguments arguments, bool optional);
ScriptRef CallMethod(_object* object, const ScriptName& method, Arguments arguments, bool optional);
ScriptRef CallObject(_object* callable, Arguments arguments);
ScriptRef ToScript(Argument argument);
ScriptRef ToList(const ScriptRef& sequence);

// Whether the script value is what was asked for; if not, that is reported.
bool ToProgram(_object* object, const ScriptType& type, ScriptValue& value);
std::optional<std::string> ToText(_object* object); // None is empty

template <class R> auto Result(const ScriptRef& result)
{
    if constexpr (std::is_void_v<R>) {
        return static_cast<bool>(result);
    } else if constexpr (std::is_same_v<R, ScriptRef>) {
        return result;
    } else if constexpr (std::is_same_v<R, std::string>) {
        return result ? ToText(result.Get()) : std::nullopt;
    } else {
        ScriptValue value;
        if (!result || !ToProgram(result.Get(), ScriptCodes::Code<R>::argument, value))
            return std::optional<R>();
        return std::optional<R>(ScriptCodes::Code<R>::Get(value));
    }
}

template <class... A> struct Packed {
    Packed(const A&... values) : arguments{Pack(values)...} {}
    operator Arguments() { return {arguments, sizeof...(A)}; }
    Argument arguments[sizeof...(A) + 1];
};

} // namespace ScriptCalls

// -- Calls ------------------------------------------------------------------------------------------------------------

// Without a type, returns whether the call succeeded. With one, returns an optional value; with ScriptRef, the object
// itself.
template <class R = void, class... A>
auto PyEmbed_CallFunction(const ScriptName& module, const ScriptName& function, const A&... arguments)
{
    return ScriptCalls::Result<R>(
        ScriptCalls::CallFunction(module, function, ScriptCalls::Packed<A...>(arguments...), false));
}
// For functions that a module may lack: their absence is no error.
template <class R = void, class... A>
auto PyEmbed_CallIfPresent(const ScriptName& module, const ScriptName& function, const A&... arguments)
{
    return ScriptCalls::Result<R>(
        ScriptCalls::CallFunction(module, function, ScriptCalls::Packed<A...>(arguments...), true));
}
template <class R = void, class... A>
auto PyEmbed_CallMethod(_object* object, const ScriptName& method, const A&... arguments)
{
    return ScriptCalls::Result<R>(
        ScriptCalls::CallMethod(object, method, ScriptCalls::Packed<A...>(arguments...), false));
}
template <class R = void, class... A>
auto PyEmbed_CallMethodIfPresent(_object* object, const ScriptName& method, const A&... arguments)
{
    return ScriptCalls::Result<R>(
        ScriptCalls::CallMethod(object, method, ScriptCalls::Packed<A...>(arguments...), true));
}
template <class R = void, class... A> auto PyEmbed_CallObject(_object* callable, const A&... arguments)
{
    return ScriptCalls::Result<R>(ScriptCalls::CallObject(callable, ScriptCalls::Packed<A...>(arguments...)));
}

// A vector arrives in a script as a tuple. This makes a list of it instead.
template <class T> ScriptRef PyEmbed_MakeList(const std::vector<T>& items)
{
    return ScriptCalls::ToList(ScriptCalls::ToScript(ScriptCalls::Pack(items)));
}

// -- Globals and attributes -------------------------------------------------------------------------------------------

// Empty if there is none; that is not reported.
ScriptRef PyEmbed_GetModuleAttr(const ScriptName& module, const ScriptName& attribute);
template <class R> std::optional<R> PyEmbed_GetModuleValue(const ScriptName& module, const ScriptName& attribute)
{
    return ScriptCalls::Result<R>(PyEmbed_GetModuleAttr(module, attribute));
}
bool PyEmbed_SetModuleAttr(const ScriptName& module, const ScriptName& attribute, const ScriptRef& value);
template <class T> bool PyEmbed_SetModuleValue(const ScriptName& module, const ScriptName& attribute, const T& value)
{
    return PyEmbed_SetModuleAttr(module, attribute, ScriptCalls::ToScript(ScriptCalls::Pack(value)));
}

bool PyEmbed_HasAttr(_object* object, const ScriptName& attribute);
ScriptRef PyEmbed_GetAttr(_object* object, const ScriptName& attribute);
bool PyEmbed_SetAttr(_object* object, const ScriptName& attribute, const ScriptRef& value);

// Settings of script objects, taken only when they have exactly the right type: `200` is no float. Else `value` stays.
bool PyEmbed_GetBoolAttr(_object* object, const ScriptName& attribute, bool& value);
bool PyEmbed_GetIntAttr(_object* object, const ScriptName& attribute, std::int32_t& value);
bool PyEmbed_GetFloatAttr(_object* object, const ScriptName& attribute, float& value);
bool PyEmbed_GetStringAttr(_object* object, const ScriptName& attribute, std::string& value);

// -- Errors -----------------------------------------------------------------------------------------------------------

// Reports an error that a script left behind; false when there is none. `exit()` in a script is an error like any
// other.
bool PyEmbed_CheckError();

// Runs lines of Python in `__main__`, as a console does. False when they failed, which has been reported.
bool PyEmbed_RunString(const char* lines);

// Called for each function that the program calls by name. For tests and logs.
extern void (*pyEmbedCallHook)(const char* module, const char* function);
