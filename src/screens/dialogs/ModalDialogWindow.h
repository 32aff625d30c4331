#pragma once

#include "framework/texts/RKString.h"
#include "screens/MainWindow.h"

class HXButton;
class HXStylizedWindow;
class RKKeyboardEvent;

// A message with up to two buttons, or the quit question, in front of everything else. While it is visible the top
// window sends it all input. There is one; a new message replaces the current one, whose events are then never sent.
//
// When the player answers, the window closes first and then dispatches the answer's event, so a handler may ask again.
class ModalDialogWindow : public MainWindow {
    RK_CLASS(ModalDialogWindow, MainWindow, CT_MODAL_DIALOG_WINDOW, Creatable{}, OwnHandlers{})

    explicit ModalDialogWindow(std::int32_t id) : MainWindow(id) {}
    ModalDialogWindow();

    static ModalDialogWindow* Find(); // null without a top window

    // Any argument may be null. A button without a text is left out.
    void Run(const RKString* title, const RKString* text, const RKString* okayText, RKEvent* okay,
             const RKString* cancelText, RKEvent* cancel);
    void RunQuitDialog();
    static const char* GetQuitQuestion(); // its text's key: it says what the player would lose
    void Cancel();                        // closes it without an answer
    // Until the next dialog, all keys but Escape go to the script that binds keys.
    void SetAsKeyboardConfig(bool on) { isKeyboardConfig = on; }
    void FocusCancelButton();
    // Null when there is none.
    ObjRef<HXButton> GetOkayButton() const { return okayButton; }
    ObjRef<HXButton> GetCancelButton() const { return cancelButton; }

    // `Run` for the program's own messages, by their keys in the options texts. Returns the window, or null if there is
    // none.
    struct Answer {
        const char* key = nullptr;
        EventRef event{};
    };
    static ModalDialogWindow* Ask(const char* textKey, const Answer& okay, const Answer& cancel,
                                  const char* titleKey = nullptr);
    static ModalDialogWindow* Tell(const char* textKey) { return Ask(textKey, {"OK"}, {}); }

    void SetNotVisible(bool update = true) override;
    void Update(float time) override;
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    void Clear();
    HXStylizedWindow* AddFrame(const RKString* title, float height);
    HXButton* AddQuitRow(HXStylizedWindow& frame, const char* textKey, std::int32_t eventType, float& top);
    void Show(HXStylizedWindow& frame);
    void CloseAndSend(EventRef answer);
    void ConfigureKey(RKKeyboardEvent& key);
    void StepFocus(bool isForward);
    void ActivateFocus();

    void OkayHandler(RKEvent*) { CloseAndSend(okayEvent); }
    void CancelHandler(RKEvent*) { CloseAndSend(cancelEvent); }
    void ExitGameHandler(RKEvent* event);
    void ExitProgramHandler(RKEvent* event);
    void RestoreGraphicsModeHandler(RKEvent* event);
    void KeyboardHandler(RKEvent* event);
    void MouseHandler(RKEvent* event);

    EventRef okayEvent, cancelEvent;
    ObjRef<HXButton> okayButton, cancelButton;
    ObjRef<RKUIObject> previousFocus; // the view that gets the focus back
    bool isQuitDialog = false, isKeyboardConfig = false;
    bool ignoresClick = false; // a click on one of the buttons is under way, which is no key to bind
};
