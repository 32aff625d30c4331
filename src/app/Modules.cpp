#include "app/Modules.h"

#include "framework/FrameworkClasses.h"
#include "framework/events/EventModule.h"
#include "framework/objects/ObjectsModule.h"
#include "framework/texts/LocalizationModule.h"

std::span<RKModule* const> AllModules()
{
    static RKModule* const modules[] = {
        &LocalizationModule::Get(),
        &EventModule::Get(),
        &ObjectsModule::Get(),
    };
    return modules;
}

bool EnterAllClasses()
{
    ClassTable::Clear();
    return ClassTable::Add(FrameworkClasses());
}
