#include "bindings/AllScripts.h"

#include "bindings/framework/FrameworkScripts.h"

void AddAllScripts()
{
    AddFrameworkScripts();
}
