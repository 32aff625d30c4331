#include "bench/Interpreter.h"

#include "app/Modules.h"
#include "bindings/AllScripts.h"
#include "script/PyEmbed.h"
#include "script/RKPythonModule.h"

#include <cstdlib>

void StartInterpreter()
{
    static const bool started = [] {
        EnterAllClasses();
        AddAllScripts();
        RKPythonModule::Get().Initialize();
        return PyEmbed_RunString("import Appc, sys, types\n"
                                 "App = sys.modules['App'] = types.ModuleType('App')\n"
                                 "Appc.FillApp(vars(App))\n");
    }();
    if (!started)
        std::abort();
}
