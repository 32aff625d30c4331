#pragma once

#include "script/ScriptTable.h"

// What scripts may ask of the framework.
std::span<const ScriptClass* const> FrameworkScripts();

// Class and event types, key and character codes, and the numbers that belong to no class.
void AddFrameworkConstants();
