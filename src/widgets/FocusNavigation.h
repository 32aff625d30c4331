#pragma once

#include <cstdint>

class RKPane;
class RKUIObject;

// Finds the widgets that the keyboard can operate ("UI elements"): menus, buttons and sliders. `mask` lists the states
// (RKUIO_*) that they must have. Scripts reach these functions through InterfaceModule.
struct FocusNavigation {
    static bool IsUIElement(const RKUIObject* object, std::int32_t mask);
    static bool HasUIElement(const RKUIObject* object, std::int32_t mask); // it is one, or contains one

    // The first or last direct child that is an element.
    static RKUIObject* GetFirstUIElement(const RKPane* pane, std::int32_t mask);
    static RKUIObject* GetLastUIElement(const RKPane* pane, std::int32_t mask);
    // The nearest child after or before the focused one that has an element. Null when no child has the focus.
    static RKUIObject* GetNextUIElement(const RKPane* pane, std::int32_t mask);
    static RKUIObject* GetPrevUIElement(const RKPane* pane, std::int32_t mask);

    // From a pane that has the focus to its next or previous sibling that has an element, round at the ends. The
    // element at the near end of that sibling gets the focus.
    static void LeavePane(const RKPane& pane, bool isForward, std::int32_t mask);

    static void ForceFocusOnObject(RKUIObject* object); // gives it and all its ancestors the focus
};
