#include "app/VeldanModule.h"

VeldanModule& VeldanModule::Get()
{
    static VeldanModule module;
    return module;
}
