#pragma once

#include "world/objects/ObjectClass.h"
#include "world/placements/PlacementMarker.h"

#include <span>
#include <string>
#include <string_view>

class ScriptWriter;

// A named position and orientation in a set: where a ship starts, where it arrives from warp, a nav point.
//
// A placement is normally not a member of its set, so it is not drawn, hit, targeted or updated. It is listed in the
// PlacementRegistry under the set's name instead, and it is deleted when that set is. Only nav points (hidden) and
// placements that the editor shows are set members as well.
//
// Since nothing updates a placement outside a set, call `Update(0)` after moving one.
class PlacementObject : public ObjectClass {
    RK_CLASS(PlacementObject, ObjectClass, CT_PLACEMENT, Creatable{}, OwnHandlers{}, ClassFlags{KEPT_IN_CLASS_LISTS})

    explicit PlacementObject(std::int32_t id); // for loading: not registered yet
    // The set need not exist yet. Without a model file the placement is drawn as an arrow.
    PlacementObject(const char* name, const char* setName, const char* modelFile);
    ~PlacementObject() override;

    void Update(float time) override;

    const char* GetModelName() const { return modelName.Get(); }
    void SetModel(const char* modelFile);

    // A static placement belongs to the region, any other to a mission. They are written to different modules.
    bool IsStatic() const { return isStatic; }
    void SetStatic(bool on);
    bool IsNavPoint() const override { return isNavPoint; }
    void SetNavPoint(bool on); // posts ET_NAV_POINT_CHANGED

    // The set under whose name the placement is registered, or null if there is no such set.
    SetClass* FindContainingSet() const;

    // -- Lookups ------------------------------------------------------------------------------------------------------
    // Of several placements with one name these return the newest. A null set searches all sets.
    static PlacementObject* GetObject(const SetClass* set, const char* name);
    static PlacementObject* GetObjectBySetName(const char* setName, const char* name);
    static PlacementObject* GetPlacementByID(const SetClass* set, std::int32_t id);
    // In ID order. The span is invalid once a placement is created or deleted.
    static std::span<PlacementObject* const> GetPlacementsInSet(const SetClass* set);

    // -- Python source that creates the placement again ---------------------------------------------------------------
    // The lines belong in a function that has the variable `sSetName`.
    void SaveObject(ScriptWriter& script) const;
    // Lines that refer to other placements, and so come after all of them. False if they cannot be written.
    virtual bool SaveObjectSecondPass(ScriptWriter& /*script*/) const { return true; }

    void Fields(Record& record) override;

protected:
    // The set that the placement is a member of, or else the one it is registered for.
    SetClass* GetHomeSet() const { return GetContainingSet() ? GetContainingSet() : FindContainingSet(); }

    virtual const char* GetScriptLabel() const { return "Position"; } // starts the comment above the script lines
    virtual void WritePlacementBody(ScriptWriter& script) const;

private:
    friend class PlacementRegistry;

    void SetMarkerColors(PlacementMarker::Colors colors);
    PlacementMarker::Colors GetMarkerColors() const;

    OptionalText registeredSet; // the key of its registry list; null while it is in none
    OptionalText modelName;
    bool isStatic = false, isNavPoint = false;
};
