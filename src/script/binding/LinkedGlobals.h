#pragma once

#include "framework/math/RKColorA.h"
#include "script/binding/ScriptTable.h"

// C++ variables that scripts read, and in some cases set, through `App.globals`: managers, colours, a few numbers. An
// entry gives name and variable; the conversions follow from the C++ type.
//
//   AddLinkedGlobals({linked(g_kTitleColor, "g_kTitleColor"), ...});
//
// Colours of the interface are RKColorA, for scripts ask them for their parts; any colour may be assigned.
struct LinkedGlobal {
    const char* name;
    void* variable;
    ScriptType type;
    // Takes a new value; null: read-only.
    void (*set)(void* variable, const ScriptValue& value);
    bool isPointer = false;                        // the variable holds an address, and scripts get what lies there
    ScriptType taken = type;                       // what may be assigned
    const char* typeName = nullptr;                // of a number, where that is not "int" or "float"
    void* (*copy)(const void* variable) = nullptr; // of a constant
};

template <class T> constexpr LinkedGlobal linked(T& variable, const char* name)
{
    constexpr auto set =
        +[](void* place, const ScriptValue& value) { *static_cast<T*>(place) = ScriptCodes::Code<T>::Get(value); };
    return {name, &variable, ScriptCodes::Code<T>::argument, set, std::is_pointer_v<T>};
}
constexpr LinkedGlobal linked(RKColorA& variable, const char* name)
{
    constexpr auto set = +[](void* place, const ScriptValue& value) {
        *static_cast<RKColorA*>(place) = ScriptCodes::Code<const NiColorA&>::Get(value);
    };
    return {name, &variable, ScriptCodes::Code<RKColorA>::argument, set, false, ScriptCodes::Code<NiColorA>::argument};
}
// A number whose type scripts know by a name of its own.
constexpr LinkedGlobal linkedNumber(std::int32_t& variable, const char* name, const char* typeName)
{
    LinkedGlobal global = linked(variable, name);
    global.typeName = typeName;
    return global;
}
// Scripts cannot assign to it, but can call its methods.
template <class T> constexpr LinkedGlobal linkedReadOnly(T& variable, const char* name)
{
    static_assert(!std::is_const_v<T> || std::is_scalar_v<T>, "scripts know no const: use linkedConstant");
    using Plain = std::remove_const_t<T>;
    return {name, const_cast<Plain*>(&variable), ScriptCodes::Code<Plain>::argument, nullptr, std::is_pointer_v<T>};
}
// Scripts get a copy each time they read it.
template <class T> constexpr LinkedGlobal linkedConstant(const T& value, const char* name)
{
    LinkedGlobal global = linkedReadOnly(const_cast<T&>(value), name);
    global.copy = +[](const void* original) -> void* { return new T(*static_cast<const T*>(original)); };
    return global;
}

// The object among them that has this name, or this address; null for numbers, pointers and strangers.
const LinkedGlobal* FindLinkedObject(std::string_view name);
const LinkedGlobal* FindLinkedObject(const void* address);

_object* NewLinkedGlobals(bool shadows); // the object `globals`
// Makes them names of a module: objects stand there, numbers and pointers are read again each time.
bool PutLinkedGlobals(_object* names);
