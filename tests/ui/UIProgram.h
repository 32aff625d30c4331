#pragma once

#include "tests/ui/StartToolkit.h"

#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/input/RKIEvent.h"
#include "ui/RKRootPane.h"

#include <gtest/gtest.h>

#include <string>

// The interface toolkit at work on a screen of 1024 x 768, without art and without the rest of the program.
class UIProgram : public testing::Test {
protected:
    static void SetUpTestSuite() { ASSERT_TRUE(StartToolkit()); }
    static void TearDownTestSuite()
    {
        RKUIModule::Get().Purge();
        RKUIModule::Get().Terminate();
        EventModule::Get().Terminate();
    }

    void SetUp() override { said.clear(); }
    void TearDown() override
    {
        g_kRootWindow.ForgetAll();
        g_kEventManager.ClearEventQueue();
    }

    // What the objects of a test have said since the last call.
    static std::string Said() { return std::exchange(said, {}); }

    // -- Input, as the input manager sends it -------------------------------------------------------------------------
    static bool Mouse(float x, float y, std::int32_t flags = 0) { return Send(new RKMouseEvent(x, y, flags)); }
    static constexpr std::int32_t LEFT = RKMouseEvent::MEF_BUTTON_LEFT;
    static bool Press(float x, float y) { return Mouse(x, y, LEFT | RKMouseEvent::MEF_BUTTON_DOWN); }
    static bool Release(float x, float y) { return Mouse(x, y, LEFT | RKMouseEvent::MEF_BUTTON_UP); }
    static bool Key(std::int32_t character, std::int32_t state)
    {
        return Send(new RKKeyboardEvent(character, 0, state));
    }

    // True when somebody has handled it.
    static bool Send(RKIEvent* input)
    {
        const EventRef event = input;
        event->SetDestination(&g_kRootWindow);
        g_kEventManager.DispatchEvent(event);
        return input->EventHandled();
    }

    // A pane that says what happens to it.
    class Teller : public RKPane {
        RK_CLASS(Teller, RKPane, TYPE_OF_BASE)

        Teller(const char* name_, float width, float height) : RKPane(width, height), name(name_) {}
        ~Teller() override { Say("dies"); }

        void GotTrueFocus(bool) override { Say("focus"); }
        void LostTrueFocus(bool) override { Say("no focus"); }
        void GotTrueFocusPath(bool) override { Say("path"); }
        void LostTrueFocusPath(bool) override { Say("no path"); }
        void MouseEntered(RKUIObject*) override { Say("mouse"); }
        void MouseExited(RKUIObject*) override { Say("no mouse"); }

        void Say(const std::string& what) const { said += (said.empty() ? "" : ", ") + name + " " + what; }

        std::string name;
    };

    inline static std::string said;
};
