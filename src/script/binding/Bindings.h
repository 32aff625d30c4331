#pragma once

#include "script/binding/LinkedGlobals.h"
#include "script/binding/ScriptTable.h"

#include <initializer_list>

// How a file in src/bindings enters its tables (ScriptTable.h), before the interpreter starts. The tables are static,
// and the file CameraBindings.cpp ends with a function of its own name, which the build finds by itself:
//
//   void AddCameraBindings()
//   {
//       AddClass(scriptClass<CameraMode>(cameraModeFunctions));
//       AddLinkedGlobals({linkedReadOnly(g_kSetManager, "g_kSetManager")});
//   }
namespace Bindings {

void AddClass(const ScriptClass& table);
void AddFunctions(std::span<const ScriptFunction> functions); // those that belong to no class
void AddConstants(std::span<const std::pair<const char*, std::int32_t>> constants);
void AddConstants(std::span<const std::pair<const char*, double>> constants);
void AddLinkedGlobals(std::initializer_list<LinkedGlobal> globals);

} // namespace Bindings
