/*
 * Adds a label and a single line for typing to a dialog with OK and Cancel. The text stays in
 * `entry`, and the answer carries only the value of the button, so a receiver has to fetch the
 * string from the dialog while that still exists. `ButtonHandler` picks source and receiver by the
 * event type that is set at the time of the press.
 */
#include "ui/windows/RKStringDialog.h"

#include "framework/events/TypedEvents.h"
#include "framework/objects/Record.h"
#include "ui/text/RKParagraph.h"

RKStringDialog::RKStringDialog(float width, float height, const char* title_, const RKUITheme::Frame& frame,
                               const RKUITheme::Frame& buttonFrame, const char* prompt, const char* initialText,
                               RKEventHandlerObject* destination_, RKEventHandlerObject* notified_)
    : RKDialogWindow(width, height, title_, frame, buttonFrame, DFT_OKCANCEL | DFT_DRAGGABLE, destination_),
      notified(notified_ ? notified_ : this)
{
    auto* label = new RKParagraph(RKString(prompt));
    label->SetNoFocus(); // typing would go nowhere
    AddChild(label);
    entry = new RKParagraph(RKString(initialText), 1, nullptr, nullptr, 0, 0);
    entry->SetSingleLine();
    // A tenth of the label's height is left between the two: under a label 0.04 high the line
    // starts at 0.044.
    AddChild(entry, 0, label->GetHeight() * 1.1f, false);
    MoveToFront(entry, false);
}

RKStringDialog* RKStringDialog::CreateFromTheme(float width, float height, const char* title, const char* prompt,
                                                const char* initialText, RKEventHandlerObject* destination,
                                                RKEventHandlerObject* notified)
{
    const RKUITheme* theme = g_kUIThemeManager.GetCurrentTheme();
    if (!theme)
        return nullptr;
    return new RKStringDialog(width, height, title, theme->dialog, theme->button, prompt, initialText, destination,
                              notified);
}

// A dialog made from an id alone has no line yet and gives an empty string.
RKString RKStringDialog::GetString() const { return entry ? entry->GetString() : RKString(); }
std::string RKStringDialog::GetCString() const { return GetString().GetCString(); }

void RKStringDialog::SetString(const RKString& text)
{
    if (!entry)
        return;
    entry->SetString(text);
    // After the text is set, because the end depends on the new text.
    entry->MoveCursorToEnd();
}

void RKStringDialog::GotFocus(bool update) { MoveToFront(entry, update); }

void RKStringDialog::ButtonHandler(RKEvent* event)
{
    const auto* pressed = Cast<RKIntEvent>(event);
    // Other values get no answer. Cancel is answered just like OK, so the receiver has to look at
    // the value before it uses the string.
    if (!pressed || (pressed->GetValue() != DFT_OK && pressed->GetValue() != DFT_CANCEL))
        return;
    if (GetEventType() == ET_ANSWER)
        Answer(*pressed, ET_ANSWER, notified, GetDestination());
    else
        Answer(*pressed, GetEventType(), this, notified);
}

ClassHandlers RKStringDialog::Handlers()
{
    return {On<&RKStringDialog::ButtonHandler>(ET_BUTTON, "RKStringDialog::DialogEventHandler")};
}

void RKStringDialog::Fields(Record& record)
{
    RKDialogWindow::Fields(record);
    record.VitalRef(entry);
    record.Ref(notified);
}
