/*
 * Shows one message or the quit question over a darkened screen and turns the player's answer into
 * an event. Run and RunQuitDialog clear the old content, build a new frame and end in Show, which
 * remembers who had the focus and brings the window to the front. The buttons send their events
 * back to this window, and its handlers close it before any stored answer goes out. Keys take a
 * shorter way: the keyboard handler calls the same handlers directly or activates the focused
 * button.
 */
#include "screens/dialogs/ModalDialogWindow.h"

#include "app/campaign/Game.h"
#include "app/settings/GraphicsMenuInfo.h"
#include "framework/CharacterCodes.h"
#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/events/HandlerRegistry.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/input/RKIEvent.h"
#include "framework/objects/Record.h"
#include "screens/OptionTexts.h"
#include "screens/TopWindow.h"
#include "script/PyEmbed.h"
#include "ui/RKRootPane.h"
#include "ui/controls/RKIcon.h"
#include "ui/text/RKParagraph.h"
#include "widgets/FocusNavigation.h"
#include "widgets/HXButton.h"
#include "widgets/HXStylizedWindow.h"
#include "widgets/InterfaceSounds.h"

ClassHandlers ModalDialogWindow::Handlers()
{
    return {
        On<&ModalDialogWindow::OkayHandler>(ET_OKAY, "ModalDialogWindow::OkayHandler"),
        On<&ModalDialogWindow::CancelHandler>(ET_CANCEL, "ModalDialogWindow::CancelHandler"),
        On<&ModalDialogWindow::ExitGameHandler>(ET_EXIT_GAME, "ModalDialogWindow::ExitGameHandler"),
        On<&ModalDialogWindow::ExitProgramHandler>(ET_EXIT_PROGRAM, "ModalDialogWindow::ExitProgramHandler"),
        On<&ModalDialogWindow::KeyboardHandler>(ET_KEYBOARD, "ModalDialogWindow::KeyboardHandler"),
        On<&ModalDialogWindow::MouseHandler>(ET_MOUSE, "ModalDialogWindow::MouseHandler"),
        On<&ModalDialogWindow::RestoreGraphicsModeHandler>(ET_GRAPHICS_RESOLUTION_REVERT,
                                                           "ModalDialogWindow::RestoreGraphicsModeHandler"),
    };
}

ModalDialogWindow::ModalDialogWindow() : MainWindow(MWT_MODAL_DIALOG, 1, 1) { RKPane::SetNotVisible(false); }

ModalDialogWindow* ModalDialogWindow::Find()
{
    const TopWindow* top = TopWindow::GetTopWindow();
    return top ? Cast<ModalDialogWindow>(top->FindMainWindow(MWT_MODAL_DIALOG)) : nullptr;
}

// -- Building a dialog ------------------------------------------------------------------------------------------------

void ModalDialogWindow::Clear()
{
    // The button references are not reset by hand, because an ObjRef empties when its object dies.
    // previousFocus is kept on purpose: a dialog that replaces another must still give the focus
    // back to the view that had it before the first.
    KillChildren();
    okayEvent = cancelEvent = {};
    isQuitDialog = isKeyboardConfig = ignoresClick = false;
}

HXStylizedWindow* ModalDialogWindow::AddFrame(const RKString* title, float height)
{
    auto* frame = new HXStylizedWindow("StylizedWindow", "SolidGlass", title, 0, 0, nullptr, true, 0.5f, height);
    frame->SetUseScrolling(false);
    // The frame is half a screen wide and starts at a quarter, which centres it. It must stay
    // child 0, since StepFocus looks for the buttons there.
    AddChild(frame, 0.25f, 0.375f, false);

    constexpr NiColorA shade{0, 0, 0, 0.5f}; // over all that takes no input meanwhile
    RKIcon* veil = WidgetIcons::Create(WidgetIcons::PLATE, &shade);
    veil->Resize(1, 1, false);
    AddChild(veil, 0, 0, false);
    return frame;
}

static RKParagraph* AddMessage(HXStylizedWindow& frame, const RKString& text)
{
    // The text wraps just inside the frame, and the paragraph is then centred by the width it
    // really took: in an interior of 0.48, a message 0.30 wide starts at 0.09.
    const float width = frame.GetMaximumInteriorWidth();
    auto* message = new RKParagraph(text, width - 0.01f, nullptr, nullptr, 0,
                                    RKParagraph::RKPF_READ_ONLY | RKParagraph::RKPF_WORD_WRAP);
    message->SetNoFocus(); // or a click on it would take Enter away from the buttons
    frame.AddChild(message, (width - message->GetWidth()) / 2, 0.01f, false);
    return message;
}

void ModalDialogWindow::Show(HXStylizedWindow& frame)
{
    const ObjRef<ModalDialogWindow> self = this;
    frame.InteriorChangedSize();
    if (!self)
        return;
    // If this window already has the focus, it is replacing its own dialog, and the view
    // remembered earlier stays the one to return to.
    if (RKPane* top = GetParent(); top && top->GetFocus() != this)
        previousFocus = top->GetFocus();
    SetVisible();
    // Brings the window to the front now instead of at the next update. It has to follow
    // SetVisible, since Update does nothing for a hidden window.
    Update(0);
}

void ModalDialogWindow::Run(const RKString* title, const RKString* text, const RKString* okayText, RKEvent* okay,
                            const RKString* cancelText, RKEvent* cancel)
{
    const EventRef newOkay = okay, newCancel = cancel; // they may be the old dialog's
    Clear();
    HXStylizedWindow& frame = *AddFrame(title, 0.35f);
    const float width = frame.GetMaximumInteriorWidth(), height = frame.GetMaximumInteriorHeight();
    RKParagraph* message = AddMessage(frame, text ? *text : RKString());
    // The message ends at the middle of the interior: with a height of 0.30 and a message of 0.06
    // it runs from 0.09 to 0.15.
    message->SetPosition(message->GetLeft(), height / 2 - message->GetHeight(), false);

    // The button's event comes to this window, which then sends the caller's event. `middle` is
    // where the button's centre lies as a part of the width: at 0.25 of 0.48, a button 0.10 wide
    // starts at 0.07.
    const auto addButton = [&](const RKString& caption, std::int32_t eventType, float middle) {
        auto* button = new HXButton(caption, NewEvent(eventType, this, this), HXBSF_SIZE_TO_TEXT);
        frame.AddChild(button, width * middle - button->GetWidth() / 2, height - button->GetHeight(), false);
        return button;
    };
    if (okayText) {
        okayEvent = newOkay;
        okayButton = addButton(*okayText, ET_OKAY, cancelText ? 0.25f : 0.5f);
    }
    if (cancelText) {
        cancelEvent = newCancel;
        cancelButton = addButton(*cancelText, ET_CANCEL, okayText ? 0.75f : 0.5f);
    } else {
        cancelEvent = okayEvent; // Escape gives the only answer that there is.
    }
    Show(frame);
}

ModalDialogWindow* ModalDialogWindow::Ask(const char* textKey, const Answer& okay, const Answer& cancel,
                                          const char* titleKey)
{
    // Held as a reference, so that the result is null if the window dies during Run.
    const ObjRef<ModalDialogWindow> window = Find();
    if (!window)
        return nullptr;
    // A null key becomes a null text, for which Run leaves out the title or the button. The
    // temporary strings live until the call to Run has ended.
    const auto textOf = [](const char* key) { return key ? std::make_unique<RKString>(GetOptionText(key)) : nullptr; };
    window->Run(textOf(titleKey).get(), textOf(textKey).get(), textOf(okay.key).get(), okay.event,
                textOf(cancel.key).get(), cancel.event);
    return window;
}

// Adds a button in a pane of its own at `top`, and advances `top` to the next row.
HXButton* ModalDialogWindow::AddQuitRow(HXStylizedWindow& frame, const char* textKey, std::int32_t eventType,
                                        float& top)
{
    // The button fills a pane of fixed width, so all rows are equally wide whatever their texts.
    constexpr float width = 0.25f;
    auto* button = new HXButton(GetOptionText(textKey), NewEvent(eventType, this, this), HXBSF_SIZE_TO_PARENT, width);
    auto* row = new RKPane(width, button->GetHeight());
    row->AddChild(button, 0, 0, false);
    frame.AddChild(row, (frame.GetMaximumInteriorWidth() - width) / 2, top, false);
    top += button->GetHeight() + 0.01f;
    return button;
}

const char* ModalDialogWindow::GetQuitQuestion()
{
    if (!Game::GetCurrentGame())
        return "Are you sure";
    return localMachine.IsMultiplayer() ? "Are you sure you want to leave" : "Are you sure you want to quit";
}

void ModalDialogWindow::RunQuitDialog()
{
    Clear();
    // Clear resets this flag, so it has to be set afterwards. It lets Q leave the program. Both
    // answer events stay empty here, so Cancel just closes the window.
    isQuitDialog = true;
    HXStylizedWindow& frame = *AddFrame(nullptr, 0.27f);
    // The message starts at 0.01, so the first row begins 0.01 below its end: a message 0.05 high
    // ends at 0.06, and the row starts at 0.07.
    float top = AddMessage(frame, GetOptionText(GetQuitQuestion()))->GetHeight() + 0.02f;
    AddQuitRow(frame, "Exit Program", ET_EXIT_PROGRAM, top);
    if (Game::GetCurrentGame() && !localMachine.IsMultiplayer())
        okayButton = AddQuitRow(frame, "Exit Game", ET_EXIT_GAME, top);
    cancelButton = AddQuitRow(frame, "Cancel", ET_CANCEL, top);
    Show(frame);
}

void ModalDialogWindow::FocusCancelButton() { FocusNavigation::ForceFocusOnObject(cancelButton); }

void ModalDialogWindow::Update(float)
{
    // Repeated with each update, so that a window raised in the meantime does not stay in front of
    // the dialog.
    if (RKPane* top = GetParent(); top && IsVisible())
        top->MoveToFront(this);
}

// -- Closing and answering --------------------------------------------------------------------------------------------

void ModalDialogWindow::SetNotVisible(bool update)
{
    const ObjRef<RKPane> top = GetParent();
    // Emptied before the focus moves, so that hiding the window a second time cannot give the
    // focus to an outdated view.
    const ObjRef<RKUIObject> previous = std::exchange(previousFocus, {});
    const ObjRef<ModalDialogWindow> self = this;
    // The focus goes back only if this window still has it and the earlier view can be seen. A
    // focus that has moved elsewhere meanwhile is left alone.
    if (top && HasFocus() && previous && previous->IsVisible())
        top->SetFocus(previous);
    if (top)
        top->MoveToBack(self); // passes the focus on if it is still here
    if (self)
        MainWindow::SetNotVisible(update);
}

void ModalDialogWindow::Cancel()
{
    Clear();
    SetNotVisible(false);
}

// The event is taken by value because the callers pass okayEvent or cancelEvent, which Cancel
// empties. With a reference there would be nothing left to send. An empty event just closes the
// window.
void ModalDialogWindow::CloseAndSend(EventRef answer)
{
    Cancel();
    if (answer)
        g_kEventManager.DispatchEvent(answer);
}

void ModalDialogWindow::ExitGameHandler(RKEvent* event)
{
    const ObjRef<ModalDialogWindow> self = this;
    if (Game* game = Game::GetCurrentGame())
        g_kEventManager.AddEvent(NewEvent<RKBoolEvent>(ET_QUIT, this, game, true));
    InterfaceSounds::Play("UIQuit");
    Cancel();
    if (self)
        CallNextHandler(event);
}

// The window keeps the focus, which is what lets the options window accept the request.
void ModalDialogWindow::ExitProgramHandler(RKEvent* event)
{
    // This also resets isQuitDialog, so another Q does not repeat the request while the window
    // stays visible.
    Clear();
    if (const TopWindow* top = TopWindow::GetTopWindow())
        g_kEventManager.AddEvent(NewEvent<RKIntEvent>(ET_QUIT, this, top->FindMainWindow(MWT_OPTIONS), 1));
    InterfaceSounds::Play("UIQuit");
    // The keyboard handler passes null, as it has no event of this type that could go on to the
    // next handler.
    if (event)
        CallNextHandler(event);
}

void ModalDialogWindow::RestoreGraphicsModeHandler(RKEvent* event)
{
    if (const auto* revert = Cast<RKIntEvent>(event); revert && GraphicsMenuInfo::Get().ms_pGraphicsMenu)
        g_kEventManager.AddEvent(
            NewEvent<RKIntEvent>(event->GetEventType(), this, TopWindow::GetTopWindow(), revert->GetValue()));
    CallNextHandler(event);
}

// -- Input ------------------------------------------------------------------------------------------------------------

void ModalDialogWindow::MouseHandler(RKEvent* event)
{
    // Read before the handlers run, because a click on a button can close the dialog. That click
    // must still count as handled, or it would go on to what lies behind.
    const bool isShown = IsVisible();
    CallNextHandler(event);
    if (auto* mouse = Cast<RKMouseEvent>(event); mouse && isShown)
        mouse->SetHandled();
}

void ModalDialogWindow::KeyboardHandler(RKEvent* event)
{
    auto* key = Cast<RKKeyboardEvent>(event);
    if (!key || !IsVisible()) {
        CallNextHandler(event);
        return;
    }
    // Every key stops here while the dialog is visible, also one that has no effect.
    key->SetHandled();
    const std::int32_t code = key->GetUnicode();
    // `typed` is 0 for all but normal key events, so the release of Escape or Enter does not act a
    // second time. Q acts on its release and therefore compares `code`. Escape is tested first,
    // which keeps it working while keys are being bound.
    const std::int32_t typed = key->GetKeyState() == RKKeyboardEvent::KS_NORMAL ? code : 0;
    if (typed == WC_ESCAPE)
        CancelHandler(event);
    else if (isKeyboardConfig)
        ConfigureKey(*key);
    else if (typed == WC_LEFT || typed == WC_UP || typed == WC_RIGHT || typed == WC_DOWN)
        StepFocus(typed == WC_RIGHT || typed == WC_DOWN);
    else if (typed == WC_RETURN)
        ActivateFocus();
    else if (isQuitDialog && (code == WC_Q || code == WC_CAPS_Q) && key->GetKeyState() == RKKeyboardEvent::KS_KEYUP)
        ExitProgramHandler(nullptr);
}

void ModalDialogWindow::ConfigureKey(RKKeyboardEvent& key)
{
    // A mouse button can be bound too and arrives here as a key. If the player presses Cancel,
    // that button holds the mouse and the flag is set; the release of the left button, which comes
    // when the mouse is no longer held, is swallowed and clears the flag. Otherwise clicking
    // Cancel would bind the left mouse button.
    const RKUIObject* held = g_kRootWindow.GetMouseGrabOwner();
    if (held && (held == okayButton || held == cancelButton))
        ignoresClick = true;
    else if (ignoresClick && key.GetUnicode() == WC_LBUTTON && key.GetKeyState() == RKKeyboardEvent::KS_KEYUP)
        ignoresClick = false;
    else
        PyEmbed_CallFunction("MainMenu.KeyboardConfig", "NewKeySelected", &key);
}

void ModalDialogWindow::StepFocus(bool isForward)
{
    const auto find = isForward ? &FocusNavigation::GetNextUIElement : &FocusNavigation::GetPrevUIElement;
    // The focus is set through the element's own parent, because in the quit dialog each button
    // sits in a pane of its own and not directly in the frame.
    if (RKUIObject* element = find(GetOwnChild<RKPane>(0), 0))
        element->GetParent()->SetFocus(element);
}

void ModalDialogWindow::ActivateFocus()
{
    if (auto* button = Cast<HXButton>(GetFocusLeaf()))
        button->SendActivationEvent();
}

void ModalDialogWindow::Fields(Record& record)
{
    // The flags and previousFocus are not recorded, so a loaded window starts with their defaults.
    MainWindow::Fields(record);
    record.Ref(okayButton);
    record.Ref(cancelButton);
    okayEvent.Fields(record);
    cancelEvent.Fields(record);
}
