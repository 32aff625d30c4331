/*
 * Routes an editor's input: menu events go to a table of commands, mouse and key events to the
 * current mode. The mouse and key handlers pass an event on first and then look at whether it was
 * handled, so that a click or key press meant for a dialog does not reach the mode. The state of
 * both mouse buttons is kept from press to release, and a release counts as a click only if the
 * mouse did not drag in between.
 */
#include "screens/editor/Editor.h"

#include "ui/text/RKParagraph.h"
#include "ui/windows/RKDialogWindow.h"

ClassHandlers Editor::Handlers()
{
    return {
        On<&Editor::MouseHandler>(ET_MOUSE, "Editor::MouseHandler"),
        On<&Editor::KeyboardHandler>(ET_KEYBOARD, "Editor::KeyboardHandler"),
        On<&Editor::MenuHandler>(ET_EDITOR_MENU, "Editor::MenuHandler"),
        Unbound<&Editor::ErrorDialogHandler>("Editor::ErrorDialogHandler"),
    };
}

// -- Commands ---------------------------------------------------------------------------------------------------------

const EditorCommands<Editor>& Editor::GetCommands()
{
    using Table = EditorCommands<Editor>;
    constexpr auto toggleMenu = [](Editor& e) {
        if (e.menu)
            e.menu->IsVisible() ? e.menu->SetNotVisible() : e.menu->SetVisible();
    };
    static constexpr Table::Command commands[] = {
        {"Hide Menu", 0, Table::FULL, '\\', toggleMenu},
        {"Prev Editor", 2, Table::HALF, '<', [](Editor& e) { SwitchToEditor(e.previousEditor); }},
        {"Next Editor", 1, Table::HALF, '>', [](Editor& e) { SwitchToEditor(e.nextEditor); }},
        {"Clear Selection", 3, Table::FULL, 'x', [](Editor& e) { e.Select(nullptr); }},
        {"Select Prev", 4, Table::HALF, 'S', [](Editor& e) { e.SelectNeighbour(false); }},
        {"Select Next", 5, Table::HALF, 's', [](Editor& e) { e.SelectNeighbour(true); }},
    };
    static constexpr Table table{ET_EDITOR_MENU, commands};
    return table;
}

void Editor::MenuHandler(RKEvent* event)
{
    GetCommands().Run(*this, event);
    CallNextHandler(event);
}

// -- Mouse and keys. The menu and the dialogs get them first. ---------------------------------------------------------

void Editor::MouseHandler(RKEvent* event)
{
    CallNextHandler(event);
    auto* mouse = Cast<RKMouseEvent>(event);
    if (!mouse)
        return;
    // Must be read before SetHandled below, after which every event would look as if a dialog had
    // taken it.
    const bool isForMode = !mouse->EventHandled();
    const bool isLeft = mouse->GetButtonNum() == RKMouseEvent::MEF_BUTTON_LEFT;
    // Any button but the left one picks rightButton here. That does no harm to a third button's
    // events, which return below before the state is touched.
    MouseButton& button = isLeft ? leftButton : rightButton;
    mouse->SetHandled();
    if (!mouse->IsButtonEvent()) {
        if (isForMode)
            MouseMoved(*mouse);
    } else if (!isLeft && mouse->GetButtonNum() != RKMouseEvent::MEF_BUTTON_RIGHT) {
        return;
    } else if (mouse->GetFlags() & RKMouseEvent::MEF_BUTTON_UP) { // also over a dialog, or the drag would never end
        // The exchange clears both flags whoever took the release. After press, move, release,
        // MouseMoved has already cleared isClickPending, so the release ends the drag without a
        // click.
        if (std::exchange(button, {}).isClickPending && isForMode)
            isLeft ? mode->LeftClick(*mouse) : mode->RightClick(*mouse);
    } else if (isForMode) {
        button = {.isHeld = true, .isClickPending = true};
        lastMousePosition = mouse->GetPoint();
        SetFocus(nullptr); // the keys leave a dialog's text field
    }
}

void Editor::MouseMoved(RKMouseEvent& mouse)
{
    // With both buttons held the left one drags, and the right one's click stays pending.
    if (leftButton.isHeld) {
        leftButton.isClickPending = false;
        mode->LeftDrag(lastMousePosition, mouse);
    } else if (rightButton.isHeld) {
        rightButton.isClickPending = false;
        mode->RightDrag(lastMousePosition, mouse);
    } else {
        mode->MouseMove(mouse);
    }
    // Updated last, because the drag calls above need the previous point to work out how far the
    // mouse went.
    lastMousePosition = mouse.GetPoint();
}

bool Editor::IsTyping()
{
    // A read-only paragraph or a field that is not fully visible may hold the focus without
    // keeping keys from the mode.
    const auto* field = Cast<RKParagraph>(GetFocusLeaf());
    return field && !field->IsReadOnly() && field->IsCompletelyVisible();
}

// A text field lets an arrow key's press pass and keeps its release. So the mode gets no presses while one is typed in,
// and every release.
void Editor::KeyboardHandler(RKEvent* event)
{
    CallNextHandler(event);
    auto* key = Cast<RKKeyboardEvent>(event);
    if (!key)
        return;
    if (key->GetKeyState() == RKKeyboardEvent::KS_KEYUP)
        mode->KeyUp(*key);
    else if (key->EventHandled() || IsTyping())
        return;
    else if (key->GetKeyState() == RKKeyboardEvent::KS_KEYDOWN)
        mode->KeyDown(*key);
    else
        mode->KeyChar(*key);
}
