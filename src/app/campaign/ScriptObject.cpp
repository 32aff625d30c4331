/*
 * Runs the life of an object whose behaviour is in a script module. The constructor notes which
 * modules are loaded, and the destructor unloads those that came later. `Terminate` runs the
 * script's end and queues a deletion event; its handlers clear the world again and mark the object
 * as ended, and only then does `Destroy` really delete it. Events left with `SendWhenGone` are
 * queued by the destructor.
 */
#include "app/campaign/ScriptObject.h"

#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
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
    for (const EventRef& event : eventsWhenGone)
        g_kEventManager.AddEvent(event);
    // An object constructed by ID has an empty list until it is loaded. Going on with that would
    // unload nearly everything.
    if (keptModules.empty())
        return;
    for (const std::string& name : PyEmbed_GetLoadedModuleNames())
        if (name.starts_with("ships."))
            keptModules.push_back(name);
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
    // A failed import is remembered, so later calls fail at once without trying again.
    if (module && !isModuleMissing)
        isModuleMissing = !PyEmbed_ImportModule(*module);
    return module && !isModuleMissing;
}

bool ScriptObject::CallModule(const char* function)
{
    const ObjectInUse inUse(this);
    return HasModule() && PyEmbed_CallFunction(*module, function, this);
}

void ScriptObject::Initialize(RKEvent* done)
{
    const ObjectInUse inUse(this);
    if (!HasModule())
        return;
    // Holds the event while the script runs. It is sent even if the script fails;
    // `hasInitializeFailed` records that.
    const EventRef held = done;
    hasInitializeFailed = !CallModule("Initialize");
    if (held)
        g_kEventManager.AddEvent(held);
}

void ScriptObject::OnIdle()
{
    if (idleFunction)
        CallModule("OnIdle");
}

void ScriptObject::SendWhenGone(RKEvent* event)
{
    if (event)
        eventsWhenGone.emplace_back(event);
}

void ScriptObject::Terminate(RKEvent* done)
{
    // Before the test below, so that a repeated call still has its event sent.
    SendWhenGone(done);
    if (isTerminating)
        return;
    const ObjectInUse inUse(this);
    // Set before the script runs: if that calls `Terminate` again, the call returns above.
    isTerminating = true;
    CallModule("Terminate");
    DeleteSounds();
    // Queued, so the object outlives this call and its callers can go on using it.
    g_kEventManager.AddEvent(NewEvent(ET_DELETE_OBJECT_PUBLIC, nullptr, this));
}

void ScriptObject::DeleteSounds()
{
    if (module)
        g_kSoundManager.DeleteAllSoundsInGroup(module.Get());
}

void ScriptObject::ClearWorldAgain(RKEvent* event)
{
    const ObjectInUse inUse(this);
    if (isTerminating) {
        DeleteSounds();
        ClearWorld();
    }
    CallNextHandler(event);
}

// A script may delete what is terminating already: the handlers of its end must run all the same. What a failed load
// has read was never in play.
void ScriptObject::Destroy()
{
    if (hasEnded || localMachine.IsLoading())
        RKEventHandlerObject::Destroy();
    else
        Terminate(nullptr);
}

void ScriptObject::LastEventHandler(RKEvent* event)
{
    // Stays false if deletion comes without a `Terminate`; `Destroy` then terminates the object
    // instead of deleting it.
    hasEnded = isTerminating;
    CallNextHandler(event);
}

ClassHandlers ScriptObject::Handlers()
{
    return {
        On<&ScriptObject::ClearWorldAgain>(ET_DELETE_OBJECT_PUBLIC, "ScriptObject::ClearWorldAgain"),
        On<&ScriptObject::LastEventHandler>(ET_DELETE_OBJECT_PRIVATE, "ScriptObject::LastEventHandler"),
    };
}

// -- Sounds -----------------------------------------------------------------------------------------------------------

RKSound* ScriptObject::LoadSound(const char* fileName, const char* name, std::int32_t flags)
{
    if (!fileName)
        return nullptr;
    auto* sound = new RKSound(fileName, name, flags);
    // The script's name is the group, by which `DeleteSounds` finds the sounds again.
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
    // Keeps a place in the saved layout: zero is written, and what is read is dropped.
    std::int32_t reserved = 0;
    record.Values(reserved);
    record.Values(assetsLoaded);
    database.Fields(record);
    record.List(keptModules, [&record](std::string& name) { record.Text(name); }, sizeof(std::int32_t));
}
