#include "framework/actions/RKActionModule.h"

#include "framework/actions/RKActionManager.h"

RKActionModule& RKActionModule::Get()
{
    static RKActionModule module;
    return module;
}

void RKActionModule::Purge() { g_kRKActionManager.Shutdown(); }
void RKActionModule::Terminate() { Purge(); }
