/*
 * Ties the shared property manager to the module's life: `Initialize` registers a filter that
 * accepts any property but null, `Purge` clears the local and global templates but not the
 * filters, and `Terminate` clears those.
 */
#include "framework/properties/ModelPropertyModule.h"

#include "framework/properties/RKModelPropertyManager.h"

ModelPropertyModule& ModelPropertyModule::Get()
{
    static ModelPropertyModule module;
    return module;
}

void ModelPropertyModule::Initialize()
{
    g_kModelPropertyManager.RegisterFilter([](const RKModelProperty* property) { return property != nullptr; },
                                           "Generic Property");
}

void ModelPropertyModule::Purge()
{
    g_kModelPropertyManager.ClearLocalTemplates();
    g_kModelPropertyManager.ClearGlobalTemplates();
}

void ModelPropertyModule::Terminate() { g_kModelPropertyManager.ClearRegisteredFilters(); }
