/*
 * Keeps an ordered list of damaged subsystems and spends repair points on its head. Events from
 * the parent ship feed the list: damage adds an entry, and a completed or impossible repair
 * removes it. Update posts those last two itself, so a finished entry leaves through the handlers
 * and not inside the loop. The order of the list is the priority, and clients rebuild the host's
 * order from its announcements. Changes that the player should see end in RefreshView.
 */
#include "ships/subsystems/RepairSubsystem.h"

#include "app/campaign/Game.h"
#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/objects/Record.h"
#include "ships/ShipClass.h"
#include "ships/properties/RepairSubsystemProperty.h"
#include "ships/subsystems/RepairView.h"

#include <algorithm>
#include <utility>

static ShipSubsystem* GetCarriedSubsystem(RKEvent* event)
{
    // Null if the event is of another type, or its object is gone or no subsystem. Callers pass
    // the null on: AddToRepairList refuses it, and Unlist takes it to mean deleted entries.
    const auto* carrier = Cast<RKObjPtrEvent>(event);
    return carrier ? Cast<ShipSubsystem>(carrier->GetValue().Get()) : nullptr;
}

RepairSubsystemProperty* RepairSubsystem::GetProperty() const { return GetPropertyAs<RepairSubsystemProperty>(); }

std::int32_t RepairSubsystem::GetNumRepairTeams() const
{
    return ReadProperty(&RepairSubsystemProperty::numRepairTeams);
}

void RepairSubsystem::SetParentShip(ShipClass* ship)
{
    const std::pair<std::int32_t, const char*> subscriptions[] = {
        {ET_SUBSYSTEM_DAMAGED, HandlerName<&RepairSubsystem::HandleHitEvent>()},
        {ET_REPAIR_COMPLETED, HandlerName<&RepairSubsystem::HandleRepairCompleted>()},
        {ET_SUBSYSTEM_REBUILT, HandlerName<&RepairSubsystem::HandleSubsystemRebuilt>()},
        {ET_REPAIR_CANNOT_BE_COMPLETED, HandlerName<&RepairSubsystem::HandleRepairCannotBeCompleted>()},
    };
    for (const auto& [eventType, handler] : subscriptions) {
        // The subscriptions are tied to one ship, so those to the old ship must go before the base
        // class replaces the parent. A null ship just unsubscribes.
        if (const ShipClass* previous = GetParentShip())
            g_kEventManager.RemoveBroadcastHandler(eventType, this, handler, previous);
        if (ship)
            g_kEventManager.AddBroadcastHandler(eventType, this, handler, RKHandler::PROGRAM, ship);
    }
    PoweredSubsystem::SetParentShip(ship);
}

// -- Repairing --------------------------------------------------------------------------------------------------------

void RepairSubsystem::Update(float dt)
{
    PoweredSubsystem::Update(dt);
    // Must come first: the code below dereferences the entries without checking them.
    Unlist(nullptr); // Subsystems that have been deleted.
    // Reading the flag also clears it, so an order is sent once. Clients move each announced
    // subsystem to the tail, so announcing all of them reproduces the order. If the host has C, A,
    // B and a client A, B, C, the client goes through A, B, C, then B, C, A, and ends with C, A,
    // B.
    if (std::exchange(isOrderNew, false))
        for (ShipSubsystem* subsystem : repairList)
            Announce(subsystem);
    if (!IsOn())
        return;
    if (!localMachine.IsMultiplayer() || localMachine.IsHost())
        SpendRepairPoints(ReadProperty(&RepairSubsystemProperty::maxRepairPoints) * GetConditionPercentage() * dt);
    else // An older version's host also announces what a blow has destroyed, before its condition is known here.
        std::erase_if(repairList, [](const auto& entry) { return entry->GetCondition() <= 0; });
    RefreshView();
}

// A destroyed entry takes no team, but counts when the points are shared.
void RepairSubsystem::SpendRepairPoints(float points)
{
    // Only posts the event. Erasing the entry here would invalidate the loop over repairList.
    const auto report = [this](std::int32_t eventType, const ShipSubsystem* subsystem) {
        g_kEventManager.AddEvent(
            NewEvent<RKObjPtrEvent>(eventType, this, GetParentShip(), ObjRef<RKObject>(subsystem)));
    };
    // With fewer entries than teams the points are split among the entries: 30 points, 3 teams and
    // 2 entries give 15 each. An empty list or no teams gives 0 shares, but then the division
    // below is never reached.
    const std::int32_t shares = std::min(static_cast<std::int32_t>(repairList.size()), GetNumRepairTeams());
    std::int32_t freeTeams = shares;
    for (ShipSubsystem* subsystem : repairList) {
        // Tested before the damage, so a destroyed entry is never repaired. With 2 teams and a
        // list of a destroyed entry and B, there are 2 shares: B gets one, and the other is not
        // spent.
        if (subsystem->GetCondition() <= 0) {
            report(ET_REPAIR_CANNOT_BE_COMPLETED, subsystem);
        } else if (subsystem->GetDamage() <= 0) { // a script has mended it
            report(ET_REPAIR_COMPLETED, subsystem);
        } else if (freeTeams > 0) {
            --freeTeams;
            subsystem->Repair(points / static_cast<float>(shares));
            // Checked right after the repair, so that completion is reported in the same update.
            if (subsystem->GetDamage() <= 0)
                report(ET_REPAIR_COMPLETED, subsystem);
        }
    }
}

// -- The list ---------------------------------------------------------------------------------------------------------

bool RepairSubsystem::AddSubsystem(ShipSubsystem* subsystem)
{
    // Keeps each subsystem in the list at most once, which position and priority depend on.
    if (!subsystem || std::ranges::count(repairList, subsystem, &ObjRef<ShipSubsystem>::Get) > 0)
        return false;
    // A destroyed subsystem is not listed, but the view must still learn that it is destroyed.
    if (subsystem->GetCondition() > 0)
        repairList.emplace_back(subsystem);
    else
        RefreshView();
    return true;
}

bool RepairSubsystem::AddToRepairList(ShipSubsystem* subsystem)
{
    if (!AddSubsystem(subsystem))
        return false;
    // AddSubsystem also returns true for a destroyed subsystem, which is not in the list and so
    // must not be announced.
    if (subsystem->GetCondition() > 0)
        Announce(subsystem);
    return true;
}

void RepairSubsystem::Announce(ShipSubsystem* subsystem)
{
    // The subsystem travels as the event's source, where HandleAddToRepairList looks for it.
    if (localMachine.IsMultiplayer() && localMachine.IsHost())
        g_kEventManager.AddEvent(NewEvent(ET_ADD_TO_REPAIR_LIST, subsystem, this));
}

bool RepairSubsystem::IsBeingRepaired(const ShipSubsystem* subsystem) const
{
    // Goes by position alone: with 3 teams, entries 0 to 2 count as under repair. The null test
    // matters because the reference to a deleted subsystem reads as null and would match.
    const auto entry = std::ranges::find(repairList, subsystem, &ObjRef<ShipSubsystem>::Get);
    return subsystem && entry != repairList.end() && entry - repairList.begin() < GetNumRepairTeams();
}

bool RepairSubsystem::Unlist(const ShipSubsystem* subsystem)
{
    // A null argument removes all entries whose subsystem has been deleted.
    return std::erase_if(repairList, [subsystem](const auto& entry) { return entry.Get() == subsystem; }) > 0;
}

void RepairSubsystem::Fields(Record& record)
{
    PoweredSubsystem::Fields(record);
    record.List(repairList, [&record](ObjRef<ShipSubsystem>& entry) { record.Ref(entry); }, sizeof(std::int32_t));
}

// -- The player's view ------------------------------------------------------------------------------------------------

void RepairSubsystem::RefreshView() const
{
    if (RepairView* view = IsOnLocalPlayerShip() ? RepairView::Get() : nullptr)
        view->Refresh();
}

void RepairSubsystem::FollowPlayer()
{
    // No receiver is given, as the handler is static and serves whichever ship the player has.
    g_kEventManager.AddBroadcastHandler(ET_SET_PLAYER, nullptr, HandlerName<&RepairSubsystem::HandleSetPlayer>());
}

void RepairSubsystem::HandleSetPlayer(RKObject*, RKEvent* event)
{
    RepairView* const view = RepairView::Get();
    if (!view)
        return;
    const ShipClass* const player = Game::GetCurrentPlayer();
    // The view keeps its content if the event comes from the ship that is the player's now.
    // Otherwise it is cleared first, and stays empty if the new ship has no repair system.
    if (player != Cast<ShipClass>(event->GetSource()))
        view->Clear();
    if (RepairSubsystem* system = player ? player->GetRepairSubsystem() : nullptr)
        view->Show(*system);
}

// -- Event handlers ---------------------------------------------------------------------------------------------------

void RepairSubsystem::HandleHitEvent(RKEvent* event) { AddToRepairList(GetCarriedSubsystem(event)); }

void RepairSubsystem::HandleRepairCompleted(RKEvent* event)
{
    Unlist(GetCarriedSubsystem(event));
    RefreshView();
}

void RepairSubsystem::HandleRepairCannotBeCompleted(RKEvent* event) { HandleRepairCompleted(event); }

void RepairSubsystem::HandleSubsystemRebuilt(RKEvent* event)
{
    // Here the subsystem is the source of the event, not an object it carries. One rebuilt without
    // any damage left needs no team.
    if (auto* const subsystem = Cast<ShipSubsystem>(event->GetSource()); subsystem && subsystem->GetDamage() > 0)
        AddToRepairList(subsystem);
    RefreshView();
}

void RepairSubsystem::HandleIncreasePriorityEvent(RKEvent* event)
{
    if (const ShipSubsystem* subsystem = GetCarriedSubsystem(event)) {
        // Must be asked before Unlist, which takes away the position. With 2 teams and A, B, C, D,
        // an order for D gives D, A, B, C, and one for A gives B, C, D, A. A subsystem that is not
        // listed is not added.
        const bool wasBeingRepaired = IsBeingRepaired(subsystem);
        if (Unlist(subsystem))
            repairList.emplace(wasBeingRepaired ? repairList.end() : repairList.begin(), subsystem);
        isOrderNew = true;
        RefreshView();
    }
    CallNextHandler(event);
}

void RepairSubsystem::HandleAddToRepairList(RKEvent* event)
{
    // The host's list is the one being copied, so its own announcements must not reorder it.
    if (localMachine.IsHost())
        return;
    auto* const subsystem = Cast<ShipSubsystem>(event->GetSource());
    // AddSubsystem refuses a listed subsystem, so it is taken out first. That is what moves it to
    // the tail.
    Unlist(subsystem);
    AddSubsystem(subsystem);
}

ClassHandlers RepairSubsystem::Handlers()
{
    using Self = RepairSubsystem;
    // The unbound handlers are registered by name alone. SetParentShip and FollowPlayer subscribe
    // them to their events, while the last two are tied to an event type here.
    return {
        Unbound<&Self::HandleHitEvent>("RepairSubsystem::HandleHitEvent"),
        Unbound<&Self::HandleRepairCompleted>("RepairSubsystem::HandleRepairCompleted"),
        Unbound<&Self::HandleSubsystemRebuilt>("RepairSubsystem::HandleSubsystemRebuilt"),
        Unbound<&Self::HandleRepairCannotBeCompleted>("RepairSubsystem::HandleRepairCannotBeCompleted"),
        Unbound<&Self::HandleSetPlayer>("RepairSubsystem::HandleSetPlayer"),
        On<&Self::HandleIncreasePriorityEvent>(ET_REPAIR_INCREASE_PRIORITY,
                                               "RepairSubsystem::HandleIncreasePriorityEvent"),
        On<&Self::HandleAddToRepairList>(ET_ADD_TO_REPAIR_LIST, "RepairSubsystem::HandleAddToRepairList"),
    };
}
