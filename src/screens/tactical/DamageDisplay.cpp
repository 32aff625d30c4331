/*
 * Fills a pane with the damage icons of one ship and passes the ship's subsystem events on to
 * them. UpdateForNewShip rebuilds everything: it drops the old subscriptions and icons, adds icons
 * for the tree of subsystems and listens to the new ship. After that, events update the icon
 * concerned, and a refresh every second updates them all.
 */
#include "screens/tactical/DamageDisplay.h"

#include "framework/EventTypes.h"
#include "screens/SubsystemIcon.h"
#include "screens/tactical/DamageIcon.h"
#include "screens/tactical/ShipDisplay.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"

ClassHandlers DamageDisplay::Handlers()
{
    return {
        On<&DamageDisplay::HandleDamageDisplayRefresh>(ET_DAMAGE_DISPLAY_REFRESH,
                                                       "DamageDisplay::HandleDamageDisplayRefresh"),
        Unbound<&DamageDisplay::HandleSubsystemEvents>("DamageDisplay::HandleSubsystemEvents"),
    };
}

DamageDisplay::DamageDisplay(float width, float height) : RKPane(width, height)
{
    SetNoFocus();
    SetBatchChildPolys(false);
}

ShipClass* DamageDisplay::GetShip() const { return ShipDisplay::GetShipAround(*this); }

// The count is read in every turn, so a visitor must not add or remove children.
template <class Visit> void DamageDisplay::ForEachIcon(Visit visit) const
{
    for (std::int32_t i = 0; i < GetTrueNumChildren(); ++i)
        if (auto* icon = GetOwnChild<DamageIcon>(i))
            visit(*icon);
}

void DamageDisplay::UpdateForNewShip()
{
    constexpr float refreshInterval = 1; // seconds
    // GetShip searches the displays around this one, which needs a parent.
    if (!GetConceptualParent())
        return;
    // Without this, events of the former ship would still arrive, and a second call for the same
    // ship would subscribe twice.
    RemoveEvents();
    KillChildren();
    ShipClass* const ship = GetShip();
    if (!ship)
        return SetNotVisible();

    for (const Owned<ShipSubsystem>& subsystem : ship->GetSubsystems())
        AddSubsystemIcon(*subsystem);
    for (const std::int32_t type :
         {ET_SUBSYSTEM_DAMAGED, ET_SUBSYSTEM_DISABLED, ET_SUBSYSTEM_OPERATIONAL, ET_SUBSYSTEM_DESTROYED})
        subscriptions.Listen<&DamageDisplay::HandleSubsystemEvents>(type, ship);
    // The refresh shows changes that come without an event, such as the last step of a repair.
    subscriptions.SendEvery(refreshInterval, ET_DAMAGE_DISPLAY_REFRESH);
    SetVisible();
}

void DamageDisplay::AddSubsystemIcon(ShipSubsystem& subsystem)
{
    auto* icon = new DamageIcon(SubsystemIcon::GROUP, SubsystemIcon::GetNumber(subsystem), &subsystem);
    // The icon must be in the pane before ResetPosition, which measures its parent and does
    // nothing without one.
    AddChild(icon, 0, 0, false);
    icon->UpdateState();
    icon->ResetPosition();
    for (const Owned<ShipSubsystem>& child : subsystem.GetChildSubsystems())
        AddSubsystemIcon(*child);
}

void DamageDisplay::ResizeUI() { PyEmbed_CallFunction("Tactical.Interface.DamageDisplay", "ResizeUI", this); }

void DamageDisplay::RepositionUI()
{
    ForEachIcon([](DamageIcon& icon) { icon.ResetPosition(); });
    Layout();
}

void DamageDisplay::HandleSubsystemEvents(RKEvent* event)
{
    // A damage event carries the subsystem as its value; for the other three types it is the
    // source. Only the former counts as a set condition, which lets the icon blink.
    const auto* change = event->GetEventType() == ET_SUBSYSTEM_DAMAGED ? Cast<RKObjPtrEvent>(event) : nullptr;
    const RKObject* subsystem = change ? change->GetValue().Get() : event->GetSource();
    ForEachIcon([&](DamageIcon& icon) {
        if (icon.GetSubsystem() == subsystem)
            icon.UpdateState(change != nullptr);
    });
}

void DamageDisplay::HandleDamageDisplayRefresh(RKEvent* event)
{
    ForEachIcon([](DamageIcon& icon) { icon.UpdateState(); });
    CallNextHandler(event);
}

void DamageDisplay::Fields(Record& record)
{
    RKPane::Fields(record);
    subscriptions.Fields(record);
}
