#pragma once

#include "ui/windows/RKDialogWindow.h"

// A dialog that asks for a string, such as a file name, with OK and Cancel. The receiver of its event reads the string
// from it.
class RKStringDialog : public RKDialogWindow {
    RK_CLASS(RKStringDialog, RKDialogWindow, 527, Creatable{}, OwnHandlers{})

    explicit RKStringDialog(std::int32_t id = 0) : RKDialogWindow(id) {}
    // With the usual event type the answer goes to the destination, and the object to notify is its source; with
    // another type it goes to the object to notify, from the dialog. Where one of them is null the dialog takes its
    // place.
    RKStringDialog(float width, float height, const char* title_, const RKUITheme::Frame& frame,
                   const RKUITheme::Frame& buttonFrame, const char* prompt, const char* initialText,
                   RKEventHandlerObject* destination_ = nullptr, RKEventHandlerObject* notified_ = nullptr);
    // As the current theme has them; null while there is none.
    static RKStringDialog* CreateFromTheme(float width, float height, const char* title, const char* prompt,
                                           const char* initialText, RKEventHandlerObject* destination = nullptr,
                                           RKEventHandlerObject* notified = nullptr);

    RKString GetString() const;
    std::string GetCString() const;       // Latin-1
    void SetString(const RKString& text); // with the cursor at its end

    void GotFocus(bool update) override; // passes it to the line where one types

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    void ButtonHandler(RKEvent* event);

    ObjRef<RKParagraph> entry;
    ObjRef<RKEventHandlerObject> notified;
};
