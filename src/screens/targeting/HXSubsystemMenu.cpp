/*
 * Keeps one ship's entry in the target list: its title, the caps in the colour of its affiliation,
 * a row for each listed subsystem and the marks that show the player's aim. Focus drives the
 * targeting: GotFocus makes the ship the target, a click on a row asks its group for a subsystem
 * to aim at, and Close drops that finer aim again. When a part is destroyed or rebuilt its row is
 * hidden or shown, not deleted, and FindRow finds it at either level. The player is looked up for
 * each use and may be absent.
 */
#include "screens/targeting/HXSubsystemMenu.h"

#include "app/campaign/Game.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/Record.h"
#include "screens/ConditionGauge.h"
#include "screens/StationTexts.h"
#include "screens/targeting/HXComponentMenu.h"
#include "screens/targeting/HXComponentMenuItem.h"
#include "screens/targeting/TargetListRows.h"
#include "ships/ShipClass.h"
#include "ships/properties/ShipProperty.h"
#include "ships/subsystems/HullClass.h"
#include "ui/controls/RKIcon.h"
#include "widgets/HXFillGauge.h"
#include "widgets/HXSubPane.h"

HXSubsystemMenu::HXSubsystemMenu(ShipClass& ship_, RKEvent* event)
    : HXMenu(ship_.GetDisplayName(), HXMF_TWO_CLICKS | HXMF_DEFAULTS, event), ship(&ship_)
{
    ReplaceBody(ConditionGauge::CreateForHull(ship_.GetHull()));
    // Both caps take the neutral artwork, which ShowAffiliation then tints.
    GetOwnChild<RKIcon>(LEFT_CAP)->SetIconNum(WidgetIcons::NEUTRAL_LEFT_CAP, false);
    GetOwnChild<RKIcon>(RIGHT_CAP)->SetIconNum(WidgetIcons::NEUTRAL_RIGHT_CAP, false);
    UpdateColorScheme();
    Rebuild();
    using Self = HXSubsystemMenu;
    // Handlers lists these three without an event. They get one here, for this menu and its ship.
    for (const auto& [eventType, handler] :
         {std::pair(ET_SUBSYSTEM_COMPLETELY_DESTROYED, HandlerName<&Self::HandleSubsystemDestroyed>()),
          std::pair(ET_SUBSYSTEM_REBUILT, HandlerName<&Self::HandleSubsystemRebuilt>()),
          std::pair(ET_NAME_CHANGE, HandlerName<&Self::HandleNameChange>())})
        g_kEventManager.AddBroadcastHandler(eventType, this, handler, RKHandler::PROGRAM, &ship_);
}

ShipClass* HXSubsystemMenu::GetShip() const { return ship; }

// -- Title ------------------------------------------------------------------------------------------------------------

void HXSubsystemMenu::ShowTitle(const RKString& title)
{
    if (title != GetName())
        SetName(title);
}

void HXSubsystemMenu::ShowRealName()
{
    if (ship)
        ShowTitle(ship->GetDisplayName());
}

void HXSubsystemMenu::ShowUnknownName()
{
    const ShipProperty* property = ship ? ship->GetShipProperty() : nullptr;
    // Without a property the genus is 0. A genus that is neither ship nor station reads as an
    // unknown object.
    const std::int32_t genus = property ? property->genus : 0;
    if (ship)
        ShowTitle(GetStationText(genus == GENUS_SHIP      ? "Unknown Ship"
                                 : genus == GENUS_STATION ? "Unknown Station"
                                                          : "Unknown Object"));
}

void HXSubsystemMenu::HandleNameChange(RKEvent*)
{
    // A ship the player has not identified keeps its "Unknown" title, since the new name would
    // give it away.
    if (const ShipClass* player = Game::GetCurrentPlayer(); player && ship && player->IsObjectKnown(*ship))
        ShowRealName();
}

void HXSubsystemMenu::ApplyColorScheme(std::int32_t entry)
{
    HXMenu::ApplyColorScheme(entry);
    // The base class has just recoloured the entry, so the gauge and the caps must get their own
    // colours back after it.
    ConditionGauge::RestoreColor(GetTrueNthChild(BODY));
    ShowAffiliation();
}

void HXSubsystemMenu::ShowAffiliation()
{
    if (!ship)
        return;
    const NiColorA& color = ship->GetAffiliationValue();
    for (const Child position : {LEFT_CAP, RIGHT_CAP})
        if (auto* cap = GetOwnChild<RKIcon>(position))
            cap->SetColor(&color);
}

// -- The part that is aimed at ----------------------------------------------------------------------------------------

void HXSubsystemMenu::LayoutFrame()
{
    HXMenu::LayoutFrame();
    const ShipClass* player = Game::GetCurrentPlayer();
    // Rebuild makes no row for the hull, so the title stands for it. While the menu is open the
    // title is marked only if the hull is aimed at; once closed, it is marked for an aim at any
    // part of the ship.
    const bool isTarget = player && ship && player->GetTarget() == ship.Get();
    TargetListRows::ShowAim(GetText(), GetTrueNthChild(BODY),
                            isTarget && (!IsOpened() || player->GetTargetSubsystem() == ship->GetHull()));
}

void HXSubsystemMenu::ShowAim()
{
    const ShipClass* player = Game::GetCurrentPlayer();
    const bool isTarget = player && ship && player->GetTarget() == ship.Get();
    // Stores the new state and tests the old one. A menu that was the target until now gets one
    // more pass, which removes its marks; one that was not and is not is skipped.
    if (!std::exchange(mayShowAim, isTarget) && !isTarget) // the list can be long
        return;
    ForceUpdate(false);
    for (std::int32_t i = 0; i < GetNumChildren(); ++i)
        if (auto* group = Cast<HXComponentMenu>(GetNthChild(i)))
            group->ShowAim();
    Layout();
}

// -- Rows -------------------------------------------------------------------------------------------------------------

void HXSubsystemMenu::Rebuild()
{
    if (!ship)
        return;
    const ObjectInUse inUse(this); // The window around it runs scripts for each new row.
    KillChildren();
    SetNotExclusive(false);
    // The ship is tested again in each round, because scripts run while rows are added and may end
    // it.
    for (std::size_t i = 0; ship && i < ship->GetSubsystems().size(); ++i) {
        ShipSubsystem& subsystem = *ship->GetSubsystems()[i];
        if (&subsystem == ship->GetHull() || !TargetListRows::IsListed(subsystem))
            continue;
        auto* row = new HXComponentMenu(*ship, subsystem);
        // The row is the source of the event, which is how TargetButtonClicked finds the group.
        row->SetActivationEvent(NewEvent(ET_SUBSYSTEM_LIST_CLICKED, row, this));
        AddChild(row, 0, 0, false);
    }
    GetNumChildren() > 0 ? SetOpenable() : SetNotOpenable();
    if (HXSubPane* list = GetList())
        list->ResizeToContents();
}

RKPane* HXSubsystemMenu::FindRow(const ShipSubsystem* subsystem) const
{
    // A null subsystem finds nothing. Each group is compared before its members, so a top-level
    // subsystem yields its menu and a member yields the row inside it.
    for (std::int32_t i = 0; subsystem && i < GetNumChildren(); ++i) {
        auto* group = Cast<HXComponentMenu>(GetNthChild(i));
        if (group && group->GetSubsystem() == subsystem)
            return group;
        if (HXComponentMenuItem* item = group ? group->FindItem(subsystem) : nullptr)
            return item;
    }
    return nullptr;
}

void HXSubsystemMenu::ShowRow(const ShipSubsystem* subsystem, bool on)
{
    const ObjRef<RKPane> row = FindRow(subsystem);
    // An open group is closed before it is hidden.
    if (auto* group = Cast<HXMenu>(row.Get()); group && !on)
        group->Close(false);
    // The hull and unlisted subsystems have no row, so their events end here.
    if (!row)
        return;
    on ? row->SetVisible(false) : row->SetNotVisible(false);
    if (auto* list = Cast<HXSubPane>(row->GetParent()))
        list->ResizeToContents(IsOpened()); // a closed menu stays as high as it is
}

// -- Focus and targeting ----------------------------------------------------------------------------------------------

void HXSubsystemMenu::GotFocus(bool update)
{
    HXMenu::GotFocus(update);
    SetChosen(true, update);
    // Skipped if the ship is the target already, so a focus that follows from targeting does not
    // set the target a second time.
    if (ShipClass* player = Game::GetCurrentPlayer(); player && ship && player->GetTarget() != ship.Get())
        player->SetTargetObject(ship);
}

void HXSubsystemMenu::LostFocus(bool update)
{
    HXMenu::LostFocus(update);
    SetChosen(false, update);
}

void HXSubsystemMenu::SetFocus(RKUIObject* child, bool update)
{
    TargetListRows::Choose(*this, child);
    HXMenu::SetFocus(child, update);
}

// Within this menu only: the focus of the panes around it decides which view is shown and which menu gets the keys.
void HXSubsystemMenu::FocusRow(RKUIObject& row)
{
    // A member's row stands in a group, which must then focus it before this menu focuses the
    // group. For a group's own row the cast gives null, and one step is enough.
    auto* group = Cast<HXComponentMenu>(row.GetConceptualParent());
    if (group)
        group->SetFocus(&row);
    SetFocus(group ? group : &row);
}

void HXSubsystemMenu::Close(bool update)
{
    // Held because closing may clear the menu's own reference, and the ship is still needed for
    // the comparison.
    const ObjRef<ShipClass> shown = ship;
    HXMenu::Close(update);
    if (ShipClass* player = Game::GetCurrentPlayer();
        player && player->GetTarget() == shown.Get() && player->CanTargetObject(shown))
        player->SetTargetSubsystem(nullptr);
}

void HXSubsystemMenu::TargetButtonClicked(RKEvent* event)
{
    const ObjRef<ShipClass> player = Game::GetCurrentPlayer();
    // Keeps the group alive through the change of focus, which can run other code.
    const ObjRef<HXComponentMenu> group = Cast<HXComponentMenu>(event->GetSource());
    if (group && player && player->GetContainingSet()) {
        SetFocus(group);
        ShipSubsystem* subsystem = group ? group->PickSubsystem() : nullptr;
        // PickSubsystem picks its random member by condition alone, so whether it can be targeted
        // is still to be tested.
        if (player && subsystem && subsystem->IsTargetable())
            player->SetTargetSubsystem(subsystem);
    }
    CallNextHandler(event);
}

void HXSubsystemMenu::HandleSubsystemDestroyed(RKEvent* event)
{
    ShipClass* player = Game::GetCurrentPlayer();
    const ObjRef<ShipSubsystem> destroyed = Cast<ShipSubsystem>(event->GetSource());
    if (!player || !destroyed || !ship)
        return;
    // The aim moves to the next targetable member of the same group. If there is none, or the part
    // had no parent, it goes to the hull; FindRow then gets null, and the focus stays where it is.
    if (destroyed.Get() == player->GetTargetSubsystem()) {
        const ShipSubsystem* group = destroyed->GetParentSubsystem();
        ShipSubsystem* sibling = group ? group->GetNextTargetableChildSubsystem(destroyed) : nullptr;
        player->SetTargetSubsystem(sibling ? sibling : ship->GetHull());
        if (RKPane* row = FindRow(sibling))
            FocusRow(*row);
    }
    // Comes last, so that the focus has moved to the sibling's row before this one disappears.
    ShowRow(destroyed, false);
}

// Only shows the row again: the aim does not return to a rebuilt part.
void HXSubsystemMenu::HandleSubsystemRebuilt(RKEvent* event) { ShowRow(Cast<ShipSubsystem>(event->GetSource()), true); }

// -- Handlers and saved games -----------------------------------------------------------------------------------------

void HXSubsystemMenu::Fields(Record& record)
{
    HXMenu::Fields(record);
    // Only the ship is added to what the base class records.
    record.Ref(ship);
}

ClassHandlers HXSubsystemMenu::Handlers()
{
    using Self = HXSubsystemMenu;
    // The click and the keyboard are bound for the class; the unbound ones wait for the
    // constructor.
    return {
        On<&Self::TargetButtonClicked>(ET_SUBSYSTEM_LIST_CLICKED, "HXSubsystemMenu::TargetButtonClicked"),
        On<&Self::KeyboardHandler>(ET_KEYBOARD, "HXSubsystemMenu::KeyboardHandler"),
        Unbound<&Self::HandleSubsystemDestroyed>("HXSubsystemMenu::HandleSubsystemDestroyed"),
        Unbound<&Self::HandleSubsystemRebuilt>("HXSubsystemMenu::HandleSubsystemRebuilt"),
        Unbound<&Self::HandleNameChange>("HXSubsystemMenu::HandleNameChange"),
    };
}
