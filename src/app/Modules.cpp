#include "app/Modules.h"

#include "framework/FrameworkClasses.h"
#include "framework/objects/ObjectsModule.h"

std::span<RKModule* const> AllModules()
{
    static RKModule* const modules[] = {
        &ObjectsModule::Get(),
    };
    return modules;
}

bool EnterAllClasses()
{
    ClassTable::Clear();
    return ClassTable::Add(FrameworkClasses());
}
