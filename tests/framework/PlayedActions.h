#pragma once

#include "framework/GameClock.h"
#include "framework/actions/RKActionModule.h"
#include "framework/actions/RKTimedAction.h"
#include "framework/objects/Record.h"
#include "platform/Format.h"
#include "tests/framework/EventProgram.h"

// A small world in which actions play: events and timers run in frames, and all that happens is heard.

// Says its name when it is heard; what ends at once does so within that call.
class Step : public RKAction {
    RK_CLASS(Step, RKAction, CT_RKACTION, Creatable{})
    using RKAction::RKAction;
    Step(char name_, bool endsAtOnce_) : name(name_), endsAtOnce(endsAtOnce_) {}

    void Play() override
    {
        heard += name;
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
    void Hear(RKEvent* event) { heard += static_cast<RKCharEvent*>(event)->GetValue(); }
};

class PlayedActions : public EventProgram {
protected:
    PlayedActions() : EventProgram(classes)
    {
        RKActionModule::Get().Initialize();
        g_kEventManager.GetHandlers().Register<&Listener::Hear>("hear");
        RKActionModule::Get().PostInitialize();
        listener.AddInstanceHandler(SAY, "hear");
        SetTime(0);
    }
    ~PlayedActions() override
    {
        RKActionModule::Get().Terminate();
        gameClock = {};
    }

    static constexpr const ClassRecord* classes[] = {&Step::ms_RTTI, &Listener::ms_RTTI};
    static constexpr std::int32_t SAY = 0x800101;

    void SetTime(float game) { gameClock.gameTime = game, gameClock.realTime = game + startOfRealTime; }

    // Runs frames an eighth of a second apart, and returns what happened in them.
    std::string RunUntil(float end)
    {
        heard.clear();
        for (float time = gameClock.gameTime; time <= end; time += 0.125f) {
            gameClock.gameStep = time - gameClock.gameTime;
            SetTime(time);
            const std::size_t before = heard.size();
            RKActionModule::Get().Update();
            g_kTimerManager.Update(gameClock.gameTime);
            g_kRealtimeTimerManager.Update(gameClock.realTime);
            g_kEventManager.ProcessEvents();
            if (heard.size() > before)
                heard += Format("@%g ", static_cast<double>(time));
        }
        return heard;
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

    Listener listener;
    float startOfRealTime = 100;
};
