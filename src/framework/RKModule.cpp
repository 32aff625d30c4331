/*
 * Runs the hooks of the modules in one shared table, forwards while the program starts and runs,
 * backwards for clean-up and renderer resets. startedModules marks how far start-up has come, and
 * the loops behind the later hooks stop at that mark. SetTable has to come first, then
 * InitializeAll; until then the other calls find no module to visit.
 */
#include "framework/RKModule.h"

#include "framework/RKProfilingInfo.h"
#include "platform/Format.h"
#include "platform/debug/DebugOutput.h"

#include <cstddef>

static std::span<RKModule* const> moduleTable;
static std::size_t startedModules = 0; // those at the front of the table

static void LogModule(const char* hook, const RKModule& module)
{
    DebugOutput(Format("%s %s\n", hook, module.GetName()));
}

template <class Hook> static void FromTheFront(Hook hook)
{
    for (std::size_t i = 0; i < startedModules; ++i)
        hook(*moduleTable[i]);
}

template <class Hook> static void FromTheBack(Hook hook)
{
    // The test reads i before lowering it, so 3 started modules are visited as 2, 1, 0, and with
    // none the body does not run.
    for (std::size_t i = startedModules; i-- > 0;)
        hook(*moduleTable[i]);
}

void RKModule::SetTable(std::span<RKModule* const> modules)
{
    moduleTable = modules;
    startedModules = 0;
}

void RKModule::InitializeAll()
{
    // The count rises only after Initialize has returned, so a module that throws there gets none
    // of the later hooks.
    for (; startedModules < moduleTable.size(); ++startedModules) {
        LogModule("Initialize", *moduleTable[startedModules]);
        moduleTable[startedModules]->Initialize();
    }
}

void RKModule::PostInitializeAll()
{
    FromTheFront([](RKModule& module) { LogModule("PostInitialize", module), module.PostInitialize(); });
}

void RKModule::UpdateAll()
{
    FromTheFront([](RKModule& module) {
        const RKProfilingInfo timing(module.GetName());
        module.Update();
    });
}

void RKModule::FlushAndPurgeAll()
{
    FromTheBack([](RKModule& module) { LogModule("Flush", module), module.Flush(); });
    FromTheBack([](RKModule& module) { LogModule("Purge", module), module.Purge(); });
}

void RKModule::TerminateAll()
{
    FromTheBack([](RKModule& module) { LogModule("Terminate", module), module.Terminate(); });
    // A second call then visits nothing, and InitializeAll can start the same table again.
    startedModules = 0;
}

void RKModule::BeforeMovieModeAll()
{
    FromTheBack([](RKModule& module) { module.BeforeMovieMode(); });
}

void RKModule::AfterMovieModeAll(NiRenderer* renderer)
{
    FromTheBack([renderer](RKModule& module) { module.AfterMovieMode(renderer); });
}
