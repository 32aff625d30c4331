#pragma once

#include "script/ScriptTable.h"

// Program variables that scripts read, and some of them set, through `App.globals`: managers, colours, a few numbers.
// A line gives name and variable; what scripts get and may set follows from the C++ type.
//
//   static constexpr LinkedGlobal colours[] = {linked(g_kTitleColor, "g_kTitleColor"), ...};
struct LinkedGlobal {
    const char* name;
    void* variable;
    ScriptType type;
    // Takes a new value; null: read-only.
    void (*set)(void* variable, const ScriptValue& value);
    bool isPointer = false; // the variable holds an address, and scripts get what lies there
};

template <class T>
constexpr LinkedGlobal linked(T& variable, const char* name)
{
    constexpr auto set = +[](void* place, const ScriptValue& value) { *static_cast<T*>(place) = ScriptCodes::Code<T>::Get(value); };
    return {name, &variable, ScriptCodes::Code<T>::argument, set, std::is_pointer_v<T>};
}
template <class T>
constexpr LinkedGlobal linkedReadOnly(const T& variable, const char* name)
{
    return {name, const_cast<T*>(&variable), ScriptCodes::Code<T>::argument, nullptr, std::is_pointer_v<T>};
}

void AddLinkedGlobals(std::span<const LinkedGlobal> globals);

_object* NewLinkedGlobals(bool shadows); // the object `globals`
// Makes them names of a module: objects stand there, numbers and pointers are read anew each time.
bool PutLinkedGlobals(_object* names);
