/*
 * Makes two AI preprocessors available to scripts, each through a constant table that pairs a
 * script name with a C++ method. AddPreprocessorBindings wraps each table with aiNodeClass, which
 * takes the preprocessor type as its template argument, and hands the result to AddClass. The
 * script names are separate strings, so renaming a C++ method need not change what scripts call.
 */
#include "ai/preprocessors/OptimizedFireScript.h"
#include "ai/preprocessors/OptimizedSelectTarget.h"
#include "bindings/ai/AINodeClass.h"
#include "ships/weapons/WeaponSystem.h"

namespace Bindings {

constexpr ScriptFunction fireScriptFunctions[] = {
    method<&OptimizedFireScript::AddWeaponSystem>("AddWeaponSystem"),
    method<&OptimizedFireScript::RemoveAllWeaponSystems>("RemoveAllWeaponSystems"),
    method<&OptimizedFireScript::GetWeapons>("GetWeapons"),
    method<&OptimizedFireScript::SetEnabled>("SetEnabled"),
    method<&OptimizedFireScript::SetTarget>("SetTarget"),
    method<&OptimizedFireScript::HasSubsystemTargets>("HasSubsystemTargets"),
    method<&OptimizedFireScript::IgnoreSubsystemTargets>("IgnoreSubsystemTargets"),
    method<&OptimizedFireScript::RestoreSubsystemTargets>("RestoreSubsystemTargets"),
};

constexpr ScriptFunction selectTargetFunctions[] = {
    method<&OptimizedSelectTarget::AddSetTargetTree>("AddSetTargetTree"),
};

void AddPreprocessorBindings()
{
    AddClass(aiNodeClass<OptimizedFireScript>(fireScriptFunctions));
    AddClass(aiNodeClass<OptimizedSelectTarget>(selectTargetFunctions));
}

} // namespace Bindings
