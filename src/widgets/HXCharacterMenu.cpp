/*
 * Registers one handler that deselects the menu, passes the click upwards and then marks the event
 * as handled.
 */
#include "widgets/HXCharacterMenu.h"

#include "framework/EventTypes.h"
#include "framework/events/HandlerRegistry.h"
#include "framework/events/TypedEvents.h"
#include "widgets/StateColoredButton.h"

ClassHandlers HXCharacterMenu::Handlers()
{
    return {
        On<&HXCharacterMenu::ButtonClickedHandler>(ET_HX_BUTTON_CLICKED, "HXCharacterMenu::ButtonClickedHandler"),
    };
}

void HXCharacterMenu::ButtonClickedHandler(RKEvent* event)
{
    auto* click = Cast<RKBoolEvent>(event);
    if (!click)
        return;
    // Ancestors may destroy this menu while they handle the click, so it is laid out only if it
    // still exists.
    const ObjRef<HXCharacterMenu> self = this;
    SetNotSelected(false);
    if (!StateColoredButton::OfferClickToAncestors(*this, *click) && self)
        Layout();
    click->SetValue(true);
}
