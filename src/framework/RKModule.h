#pragma once

#include <span>

class NiRenderer;

// A subsystem with hooks for start-up, each frame, loading a game, shutdown and renderer resets. The table of all
// modules in src/app/Modules.cpp defines the one order in which the hooks run. Flush, Purge and PostInitialize also run
// before each saved game is read, so they must be safe to repeat.
class RKModule {
public:
    virtual ~RKModule() = default;

    virtual const char* GetName() const = 0;

    virtual void Initialize() {}
    virtual void PostInitialize() {} // needs the other modules initialised
    virtual void Update() {}         // one tick
    virtual void Flush() {}          // finish what is waiting
    virtual void Purge() {}          // drop all that belongs to the running game
    virtual void Terminate() = 0;
    virtual void BeforeMovieMode() {}           // the renderer is about to go
    virtual void AfterMovieMode(NiRenderer*) {} // the new one; null when it could not be made

    // The table, front first. Set before anything else; the modules outlive it.
    static void SetTable(std::span<RKModule* const> modules);

    // Start-up, PostInitialize and Update run from the front. All others run from the back and reach only modules whose
    // Initialize has run, so they are safe after a start that failed half-way.
    static void InitializeAll();
    static void PostInitializeAll();
    static void UpdateAll();
    static void FlushAndPurgeAll(); // all Flush before the first Purge
    static void TerminateAll();
    static void BeforeMovieModeAll();
    static void AfterMovieModeAll(NiRenderer* renderer);
};
