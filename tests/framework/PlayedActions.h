#pragma once

#include "framework/FrameworkClasses.h"
#include "framework/GameClock.h"
#include "framework/actions/RKActionManager.h"
#include "framework/actions/RKActionModule.h"
#include "framework/actions/RKTimedAction.h"
#include "framework/events/EventModule.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/objects/Record.h"
#include "platform/Format.h"

#include <gtest/gtest.h>

#include <string>

// A small world in which actions play: events and timers run in frames, and all that happens adds a character to `played`.

inline std::string played;

// Says its name when it is played; what ends at once does so within that call.
class Step : public RKAction {
    RK_CLASS(Step, RKAction, CT_RKACTION, Creatable{})
    using RKAction::RKAction;
    Step(char name_, bool endsAtOnce_) : name(name_), endsAtOnce(endsAtOnce_) {}

    void Play() override
    {
        played += name;
        RKAction::Play();
        if (endsAtOnce)
            Completed();
    }
    void Fields(Record& record) override
    {
        RKAction::Fields(record);
        record.Values(name, endsAtOnce);
    }

private:
    char name = '?';
    bool endsAtOnce = false;
};

// Writes the text of each event that it gets.
class Listener : public RKEventHandlerObject {
    RK_CLASS(Listener, RKEventHandlerObject, CT_TORPEDO, Creatable{}, OwnHandlers{})
    using RKEventHandlerObject::RKEventHandlerObject;
    void Hear(RKEvent* event) { played += static_cast<RKCharEvent*>(event)->GetValue(); }
};

class PlayedActions : public testing::Test {
protected:
    PlayedActions()
    {
        ClassTable::Clear();
        EXPECT_TRUE(ClassTable::Add(FrameworkClasses()));
        static constexpr const ClassRecord* classes[] = {&Step::ms_RTTI, &Listener::ms_RTTI};
        EXPECT_TRUE(ClassTable::Add(classes));
        EventModule::Get().Initialize();
        RKActionModule::Get().Initialize();
        g_kEventManager.GetHandlers().Register<&Listener::Hear>("hear");
        EventModule::Get().PostInitialize();
        RKActionModule::Get().PostInitialize();
        played.clear();
        objects = RKObject::GetObjectCount();
        listener.AddInstanceHandler(SAY, "hear");
        SetTime(0);
    }
    ~PlayedActions() override
    {
        RKActionModule::Get().Terminate();
        EventModule::Get().Terminate();
        listener.RemoveAllInstanceHandlers();
        EXPECT_EQ(RKObject::GetObjectCount(), objects) << "something was left behind";
        gameClock = {};
    }

    static constexpr std::int32_t SAY = 0x800101;

    static void SetTime(float game) { gameClock.gameTime = game, gameClock.realTime = game + 100; }

    // Frames an eighth of a second apart; answers what happened in them.
    std::string RunUntil(float end)
    {
        played.clear();
        for (float time = gameClock.gameTime; time <= end; time += 0.125f) {
            gameClock.gameStep = time - gameClock.gameTime;
            SetTime(time);
            const std::size_t before = played.size();
            RKActionModule::Get().Update();
            g_kTimerManager.Update(gameClock.gameTime);
            g_kRealtimeTimerManager.Update(gameClock.realTime);
            g_kEventManager.ProcessEvents();
            if (played.size() > before)
                played += Format("@%g ", static_cast<double>(time));
        }
        return played;
    }

    // An event that writes this character.
    RKEvent* Saying(char text) { return NewEvent<RKCharEvent>(SAY, nullptr, &listener, text); }
    template <class Action> Action* WithEnd(Action* action, char text)
    {
        action->AddCompletedEvent(Saying(text));
        return action;
    }
    static Step* At(char name) { return new Step(name, true); } // over at once
    static Step* Open(char name) { return new Step(name, false); }
    static RKTimedAction* Lasting(float seconds)
    {
        auto* action = new RKTimedAction;
        action->SetDuration(seconds);
        return action;
    }

    std::size_t objects;
    Listener listener;
};
