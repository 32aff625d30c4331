#include "app/campaign/ScriptObject.h"

#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/Ownership.h"
#include "framework/objects/Record.h"
#include "framework/texts/RKLocalizationDatabase.h"
#include "script/PyEmbed_Import.h"
#include "sound/RKSoundManager.h"

ScriptObject::ScriptObject(const char* module_, std::int32_t firstEventType)
    : module(module_), eventCount(firstEventType), keptModules(PyEmbed_GetLoadedModuleNames())
{}

ScriptObject::~ScriptObject()
{
    if (terminateEvent)
        g_kEventManager.AddEvent(terminateEvent);
    if (!keptModules.empty())
        PyEmbed_UnloadModulesExcept(keptModules);
}

void ScriptObject::AddPersistentModule(const char* name)
{
    if (name)
        keptModules.emplace_back(name);
}

// -- Calls ------------------------------------------------------------------------------------------------------------

bool ScriptObject::HasModule()
{
    if (module && !isModuleMissing)
        isModuleMissing = !PyEmbed_ImportModule(*module);
    return module && !isModuleMissing;
}

void ScriptObject::CallModule(const char* function)
{
    const ObjectInUse inUse(this);
    if (HasModule())
        PyEmbed_CallFunction(*module, function, this);
}

void ScriptObject::Initialize(RKEvent* done)
{
    const ObjectInUse inUse(this);
    if (!HasModule())
        return;
    const EventRef held = done;
    CallModule("Initialize");
    if (held)
        g_kEventManager.AddEvent(held);
}

void ScriptObject::OnIdle()
{
    if (idleFunction)
        CallModule("OnIdle");
}

void ScriptObject::Terminate(RKEvent* done)
{
    if (isTerminating)
        return;
    const ObjectInUse inUse(this);
    isTerminating = true;
    terminateEvent = done;
    CallModule("Terminate");
    if (module)
        g_kSoundManager.DeleteAllSoundsInGroup(module.Get());
    g_kEventManager.AddEvent(NewEvent(ET_DELETE_OBJECT_PUBLIC, nullptr, this));
}

// -- Sounds -----------------------------------------------------------------------------------------------------------

RKSound* ScriptObject::LoadSound(const char* fileName, const char* name, std::int32_t flags)
{
    if (!fileName)
        return nullptr;
    auto* sound = new RKSound(fileName, name, flags);
    sound->SetGroup(module.Get());
    return sound;
}

RKSound* ScriptObject::LoadDatabaseSound(const RKLocalizationDatabase* texts, const char* key, std::int32_t flags)
{
    return texts && key ? LoadSound(texts->GetFilename(key), key, flags) : nullptr;
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void ScriptObject::Fields(Record& record)
{
    RKEventHandlerObject::Fields(record);
    record.TextOrNull(module);
    record.TextOrNull(idleFunction);
    record.Values(eventCount);
    terminateEvent.Fields(record);
    record.Values(assetsLoaded);
    database.Fields(record);
    record.List(keptModules, [&record](std::string& name) { record.Text(name); }, sizeof(std::int32_t));
}
