/*
 * Empties the pointer map and the list of pending fix-ups, so that nothing from earlier remains.
 */
#include "framework/objects/ObjectsModule.h"

#include "framework/objects/LoadPointerMap.h"
#include "framework/objects/RKObject.h"

ObjectsModule& ObjectsModule::Get()
{
    static ObjectsModule module;
    return module;
}

void ObjectsModule::PostInitialize()
{
    LoadPointerMap::Clear();
    RKObject::DropPendingFixups();
}
