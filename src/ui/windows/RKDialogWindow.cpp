/*
 * Assembles a dialog from a frame, a title and a row of buttons, turns button presses into answers
 * and lets the mouse drag the window. A button sends `ET_BUTTON` to the dialog itself;
 * `ButtonHandler` then queues a new event of the type `eventType` for the destination. Dragging
 * has no flag of its own: it lasts as long as the root window names this dialog as owner of the
 * mouse grab, and `pressPoint` tells where it began.
 */
#include "ui/windows/RKDialogWindow.h"

#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/input/RKIEvent.h"
#include "framework/objects/Record.h"
#include "ui/RKRootPane.h"
#include "ui/controls/RKTextButton.h"
#include "ui/text/RKParagraph.h"

#include <algorithm>

RKDialogWindow::RKDialogWindow(float width, float height, const char* title_, const RKUITheme::Frame& frame,
                               const RKUITheme::Frame& buttonFrame, std::int32_t type,
                               RKEventHandlerObject* destination_)
    : RKFrameWindow(width, height, frame.GetName(), 0, frame.scale), isDraggable(type & DFT_DRAGGABLE),
      destination(destination_ ? destination_ : this)
{
    title = new RKParagraph(RKString(title_));
    // Called on `RKPane` because the window's own `InsertChild` would put the title into the inner
    // pane.
    RKPane::InsertChild(1, title); // between the inside and the frame
    buttons = new RKPane(0.0f, 0.0f);
    AddChild(buttons);
    CreateButtons(type, buttonFrame);
    // Comes after the buttons are made, since the row is sized by what it contains.
    LayoutButtons();
}

RKDialogWindow* RKDialogWindow::CreateFromTheme(float width, float height, const char* title, std::int32_t type,
                                                RKEventHandlerObject* destination)
{
    const RKUITheme* theme = g_kUIThemeManager.GetCurrentTheme();
    return theme ? new RKDialogWindow(width, height, title, theme->dialog, theme->button, type, destination) : nullptr;
}

// -- Buttons ----------------------------------------------------------------------------------------------------------

void RKDialogWindow::CreateButtons(std::int32_t which, const RKUITheme::Frame& frame)
{
    // This order decides how the buttons stand, not their values: `DFT_YESNOCANCEL`, which is 14,
    // gives Yes (4), No (8), Cancel (2).
    static constexpr struct {
        std::int32_t value;
        const char* label;
    } all[] = {{DFT_OK, "OK"},
               {DFT_YES, "Yes"},
               {DFT_NO, "No"},
               {DFT_CANCEL, "Cancel"},
               {DFT_ABORT, "Abort"},
               {DFT_RETRY, "Retry"},
               {DFT_CONTINUE, "Continue"},
               {DFT_IGNORE, "Ignore"},
               {DFT_HELP, "Help"}};
    float x = 0;
    for (const auto& [value, label] : all) {
        if (!(which & value))
            continue;
        auto* button = new RKTextButton(label, frame.GetName(), 0, frame.scale);
        // The button carries its finished event, with the dialog as both source and receiver. The
        // value is what later tells the buttons apart.
        button->SetActivationEvent(NewEvent<RKIntEvent>(ET_BUTTON, this, this, value));
        buttons->AddChild(button, x, 0);
        x += button->GetWidth();
    }
}

// In a row, in the middle of the lower edge.
void RKDialogWindow::LayoutButtons()
{
    // The row is as large as its furthest right and lower edges. With an inside 0.5 wide and
    // buttons 0.2 wide together, it starts at 0.15. Without buttons it has no size.
    float width = 0, height = 0;
    for (std::int32_t i = 0; const RKUIObject* button = buttons->GetNthChild(i); ++i) {
        width = std::max(width, button->GetRight());
        height = std::max(height, button->GetBottom());
    }
    const RKPane* inside = GetSubPane();
    buttons->SetBounds({(inside->GetWidth() - width) / 2, inside->GetHeight() - height, width, height});
}

void RKDialogWindow::ButtonHandler(RKEvent* event)
{
    // Type and destination are read when the button is pressed, so `SetEventType` also works for
    // buttons that exist already.
    if (const auto* pressed = Cast<RKIntEvent>(event))
        Answer(*pressed, eventType, this, destination);
}

void RKDialogWindow::Answer(const RKIntEvent& pressed, std::int32_t type, RKObject* source,
                            RKEventHandlerObject* receiver)
{
    g_kEventManager.AddEvent(NewEvent<RKIntEvent>(type, source, receiver, pressed.GetValue()));
}

// -- Mouse ------------------------------------------------------------------------------------------------------------

void RKDialogWindow::MouseHandler(RKEvent* event)
{
    auto* mouse = Cast<RKMouseEvent>(event);
    if (!mouse)
        return;
    const bool isLeft = mouse->GetButtonNum() & RKMouseEvent::MEF_BUTTON_LEFT;

    if (g_kRootWindow.GetMouseGrabOwner() == this) { // what lies under the mouse takes no part in dragging
        // A dialog that is hidden during a drag, itself or through a parent, gives the mouse back
        // and leaves this event unhandled.
        if (!IsCompletelyVisible()) {
            g_kRootWindow.ReleaseMouse(this);
            return;
        }
        if (!mouse->IsButtonEvent())
            Move(mouse->GetX() - pressPoint.x, mouse->GetY() - pressPoint.y);
        else if (isLeft && mouse->GetFlags() & RKMouseEvent::MEF_BUTTON_UP)
            g_kRootWindow.ReleaseMouse(this);
        // During a drag all mouse events end here, including those of other buttons, which have no
        // effect.
        mouse->SetHandled();
        return;
    }

    // The handlers called next may delete the dialog. The reference is therefore tested before any
    // member is read.
    const ObjRef<RKDialogWindow> self = this;
    CallNextHandler(event);
    if (!self || !isDraggable || !isLeft || !(mouse->GetFlags() & RKMouseEvent::MEF_BUTTON_DOWN) || !IsVisible())
        return;
    // The title is a text and keeps clicks for itself, but it is where people take hold.
    const RKPane* inside = GetSubPane();
    // Without an inner pane the whole window counts as frame.
    const bool isOnFrame = !inside || !inside->GetBounds().IsWithin(mouse->GetX(), mouse->GetY());
    // A press that was handled inside, such as one on a button, starts no drag; on the frame it
    // does so even if handled. Grabbing comes last, so the mouse is taken only when all other
    // conditions hold.
    if ((mouse->EventHandled() && !isOnFrame) || !IsWithin(mouse->GetPoint()) || !g_kRootWindow.GrabMouse(this))
        return;
    pressPoint = mouse->GetPoint();
    mouse->SetHandled();
}

void RKDialogWindow::GotFocus(bool update)
{
    if (RKPane* pane = GetParent())
        pane->MoveToFront(this, update);
}

ClassHandlers RKDialogWindow::Handlers()
{
    return {
        On<&RKDialogWindow::MouseHandler>(ET_MOUSE, "RKDialogWindow::MouseHandler"),
        On<&RKDialogWindow::ButtonHandler>(ET_BUTTON, "RKDialogWindow::DialogEventHandler"),
    };
}

// `pressPoint` is left out, since each drag sets it anew.
void RKDialogWindow::Fields(Record& record)
{
    RKFrameWindow::Fields(record);
    record.Values(eventType, isDraggable);
    record.Ref(destination);
    record.Ref(title);
    record.Ref(buttons);
}
