#pragma once

#include "app/Modules.h"
#include "bindings/AllBindings.h"
#include "script/PyEmbed.h"
#include "script/RKPythonModule.h"

// Starts the interpreter with all that scripts may call, without the game and its folder. `App` and `Appc` are imported
// in `__main__`.
inline bool StartBareInterpreter()
{
    if (!EnterAllClasses())
        return false;
    AddAllBindings();
    RKPythonModule::Get().Initialize();
    return PyEmbed_RunString("import Appc, sys, types\n"
                             "App = sys.modules['App'] = types.ModuleType('App')\n"
                             "Appc.FillApp(vars(App))\n");
}
