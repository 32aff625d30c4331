#pragma once

#include "widgets/HXMenu.h"

// The menu of a crew member. It offers the clicks of its buttons to its own ancestors, so that the station or the
// window that holds the menu can carry out the order, and it always marks them as handled.
class HXCharacterMenu : public HXMenu {
    RK_CLASS(HXCharacterMenu, HXMenu, CT_HX_CHARACTER_MENU, Creatable{}, OwnHandlers{})

    explicit HXCharacterMenu(std::int32_t id = 0) : HXMenu(id) {}
    explicit HXCharacterMenu(const RKString& title) : HXMenu(title) {}

    static ClassHandlers Handlers();

private:
    void ButtonClickedHandler(RKEvent* event);
};
