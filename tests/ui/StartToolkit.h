#pragma once

#include "app/Modules.h"
#include "engine/scene/NiCamera.h"
#include "framework/events/EventModule.h"
#include "ui/RKUIModule.h"
#include "ui/drawing/RKIconManager.h"

// Starts the interface toolkit on a screen of 1024 x 768, without art and without the rest of the program.
inline bool StartToolkit()
{
    if (!EnterAllClasses())
        return false;
    for (RKModule* module : {static_cast<RKModule*>(&EventModule::Get()), static_cast<RKModule*>(&RKUIModule::Get())}) {
        module->Initialize();
        module->PostInitialize();
    }
    g_kIconManager.SetDisplayInfo(new NiCamera);
    g_kIconManager.SetScreenWidth(1024);
    g_kIconManager.SetScreenHeight(768);
    return true;
}
