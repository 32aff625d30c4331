/*
 * Gives each test a fresh world: the constructor starts the world module and the clock, tests fill
 * sets with AddSet and Add and let time pass with RunFrame, and the destructor clears up. The
 * clock and the managers are global, so whatever a test leaves in them would reach the next one.
 */
#pragma once

#include "framework/GameClock.h"
#include "tests/framework/EventProgram.h"
#include "world/WorldClasses.h"
#include "world/WorldModule.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/objects/LightObjectClass.h"
#include "world/objects/ObjectClass.h"
#include "world/sets/SetManager.h"

// Sets at work, without scripts, models and screen. All of them go at the end of a test.
class WorldProgram : public EventProgram {
protected:
    explicit WorldProgram(std::span<const ClassRecord* const> moreClasses = {})
        : EventProgram(WorldClasses(), moreClasses)
    {
        WorldModule::Get().Initialize();
        WorldModule::Get().PostInitialize();
        gameClock = {};
        gameClock.gameTime = 1;
    }
    ~WorldProgram() override
    {
        WorldModule::Get().Flush();
        g_kEventManager.ProcessEvents();
        gameClock = {};
    }

    static SetClass& AddSet(const char* name)
    {
        auto* const set = new SetClass;
        // The manager keeps the set. Reusing a name replaces the earlier set, and references to
        // that one end there.
        g_kSetManager.AddSet(set, name);
        return *set;
    }
    template <class T = ObjectClass> static T* Add(SetClass& set, const char* name)
    {
        auto* const object = new T(0);
        EXPECT_TRUE(set.AddObjectToSet(object, name));
        return object;
    }
    static void RunFrame(float seconds = 0.125f)
    {
        // The clock moves first, so event handlers and sets see the same new time.
        gameClock.gameStep = seconds;
        gameClock.gameTime += seconds;
        ++gameClock.frame;
        g_kEventManager.ProcessEvents();
        g_kSetManager.Update(gameClock.gameTime);
    }

    static void ExpectNear(const NiPoint3& wanted, const NiPoint3& is, float tolerance = 1e-4f)
    {
        EXPECT_LT((wanted - is).Length(), tolerance) << is.x << ' ' << is.y << ' ' << is.z;
    }
};
