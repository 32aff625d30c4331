/*
 * Shows one subsystem as a button whose body is a condition gauge and whose last part is a state
 * icon. The icon's colour is set at construction and again when one of three state events names
 * this button's subsystem. Caption and icon share the width, so the reserved width, the desired
 * size and the placement in Resize all read the icon's current size, which must therefore be
 * settled before Resize runs.
 */
#include "screens/engineering/HXRepairButton.h"

#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/Record.h"
#include "screens/ConditionGauge.h"
#include "screens/SubsystemIcon.h"
#include "ships/ShipClass.h"
#include "ui/controls/RKIcon.h"
#include "ui/drawing/RKFontManager.h"
#include "ui/drawing/RKIconManager.h"
#include "ui/text/RKParagraph.h"
#include "widgets/HXFillGauge.h"
#include "widgets/LayoutConstant.h"

#include <algorithm>
#include <limits>

HXRepairButton::HXRepairButton(ShipSubsystem& subsystem_, RKEvent* event)
    : HXButton(subsystem_.GetDisplayName(), event), subsystem(&subsystem_)
{
    ReplaceBody(ConditionGauge::Create(&subsystem_));
    // Must be the first child added after the button's own parts: the other methods find the icon
    // by its index, DAMAGE_ICON, which is RIGHT_CAP + 1.
    AddChild(new RKIcon(SubsystemIcon::GROUP, SubsystemIcon::GetNumber(subsystem_)), 0, 0, false);
    UpdateState();
    // The handlers are registered for the whole ship, so the handler itself picks out this
    // subsystem. Without a parent ship nothing is registered and the icon keeps its first colour.
    if (ShipClass* ship = subsystem_.GetParentShip())
        for (const auto eventType : {ET_SUBSYSTEM_DISABLED, ET_SUBSYSTEM_DESTROYED, ET_SUBSYSTEM_OPERATIONAL})
            g_kEventManager.AddBroadcastHandler(
                eventType, this, HandlerName<&HXRepairButton::HandleSubsystemStateChanged>(), RKHandler::PROGRAM, ship);
    HXRepairButton::IconGroupsSwitched();
}

// -- Size -------------------------------------------------------------------------------------------------------------

void HXRepairButton::IconGroupsSwitched()
{
    static LayoutConstant fontSize("g_fRepairButtonFontSize", LayoutConstant::WITH_ICONS);
    const float size = fontSize.Get();
    const RKFontGroup* font = g_kFontManager.GetDefaultFont();
    // A size of the largest float leaves the caption's font as it is.
    if (RKParagraph* caption = GetText(); caption && font && size < std::numeric_limits<float>::max())
        caption->SetFontGroup(g_kFontManager.GetFontGroup(font->GetFontName(), size), false);

    indent = LayoutConstant::ReadOnce("REPAIR_HX_INDENT_HORIZ");
    if (indent == 0)
        indent = g_kIconManager.ToScreenWidth(2);
    // Comes before the Resize below, which places the icon by its width and height.
    if (auto* icon = GetOwnChild<RKIcon>(DAMAGE_ICON))
        icon->SizeToArtwork(false);
    HXRepairButton::Resize(GetWidth(), GetHeight(), false);
}

float HXRepairButton::GetReservedWidth() const
{
    const RKUIObject* icon = GetTrueNthChild(DAMAGE_ICON);
    return icon ? indent + icon->GetWidth() : 0;
}

void HXRepairButton::Resize(float width, float height, bool update)
{
    // The base goes first, since the icon is placed by the resulting size. In a button of 200 by
    // 30, an icon of 16 by 16 lands at 184, 7.
    HXButton::Resize(width, height, false);
    if (RKUIObject* icon = GetTrueNthChild(DAMAGE_ICON))
        icon->SetPosition(GetWidth() - icon->GetWidth(), (GetHeight() - icon->GetHeight()) / 2, false);
    if (update)
        Layout();
}

NiPoint2 HXRepairButton::GetDesiredSize()
{
    const NiPoint2 size = HXButton::GetDesiredSize();
    const RKUIObject* icon = GetTrueNthChild(DAMAGE_ICON);
    return icon ? NiPoint2{size.x + icon->GetWidth() + 2 * DEFAULT_HX_INDENT_HORIZ, std::max(size.y, icon->GetHeight())}
                : size;
}

// -- Colours ----------------------------------------------------------------------------------------------------------

void HXRepairButton::SetColorBasedOnFlags()
{
    HXButton::SetColorBasedOnFlags();
    // The gauge gets its own colour back after the base class has coloured the button by its
    // flags.
    ConditionGauge::RestoreColor(GetTrueNthChild(BODY));
}

void HXRepairButton::UpdateState()
{
    if (auto* icon = GetOwnChild<RKIcon>(DAMAGE_ICON); icon && subsystem)
        icon->SetColor(&SubsystemIcon::GetColor(*subsystem));
}

void HXRepairButton::HandleSubsystemStateChanged(RKEvent* event)
{
    if (event->GetSource() == subsystem.Get())
        UpdateState();
}

// -- Handlers and saved games -----------------------------------------------------------------------------------------

void HXRepairButton::Fields(Record& record)
{
    HXButton::Fields(record);
    record.Ref(subsystem);
    record.Values(indent);
}

ClassHandlers HXRepairButton::Handlers()
{
    return {Unbound<&HXRepairButton::HandleSubsystemStateChanged>("HXRepairButton::HandleSubsystemStateChanged")};
}
