#pragma once

#include "framework/objects/ObjRef.h"

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class PlacementObject;
class RKFileStream;
class SetClass;

// Lists all placements by the name of their set. Placements add and remove themselves.
//
// The key is a name rather than a set, because a script may create placements before their set exists. The registry
// deletes and saves the placements that are not set members; members are deleted and saved by their set.
class PlacementRegistry {
public:
    // -- Lookups ------------------------------------------------------------------------------------------------------
    std::span<PlacementObject* const> GetPlacements(std::string_view setName) const; // in ID order
    PlacementObject* Find(std::string_view setName, std::string_view name) const;    // the newest of that name
    PlacementObject* FindInAnySet(std::string_view name) const;
    PlacementObject* FindByID(std::string_view setName, std::int32_t id) const;

    // -- Showing ------------------------------------------------------------------------------------------------------
    // While placements are shown, they are all visible members of their sets. This is for the editor.
    bool ArePlacementsShown() const { return shown; }
    void ShowPlacements();
    void HidePlacements(); // nav points stay in their sets, hidden
    void TogglePlacements() { shown ? HidePlacements() : ShowPlacements(); }

    // -- Deleting -----------------------------------------------------------------------------------------------------
    void DeleteSetPlacements(const SetClass& set);
    void ClearRegistry(); // deletes all but the nav points that are in a set

    // -- Saved games --------------------------------------------------------------------------------------------------
    bool SaveRegistry(RKFileStream& stream) const;
    bool LoadRegistry(RKFileStream& stream);
    void FixupRegistry(); // registers the placements that were loaded as set members

private:
    friend class PlacementObject;

    void Add(PlacementObject& placement, std::string_view setName);
    void Remove(PlacementObject& placement);
    // A snapshot, newest first, for loops that delete placements or run event handlers.
    static std::vector<ObjRef<PlacementObject>> Snapshot(std::span<PlacementObject* const> placements);
    std::vector<ObjRef<PlacementObject>> SnapshotOfAll() const;

    std::map<std::string, std::vector<PlacementObject*>, std::less<>> lists; // none is empty
    bool shown = false;
};

extern PlacementRegistry& g_kPlacementRegistry;
