/*
 * Builds the menu, the buttons and the dialogs that the editors share. Every button made here
 * carries an RKIntEvent addressed to the editor, and its value tells the handler what was chosen.
 * A dialog is created, added hidden with an optional handler for its answers, and then shown in
 * front of the others. The menu is filled button by button, each placed by the one before, so the
 * order of the calls decides the layout.
 */
#include "screens/editor/Editor.h"

#include "ui/RKUIModule.h"
#include "ui/controls/RKTextButton.h"
#include "ui/text/RKParagraph.h"
#include "ui/windows/RKStringDialog.h"
#include "widgets/Palette.h"

// -- The menu ---------------------------------------------------------------------------------------------------------

void Editor::CreateMenu(const char* title)
{
    menu = CreateDialog(0.3f, 0.65f, title);
    AddChild(menu);
    // The shared commands go in first; a subclass adds its own below them after calling this.
    GetCommands().AddButtons(*this);
}

// Buttons fill a row from the left while they fit.
void Editor::AddMenuButton(const char* text, std::int32_t eventType, std::int32_t value, float widthFraction)
{
    constexpr float firstTop = 0.025f, slack = 1e-4f;
    const RKPane* interior = menu ? menu->GetSubPane() : nullptr;
    if (!interior)
        return;
    const float width = interior->GetWidth() * widthFraction;
    NiPoint2 position{0, firstTop};
    // The slack absorbs rounding, or the second of two halves might not fit. In an interior 0.28
    // wide, a second button of 0.14 ends at 0.28 and stays in the row, while a third would end at
    // 0.42 and starts a new one.
    if (lastMenuButton && lastMenuButton->GetRight() + width <= interior->GetRight() + slack)
        position = {lastMenuButton->GetRight(), lastMenuButton->GetTop()};
    else if (lastMenuButton)
        position = {0, lastMenuButton->GetBottom()};
    // From here the member means the new button, so the position had to be worked out from the
    // previous one before this.
    lastMenuButton = CreateButton(text, eventType, value, nullptr);
    // Rounded down and never wrapped, or the longest menu would not fit the smallest screen.
    const float height = RKUIModule::PixelAlignValue(lastMenuButton->GetHeight() - 0.002f, false);
    lastMenuButton->Resize(width, height, false);
    lastMenuButton->SetTextWrapWidth(1);
    menu->AddChild(lastMenuButton, position.x, position.y);
    GrowToHold(*menu, *lastMenuButton);
}

RKTextButton* Editor::CreateButton(const char* text, std::int32_t eventType, std::int32_t value, RKObject* source)
{
    auto* button = new RKTextButton(text, "FrameButton", 0, 0.3f, NineSlice::STRETCH_TO_FIT, 0.01f, 0.005f);
    button->SetActivationEvent(NewEvent<RKIntEvent>(eventType, source, this, value));
    return button;
}

// -- Dialogs ----------------------------------------------------------------------------------------------------------

// Null without a theme.
RKDialogWindow* Editor::CreateDialog(float width, float height, const char* title, std::int32_t buttons)
{
    return RKDialogWindow::CreateFromTheme(width, height, title, buttons | RKDialogWindow::DFT_DRAGGABLE, nullptr);
}

RKParagraph* Editor::CreateField(const RKString& text)
{
    auto* field = new RKParagraph(text, 1, &g_kTextEntryColor, nullptr, 0, RKParagraph::RKPF_INSERT_MODE);
    field->SetSingleLine();
    return field;
}

void Editor::AddMessage(RKDialogWindow& dialog, const char* text)
{
    constexpr std::uint32_t flags = RKParagraph::RKPF_READ_ONLY | RKParagraph::RKPF_WORD_WRAP;
    dialog.AddChild(new RKParagraph(text, dialog.GetSubPane()->GetWidth(), nullptr, nullptr, 0, flags));
}

void Editor::GrowToHold(RKDialogWindow& dialog, const RKUIObject& child)
{
    // Only the part that sticks out is added: a child ending at 0.5 in an interior 0.42 high makes
    // the dialog 0.08 taller. It is never made smaller.
    if (const float excess = child.GetBottom() - dialog.GetSubPane()->GetHeight(); excess > 0)
        dialog.Resize(dialog.GetWidth(), dialog.GetHeight() + excess);
}

void Editor::AddDialog(RKDialogWindow* dialog, float x, float y, const char* handler)
{
    dialog->SetNotVisible();
    // The position is limited so that the far edges stay on the screen: a dialog 0.35 wide that is
    // wanted at 0.8 goes to 0.65.
    AddChild(dialog, std::min(x, 1 - dialog->GetWidth()), std::min(y, 1 - dialog->GetHeight()));
    if (handler)
        g_kEventManager.AddBroadcastHandler(RKDialogWindow::ET_ANSWER, this, handler, RKHandler::PROGRAM, dialog);
}

void Editor::ShowDialog(RKDialogWindow* dialog)
{
    // Null is accepted, so callers can pass a reference without checking it.
    if (!dialog)
        return;
    dialog->SetVisible();
    MoveToFront(dialog);
    dialog->Layout();
}

void Editor::ShowDialog(RKStringDialog* dialog, const RKString& text)
{
    if (dialog)
        dialog->SetString(text);
    ShowDialog(dialog);
}

// The answer names its dialog as the source, so one handler serves however many error dialogs are
// open.
void Editor::DeleteDialog(RKEvent& answer) { DeleteChild(Cast<RKDialogWindow>(answer.GetSource())); }

bool Editor::IsConfirmed(RKEvent* answer)
{
    const auto* button = Cast<RKIntEvent>(answer);
    return button && button->GetValue() == RKDialogWindow::DFT_OK;
}

void Editor::ShowError(const char* text)
{
    // Each error gets a dialog of its own, which `ErrorDialogHandler` deletes when it is answered.
    // The result is used without a null check, relying on `CreateEditors` making no editor without
    // a theme.
    RKDialogWindow* dialog = CreateDialog(0.35f, 0.2f, "Error", RKDialogWindow::DFT_OK);
    AddMessage(*dialog, text);
    AddDialog(dialog, 0.3f, 0.4f, HandlerName<&Editor::ErrorDialogHandler>());
    ShowDialog(dialog);
}
