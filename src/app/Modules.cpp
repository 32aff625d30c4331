#include "app/Modules.h"

#include "app/InputModule.h"
#include "app/VeldanApp.h"
#include "app/VeldanModule.h"
#include "bindings/AllScripts.h"
#include "framework/FrameworkClasses.h"
#include "framework/events/EventModule.h"
#include "framework/objects/ObjectsModule.h"
#include "framework/texts/LocalizationModule.h"
#include "script/RKPythonModule.h"
#include "script/ScriptHostClasses.h"
#include "ui/RKUIModule.h"
#include "ui/UIClasses.h"

#include <cstdio>
#include <stdexcept>

std::span<RKModule* const> AllModules()
{
    static RKModule* const modules[] = {
        &LocalizationModule::Get(),
        &EventModule::Get(),
        &RKPythonModule::Get(),
        &InputModule::Get(),
        &ObjectsModule::Get(),
        &RKUIModule::Get(),
        &g_kVeldanModule,
    };
    return modules;
}

static std::span<const ClassRecord* const> AppClasses()
{
    static constexpr const ClassRecord* classes[] = {
        &VeldanApp::ms_RTTI,
        &VeldanModule::ms_RTTI,
    };
    return classes;
}

bool EnterAllClasses()
{
    ClassTable::Clear();
    return ClassTable::Add(FrameworkClasses()) && ClassTable::Add(ScriptHostClasses()) && ClassTable::Add(AppClasses()) &&
           ClassTable::Add(UIClasses());
}

bool StartModules()
{
    if (!EnterAllClasses())
        return false;
    AddAllScripts();
    RKModule::SetTable(AllModules());
    try {
        RKModule::InitializeAll();
        RKModule::PostInitializeAll();
        if (RKPythonModule::Get().HasApp())
            return true;
        std::fputs("The game's scripts are missing or broken: module App cannot be used.\n", stderr);
    }
    catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
    }
    StopModules();
    return false;
}

void StopModules()
{
    RKModule::FlushAndPurgeAll();
    RKModule::TerminateAll();
}
