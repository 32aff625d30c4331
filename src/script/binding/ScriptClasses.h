#pragma once

#include "script/binding/ScriptTable.h"

#include <string_view>

struct ClassRecord;
struct _object;

// The two modules through which scripts see the program, made from the tables in src/bindings.
//
// `Appc` holds every function by its full name ("RKString_Find"), the constants and `globals`. `App` has a shadow class
// for each C++ class, with the same inheritance and with methods, fields and constants, plus everything in `Appc`; its
// functions return instances of these classes.
namespace ScriptClasses {

const ScriptClass* FindTable(const NiRTTI& type); // null for a class without one
const NiRTTI* FindType(std::string_view name);    // of the classes that scripts may hold
// As which of its bases scripts see an object of the class; mostly the class itself.
const NiRTTI& SeenType(const ClassRecord& type);

_object* MakeAppc(); // the interpreter's entry for the built-in module
// Fills the namespace of `App`; false with an error set.
bool FillApp(_object* names);

} // namespace ScriptClasses
