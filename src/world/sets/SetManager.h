#pragma once

#include "framework/objects/Ownership.h"
#include "world/sets/SetClass.h"

#include <memory>
#include <vector>

// Owns all sets. One of them is the rendered set, which is drawn in each frame.
class SetManager {
public:
    static constexpr ClassRecord ms_RTTI{{"SetManager", nullptr}};

    // Takes ownership of the set and names it. Another set of that name is deleted, and the player's ship and camera
    // move over from it; the result tells only whether that worked.
    bool AddSet(SetClass* set, const char* name);
    SetClass* RemoveSet(const char* name); // hands it back; null when there is none
    void DeleteSet(const char* name);
    void DeleteAllSets();
    void Terminate() { DeleteAllSets(); }
    void DeleteAllSetsAndMembers(); // at once and without events: around a load, members may be half loaded

    SetClass* GetSet(std::string_view name) const;
    std::int32_t GetNumSets() const { return static_cast<std::int32_t>(sets.size()); }
    const std::vector<Owned<SetClass>>& GetSets() const { return sets; } // by name

    SetClass* GetRenderedSet() const { return renderedSet; }
    void ClearRenderedSet() { renderedSet = nullptr; }
    void MakeRenderedSet(const char* name); // nothing for a name that no set has

    // The member of any set with that name, the last set asked first; null when there is none.
    template <class T> T* FindObject(std::string_view name) const
    {
        for (std::size_t i = sets.size(); i-- > 0;)
            if (T* found = sets[i]->GetClassObjectByName<T>(name))
                return found;
        return nullptr;
    }

    // Once in each frame, with the game time in seconds: the sets that are seen and the player's, and one more in turn.
    // In a multiplayer game all of them.
    void Update(float time);
    void SetAllUpdateTimes(float time);
    void RenderRenderedSet();

    // Saved games. Loading adds the sets to those that are there.
    bool Save(RKFileStream& stream) const;
    bool Load(RKFileStream& stream);
    void PostLoad();

private:
    using SetList = std::vector<Owned<SetClass>>;

    Owned<SetClass> TakeOut(SetClass* set); // null when it is not in here
    void Insert(Owned<SetClass> set);
    void Delete(SetClass* set);

    SetList sets;
    SetClass* renderedSet = nullptr;
    std::size_t nextInTurn = 0;
    std::vector<ObjRef<SetClass>> due; // in this update
    SetList dying;                     // deleted while an update runs
    bool isUpdating = false;
};

// Lives until the process ends; the game empties it.
extern SetManager& g_kSetManager;
