#pragma once

#include "widgets/HXSubPane.h"

// The list inside the target menu. Unlike other lists, it does not move the focus to its first row while a row is
// pressed, since that would change the player's target.
class HXTargetMenuSubPane : public HXSubPane {
    RK_CLASS(HXTargetMenuSubPane, HXSubPane, CT_HX_TARGET_MENU_SUB_PANE, Creatable{})
    using HXSubPane::HXSubPane;

    void GotFocus(bool update) override
    {
        for (std::int32_t i = 0; i < GetTrueNumChildren(); ++i)
            if (GetTrueNthChild(i)->IsSelected())
                return;
        HXSubPane::GotFocus(update);
    }
};
