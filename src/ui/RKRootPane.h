#pragma once

#include "ui/RKPane.h"

// The top of the interface: the whole screen. All input arrives here and goes down the tree. It also has the pointer, the
// grab of the mouse, and knows where the true focus is.
class RKRootPane : public RKPane {
    RK_CLASS(RKRootPane, RKPane, CT_RKROOTPANE, Creatable{}, OwnHandlers{})

    explicit RKRootPane(std::int32_t id = 0);

    // -- Mouse ----------------------------------------------------------------------------------------------------------------
    // Only an object under the mouse can grab it. Until it lets go it alone hears of the mouse, in its own frame.
    bool GrabMouse(RKUIObject* object);
    bool ReleaseMouse(const RKUIObject* object); // false when it has not grabbed it
    RKUIObject* GetMouseGrabOwner() const { return grabber; }
    // For those who pass mouse events on: who is under the mouse at this depth of the tree.
    void SetMouseOver(RKUIObject* object);
    void EnterChildren() { ++depth; }
    void LeaveChildren() { --depth; }

    // -- Focus ----------------------------------------------------------------------------------------------------------------
    RKUIObject* GetTrueFocus() const { return trueFocus; }
    void UpdateTrueFocus(bool update = true);

    void Clear();

private:
    ObjRef<RKUIObject> trueFocus; // the end of the chain of focus children
    ObjRef<RKUIObject> grabber;
    std::vector<ObjRef<RKUIObject>> hovered; // under the mouse, by depth
    std::uint16_t depth = 0;     // of the pane that hears of the mouse just now
    std::uint16_t deepest = 0;   // that somebody was found at in this event
    std::uint16_t grabDepth = 0; // of the grabber

};

// Lives until the process ends.
extern RKRootPane& g_kRootWindow;
