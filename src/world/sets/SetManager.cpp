/*
 * Keeps the sets in one vector, sorted by name as they are added, and runs them frame by frame. A
 * set enters through Insert and leaves through TakeOut, which also clears the rendered set and
 * closes the sound region, so neither refers to a set that has left. Update first chooses the sets
 * that are due and then updates them; a set deleted meanwhile waits in a second list until the
 * updates are over. Load reads the values in the order in which Save writes them.
 */
#include "world/sets/SetManager.h"

#include "framework/LocalMachine.h"
#include "framework/streams/RKFileStream.h"
#include "script/PyEmbed.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/collision/ProximityCheck.h"
#include "world/objects/ObjectClass.h"
#include "world/placements/PlacementRegistry.h"
#include "world/sets/CurrentGame.h"
#include "world/sets/SetSounds.h"

#include <algorithm>

// The object is never deleted, so no destructor runs over leftover sets at exit, when other static
// objects may be gone already.
SetManager& g_kSetManager = *new SetManager;

// -- The list ---------------------------------------------------------------------------------------------------------

SetClass* SetManager::GetSet(std::string_view name) const
{
    for (const auto& set : sets)
        if (set->GetName() && set->GetName() == name) // a script may have taken its name away
            return set.get();
    return nullptr;
}

Owned<SetClass> SetManager::TakeOut(SetClass* set)
{
    const auto place = std::find_if(sets.begin(), sets.end(), [set](const auto& other) { return other.get() == set; });
    if (place == sets.end())
        return nullptr;
    if (renderedSet == set)
        renderedSet = nullptr;
    // Moved out before the erase, which would otherwise destroy the set. This also keeps the set
    // alive while its name is read below.
    Owned<SetClass> taken = std::move(*place);
    sets.erase(place);
    SetSounds::CloseRegion(set->GetName());
    return taken;
}

void SetManager::Insert(Owned<SetClass> set)
{
    const auto isBehind = [&set](const auto& other) { return other->CompareName(set->GetName()) < 0; };
    const auto place = std::find_if(sets.begin(), sets.end(), isBehind);
    sets.insert(place, std::move(set));
}

bool SetManager::AddSet(SetClass* set, const char* name)
{
    // A set in the dying list already has an owner; a second one would delete it twice.
    if (!set || !name || std::ranges::count(dying, set, &Owned<SetClass>::get))
        return false;
    const std::string newName = name;     // it may be that of a set which goes
    Owned<SetClass> added = TakeOut(set); // it may be in here already
    if (!added)
        added.reset(set);

    // The player's ship and camera move on from the set that stood here.
    ObjectClass* ship = nullptr;
    CameraObjectClass* camera = nullptr;
    bool wasActive = false;
    // The set itself is out of the list by now, so adding it again under its own name does not
    // delete it here.
    if (SetClass* old = GetSet(newName)) {
        ship = CurrentGame::Get().GetPlayer();
        if (ship && ship->GetContainingSet() == old)
            old->RemoveObjectByID(ship->GetObjID());
        else
            ship = nullptr;
        camera = CurrentGame::Get().GetPlayerCamera();
        wasActive = camera && camera->IsActive();
        camera = camera && camera->GetContainingSet() == old ? old->RemoveCameraFromSet(camera->GetName()) : nullptr;
        DeleteSet(newName.c_str());
    }

    // The name has to be there before Insert, which sorts by it, and before the region opens under
    // it.
    set->SetName(newName.c_str());
    Insert(std::move(added));
    SetSounds::OpenRegion(set->GetName());
    SetSounds::SetFilter(set->GetName(), RKSoundRegion::FT_MUTE);

    // With nobody to move over the result is false, although the set has been added. When a camera
    // moves, the ship's result does not count.
    const bool shipAdded = ship && set->AddObjectToSet(ship, ship->GetName());
    if (!camera)
        return shipAdded;
    set->AddCameraToSet(camera, camera->GetName());
    return wasActive && set->SetActiveCamera(camera->GetName());
}

// A null name is caught first because a string_view must not be made from it. The release passes
// the ownership to the caller.
SetClass* SetManager::RemoveSet(const char* name) { return name ? TakeOut(GetSet(name)).release() : nullptr; }

void SetManager::DeleteSet(const char* name) { Delete(name ? GetSet(name) : nullptr); }

void SetManager::Delete(SetClass* set)
{
    if (set)
        g_kPlacementRegistry.DeleteSetPlacements(*set);
    // Outside an update the set dies at the end of this function, when the list, the rendered set
    // and the region no longer know it.
    Owned<SetClass> taken = TakeOut(set);
    if (taken && isUpdating)
        dying.push_back(std::move(taken)); // a script asked for it in the middle of the set's own update
}

void SetManager::DeleteAllSets()
{
    // Each Delete shortens the list by one, so it is asked anew in each round instead of being
    // iterated.
    while (!sets.empty())
        Delete(sets.back().get());
    nextInTurn = 0;
}

void SetManager::DeleteAllSetsAndMembers()
{
    for (const auto& set : sets)
        set->DeleteMembersAtOnce();
    DeleteAllSets();
}

// -- The rendered set -------------------------------------------------------------------------------------------------

void SetManager::MakeRenderedSet(const char* name)
{
    SetClass* const set = name ? GetSet(name) : nullptr;
    if (!set)
        return;
    const CurrentGame& game = CurrentGame::Get();
    const SetClass* const bridge = GetSet("bridge"); // is heard everywhere on board
    // Going from the player's set to the bridge muffles the former; going back leaves the bridge
    // unfiltered. If the set is rendered already, the filter put on here is replaced by FT_NONE
    // below.
    if (renderedSet && game.IsRunning()) {
        if (renderedSet == game.GetPlayerSet())
            SetSounds::SetFilter(renderedSet->GetName(), RKSoundRegion::FT_MUFFLE);
        else if (renderedSet != bridge)
            SetSounds::SetFilter(renderedSet->GetName(), RKSoundRegion::FT_MUTE);
    }
    renderedSet = set;
    SetSounds::SetFilter(set->GetName(), RKSoundRegion::FT_NONE);
    if (set == bridge)
        PyEmbed_CallFunction("Camera", "PlayerCameraAsViewscreen");
    else if (game.IsRunning() && game.GetPlayerSet() == set)
        PyEmbed_CallFunction("Camera", "PlayerCameraAsSpace");
}

void SetManager::RenderRenderedSet()
{
    if (renderedSet)
        renderedSet->Render();
}

// -- Updating ---------------------------------------------------------------------------------------------------------

void SetManager::Update(float time)
{
    constexpr std::int32_t checksAFrame = 12;

    const CurrentGame& game = CurrentGame::Get();
    const auto isSeen = [&game](const SetClass& set) { return set.IsRendered() || &set == game.GetPlayerSet(); };
    due.clear();
    // Comes before the choice, because isSeen relies on the flag and the rendered set or its
    // camera may have changed since the last frame.
    for (const auto& set : sets)
        set->CalcIsRendered();
    // Finds the next set that is not seen. With A, B and C, of which B is seen, successive frames
    // take A, C and A again. The number of tries ends the search when all are seen.
    for (std::size_t tries = localMachine.IsMultiplayer() ? 0 : sets.size(); tries > 0 && due.empty(); --tries) {
        nextInTurn = nextInTurn < sets.size() ? nextInTurn : 0;
        if (SetClass* set = sets[nextInTurn++].get(); !isSeen(*set))
            due.emplace_back(set);
    }
    // Nothing gets in twice: the set chosen above is not seen, and in a multiplayer game none was
    // chosen.
    for (const auto& set : sets)
        if (localMachine.IsMultiplayer() || isSeen(*set))
            due.emplace_back(set.get());

    isUpdating = true;
    // Runs over the references and not over the sets, because a script that adds or removes a set
    // would invalidate an iterator of that vector.
    for (const ObjRef<SetClass>& set : due)
        if (set)
            set->Update(time);
    isUpdating = false;
    ProximityCheck::SweepChecks(checksAFrame);
    // The flag is down by now, so a deletion that one of these destructors asks for does not add
    // to the list being emptied.
    dying.clear();
}

void SetManager::SetAllUpdateTimes(float time)
{
    for (const auto& set : sets)
        set->SetUpdateTimes(time);
}

// -- Saved games ------------------------------------------------------------------------------------------------------

bool SetManager::Save(RKFileStream& stream) const
{
    stream.WriteID(renderedSet ? renderedSet->GetObjID() : 0);
    stream.WriteInt(static_cast<std::int32_t>(nextInTurn));
    stream.WriteLong(GetNumSets());
    return std::ranges::all_of(sets, [&stream](const auto& set) { return set->Serialize(stream); });
}

bool SetManager::Load(RKFileStream& stream)
{
    const std::int32_t renderedID = stream.ReadID();
    // A negative number becomes a huge index, which Update sets back to 0 like any other beyond
    // the end.
    nextInTurn = static_cast<std::uint32_t>(stream.ReadInt());
    renderedSet = nullptr;
    for (std::int32_t left = stream.ReadCount(8); left > 0; --left) {
        auto* const set = RKObject::LoadObject<SetClass>(stream);
        // A set that is in the list already must not get a second owner. The sets read before a
        // failure stay in the list.
        if (!set || std::ranges::any_of(sets, [set](const auto& other) { return other.get() == set; }))
            return false;
        Insert(Owned<SetClass>(set));
        if (set->GetObjID() == renderedID)
            renderedSet = set;
    }
    return !stream.GetError();
}

void SetManager::PostLoad()
{
    for (const auto& set : sets)
        set->PostLoad();
}
