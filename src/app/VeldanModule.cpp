#include "app/VeldanModule.h"

#include "app/VarManagerClass.h"

VeldanModule& VeldanModule::Get()
{
    static VeldanModule module;
    return module;
}

void VeldanModule::Initialize() { VarManagerClass::RegisterHandlers(); }
void VeldanModule::PostInitialize() { VarManagerClass::AddClassHandlers(); }
