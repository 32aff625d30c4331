#pragma once

#include "framework/events/RKEventHandlerObject.h"
#include "framework/texts/DatabaseRef.h"
#include "framework/texts/OptionalText.h"

#include <string>
#include <vector>

class RKSound;

// Base class of game, episode and mission, whose behaviour lives in a script module. Each step of its life cycle calls
// the function of the same name in that module, with the object as argument:
//
//   def Initialize(pMission):
//       ...
//
// Modules that it imports are unloaded with the object, unless they were named by `AddPersistentModule`. Those of ships
// stay too: each has made the properties of its class, once for all games.
class ScriptObject : public RKEventHandlerObject {
    RK_CLASS(ScriptObject, RKEventHandlerObject, CT_SCRIPT_OBJECT, Creatable{}, OwnHandlers{})

    explicit ScriptObject(std::int32_t id = 0) : RKEventHandlerObject(id) {} // for loads
    ScriptObject(const char* module_, std::int32_t firstEventType);
    ~ScriptObject() override;

    // -- The steps of its life ----------------------------------------------------------------------------------------
    void PreLoadAssets() { CallModule("PreLoadAssets"); } // names what is needed; the models are then read in slices
    // Calls the module's function, then sends the event; neither without a module.
    virtual void Initialize(RKEvent* done);
    void Load() { CallModule("Load"); }
    void Unload() { CallModule("Unload"); }
    virtual void OnIdle(); // each frame
    // Calls the module's function and has the object deleted before the event queue is empty; then the event is sent.
    // Further calls only add their event.
    virtual void Terminate(RKEvent* done);
    bool IsTerminating() const { return isTerminating; }
    void SendWhenGone(RKEvent* event); // nothing for null
    void Destroy() override;           // terminates it; it goes with the last of its events

    const char* GetScript() const { return module.Get(); }
    bool IsScript(const char* name) const { return name && module == name; }
    // `OnIdle` calls the module only while there is one, whatever it says.
    void SetOnIdleFunc(const char* name) { idleFunction = name; }
    virtual void AddPersistentModule(const char* name); // stays loaded when the object dies

    // Its module cannot be imported, or `Initialize` has raised an error.
    bool HasFailed() const { return isModuleMissing || hasInitializeFailed; }
    bool IsModuleMissing() const { return isModuleMissing; }

    bool AreAssetsLoaded() const { return assetsLoaded; }
    void SetAssetsLoaded(bool on) { assetsLoaded = on; }

    // -- What it owns -------------------------------------------------------------------------------------------------
    // Event types for its scripts alone, one after another.
    std::int32_t GetInstanceNextEventType() { return static_cast<std::int32_t>(++eventCount); }
    void SetEventCount(std::int32_t count) { eventCount = static_cast<std::uint32_t>(count); }

    RKLocalizationDatabase* SetDatabase(const char* fileName) { return database.Load(fileName); } // null: none
    RKLocalizationDatabase* GetDatabase() const { return database.Get(); }

    // Sounds that are deleted when it terminates. Flags are those of RKSound. Null without a file.
    RKSound* LoadSound(const char* fileName, const char* name, std::int32_t flags);
    RKSound* LoadDatabaseSound(const RKLocalizationDatabase* texts, const char* key, std::int32_t flags);

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

protected:
    bool CallModule(const char* function); // false without the module, and after an error
    // Deletes what its scripts have built. `Terminate` calls it, and it runs again when the object goes: the script
    // that ended it may have gone on and built more.
    virtual void ClearWorld() {}

private:
    bool HasModule(); // imports it
    void DeleteSounds();
    void ClearWorldAgain(RKEvent* event);
    void LastEventHandler(RKEvent* event);

    OptionalText module, idleFunction;
    std::uint32_t eventCount = 0; // scripts may set any, which then wraps
    std::vector<EventRef> eventsWhenGone;
    bool assetsLoaded = false;
    bool isModuleMissing = false, hasInitializeFailed = false;
    bool isTerminating = false, hasEnded = false;
    std::vector<std::string> keptModules; // those that were loaded before it
    DatabaseRef database;
};
