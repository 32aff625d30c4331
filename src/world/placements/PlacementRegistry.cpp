/*
 * Keeps one ID-sorted list of placements per set name, and does its lookups, showing, deleting and
 * saving through these lists. A placement's `registeredSet` and its entry in `lists` change
 * together in `Add` and `Remove`. Loops that may change the lists run over a snapshot of object
 * references, since erasing an entry moves the others. `LoadRegistry` brings back the placements
 * outside sets; `FixupRegistry` then lists the set members, so it has to run once the sets are
 * loaded.
 */
#include "world/placements/PlacementRegistry.h"

#include "framework/streams/RKFileStream.h"
#include "world/placements/PlacementObject.h"
#include "world/sets/SetManager.h"

#include <algorithm>

// The registry is never deleted, so placements that are destroyed while the program exits can
// still remove themselves.
PlacementRegistry& g_kPlacementRegistry = *new PlacementRegistry;

// Registering under another name moves the placement, because the old entry is removed first.
// Inserting at the upper bound keeps the ID order that the binary search in `FindByID` needs: ID 6
// goes between 5 and 9.
void PlacementRegistry::Add(PlacementObject& placement, std::string_view setName)
{
    Remove(placement);
    placement.registeredSet = OptionalText(setName);
    std::vector<PlacementObject*>& list = lists[*placement.registeredSet];
    list.insert(std::ranges::upper_bound(list, placement.GetObjID(), {}, &RKObject::GetObjID), &placement);
}

void PlacementRegistry::Remove(PlacementObject& placement)
{
    if (!placement.registeredSet)
        return;
    // A non-null `registeredSet` means that its list exists, so the result of `find` is used
    // without a check.
    const auto entry = lists.find(*placement.registeredSet);
    std::erase(entry->second, &placement);
    if (entry->second.empty())
        lists.erase(entry);
    placement.registeredSet = nullptr;
}

// Reads the list backwards, so IDs 3, 5, 9 come out as 9, 5, 3.
std::vector<ObjRef<PlacementObject>> PlacementRegistry::Snapshot(std::span<PlacementObject* const> placements)
{
    return {placements.rbegin(), placements.rend()};
}

std::vector<ObjRef<PlacementObject>> PlacementRegistry::SnapshotOfAll() const
{
    // The lists are joined in name order and then reversed, so the result is newest first within a
    // set, but not across sets.
    std::vector<PlacementObject*> all;
    for (const auto& [setName, list] : lists)
        all.insert(all.end(), list.begin(), list.end());
    return Snapshot(all);
}

// -- Lookups ----------------------------------------------------------------------------------------------------------

std::span<PlacementObject* const> PlacementRegistry::GetPlacements(std::string_view setName) const
{
    const auto entry = lists.find(setName);
    if (entry == lists.end())
        return {};
    return entry->second;
}

PlacementObject* PlacementRegistry::Find(std::string_view setName, std::string_view name) const
{
    const auto list = GetPlacements(setName);
    // The search starts at the back, where the highest ID is. An unnamed placement has no text to
    // compare and is passed over.
    const auto found = std::find_if(list.rbegin(), list.rend(), [name](const PlacementObject* placement) {
        return placement->GetName() && placement->GetName() == name;
    });
    return found == list.rend() ? nullptr : *found;
}

PlacementObject* PlacementRegistry::FindInAnySet(std::string_view name) const
{
    // Sets are tried in the order of their names, and the first one with a match decides.
    for (const auto& [setName, list] : lists)
        if (PlacementObject* found = Find(setName, name))
            return found;
    return nullptr;
}

PlacementObject* PlacementRegistry::FindByID(std::string_view setName, std::int32_t id) const
{
    const auto list = GetPlacements(setName);
    // This finds the first ID that is not below the wanted one. Among 3, 5, 9 a search for 6 stops
    // at 9, which differs, so the result is null.
    const auto found = std::ranges::lower_bound(list, id, {}, &RKObject::GetObjID);
    return found != list.end() && (*found)->GetObjID() == id ? *found : nullptr;
}

// -- Showing ----------------------------------------------------------------------------------------------------------

void PlacementRegistry::ShowPlacements()
{
    for (const ObjRef<PlacementObject>& placement : SnapshotOfAll()) {
        // Adding to a set can run handlers that delete other placements, so the reference is
        // tested on every turn. A placement whose set does not exist yet is left as it is.
        SetClass* const set = placement ? placement->FindContainingSet() : nullptr;
        if (!set)
            continue;
        placement->SetHidden(false);
        if (!placement->GetContainingSet())
            set->AddObjectToSet(placement, placement->GetName());
    }
    shown = true;
}

void PlacementRegistry::HidePlacements()
{
    for (const ObjRef<PlacementObject>& placement : SnapshotOfAll()) {
        if (placement->IsNavPoint())
            placement->SetHidden(true);
        else if (SetClass* set = placement->GetContainingSet())
            set->RemoveObjectByID(placement->GetObjID());
    }
    shown = false;
}

// -- Deleting ---------------------------------------------------------------------------------------------------------

void PlacementRegistry::DeleteSetPlacements(const SetClass& set)
{
    for (const ObjRef<PlacementObject>& placement : Snapshot(PlacementObject::GetPlacementsInSet(&set))) {
        if (SetClass* owner = placement->GetContainingSet()) {
            Remove(*placement); // it dies with the next events, and must not be found until then
            owner->DeleteObjectByID(placement->GetObjID());
        } else {
            placement->RequestDestroy();
        }
    }
}

void PlacementRegistry::ClearRegistry()
{
    // Hiding first takes the other placements out of their sets, so the membership test below
    // spares just the nav points.
    HidePlacements();
    for (const ObjRef<PlacementObject>& placement : SnapshotOfAll())
        if (!placement->GetContainingSet())
            placement->RequestDestroy();
}

// -- Saved games ------------------------------------------------------------------------------------------------------

bool PlacementRegistry::SaveRegistry(RKFileStream& stream) const
{
    // The layout is the flag, the number of names, and for each name its text, a true before each
    // placement and a false as end mark. A list that holds only members leaves its name and the
    // false.
    stream.WriteBool(shown);
    stream.WriteInt(static_cast<std::int32_t>(lists.size()));
    for (const auto& [setName, list] : lists) {
        stream.WriteSizedString(setName);
        for (PlacementObject* placement : list) {
            if (placement->GetContainingSet())
                continue;
            stream.WriteBool(true);
            if (!placement->Serialize(stream))
                return false;
        }
        stream.WriteBool(false);
    }
    return !stream.GetError();
}

bool PlacementRegistry::LoadRegistry(RKFileStream& stream)
{
    constexpr std::int32_t LEAST_BYTES_PER_SET = 4;
    shown = stream.ReadBool();
    for (std::int32_t sets = stream.ReadCount(LEAST_BYTES_PER_SET); sets > 0; --sets) {
        const std::string setName = stream.ReadSizedString().value_or("");
        while (stream.ReadBool()) {
            auto* const placement = RKObject::LoadObject<PlacementObject>(stream);
            if (!placement)
                return false;
            // The loading constructor does not register the object, so it is entered here. After a
            // failure the placements loaded before it stay registered.
            Add(*placement, setName);
        }
    }
    return !stream.GetError();
}

void PlacementRegistry::FixupRegistry()
{
    // Members of an unnamed set go under the empty name. A second run makes no duplicates, since
    // `Add` removes the earlier entry.
    for (const auto& set : g_kSetManager.GetSets())
        for (PlacementObject* placement : set->GetClassObjects<PlacementObject>())
            Add(*placement, set->GetName() ? set->GetName() : "");
}
