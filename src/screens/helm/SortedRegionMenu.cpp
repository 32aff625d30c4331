/*
 * Keeps a tree of course entries in order, marks the branch that holds the player, and turns
 * clicks into a destination for the shared warp button. The root listens for a new player and then
 * for that ship's entry into sets; each such event runs down the tree through MarkPlayerRegion and
 * ends in Refresh. Sorting happens on insertion, so an entry whose sort key changes has to be
 * added to its owner again. Separators are children as well: they are removed before the list is
 * reordered, and Refresh makes them anew.
 */
#include "screens/helm/SortedRegionMenu.h"

#include "app/campaign/Game.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/objects/Record.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "ui/controls/RKIcon.h"
#include "widgets/HXSubPane.h"
#include "widgets/HXTopLevelMenu.h"
#include "world/sets/SetManager.h"

#include <algorithm>

ObjRef<SortedRegionMenu> SortedRegionMenu::root;
ObjRef<HXWarpButton> SortedRegionMenu::warpButton;

SortedRegionMenu::SortedRegionMenu(const RKString& title, const char* region_, const char* placement_)
    : HXCharacterMenu(title), region(region_), placement(placement_)
{
    // Entries below the root start as not openable, so that a click on one sets the course instead
    // of opening it.
    if (root) {
        SetNotOpenable();
        return;
    }
    root = this;
    g_kEventManager.AddBroadcastHandler(ET_SET_PLAYER, this, HandlerName<&SortedRegionMenu::SetPlayerHandler>());
}

std::vector<ObjRef<SortedRegionMenu>> SortedRegionMenu::GetEntries() const
{
    // Returns a copy without the separators, because callers add and remove children while they
    // loop over it. Callers test the references again, as an entry may be gone by its turn.
    std::vector<ObjRef<SortedRegionMenu>> entries;
    for (std::int32_t i = 0; i < GetNumChildren(); ++i)
        if (const auto* entry = Cast<SortedRegionMenu>(GetNthChild(i)))
            entries.emplace_back(entry);
    return entries;
}

void SortedRegionMenu::ClearSetCourseMenu()
{
    if (!root)
        return;
    root->KillChildren();
    root->Refresh();
}

void SortedRegionMenu::ClearInfo()
{
    // Clearing the mission can move this entry within its owner's list, which is why the loop
    // below, whose entries do the same to this list, runs over a copy.
    SetEpisodeName(nullptr);
    SetMissionName(nullptr);
    SetPlacementName(nullptr);
    for (SortedRegionMenu* entry : GetEntries())
        if (entry)
            entry->ClearInfo();
}

SetClass* SortedRegionMenu::InitializeAllSets()
{
    const ObjectInUse inUse(this);
    ObjRef<SetClass> ownSet;
    for (const ObjRef<SortedRegionMenu>& entry : GetEntries()) {
        // An entry without a region is passed over together with everything below it.
        if (!entry || !entry->region)
            continue;
        const std::string module = *entry->region;
        // A failure ends the loop here: the entries after this one are not initialized.
        if (!PyEmbed_CallFunction(module, "Initialize"))
            return nullptr;
        if (region == module) {
            const std::optional<SetClass*> set = PyEmbed_CallFunction<SetClass*>(module, "GetSet");
            if (!set)
                return nullptr;
            ownSet = *set;
        }
        // Tested again because the scripts that have just run may have removed the entry.
        if (entry)
            entry->InitializeAllSets();
    }
    return ownSet;
}

// -- Order ------------------------------------------------------------------------------------------------------------

bool SortedRegionMenu::SortsBefore(const SortedRegionMenu& other) const
{
    // The first key that differs decides. If A has a mission, B holds the player and C has
    // neither, the order is B, A, C, whatever their titles.
    if (holdsPlayer != other.holdsPlayer)
        return holdsPlayer;
    if (mission.has_value() != other.mission.has_value())
        return mission.has_value();
    return GetName().Compare(other.GetName()) < 0;
}

void SortedRegionMenu::InsertChild(std::int32_t position, RKUIObject* child, float x, float y, bool update)
{
    const ObjRef<SortedRegionMenu> added = Cast<SortedRegionMenu>(child);
    // Separators and other plain children keep the position they are given. The base class also
    // deals with a child that is this menu or one of its ancestors, which cannot be sorted into
    // it.
    if (!added || !GetSubPane() || child == this || HasAncestor(child))
        return HXCharacterMenu::InsertChild(position, child, x, y, update);

    const ObjectInUse inUse(this), addedInUse(child);
    RemoveSeparators();
    // An entry that is added again matches its own title, so this also takes it out of its old
    // place before it is sorted in.
    for (SortedRegionMenu* entry : GetEntries())
        if (entry && entry->GetName() == added->GetName())
            RemoveChild(entry, false);
    // Read anew after the removals. The new entry goes before the first one that it precedes:
    // "Beta" takes the place of "Gamma" in a list of "Alpha" and "Gamma". If it precedes none, the
    // caller's position stands.
    const auto entries = GetEntries();
    if (const auto next = std::ranges::find_if(entries, [&](const auto& entry) { return added->SortsBefore(*entry); });
        next != entries.end())
        position = GetSubPane()->FindPos(*next);
    HXCharacterMenu::InsertChild(position, child, x, y, false);
    // A closed menu can wait, since Open refreshes it.
    if (update && IsOpened())
        Refresh();
}

void SortedRegionMenu::ChangeAndSort(OptionalText& field, const char* name)
{
    // An unchanged value, null included, returns early and spares the owner a new sort.
    if (name ? field == name : !field)
        return;
    field = name;
    // Adding the entry to its owner again sorts it by the new value. Without an owner there is
    // nothing to do yet, as it will be sorted when it is inserted.
    if (auto* owner = Cast<SortedRegionMenu>(GetConceptualParent()))
        owner->AddChild(this);
}

// Only the systems that hold the player open at the first click.
void SortedRegionMenu::MarkPlayerRegion(std::string_view setName)
{
    const ObjectInUse inUse(this);
    RemoveSeparators();
    const auto entries = GetEntries();
    // Only an entry with none below it compares its region: the set "Alpha1" is found in
    // "Systems.Alpha.Alpha1". An empty name is ruled out because it would be found in every
    // region. An entry with others below it takes its mark from them in the loop.
    holdsPlayer = entries.empty() && region && !setName.empty() && region->find(setName) != std::string::npos;
    std::vector<ObjRef<SortedRegionMenu>> changed;
    for (const ObjRef<SortedRegionMenu>& entry : entries) {
        if (!entry)
            continue;
        const bool held = entry->holdsPlayer;
        entry->MarkPlayerRegion(setName);
        if (entry && entry->holdsPlayer != held)
            changed.push_back(entry);
        holdsPlayer |= entry && entry->holdsPlayer;
    }
    // All leave before any comes back, so that each is sorted into a list that is in order.
    for (SortedRegionMenu* entry : changed)
        RemoveChild(entry, false);
    for (SortedRegionMenu* entry : changed)
        AddChild(entry, 0, 0, false);
    // The root stays openable wherever the player is. An entry with none below it never becomes
    // openable here, even if it holds the player; Refresh uses that to disable it as a
    // destination.
    this == root || (holdsPlayer && !entries.empty()) ? SetOpenable() : SetNotOpenable();
}

// -- Appearance -------------------------------------------------------------------------------------------------------

void SortedRegionMenu::AddSeparator(std::int32_t position)
{
    RKIcon* separator = WidgetIcons::Create(WidgetIcons::SEPARATOR, &g_kLeftSeparatorColor);
    separator->Resize(GetWidth() - GetInteriorIndent(), separator->GetHeight(), false);
    separators.emplace_back(separator);
    // The icon is no entry, so InsertChild passes it to the base class at exactly this position.
    InsertChild(position, separator, 0, 0, false);
}

void SortedRegionMenu::RemoveSeparators()
{
    // The member is emptied before the first deletion, so it never refers to separators that are
    // already deleted.
    for (RKIcon* separator : std::exchange(separators, {}))
        DeleteChild(separator, false);
}

void SortedRegionMenu::ScreenResized()
{
    HXCharacterMenu::ScreenResized();
    for (RKIcon* separator : separators)
        if (separator)
            separator->Resize(GetWidth() - GetInteriorIndent(), separator->GetArtworkSize().y);
}

void SortedRegionMenu::Refresh()
{
    const ObjectInUse inUse(this);
    RemoveSeparators();
    const auto entries = GetEntries();
    for (const ObjRef<SortedRegionMenu>& entry : entries) {
        if (!entry)
            continue;
        const ObjectInUse entryInUse(entry);
        // The warp button knows its destination by the object ID that SetWarpToHere gave it, so
        // two entries with the same region are still told apart.
        const bool isDestination = warpButton && warpButton->GetDestinationButtonID() == entry.GetID();
        entry->SetChosen(isDestination, false);
        if (isDestination)
            SetFocus(entry, false);
        // The player's own region is no destination.
        entry->holdsPlayer && !entry->IsOpenable() ? entry->SetDisabled(false) : entry->SetEnabled(false);
        entry->ForceUpdate(false);
        // Closed entries are left alone, as they refresh themselves when they open.
        if (entry->IsOpened())
            entry->Refresh();
    }

    if (entries.size() > 1 && IsOpenable() && GetSubPane()) {
        // With the player's system P, missions M1 and M2 and plain X and Y, the search finds X and
        // the rows become P | M1 M2 | X Y. If the second entry is already plain, the separator at
        // position 1 is enough. The last entry is not searched, so a plain one there gets no
        // separator of its own.
        const auto second = entries.begin() + 1, last = entries.end() - 1; // Neither gets a second separator.
        const auto plain = std::find_if(second, last, [](const auto& entry) { return entry && !entry->mission; });
        if (plain != second && plain != last)
            AddSeparator(GetSubPane()->FindPos(*plain));
        AddSeparator(1);
    }
    if (HXSubPane* list = GetList())
        list->ResizeToContents();
}

void SortedRegionMenu::Open(bool update)
{
    const ObjectInUse inUse(this);
    if (!IsOpened())
        SetFocus(nullptr, false); // for the destination to take, or else the first row
    // Needed before the rows show: a closed menu may have lost its separators to an insertion or
    // to CloseParentMenus.
    Refresh();
    HXCharacterMenu::Open(update);
}

// -- Setting the course -----------------------------------------------------------------------------------------------

void SortedRegionMenu::SetWarpToHere()
{
    if (warpButton) {
        warpButton->SetUseLargeLoadingScreen(useLargeLoadingScreen);
        warpButton->SetDestination(region.Get(), mission.Get(), placement.Get(), episode.Get(), GetObjID());
    }
    // Starts at the root because the entry that was chosen before may lie in another branch.
    if (root)
        root->Refresh();
}

void SortedRegionMenu::SendActivationEvent()
{
    const ObjectInUse inUse(this);
    const bool hasEntries = GetNumChildren() > 0;
    // Handles regions without entries and systems that are not openable yet. On the first click
    // the course differs from the region, so it is set and the menus close. On the second the
    // course is already here, so a system with entries becomes openable and the base call at the
    // end acts on it as such.
    if (region && !(IsOpenable() && hasEntries)) {
        if (const char* course = warpButton ? warpButton->GetDestination() : nullptr; !course || region != course) {
            SetWarpToHere();
            AnnounceCourse();
            Close();
            CloseParentMenus();
        } else if (hasEntries) {
            SetOpenable();
        }
    }
    HXCharacterMenu::SendActivationEvent();
}

void SortedRegionMenu::AnnounceCourse()
{
    // The set, the officer or the menu may be missing; then no event is sent, though the course
    // stays set.
    const SetClass* bridge = g_kSetManager.GetSet("bridge");
    const auto* officer = dynamic_cast<const MenuOwner*>(bridge ? bridge->GetObject("Helm") : nullptr);
    if (HXTopLevelMenu* menu = officer ? officer->GetMenu() : nullptr)
        g_kEventManager.AddEvent(NewEvent<RKIntEvent>(ET_SET_COURSE, this, menu, 0));
}

void SortedRegionMenu::CloseParentMenus()
{
    // Works upwards: each owner is closed and then does the same for its own, until the conceptual
    // parent is no entry of this kind.
    RemoveSeparators();
    if (RKPane* list = GetParent())
        list->SetNotExclusive(false);
    if (auto* owner = Cast<SortedRegionMenu>(GetConceptualParent())) {
        const ObjectInUse inUse(owner);
        owner->Close(false);
        owner->CloseParentMenus();
    }
}

// -- Following the player ---------------------------------------------------------------------------------------------

void SortedRegionMenu::SetPlayerHandler(RKEvent*)
{
    // Drops the subscription to the former player's ship before listening to the new one.
    subscriptions.Clear();
    subscriptions.Listen<&SortedRegionMenu::PlayerShipMovedHandler>(ET_ENTERED_SET, Game::GetCurrentPlayer());
    // Called directly because the new player may already be in a set, and the marks should not
    // wait for its next move.
    PlayerShipMovedHandler(nullptr);
}

void SortedRegionMenu::PlayerShipMovedHandler(RKEvent*)
{
    const ShipClass* player = Game::GetCurrentPlayer();
    const SetClass* set = player ? player->GetContainingSet() : nullptr;
    // Without a player or a set the last marks stay.
    if (!set)
        return;
    // The warp button comes first, since Refresh reads its destination.
    if (warpButton)
        warpButton->HandleShipMoved(set->GetName());
    // A null name becomes an empty one, which marks no region.
    MarkPlayerRegion(std::string(set->GetName() ? set->GetName() : ""));
    Refresh();
}

// -- Handlers and saved games -----------------------------------------------------------------------------------------

void SortedRegionMenu::Fields(Record& record)
{
    HXCharacterMenu::Fields(record);
    record.List(separators, [&record](ObjRef<RKIcon>& separator) { record.Ref(separator); }, sizeof(std::int32_t));
    for (OptionalText* text : {&region, &episode, &mission, &placement})
        record.TextOrNull(*text);
    record.Values(useLargeLoadingScreen, holdsPlayer);
    subscriptions.Fields(record);
}

void SortedRegionMenu::StaticFields(Record& record)
{
    // The constructor for loads does not set the root, so a loaded game gets it back here.
    record.Ref(warpButton);
    record.Ref(root);
}

ClassHandlers SortedRegionMenu::Handlers()
{
    return {
        Unbound<&SortedRegionMenu::SetPlayerHandler>("SortedRegionMenu::SetPlayerHandler"),
        Unbound<&SortedRegionMenu::PlayerShipMovedHandler>("SortedRegionMenu::PlayerShipMovedHandler"),
    };
}
