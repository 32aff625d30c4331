#pragma once

#include "script/ScriptTable.h"

// What scripts may ask of the framework.
std::span<const ScriptClass* const> FrameworkScripts();
