/*
 * Lets the user pick a saved game and load or delete it. Choosing a file enables the two buttons,
 * whose events come back to the handlers here. Deleting takes two rounds through the same handler:
 * the first event opens a question, and its OK button sends the second event, which deletes.
 * Loading and key handling can destroy the dialog, so handlers keep a reference to it and check
 * that before going on.
 */
#include "screens/dialogs/HXLoadDialog.h"

#include "app/VeldanModule.h"
#include "framework/CharacterCodes.h"
#include "framework/EventTypes.h"
#include "framework/events/HandlerRegistry.h"
#include "framework/events/TypedEvents.h"
#include "framework/input/RKIEvent.h"
#include "screens/dialogs/ModalDialogWindow.h"
#include "ui/FocusManager.h"
#include "widgets/HXButton.h"
#include "widgets/HXFileMenu.h"
#include "widgets/HXRoundedButton.h"
#include "widgets/KeyboardBinding.h"

ClassHandlers HXLoadDialog::Handlers()
{
    return {
        On<&HXLoadDialog::KeyboardHandler>(ET_KEYBOARD, "HXLoadDialog::KeyboardHandler"),
        On<&HXLoadDialog::HandleFileSelection>(ET_HX_FILE_DIALOG_FILE_CHOSEN, "HXLoadDialog::HandleFileSelection"),
        On<&HXLoadDialog::HandleLoadButton>(ET_HX_LOAD_DIALOG_LOAD, "HXLoadDialog::HandleLoadButton"),
        On<&HXLoadDialog::HandleDeleteButton>(ET_HX_FILE_DIALOG_DELETE, "HXLoadDialog::HandleDeleteButton"),
        On<&HXLoadDialog::HandleDeleteButton>(ET_HX_FILE_DIALOG_DELETE2, "HXLoadDialog::HandleDeleteButton"),
    };
}

HXLoadDialog::HXLoadDialog(float width, float height) : HXFileDialog(width, height)
{
    // Added in the same order as the values of the enum Button; keep the two in step.
    g_kFocusManager.AddObjectToTabOrder(AddButton("Load Game", ET_HX_LOAD_DIALOG_LOAD));
    g_kFocusManager.AddObjectToTabOrder(AddButton("Delete", ET_HX_FILE_DIALOG_DELETE));
    EnableButtons(false);
}

void HXLoadDialog::EnableButtons(bool on) const
{
    EnableButton(LOAD_BUTTON, on);
    EnableButton(DELETE_BUTTON, on);
}

void HXLoadDialog::HandleFileSelection(RKEvent* event)
{
    HXButton* item = GetChosenItem();
    // The pointer serves as the flag: with no chosen item both buttons are disabled.
    EnableButtons(item);
    if (item)
        item->SetChosen(true, false);
    CallNextHandler(event);
}

void HXLoadDialog::HandleLoadButton(RKEvent* event)
{
    const ObjRef<HXLoadDialog> self = this;
    if (const HXButton* item = GetChosenItem()) {
        // Disabled first, so that a second press does not start another load.
        EnableButtons(false);
        g_kVeldanModule.LoadFromFile(GetFileMenu()->GetPathOf(*item).c_str());
    }
    // If loading has removed the dialog, the reference is empty and no member may be called any
    // more.
    if (self)
        CallNextHandler(event);
}

void HXLoadDialog::HandleDeleteButton(RKEvent* event)
{
    const ObjRef<HXLoadDialog> self = this;
    // Both delete events need a chosen item, so the choice is checked again when the answer
    // arrives.
    if (GetChosenItem() && event->GetEventType() == ET_HX_FILE_DIALOG_DELETE) {
        ModalDialogWindow::Ask("Delete Prompt", {"OK", NewEvent<RKIntEvent>(ET_HX_FILE_DIALOG_DELETE2, this, this, 0)},
                               {"Cancel"});
    } else if (GetChosenItem()) {
        EnableButtons(false);
        DeleteChosenFile();
    }
    if (self)
        CallNextHandler(event);
}

// Wherever the focus is, the menu keys move through the files. Enter works the highlighted button, or else loads.
void HXLoadDialog::KeyboardHandler(RKEvent* event)
{
    const ObjRef<HXLoadDialog> self = this;
    auto* key = Cast<RKKeyboardEvent>(event);
    HXFileMenu* menu = GetFileMenu();
    // The file menu gets the key first if it has the focus. The test of self must stay last,
    // because HandleKey may have closed the dialog by then.
    if (!key || (menu && menu->HasFocus() && g_kKeyboardBinding.HandleKey(key, menu)) || !self)
        return;
    if (key->GetUnicode() != WC_RETURN || key->GetKeyState() != RKKeyboardEvent::KS_NORMAL)
        return;
    const RKPane* buttons = GetArea(BUTTON_AREA);
    auto* button = buttons ? Cast<HXRoundedButton>(buttons->GetFocus()) : nullptr;
    if (!button || !button->IsHighlighted())
        button = GetButton(LOAD_BUTTON);
    if (button)
        button->SendActivationEvent();
}
