/*
 * Gives placements their look, their entry in the registry and their form as Python source.
 * Lookups go through the registry and not through the sets, because a placement can belong to a
 * set by name without being among its objects. Derived classes extend WritePlacementBody and
 * Fields and call the base version first. Both build on the model node, whose first child is the
 * model or the marker arrow.
 */
#include "world/placements/PlacementObject.h"

#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/Record.h"
#include "models/RKModelManager.h"
#include "world/placements/PlacementRegistry.h"
#include "world/placements/PlacementText.h"
#include "world/sets/SetManager.h"

// This constructor neither builds a model nor registers the placement. When a game is loaded,
// Fields builds the model.
PlacementObject::PlacementObject(std::int32_t id) : ObjectClass(id)
{
    SetCollisionFlags(CFB_NO_COLLISIONS);
    BeScenery();
}

PlacementObject::PlacementObject(const char* name, const char* setName, const char* modelFile) : PlacementObject(0)
{
    // The name is set before the placement is registered, since the registry finds placements by
    // set name and name. A null set name is stored as an empty one.
    SetName(name);
    SetModel(modelFile);
    g_kPlacementRegistry.Add(*this, setName ? setName : "");
}

PlacementObject::~PlacementObject() { g_kPlacementRegistry.Remove(*this); }

void PlacementObject::Update(float time)
{
    ObjectClass::Update(time);
    // A placement that is only registered has no set around it, so its node is updated here.
    if (!GetContainingSet())
        GetNode()->Update(time);
}

// -- Appearance -------------------------------------------------------------------------------------------------------

void PlacementObject::SetModel(const char* modelFile)
{
    modelName = modelFile;
    // The holder is new each time, so children that a derived class added to the old one are gone
    // and must be attached again.
    const NiPointer<NiNode> holder = new NiNode;
    // If the model cannot be cloned, the arrow takes its place, but the model's name is kept.
    if (const NiPointer<RKAnimNode> model = modelName ? g_kModelManager.CloneModel(GetModelName()) : nullptr)
        holder->AttachChild(model);
    else
        holder->AttachChild(PlacementMarker::Create(GetMarkerColors()));
    SetNiObject(holder);
}

PlacementMarker::Colors PlacementObject::GetMarkerColors() const
{
    // Static wins over nav point if both flags are set.
    return isStatic ? PlacementMarker::STATIC : isNavPoint ? PlacementMarker::NAV_POINT : PlacementMarker::PLAIN;
}

void PlacementObject::SetMarkerColors(PlacementMarker::Colors colors)
{
    const auto* holder = NiDynamicCast<NiNode>(GetNiObject());
    // A loaded model is not an NiTriangles, so the cast yields null and its colours stay as they
    // are.
    if (auto* marker = holder ? NiDynamicCast<NiTriangles>(holder->GetChildAt(0)) : nullptr)
        PlacementMarker::SetColors(*marker, colors);
}

// -- Flags ------------------------------------------------------------------------------------------------------------

void PlacementObject::SetStatic(bool on)
{
    isStatic = on;
    if (!modelName)
        SetMarkerColors(GetMarkerColors());
}

void PlacementObject::SetNavPoint(bool on)
{
    // Setting the same value again must not send another event or touch the set.
    if (on == isNavPoint)
        return;
    isNavPoint = on;
    SetClass* const set = GetHomeSet();
    // A nav point has to be among the set's objects even while the other placements are not. When
    // the flag is cleared, it leaves the set again unless placements are being shown.
    if (on && set && !GetContainingSet())
        set->AddObjectToSet(this, GetName());
    else if (!on && set && !g_kPlacementRegistry.ArePlacementsShown())
        set->RemoveObjectByID(GetObjID());
    // Being in the set would make the nav point visible, so it is hidden.
    SetHidden(on);
    SetMarkerColors(on ? PlacementMarker::NAV_POINT : GetMarkerColors());
    g_kEventManager.AddEvent(NewEvent(ET_NAV_POINT_CHANGED, nullptr, this));
}

// -- Lookups ----------------------------------------------------------------------------------------------------------

SetClass* PlacementObject::FindContainingSet() const
{
    // The name is looked up on each call, so the result is null while no set of that name exists.
    return registeredSet ? g_kSetManager.GetSet(*registeredSet) : nullptr;
}

PlacementObject* PlacementObject::GetObject(const SetClass* set, const char* name)
{
    // With a set, only that set is searched. A null set means that the name may match in any set.
    if (set)
        return GetObjectBySetName(set->GetName(), name);
    return name ? g_kPlacementRegistry.FindInAnySet(name) : nullptr;
}

PlacementObject* PlacementObject::GetObjectBySetName(const char* setName, const char* name)
{
    // A null set name becomes the same empty key that the constructor registers under.
    return name ? g_kPlacementRegistry.Find(setName ? setName : "", name) : nullptr;
}

PlacementObject* PlacementObject::GetPlacementByID(const SetClass* set, std::int32_t id)
{
    // Here a set without a name finds nothing, whereas GetObjectBySetName would search under the
    // empty key.
    return set && set->GetName() ? g_kPlacementRegistry.FindByID(set->GetName(), id) : nullptr;
}

std::span<PlacementObject* const> PlacementObject::GetPlacementsInSet(const SetClass* set)
{
    if (!set || !set->GetName())
        return {};
    // The span does not own the list, so it should not be kept while placements are added or
    // removed.
    return g_kPlacementRegistry.GetPlacements(set->GetName());
}

// -- Python source ----------------------------------------------------------------------------------------------------

void PlacementObject::SaveObject(ScriptWriter& script) const
{
    PlacementText::WritePlacementHeader(script, *this, GetScriptLabel());
    // Only this middle part is virtual, so the source of every placement has the same frame.
    WritePlacementBody(script);
    PlacementText::WritePlacementFooter(script, *this);
}

void PlacementObject::WritePlacementBody(ScriptWriter& script) const
{
    PlacementText::WriteCall(script, "kThis.SetStatic", std::int32_t{isStatic});
    PlacementText::WriteCall(script, "kThis.SetNavPoint", std::int32_t{isNavPoint});
    // The transform is written before the calls of derived classes, some of which, such as
    // ConfigField, depend on the position.
    PlacementText::WriteTransform(script, *this);
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void PlacementObject::Fields(Record& record)
{
    ObjectClass::Fields(record);
    record.TextOrNull(modelName);
    record.Values(isStatic, isNavPoint);
    if (!record.IsLoading())
        return;
    // The model is built after the name and both flags have been read, because the flags choose
    // the arrow's colours.
    SetModel(GetModelName());
    UpdateNodeOnly();
}
