#pragma once

#include "framework/texts/RKString.h"
#include "ui/RKUITheme.h"
#include "ui/windows/RKFrameWindow.h"

class RKIntEvent;
class RKParagraph;

// A framed window with a title and a row of buttons at its lower edge, which can be dragged with the mouse.
//
// A pressed button sends an RKIntEvent with the button's value to the dialog's destination, with the dialog as source.
// The receiver decides what becomes of the dialog.
class RKDialogWindow : public RKFrameWindow {
    RK_CLASS(RKDialogWindow, RKFrameWindow, 526, Creatable{}, OwnHandlers{})

    // The buttons, and their values. They stand in the order OK, Yes, No, Cancel, Abort and so on.
    enum Type : std::int32_t {
        DFT_OK = 1,
        DFT_CANCEL = 2,
        DFT_YES = 4,
        DFT_NO = 8,
        DFT_ABORT = 16,
        DFT_RETRY = 32,
        DFT_CONTINUE = 64,
        DFT_IGNORE = 128,
        DFT_HELP = 256,
        DFT_OKCANCEL = DFT_OK | DFT_CANCEL,
        DFT_YESNO = DFT_YES | DFT_NO,
        DFT_YESNOCANCEL = DFT_YESNO | DFT_CANCEL,
        DFT_ABORTRETRYCONTINUE = DFT_ABORT | DFT_RETRY | DFT_CONTINUE,
        DFT_OKCANCELHELP = DFT_OKCANCEL | DFT_HELP,
        DFT_YESNOHELP = DFT_YESNO | DFT_HELP,
        DFT_DEFAULTBUTTON1 = 0x10000, // these five do nothing
        DFT_DEFAULTBUTTON2 = 0x20000,
        DFT_DEFAULTBUTTON3 = 0x40000,
        DFT_DEFAULTBUTTON4 = 0x80000,
        DFT_HIDETITLE = 0x100000,
        DFT_DRAGGABLE = 0x200000,
        DFT_BUTTONMASK = 0xFFFF,
        DFT_FEATUREMASK = -65536
    };
    static constexpr std::int32_t ET_BUTTON = FIRST_RK_UI_MODULE_EVENT_TYPE + 1; // from a button to its dialog
    // From the dialog, until it is told another.
    static constexpr std::int32_t ET_ANSWER = FIRST_RK_UI_MODULE_EVENT_TYPE + 2;

    explicit RKDialogWindow(std::int32_t id = 0) : RKFrameWindow(id) {}
    // Without a destination the event goes to the dialog itself.
    RKDialogWindow(float width, float height, const char* title_, const RKUITheme::Frame& frame,
                   const RKUITheme::Frame& buttonFrame, std::int32_t type,
                   RKEventHandlerObject* destination_ = nullptr);
    // As the current theme has them; null while there is none.
    static RKDialogWindow* CreateFromTheme(float width, float height, const char* title, std::int32_t type,
                                           RKEventHandlerObject* destination);

    std::int32_t GetEventType() const { return eventType; }
    void SetEventType(std::int32_t newType) { eventType = newType; }

    void GotFocus(bool update) override; // comes to the front

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

protected:
    RKEventHandlerObject* GetDestination() const { return destination; }
    static void Answer(const RKIntEvent& pressed, std::int32_t type, RKObject* source, RKEventHandlerObject* receiver);

private:
    void CreateButtons(std::int32_t which, const RKUITheme::Frame& frame);
    void LayoutButtons();

    void MouseHandler(RKEvent* event);
    void ButtonHandler(RKEvent* event);

    std::int32_t eventType = ET_ANSWER;
    bool isDraggable = false;
    NiPoint2 pressPoint; // while it is dragged, which is while it has grabbed the mouse
    ObjRef<RKEventHandlerObject> destination;
    ObjRef<RKParagraph> title;
    ObjRef<RKPane> buttons;
};
