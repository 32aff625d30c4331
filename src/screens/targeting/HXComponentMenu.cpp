/*
 * Turns a subsystem into a menu of its listed members, and a click on a member into the player's
 * target subsystem. Rebuild makes the rows, and each sends its click back to this menu, where
 * TargetButtonClicked moves the focus and aims. PickSubsystem answers for a click on the title but
 * leaves the aiming to its caller. SetFocus reports the chosen row to TargetListRows before the
 * base class acts.
 */
#include "screens/targeting/HXComponentMenu.h"

#include "app/campaign/Game.h"
#include "framework/EventTypes.h"
#include "framework/RKSystemWrapperClass.h"
#include "framework/objects/Record.h"
#include "screens/ConditionGauge.h"
#include "screens/targeting/HXComponentMenuItem.h"
#include "screens/targeting/TargetListRows.h"
#include "ships/ShipClass.h"
#include "widgets/HXFillGauge.h"

HXComponentMenu::HXComponentMenu(ShipClass& ship_, ShipSubsystem& subsystem_)
    : HXMenu(subsystem_.GetDisplayName(), HXMF_TWO_CLICKS | HXMF_DEFAULTS), ship(&ship_), subsystem(&subsystem_)
{
    ReplaceBody(ConditionGauge::Create(&subsystem_));
    Rebuild();
}

ShipClass* HXComponentMenu::GetShip() const { return ship; }
ShipSubsystem* HXComponentMenu::GetSubsystem() const { return subsystem; }

HXComponentMenuItem* HXComponentMenu::FindItem(const ShipSubsystem* member) const
{
    for (std::int32_t i = 0; i < GetNumChildren(); ++i)
        if (auto* item = Cast<HXComponentMenuItem>(GetNthChild(i)); item && item->GetSubsystem() == member)
            return item;
    return nullptr;
}

void HXComponentMenu::Rebuild()
{
    if (!subsystem)
        return;
    KillChildren();
    SetNotExclusive(false);
    // Counts all members, whether listed or not. A menu with fewer than two is closed first, so
    // that it does not stay open without rows.
    if (subsystem->GetNumChildSubsystems() < 2) {
        Close(false);
        SetNotOpenable();
    } else {
        SetOpenable();
        for (std::int32_t i = 0; subsystem && i < subsystem->GetNumChildSubsystems(); ++i) {
            ShipSubsystem& member = *subsystem->GetChildSubsystem(i);
            if (!TargetListRows::IsListed(member))
                continue;
            auto* item = new HXComponentMenuItem(member);
            // The row is the source of the event, from which TargetButtonClicked learns which
            // member was clicked.
            item->SetActivationEvent(NewEvent(ET_COMPONENT_LIST_CLICKED, item, this));
            AddChild(item, 0, 0, false);
        }
    }
    ForceUpdate(false);
}

ShipSubsystem* HXComponentMenu::PickSubsystem()
{
    if (!subsystem || subsystem->IsTargetable())
        return subsystem;
    // Only members with some condition left take part: with conditions 1, 0 and 0.4 the choice is
    // between the first and the third.
    std::vector<ShipSubsystem*> members;
    for (const auto& member : subsystem->GetChildSubsystems())
        if (member->GetCondition() > 0)
            members.push_back(member.get());
    // Clears the old choice first, so that no row stays chosen if no member is left.
    TargetListRows::Choose(*this, nullptr);
    if (members.empty())
        return nullptr;
    const auto index = g_kSystemWrapper.GetRandomNumber(static_cast<std::int32_t>(members.size()));
    const ObjRef<ShipSubsystem> picked = members[static_cast<std::size_t>(index)];
    // A member that has no row is still returned, just without a focus.
    if (HXComponentMenuItem* item = FindItem(picked))
        SetFocus(item);
    return picked;
}

void HXComponentMenu::SetFocus(RKUIObject* child, bool update)
{
    TargetListRows::Choose(*this, child);
    HXMenu::SetFocus(child, update);
}

void HXComponentMenu::ApplyColorScheme(std::int32_t entry)
{
    HXMenu::ApplyColorScheme(entry);
    // The base class colours the whole row, so the gauge gets its own colour back afterwards.
    ConditionGauge::RestoreColor(GetTrueNthChild(BODY));
}

void HXComponentMenu::LayoutFrame()
{
    HXMenu::LayoutFrame();
    TargetListRows::ShowAim(GetText(), GetTrueNthChild(BODY), TargetListRows::IsAimedAt(subsystem, IsOpened()));
}

void HXComponentMenu::ShowAim()
{
    ForceUpdate(false);
    // The size stays the same: the rows renew their aim mark inside Resize, and this makes them do
    // so.
    for (std::int32_t i = 0; i < GetNumChildren(); ++i)
        if (auto* item = Cast<HXComponentMenuItem>(GetNthChild(i)))
            item->Resize(item->GetWidth(), item->GetHeight(), false);
}

void HXComponentMenu::TargetButtonClicked(RKEvent* event)
{
    const ObjRef<ShipClass> player = Game::GetCurrentPlayer();
    if (auto* item = Cast<HXComponentMenuItem>(event->GetSource()); item && player && player->GetContainingSet()) {
        const ObjRef<ShipSubsystem> member = item->GetSubsystem();
        SetFocus(item);
        // Tested again because the change of focus above may have altered things; the references
        // keep both objects alive until here.
        if (player && member && member->IsTargetable())
            player->SetTargetSubsystem(member);
    }
    // Passed on whether or not the click led to a new aim.
    CallNextHandler(event);
}

void HXComponentMenu::Fields(Record& record)
{
    HXMenu::Fields(record);
    record.Ref(ship);
    record.Ref(subsystem);
}

ClassHandlers HXComponentMenu::Handlers()
{
    return {
        On<&HXComponentMenu::TargetButtonClicked>(ET_COMPONENT_LIST_CLICKED, "HXComponentMenu::TargetButtonClicked"),
        On<&HXComponentMenu::KeyboardHandler>(ET_KEYBOARD, "HXComponentMenu::KeyboardHandler"),
    };
}
