/*
 * Lets scripts build sets, fill them with objects, cameras, lights and backdrops, and ask
 * questions about them. The set manager holds the sets, and scripts reach it through a published
 * global. Adapters guard lookups against a missing name and copy internal lists into vectors, so a
 * script never walks the live containers through them. AddSetBindings registers both classes and
 * then the global.
 */
#include "effects/scenery/Nebula.h"
#include "script/binding/Bindings.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/collision/ProximityManager.h"
#include "world/objects/LightObjectClass.h"
#include "world/scenery/Backdrop.h"
#include "world/sets/SetManager.h"

namespace Bindings {

// Wraps a lookup by name so that a null name gives null and the getter is not called. The getter
// is a template argument, so objects, cameras and lights share this one guard; auto takes the
// pointer type of each.
template <auto GET> static auto ByName(const SetClass& set, const char* name)
{
    return name ? (set.*GET)(name) : nullptr;
}

static std::vector<BaseObjectClass*> GetClassObjectList(const SetClass& set, std::int32_t type)
{
    // Bound by reference to avoid copying the list twice; the one copy is made in the return
    // below.
    const MemberList& list = set.GetClassObjectLists().FindClassEntry(type);
    // A copy, so the caller can add or remove members while going through the result without
    // disturbing its own loop.
    return {list.begin(), list.end()};
}

// Returns the placements that are marked as navigation points, in the order of the set's list.
// From placements A, B and C, of which B is not marked, it returns A and C.
static std::vector<BaseObjectClass*> GetNavPoints(const SetClass& set)
{
    std::vector<BaseObjectClass*> points = GetClassObjectList(set, CT_PLACEMENT);
    // Erases from the copy only, so the set keeps all its members. The cast is unchecked and
    // relies on everything listed under CT_PLACEMENT being an ObjectClass.
    std::erase_if(points, [](BaseObjectClass* object) { return !static_cast<ObjectClass*>(object)->IsNavPoint(); });
    return points;
}

// GetNull gives scripts a null that still has the type SetClass. Defaults fill the last
// parameters: SetBackgroundModel has three zeros, StartPick true and IsLocationEmptyRK false. The
// glow and split render switches are bound with function, so they apply without naming a set.
// GetNebula passes the stored object through Cast to return it as a Nebula.
constexpr ScriptFunction setFunctions[] = {
    function<+[] { return new SetClass; }>("Create"),
    function<+[] { return static_cast<SetClass*>(nullptr); }>("GetNull"),
    method<&SetClass::SetName>("SetName"),
    method<&SetClass::GetName>("GetName"),
    method<+[](const SetClass& set) { return RKString(set.GetDisplayName()); }>("GetDisplayName"),
    function<&SetClass::MakeDisplayName>("MakeDisplayName"),
    method<&SetClass::SetRegionModule>("SetRegionModule"),
    method<&SetClass::GetRegionModule>("GetRegionModule"),
    // members
    method<&SetClass::AddObjectToSet>("AddObjectToSet"),
    method<&SetClass::RemoveObjectFromSet>("RemoveObjectFromSet"),
    method<&SetClass::DeleteObjectFromSet>("DeleteObjectFromSet"),
    method<&ByName<&SetClass::GetObject>>("GetObject"),
    method<&SetClass::GetObjectByID>("GetObjectByID"),
    method<&SetClass::GetFirstObject>("GetFirstObject"),
    method<&SetClass::GetNextObject>("GetNextObject"),
    method<&SetClass::GetPreviousObject>("GetPreviousObject"),
    method<&GetClassObjectList>("GetClassObjectList"),
    method<&SetClass::GetTargetableObjects>("GetTargetableObjects", nullptr, true),
    method<&GetNavPoints>("GetNavPoints"),
    // cameras, lights, sky
    method<&SetClass::AddCameraToSet>("AddCameraToSet"),
    method<&SetClass::CreateCamera>("CreateCamera"),
    method<&ByName<&SetClass::GetCamera>>("GetCamera"),
    method<+[](SetClass& set, const char* name) { set.RemoveCameraFromSet(name); }>("RemoveCameraFromSet"),
    method<&SetClass::DeleteCameraFromSet>("DeleteCameraFromSet"),
    method<&SetClass::SetActiveCamera>("SetActiveCamera"),
    method<&SetClass::GetActiveCamera>("GetActiveCamera"),
    method<&SetClass::CreateAmbientLight>("CreateAmbientLight"),
    method<&SetClass::CreateDirectionalLight>("CreateDirectionalLight"),
    method<&ByName<&SetClass::GetLight>>("GetLight"),
    method<&SetClass::DeleteLightFromSet>("DeleteLightFromSet"),
    method<&SetClass::AddBackdropToSet>("AddBackdropToSet"),
    method<&SetClass::RemoveBackdropFromSet>("RemoveBackdropFromSet"),
    method<&SetClass::SetBackgroundModel>("SetBackgroundModel", 0, 0, 0),
    method<&SetClass::RemoveBackgroundModel>("RemoveBackgroundModel"),
    method<&SetClass::SetGlowIntensity>("SetGlowIntensity"),
    function<&SetClass::CanGlowBeEnabled>("CanGlowBeEnabled"),
    function<&SetClass::SetGlowEnabled>("SetGlowEnabled"),
    function<&SetClass::IsGlowEnabled>("IsGlowEnabled"),
    // questions
    method<&SetClass::IsRendered>("IsRendered"),
    method<&SetClass::CalcIsRendered>("CalcIsRendered"),
    method<&SetClass::StartPick>("StartPick", true),
    method<&SetClass::GetPickedObject>("GetPickedObject"),
    method<&SetClass::GetDotProductToObject>("GetDotProductToObject"),
    method<&SetClass::GetDotProductToVector>("GetDotProductToVector"),
    method<&SetClass::IsLocationEmpty>("IsLocationEmptyRK", false),
    method<&SetClass::SetProximityManagerActive>("SetProximityManagerActive"),
    method<&SetClass::GetProximityManager>("GetProximityManager"),
    // drawing
    method<&SetClass::GetSceneRoot>("GetSceneRoot"),
    method<&SetClass::GetEffectRoot>("GetEffectRoot"),
    method<&SetClass::GetBackdropRoot>("GetBackdropRoot"),
    method<&SetClass::GetForegroundRoot>("GetForegroundRoot"),
    method<+[](const SetClass& set) { return Cast<Nebula>(set.GetNebula()); }>("GetNebula"),
    function<&SetClass::SetSplitLargeZRenders>("SetSplitLargeZRenders"),
    function<&SetClass::GetSplitLargeZRenders>("GetSplitLargeZRenders"),
};

// Gives scripts a list of their own, so that adding or deleting sets does not change the vector
// being walked.
static std::vector<SetClass*> GetAllSets(const SetManager& manager)
{
    std::vector<SetClass*> sets;
    // Goes by reference because the elements are owning handles that must stay with the manager.
    // The pointers taken from them do not keep a set alive, so one deleted later must not be used
    // through this list.
    for (const auto& set : manager.GetSets())
        sets.push_back(set.get());
    return sets;
}

// GetSet treats a null name as not found. RemoveSet is wrapped so that nothing is returned to the
// script.
constexpr ScriptFunction setManagerFunctions[] = {
    method<&SetManager::AddSet>("AddSet"),
    method<+[](SetManager& manager, const char* name) { manager.RemoveSet(name); }>("RemoveSet"),
    method<&SetManager::DeleteSet>("DeleteSet"),
    method<&SetManager::DeleteAllSets>("DeleteAllSets"),
    method<&SetManager::Terminate>("Terminate"),
    method<+[](const SetManager& manager, const char* name) { return name ? manager.GetSet(name) : nullptr; }>(
        "GetSet"),
    method<&SetManager::GetNumSets>("GetNumSets"),
    method<&GetAllSets>("GetAllSets"),
    method<&SetManager::GetRenderedSet>("GetRenderedSet"),
    method<&SetManager::ClearRenderedSet>("ClearRenderedSet"),
    method<&SetManager::MakeRenderedSet>("MakeRenderedSet"),
};

void AddSetBindings()
{
    AddClass(scriptClass<SetClass>(setFunctions));
    AddClass(scriptClass<SetManager>(setManagerFunctions, SINGLETON));
    // The class entry describes what a manager can do; this global provides the object to call it
    // on.
    AddLinkedGlobals({
        linkedReadOnly(g_kSetManager, "g_kSetManager"),
    });
}

} // namespace Bindings
