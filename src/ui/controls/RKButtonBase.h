#pragma once

#include "ui/RKPane.h"

// Turns clicks, and the Enter key while it has the focus, into an event. It sends copies, so the event can be sent
// again and again. While the mouse holds it down it looks pressed (selected) and has grabbed the mouse.
class RKButtonBase : public RKPane {
    RK_CLASS(RKButtonBase, RKPane, 518, Creatable{}, OwnHandlers{})

    explicit RKButtonBase(std::int32_t id = 0) : RKPane(id) {}
    RKButtonBase(float width, float height) : RKPane(width, height) { RKUIObject::SetEnabled(false); }

    // Null for none.
    virtual void SetActivationEvent(RKEvent* event) { activation = event; }
    virtual void ClearActivationEvent() { activation = {}; }
    virtual RKEvent* GetActivationEvent() { return activation; }
    virtual void SendActivationEvent() { Send(activation); }
    virtual void SetMouseDownEvent(RKEvent* event) { mouseDown = event; }
    virtual void SendMouseDownEvent() { Send(mouseDown); }
    virtual void SetMouseUpEvent(RKEvent* event) { mouseUp = event; } // for the end of every press
    virtual void SendMouseUpEvent() { Send(mouseUp); }

    void ClearMouseDown(bool sendActivation); // ends a press
    void SetDisabled(bool update = true) override;
    void LostTrueFocus(bool update) override;

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    static void Send(const EventRef& event);
    void MouseHandler(RKEvent* event);
    void KeyboardHandler(RKEvent* event);

    EventRef activation, mouseDown, mouseUp;
};
