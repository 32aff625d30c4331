/*
 * Builds the page on which the player types or picks the name of a saved game, and turns its
 * buttons into a save request or a deletion. The constructor puts the name field in the top area;
 * picking a file copies its name there, and the save handler reads it back to make a path, which
 * it posts to the options window. Delete is enabled while a file is picked and disabled again
 * after saving or deleting.
 */
#include "screens/dialogs/HXSaveDialog.h"

#include "framework/EventTypes.h"
#include "framework/events/HandlerRegistry.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/input/RKIEvent.h"
#include "screens/OptionTexts.h"
#include "screens/TopWindow.h"
#include "ui/controls/RKIcon.h"
#include "ui/text/RKParagraph.h"
#include "widgets/FocusNavigation.h"
#include "widgets/HXButton.h"
#include "widgets/HXFileMenu.h"

constexpr std::int32_t NAME_FIELD = 1; // its position in the top area

// A press anywhere in the top area moves the focus to the name field.
static void HandleSaveNameMouse(RKObject* receiver, RKEvent* event)
{
    auto* area = Cast<RKPane>(receiver);
    auto* mouse = Cast<RKMouseEvent>(event);
    if (!area || !mouse)
        return;
    if (!(mouse->GetFlags() & RKMouseEvent::MEF_BUTTON_DOWN)) {
        area->CallNextHandler(event);
        return;
    }
    // The area first learns which child has its focus; forcing the focus on the area then leads to
    // the name field, also when the press hit the label or the plate.
    area->SetFocus(area->GetTrueNthChild(NAME_FIELD), false);
    FocusNavigation::ForceFocusOnObject(area);
    mouse->SetHandled();
}

ClassHandlers HXSaveDialog::Handlers()
{
    return {
        On<&HXSaveDialog::HandleFileSelection>(ET_HX_FILE_DIALOG_FILE_CHOSEN, "HXSaveDialog::HandleFileSelection"),
        On<&HXSaveDialog::HandleSaveButton>(ET_HX_SAVE_DIALOG_SAVE, "HXSaveDialog::HandleSaveButton"),
        On<&HXSaveDialog::HandleDeleteButton>(ET_HX_FILE_DIALOG_DELETE, "HXSaveDialog::HandleDeleteButton"),
        Unbound<&HandleSaveNameMouse>("HXSaveDialog::HandleSaveNameMouse"),
    };
}

HXSaveDialog::HXSaveDialog(float width, float height) : HXFileDialog(width, height)
{
    AddButton("Save Game", ET_HX_SAVE_DIALOG_SAVE);
    AddButton("Delete", ET_HX_FILE_DIALOG_DELETE);
    EnableButton(DELETE_BUTTON, false);

    auto* label = new RKParagraph(GetOptionText("Saved Game Name:"), 1, &g_kHXMenuTextColor);
    auto* field = new RKParagraph("", 1, &g_kHXMenuTextColor);
    field->SetReadOnly(false);
    field->SetIgnoreString("*?\r\n\t\\/.,<>\"|:^");
    RKPane* area = GetArea(TOP_AREA);
    RKIcon* background = WidgetIcons::Create(WidgetIcons::PLATE, &g_kHXMenu2HighlightedBase);
    background->Resize(area->GetWidth(), area->GetHeight(), false);

    // NAME_FIELD counts on this order: the label is child 0 and the field child 1. Another child
    // added before the field would make GetNameField miss it.
    area->AddChild(label, DEFAULT_HX_INDENT_HORIZ, DEFAULT_HX_INDENT_VERT, false);
    area->AddChild(field, DEFAULT_HX_INDENT_HORIZ, label->GetBottom() + DEFAULT_HX_INDENT_VERT, false);
    area->AddChild(background, 0, 0, false);
    area->SetFocus(field, false);
    area->AddInstanceHandler(ET_MOUSE, HandlerName<&HandleSaveNameMouse>());
}

RKParagraph* HXSaveDialog::GetNameField() const
{
    const RKPane* area = GetArea(TOP_AREA);
    return area ? area->GetOwnChild<RKParagraph>(NAME_FIELD) : nullptr;
}

void HXSaveDialog::HandleFileSelection(RKEvent* event)
{
    HXButton* item = GetChosenItem();
    EnableButton(DELETE_BUTTON, item);
    if (RKParagraph* field = GetNameField(); field && item) {
        field->SetString(item->GetName());
        field->SetCursorPosition(-1);
    }
    if (item)
        item->SetChosen(true, false);
    CallNextHandler(event);
}

void HXSaveDialog::HandleSaveButton(RKEvent* event)
{
    const HXFileMenu* menu = GetFileMenu();
    if (const RKParagraph* field = GetNameField(); menu && field) {
        // With an empty field the path is made from "UntitledSave".
        const std::string name = field->GetLength() > 0 ? field->GetString().GetCString() : "UntitledSave";
        const TopWindow* top = TopWindow::GetTopWindow();
        MainWindow* options = top ? top->FindMainWindow(MWT_OPTIONS) : nullptr;
        // This has the same type as the button's event, but it goes to the options window and
        // carries the path.
        g_kEventManager.AddEvent(NewEvent<RKStringEvent>(ET_HX_SAVE_DIALOG_SAVE, this, options, menu->GetPath(name)));
    }
    if (menu)
        EnableButton(DELETE_BUTTON, false);
    CallNextHandler(event);
}

void HXSaveDialog::HandleDeleteButton(RKEvent* event)
{
    // Deleting may take this dialog with it. The reference is then empty, and the next handler is
    // not called on a dead object.
    const ObjRef<HXSaveDialog> self = this;
    EnableButton(DELETE_BUTTON, false);
    DeleteChosenFile();
    if (self)
        CallNextHandler(event);
}
