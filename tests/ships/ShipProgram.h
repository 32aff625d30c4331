/*
 * Provides the event system, the clock and the multiplayer role that a ship needs to fly in a
 * test. The constructor resets the clock and counts the objects after starting the events, and the
 * destructor restores the globals and compares the count.
 */
#pragma once

#include "app/Modules.h"
#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/LocalMachine.h"
#include "framework/events/EventModule.h"
#include "framework/events/RKEventManager.h"
#include "tests/ships/TestShips.h"

#include <gtest/gtest.h>

// A fixture for ships without scripts, models or sets. A test must leave no object behind.
class ShipProgram : public testing::Test {
protected:
    static constexpr float TICK = 1.0f / 32;

    ShipProgram()
    {
        EXPECT_TRUE(EnterAllClasses());
        EventModule::Get().Initialize();
        EventModule::Get().PostInitialize();
        gameClock = {};
        objectsAtStart = RKObject::GetObjectCount();
    }
    ~ShipProgram() override
    {
        SetRole(Role::SINGLE_PLAYER);
        EventModule::Get().Terminate();
        gameClock = {};
        EXPECT_EQ(RKObject::GetObjectCount(), objectsAtStart) << "objects were left behind";
    }

    enum class Role { SINGLE_PLAYER, HOST, CLIENT };
    static void SetRole(Role role)
    {
        localMachine.SetMultiplayer(role != Role::SINGLE_PLAYER);
        localMachine.SetIsHost(role != Role::CLIENT);
    }

    static void Fly(ShipClass& ship, float seconds, float tick = TICK)
    {
        // The clock moves before the ship does, and the last tick may overshoot the end. One
        // second at 1/32 is exactly 32 updates, since these steps have no rounding error in
        // binary.
        for (const float end = gameClock.gameTime + seconds; gameClock.gameTime < end;) {
            gameClock.gameTime += tick;
            ship.Update(gameClock.gameTime);
            ship.UpdateNodeOnly(); // Outside a set, `Update` leaves the world transform alone.
            g_kEventManager.ProcessEvents();
        }
    }

private:
    std::size_t objectsAtStart;
};
