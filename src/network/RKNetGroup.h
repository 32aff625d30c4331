/*
 * Keeps a name and a sorted list of net IDs. It holds no pointers to players, so a deleted player
 * leaves behind just an ID, which stays until Validate is given the current player list.
 */
#pragma once

#include "framework/containers/SortedArray.h"
#include "framework/texts/OptionalText.h"
#include "network/ScriptHeld.h"

class RKPlayerList;

struct RKGroupPlayer {
    static constexpr NiRTTI ms_RTTI{"RKGroupPlayer"};
    std::int32_t m_iNetID = 0;
};

// Sorted by net ID: an entry's ID must not change while it is in here.
struct RKGroupList : SortedArray<RKGroupPlayer, &RKGroupPlayer::m_iNetID> {
    static constexpr NiRTTI ms_RTTI{"RKGroupList"};
};

// A named group of players, for sending a message to all of them.
class RKNetGroup : public ScriptHeld {
public:
    static constexpr NiRTTI ms_RTTI{"RKNetGroup"};
    const NiRTTI& GetRTTI() const override { return ms_RTTI; }

    const char* GetName() const { return name.Get(); } // null for none
    void SetName(const char* text) { name = text; }
    // A string_view must not be made from null, so a group without a name gets an empty key.
    std::string_view GetKey() const { return GetName() ? GetName() : ""; }

    RKGroupList& GetPlayerList() { return members; }
    void AddPlayerToGroup(std::int32_t netID);
    void DeletePlayerFromGroup(std::int32_t netID) { members.Remove(netID); }
    bool IsPlayerInGroup(std::int32_t netID) const { return members.FindEntry(netID); }
    void Validate(const RKPlayerList& players); // drops those who have gone
    std::unique_ptr<RKNetGroup> Copy() const;

private:
    OptionalText name;
    RKGroupList members;
};
