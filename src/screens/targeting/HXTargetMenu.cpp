/*
 * Keeps one entry for each ship that the player can target, and keeps the highlighted entry and
 * the player's target in step. Broadcast events report what changes; most handlers only hurry the
 * process, so that a burst of them costs a single `UpdateTargetList`. That pass compares the
 * player's set with the entries, removes and adds rows, and then selects the row of the current
 * target. `SelectTarget` and `TargetedSubsystemChanged` also remember what was aimed at, which
 * `RestorePersistentTarget` uses at the end of a pass when the player has no target.
 */
#include "screens/targeting/HXTargetMenu.h"

#include "app/campaign/Game.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/input/RKIEvent.h"
#include "framework/objects/Record.h"
#include "screens/tactical/TacticalControlWindow.h"
#include "screens/targeting/HXSubsystemMenu.h"
#include "screens/targeting/HXTargetMenuSubPane.h"
#include "screens/targeting/TargetListRows.h"
#include "ships/ShipClass.h"
#include "ships/subsystems/SensorSubsystem.h"
#include "widgets/HXStylizedWindow.h"
#include "widgets/KeyboardBinding.h"
#include "world/sets/SetClass.h"

#include <unordered_set>

HXTargetMenu::HXTargetMenu(const RKString& title)
    : HXTopLevelMenu(title, HXMF_DEFAULTS, nullptr, new HXTargetMenuSubPane(DEFAULT_HX_INDENT_VERT, false))
{
    using Self = HXTargetMenu;
    // Broadcast handlers are registered by name, and each of these names also has an `Unbound`
    // line in `Handlers`. A new broadcast needs a line in both places.
    const std::pair<std::int32_t, const char*> broadcasts[] = {
        {ET_ENTERED_SET, HandlerName<&Self::ObjectEnteredSet>()},
        {ET_EXITED_SET, HandlerName<&Self::ObjectExitedSet>()},
        {ET_OBJECT_EXPLODING, HandlerName<&Self::HandleObjectExploding>()},
        {ET_OBJECT_GROUP_CHANGED, HandlerName<&Self::ObjectChangedGroup>()},
        {ET_TARGET_WAS_CHANGED, HandlerName<&Self::TargetChanged>()},
        {ET_CLOAK_COMPLETED, HandlerName<&Self::ObjectCloaked>()},
        {ET_DECLOAK_COMPLETED, HandlerName<&Self::ObjectDecloaked>()},
        {ET_SENSORS_SHIP_IDENTIFIED, HandlerName<&Self::ObjectIdentified>()},
        {ET_TARGETED_SUBSYSTEM_CHANGED, HandlerName<&Self::TargetedSubsystemChanged>()},
    };
    for (const auto& [eventType, handler] : broadcasts)
        g_kEventManager.AddBroadcastHandler(eventType, this, handler);
    GetList()->SetRadioGroup(true);
    // Fills the list at once, instead of leaving it empty until the first run of the process.
    UpdateTargetList();
}

HXTargetMenu* HXTargetMenu::GetTargetMenu()
{
    const TacticalControlWindow* controls = TacticalControlWindow::GetTacticalControlWindow();
    return controls ? controls->parts.targetMenu.Get() : nullptr;
}

void HXTargetMenu::UpdateProcess::Hurry()
{
    // Only sets two values, so any number of calls in a frame has the effect of one. `Update` puts
    // the normal pace back.
    SetPriority(UNSTOPPABLE);
    SetDelay(0);
}

void HXTargetMenu::UpdateProcess::Update(double deadline)
{
    TimeSliceProcess::Update(deadline);
    // The normal pace has to be set before the work: `UpdateTargetList` calls `Hurry` again when
    // ships are left over, and a reset after it would undo that.
    SetPriority(NORMAL);
    SetDelay(INTERVAL);
    // However many group changes came since the last run, they lead to one recolouring.
    if (std::exchange(menu.areColorsDue, false))
        menu.ResetAffiliationColors();
    menu.UpdateTargetList();
}

// -- Entries ----------------------------------------------------------------------------------------------------------

template <class Action> void HXTargetMenu::ForEachEntry(Action action) const
{
    const RKPane* list = GetSubPane();
    if (!list)
        return;
    // Walks a copy of the list, since an action such as `RemoveEntry` takes rows out, and an index
    // into the live list would then skip the row after it.
    const Snapshot all(*list);
    for (std::size_t i = 0; i < all.GetSize(); ++i)
        if (auto* entry = Cast<HXSubsystemMenu>(all[i])) {
            const ObjectInUse inUse(entry);
            action(*entry);
        }
}

HXSubsystemMenu* HXTargetMenu::GetObjectEntry(const ObjectClass* object) const
{
    // The test for null belongs to the search: an entry whose ship is gone returns null from
    // `GetShip`, and would otherwise match a null `object`.
    for (std::int32_t i = 0; object && i < GetNumChildren(); ++i)
        if (auto* entry = Cast<HXSubsystemMenu>(GetNthChild(i)); entry && entry->GetShip() == object)
            return entry;
    return nullptr;
}

static bool BelongsInTargetList(const ShipClass* ship)
{
    const ShipClass* player = Game::GetCurrentPlayer();
    // An entry whose ship is gone passes null here, so the tests that take the pointer as an
    // argument stand before the one that goes through it. A ship that is dying but not yet dead
    // keeps its row; `UpdateTargetList` is stricter with new ones.
    return player && player->SharesSetWith(ship) && player->CanTargetObject(ship) && !ship->IsDead();
}

void HXTargetMenu::AddObject(ShipClass* ship)
{
    // Adding a ship twice does nothing. Passing this test also means that there is a player, which
    // the code below relies on.
    if (!BelongsInTargetList(ship) || !GetSubPane() || GetObjectEntry(ship))
        return;
    // The click carries the ship's ID, not a pointer. `TargetButtonClicked` looks it up again, so
    // a click that arrives after the ship is gone finds nothing.
    auto* entry =
        new HXSubsystemMenu(*ship, NewEvent<RKIntEvent>(ET_TARGET_LIST_CLICKED, nullptr, this, ship->GetObjID()));
    const ObjectInUse inUse(entry);
    if (!Game::GetCurrentPlayer()->IsObjectKnown(*ship))
        entry->ShowUnknownName();
    // Every entry starts shut. A later pass through `ShowIdentification` lets it open, once the
    // ship is known and has rows to show.
    entry->SetNotOpenable();
    g_kEventManager.AddEvent(NewEvent(ET_TARGET_LIST_OBJECT_ADDED, entry, ship));
    entry->SetNoFocus(); // A list without a focus gives it to a new row, which would make this ship the target.
    AddChild(entry, 0, 0, false);
    entry->SetNotNoFocus();
}

void HXTargetMenu::RemoveEntry(HXSubsystemMenu& entry)
{
    // The event goes out while the entry still exists. It is left out when the ship itself is
    // already gone.
    if (ShipClass* ship = entry.GetShip())
        g_kEventManager.AddEvent(NewEvent(ET_TARGET_LIST_OBJECT_REMOVED, this, ship));
    entry.Close(false);
    if (entry.HasFocus())
        SetFocus(nullptr, false); // or it would pass to another ship
    DeleteChild(&entry, false);
}

void HXTargetMenu::ShowIdentification(HXSubsystemMenu& entry, bool isKnown)
{
    isKnown ? entry.ShowRealName() : entry.ShowUnknownName();
    // An exploding ship shows why the rows are counted: `HandleObjectExploding` removes them, the
    // count is 0, and the next pass makes the entry unopenable although the ship is known.
    const bool opens = isKnown && entry.GetNumChildren() > 0;
    // Most passes change nothing here, and this return spares them the forced update.
    if (opens == entry.IsOpenable())
        return;
    if (entry.IsOpened())
        entry.Close(false);
    opens ? entry.SetOpenable() : entry.SetNotOpenable();
    entry.ForceUpdate();
}

void HXTargetMenu::UpdateTargetList()
{
    const ObjRef<ShipClass> player = Game::GetCurrentPlayer();
    // Without a player, sensors or a set the list is left as it is, not emptied.
    if (!player || !player->GetSensorSubsystem() || !player->GetContainingSet())
        return;
    const ObjectInUse inUse(this);
    // The longer the list is, the more another entry costs: the last of a large fleet come in the next frames.
    constexpr std::size_t mostWork = 200;
    // Gathers the ships once, so that each ship of the set is looked up directly instead of by a
    // walk over all entries. Entries without a ship add null, which matches no ship of the set.
    std::unordered_set<const ShipClass*> listed;
    ForEachEntry([&listed](const HXSubsystemMenu& entry) { listed.insert(entry.GetShip()); });
    std::vector<ObjRef<ShipClass>> arrivals;
    for (ShipClass* ship : player->GetContainingSet()->GetClassObjects<ShipClass>())
        if (!ship->IsDeadOrDying() && !listed.contains(ship) && BelongsInTargetList(ship))
            arrivals.emplace_back(ship);
    // An empty list takes 200 / 10 = 20 ships in one pass, one with 30 entries 200 / 40 = 5. From
    // 191 entries on the division gives 0, and the lower bound of 1 keeps the rest coming. A fleet
    // of 50 thus starts with 20, then 200 / 30 = 6.
    const std::size_t most = std::max<std::size_t>(mostWork / (listed.size() + 10), 1);
    if (arrivals.size() > most) {
        arrivals.resize(most);
        process.Hurry();
    }

    bool hasChanged = !arrivals.empty();
    {
        // The braces end the pause before the list is resized below.
        const HXStylizedWindow::LayoutPause pause(GetContainingWindow()); // one layout for a whole fleet
        ForEachEntry([&](HXSubsystemMenu& entry) {
            // `BelongsInTargetList` has just vouched for both the player and the ship, so neither
            // is null in this line. Entries that fail, also those without a ship, are removed.
            if (BelongsInTargetList(entry.GetShip()))
                return ShowIdentification(entry, Game::GetCurrentPlayer()->IsObjectKnown(*entry.GetShip()));
            RemoveEntry(entry);
            hasChanged = true;
        });
        // These are references, not plain pointers, because the removals above run other code
        // first. `AddObject` tests each ship again.
        for (ShipClass* ship : arrivals)
            AddObject(ship);
    }
    if (HXSubPane* const list = GetList(); list && hasChanged)
        list->ResizeToContents();
    // A ship can become the target before it has an entry.
    if (HXSubsystemMenu* entry = player ? GetObjectEntry(player->GetTarget()) : nullptr; entry && !entry->HasFocus())
        SelectTarget(entry->GetShip());
    // Comes last, when the list already matches the set, and does nothing while the player has a
    // target.
    RestorePersistentTarget();
}

void HXTargetMenu::ClearTargetList()
{
    KillChildren();
    if (HXSubPane* list = GetList())
        list->ResizeToContents();
}

void HXTargetMenu::RebuildShipMenu(const ObjectClass* object) const
{
    if (HXSubsystemMenu* entry = GetObjectEntry(object))
        entry->Rebuild();
}

void HXTargetMenu::RebuildShipMenus() const
{
    ForEachEntry([](HXSubsystemMenu& entry) { entry.Rebuild(); });
}

void HXTargetMenu::ResetAffiliationColors() const
{
    ForEachEntry([](HXSubsystemMenu& entry) { entry.ShowAffiliation(); });
}

// -- The target -------------------------------------------------------------------------------------------------------

void HXTargetMenu::SetFocus(RKUIObject* child, bool update)
{
    // Called before the base class moves the focus.
    TargetListRows::Choose(*this, child);
    HXTopLevelMenu::SetFocus(child, update);
}

void HXTargetMenu::SelectTarget(ObjectClass* object)
{
    // Null leaves the remembered target alone. That is what allows `RestorePersistentTarget` to
    // bring back a ship whose loss as a target came through here.
    if (object)
        persistentTarget = object;
    // Null when there is no target or it has no entry yet. Then the loop matches none, so each
    // entry loses its highlight and is closed, and the focus is cleared.
    const ObjRef<HXSubsystemMenu> selected = GetObjectEntry(object);
    ForEachEntry([&selected](HXSubsystemMenu& entry) {
        if (&entry == selected)
            return entry.SetHighlighted(false);
        entry.SetNotHighlighted(false);
        entry.Close(false);
    });
    SetFocus(selected);
}

void HXTargetMenu::ClearPersistentTarget()
{
    persistentTarget = nullptr;
    persistentSubsystem = nullptr;
}

void HXTargetMenu::RestorePersistentTarget()
{
    ShipClass* player = Game::GetCurrentPlayer();
    if (!player || player->GetTarget())
        return;
    // A dead or dying target is forgotten for good. One that merely cannot be targeted now stays
    // remembered, and the next pass tries again.
    if (!persistentTarget || persistentTarget->IsDeadOrDying())
        return ClearPersistentTarget();
    if (!player->CanTargetObject(persistentTarget))
        return;
    g_kEventManager.AddEvent(NewEvent(ET_RESTORE_PERSISTENT_TARGET, this, player));
    // The subsystem stays from an earlier target when the last one had none.
    const bool isPartOfTarget = persistentSubsystem && persistentSubsystem->GetParentShip() == persistentTarget.Get();
    player->SetTargetObject(persistentTarget, isPartOfTarget ? persistentSubsystem.Get() : nullptr);
}

// -- Event handlers ---------------------------------------------------------------------------------------------------

// Null unless the event is addressed to an object in the player's set.
static ObjectClass* GetAddresseeNearPlayer(const RKEvent& event)
{
    const ShipClass* player = Game::GetCurrentPlayer();
    auto* object = Cast<ObjectClass>(event.GetDestination());
    return player && player->SharesSetWith(object) ? object : nullptr;
}

// Seen from outside, the list always has the focus. A key that works menus and also flies the ship is left to the ship.
void HXTargetMenu::KeyboardHandler(RKEvent* event)
{
    // The two tasks that do not count as another use of the key.
    static constexpr std::int32_t menuEvents[] = {ET_INPUT_SELECT_OPTION, ET_INPUT_CLOSE_MENU};
    const auto* key = Cast<RKKeyboardEvent>(event);
    if (key && !g_kKeyboardBinding.HasOtherTask(key->GetUnicode(), menuEvents))
        CallNextHandler(event);
}

void HXTargetMenu::ObjectEnteredSet(RKEvent* event)
{
    const ObjectClass* object = GetAddresseeNearPlayer(*event);
    if (!object || !object->IsTypeOf(CT_SHIP))
        return;
    // When the player itself changes sets, the old rows are dropped at once; the process then
    // fills the list from the new set.
    if (object == Game::GetCurrentPlayer())
        ClearTargetList();
    process.Hurry(); // once for all that come in this frame
}

void HXTargetMenu::ObjectExitedSet(RKEvent* event)
{
    // Asks for an entry and not for the player's set, as other handlers do, because the object may
    // already be outside that set.
    if (GetObjectEntry(Cast<ObjectClass>(event->GetDestination())))
        process.Hurry();
}

void HXTargetMenu::HandleObjectExploding(RKEvent* event)
{
    const ObjectClass* object = GetAddresseeNearPlayer(*event);
    if (!object)
        return;
    // The row itself stays until the ship counts as dead, but its subsystems can no longer be
    // chosen.
    if (HXSubsystemMenu* entry = GetObjectEntry(object)) {
        const ObjectInUse inUse(entry);
        entry->Close(false);
        entry->KillChildren();
    }
    process.Hurry();
}

void HXTargetMenu::ObjectChangedGroup(RKEvent*)
{
    // The colours wait for the process, so that many ships changing groups together are handled in
    // one go.
    areColorsDue = true;
    process.Hurry();
}

void HXTargetMenu::ObjectCloaked(RKEvent* event)
{
    if (GetAddresseeNearPlayer(*event))
        process.Hurry();
}

void HXTargetMenu::ObjectIdentified(RKEvent* event)
{
    const auto* report = Cast<RKObjPtrEvent>(event);
    const ObjRef<ShipClass> ship = report ? Cast<ShipClass>(report->GetValue().Get()) : nullptr;
    // An existing entry shows the name right away; whether it opens is settled in the next pass.
    // Without an entry the process is hurried.
    if (HXSubsystemMenu* entry = GetObjectEntry(ship))
        entry->ShowRealName();
    else
        process.Hurry();
}

void HXTargetMenu::ShowAim() const
{
    ForEachEntry([](HXSubsystemMenu& entry) { entry.ShowAim(); });
}

void HXTargetMenu::TargetChanged(RKEvent* event)
{
    const ShipClass* player = Game::GetCurrentPlayer();
    if (!player || event->GetDestination() != player)
        return;
    const ObjectInUse inUse(this);
    SelectTarget(player->GetTarget());
    ShowAim();
}

void HXTargetMenu::TargetedSubsystemChanged(RKEvent* event)
{
    const ShipClass* player = Game::GetCurrentPlayer();
    if (!player || event->GetDestination() != player)
        return;
    // An aim at the hull alone does not erase the remembered subsystem, so it may belong to an
    // earlier ship. `RestorePersistentTarget` checks its parent for that reason.
    if (player->GetTargetSubsystem())
        persistentSubsystem = player->GetTargetSubsystem();
    ShowAim();
}

void HXTargetMenu::TargetButtonClicked(RKEvent* event)
{
    ShipClass* player = Game::GetCurrentPlayer();
    const auto* click = Cast<RKIntEvent>(event);
    const ObjRef<ObjectClass> object = click ? GetObjectByID<ObjectClass>(click->GetValue()) : nullptr;
    // The ship may have left or cloaked between click and event, so it is tested again. A click on
    // the current target changes nothing, and in every case the event is passed on below.
    if (player && player->SharesSetWith(object) && player->CanTargetObject(object) && player->GetTarget() != object) {
        player->SetTargetObject(object);
        SelectTarget(object);
    }
    CallNextHandler(event);
}

ClassHandlers HXTargetMenu::Handlers()
{
    using Self = HXTargetMenu;
    return {
        On<&Self::KeyboardHandler>(ET_KEYBOARD, "HXTargetMenu::KeyboardHandler"),
        On<&Self::TargetButtonClicked>(ET_TARGET_LIST_CLICKED, "HXTargetMenu::TargetButtonClicked"),
        Unbound<&Self::ObjectEnteredSet>("HXTargetMenu::ObjectEnteredSet"),
        Unbound<&Self::ObjectExitedSet>("HXTargetMenu::ObjectExitedSet"),
        Unbound<&Self::HandleObjectExploding>("HXTargetMenu::HandleObjectExploding"),
        Unbound<&Self::ObjectChangedGroup>("HXTargetMenu::ObjectChangedGroup"),
        Unbound<&Self::TargetChanged>("HXTargetMenu::TargetChanged"),
        Unbound<&Self::ObjectCloaked>("HXTargetMenu::ObjectCloaked"),
        Unbound<&Self::ObjectDecloaked>("HXTargetMenu::ObjectDecloaked"),
        Unbound<&Self::ObjectIdentified>("HXTargetMenu::ObjectIdentified"),
        Unbound<&Self::TargetedSubsystemChanged>("HXTargetMenu::TargetedSubsystemChanged"),
    };
}

// The entries are saved as the menu's children.
void HXTargetMenu::Fields(Record& record)
{
    HXTopLevelMenu::Fields(record);
    record.Ref(persistentTarget);
    record.Ref(persistentSubsystem);
    // The same code saves and loads. On saving the process gets its own time back unchanged, on
    // loading it gets the stored one.
    double lastUpdate = process.GetLastRunTime();
    record.Values(lastUpdate);
    process.SetLastRunTime(lastUpdate);
}
