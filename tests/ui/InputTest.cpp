/*
 * Sends mouse and key events through g_kRootWindow and checks which panes hear them, who holds the
 * mouse, and what buttons and dialogs send. Teller panes note what they hear; Said() returns the
 * notes and empties them, so a bare call drops what came before. Buttons and dialogs post events
 * instead, which a Listener collects when the queue is processed. Positions and sizes are
 * fractions of the screen.
 */
#include "tests/ui/UIProgram.h"

#include "framework/CharacterCodes.h"
#include "ui/controls/RKTextButton.h"
#include "ui/windows/RKDialogWindow.h"

using Input = UIProgram;

TEST_F(Input, MouseEventsGoFromFrontToBack)
{
    // Two panes that overlap from 0.4 to 0.6.
    auto *front = new Teller("front", 0.5f, 0.5f), *back = new Teller("back", 0.5f, 0.5f);
    // The pane added first is in front. It covers 0.125 to 0.625, the other one 0.375 to 0.875, so
    // both lie under the point at 0.5.
    g_kRootWindow.AddChild(front, 0.125f, 0.125f);
    g_kRootWindow.AddChild(back, 0.375f, 0.375f);
    Said();
    const struct {
        float x, y;
        bool frontHandles, frontHidden;
        const char* said;
    } cases[] = {
        {0.25f, 0.25f, false, false, "front mouse"},
        {0.5f, 0.5f, false, false, "front no mouse, back mouse"}, // both hear of it, the last one stays
        {0.875f, 0.875f, false, false, ""},                       // on the edge
        {0.9f, 0.9f, false, false, "back no mouse"},
        {0.5f, 0.5f, true, false, "front mouse"},
        {0.5f, 0.5f, true, true, "front no mouse, back mouse"},
    };
    // Each case starts where the one before has left the mouse. At 0.875 nothing is said because
    // the back pane has the mouse already and its far edge still belongs to it.
    for (const auto& [x, y, frontHandles, frontHidden, text] : cases) {
        frontHandles ? front->SetAlwaysHandleEvents() : front->SetNotAlwaysHandleEvents();
        frontHidden ? front->SetNotVisible() : front->SetVisible();
        // Drops what the changed flags may have caused, so only the mouse event is compared.
        Said();
        // Panes that merely hear of the mouse let the event pass; it counts as handled only when a
        // visible pane claims it.
        EXPECT_EQ(Mouse(x, y), frontHandles && !frontHidden);
        EXPECT_EQ(Said(), text) << x;
    }
}

TEST_F(Input, LeavingDeepPanesIsToldToAll)
{
    auto *outer = new Teller("outer", 0.5f, 0.5f), *inner = new Teller("inner", 0.25f, 0.25f);
    g_kRootWindow.AddChild(outer);
    outer->AddChild(inner);
    Said();
    Mouse(0.125f, 0.125f);
    EXPECT_EQ(Said(), "outer mouse, inner mouse");
    Mouse(0.75f, 0.75f);
    EXPECT_EQ(Said(), "outer no mouse, inner no mouse");
}

TEST_F(Input, TheMouseGrabberGetsAllMouseEvents)
{
    auto *left = new Teller("left", 0.5f, 1), *right = new Teller("right", 0.5f, 1);
    g_kRootWindow.AddChild(left);
    g_kRootWindow.AddChild(right, 0.5f, 0);
    Mouse(0.25f, 0.5f);
    Said();
    // The mouse is at 0.25, over the left pane, so the right one asks in vain.
    EXPECT_FALSE(g_kRootWindow.GrabMouse(right));
    EXPECT_TRUE(g_kRootWindow.GrabMouse(left));
    // Both points lie over the right pane, yet it hears nothing. The owner is told once that the
    // mouse has left it, not at each move.
    Mouse(0.75f, 0.5f);
    Mouse(0.8f, 0.5f);
    EXPECT_EQ(Said(), "left no mouse");
    EXPECT_FALSE(g_kRootWindow.ReleaseMouse(right));
    delete left;
    Said();
    Mouse(0.75f, 0.5f);
    EXPECT_EQ(Said(), "right mouse") << "the grab has died with its owner";
}

// -- Buttons ----------------------------------------------------------------------------------------------------------

// Notes the events that it gets.
class Listener : public RKEventHandlerObject {
    RK_CLASS(Listener, RKEventHandlerObject, TYPE_OF_BASE)

    explicit Listener(std::initializer_list<std::int32_t> types)
    {
        // AddInstanceHandler refers to the method by this name, so it is registered first.
        g_kEventManager.GetHandlers().Register<&Listener::Hear>("Listener::Hear");
        for (const std::int32_t type : types)
            AddInstanceHandler(type, "Listener::Hear");
    }
    void Hear(RKEvent* event)
    {
        const auto* number = Cast<RKIntEvent>(event);
        // An RKIntEvent adds its value, others their distance from ET_TEMP_TYPE.
        heard += std::to_string(number ? number->GetValue() : event->GetEventType() - ET_TEMP_TYPE);
        source = event->GetSource();
    }
    std::string GetHeard()
    {
        // Events wait in a queue, so nothing is heard before this call.
        g_kEventManager.ProcessEvents();
        return std::exchange(heard, {});
    }

    std::string heard;
    ObjRef<RKObject> source;
};

TEST_F(Input, ButtonsSendWhatHappenedToThem)
{
    // Numbered on from ET_TEMP_TYPE, so the listener writes 0, 1 and 2 for them.
    enum { ACTIVATED = ET_TEMP_TYPE, DOWN, UP };
    Listener listener{ACTIVATED, DOWN, UP};
    auto* button = new RKButtonBase(0.25f, 0.25f);
    g_kRootWindow.AddChild(button);
    button->SetActivationEvent(NewEvent(ACTIVATED, button, &listener));
    button->SetMouseDownEvent(NewEvent(DOWN, button, &listener));
    button->SetMouseUpEvent(NewEvent(UP, button, &listener));

    // Down (1), then let go inside: the activation (0) is sent before the mouse up event (2),
    // hence "102".
    Press(0.125f, 0.125f);
    EXPECT_TRUE(button->IsSelected());
    Release(0.125f, 0.125f);
    EXPECT_EQ(listener.GetHeard(), "102");
    EXPECT_FALSE(button->IsSelected());

    Press(0.125f, 0.125f);
    // The pressed button has grabbed the mouse, so it also handles a release beside it, but is not
    // activated.
    EXPECT_TRUE(Release(0.5f, 0.5f));
    EXPECT_EQ(listener.GetHeard(), "12") << "let go beside it";

    Press(0.125f, 0.125f);
    button->SetDisabled();
    EXPECT_FALSE(button->IsSelected());
    EXPECT_EQ(g_kRootWindow.GetMouseGrabOwner(), nullptr);
    EXPECT_FALSE(Mouse(0.125f, 0.125f)) << "a disabled one lets all pass";
    button->SetEnabled();

    Press(0.125f, 0.125f);
    button->SetNotVisible();
    Mouse(0.125f, 0.125f);
    EXPECT_FALSE(button->IsSelected());
    EXPECT_EQ(g_kRootWindow.GetMouseGrabOwner(), nullptr);
    button->SetVisible();
    g_kRootWindow.SetFocus(button);
    // One mouse down from each of the two presses broken off above, with no activation and no
    // mouse up.
    EXPECT_EQ(listener.GetHeard(), "11");

    Key(WC_RETURN, RKKeyboardEvent::KS_KEYUP);
    EXPECT_EQ(listener.GetHeard(), "") << "the press was another one's";
    Key(WC_RETURN, RKKeyboardEvent::KS_KEYDOWN);
    EXPECT_TRUE(button->IsSelected());
    Key(WC_RETURN, RKKeyboardEvent::KS_KEYUP);
    // A key sends the activation alone, and only if it went down while the button had the focus.
    EXPECT_EQ(listener.GetHeard(), "0");

    Key(WC_RETURN, RKKeyboardEvent::KS_KEYDOWN);
    g_kRootWindow.SetFocus(nullptr);
    EXPECT_FALSE(button->IsSelected()) << "the key comes up elsewhere";
}

TEST_F(Input, DialogsAreDraggedAndSendTheirResult)
{
    Listener listener{RKDialogWindow::ET_ANSWER, 77};
    const auto newDialog = [&listener](const char* title) {
        auto* dialog = new RKDialogWindow(0.25f, 0.25f, title, {}, {},
                                          RKDialogWindow::DFT_YESNOCANCEL | RKDialogWindow::DFT_DRAGGABLE, &listener);
        g_kRootWindow.PrependChild(dialog, 0.25f, 0.25f);
        return dialog;
    };
    RKDialogWindow *behind = newDialog("Behind"), *dialog = newDialog("In front");
    g_kRootWindow.SetFocus(dialog);
    g_kRootWindow.SetFocus(behind);
    EXPECT_EQ(g_kRootWindow.GetFirstChild(), behind) << "who has the focus comes to the front";
    g_kRootWindow.SetFocus(dialog);

    Press(0.375f, 0.375f);
    // The mouse goes from (0.375, 0.375) by (0.125, 0.0625), and the dialog from (0.25, 0.25) by
    // the same.
    Mouse(0.5f, 0.4375f);
    EXPECT_EQ(dialog->GetPosition(), (NiPoint2{0.375f, 0.3125f}));
    // Hidden in the middle of a drag, the dialog must give up the mouse, or the press below could
    // not reach the one behind.
    dialog->SetNotVisible();
    EXPECT_FALSE(Mouse(0.25f, 0.25f));
    Press(0.375f, 0.375f);
    EXPECT_EQ(g_kRootWindow.GetMouseGrabOwner(), behind) << "a hidden one has let go";
    delete behind;
    dialog->SetVisible();
    // The hold is taken from this press; one kept from the broken off drag would shift the dialog.
    Press(0.5f, 0.375f);
    EXPECT_EQ(dialog->GetPosition(), (NiPoint2{0.375f, 0.3125f})) << "a new drag begins where it is pressed";
    Release(0.5f, 0.375f);

    // The first child is the pane with the buttons. Its second button answers 8 and its third 2,
    // both with the dialog as the source.
    const auto* buttons = Cast<RKPane>(dialog->GetFirstChild());
    Cast<RKTextButton>(buttons->GetNthChild(1))->SendActivationEvent();
    EXPECT_EQ(listener.GetHeard(), "8");
    EXPECT_EQ(listener.source, dialog);
    // Answers now come with type 77, for which the listener has a handler too.
    dialog->SetEventType(77);
    Cast<RKTextButton>(buttons->GetNthChild(2))->SendActivationEvent();
    EXPECT_EQ(listener.GetHeard(), "2");
}
