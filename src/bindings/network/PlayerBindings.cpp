/*
 * Lets scripts make and use network players, player lists and groups, which either a script or the
 * network can own. Objects made for a script go out through Give, which marks them as the
 * script's, and players looked up in a player list go out through Show. AddPlayer works the other
 * way and takes a player from the script into the list. AddPlayerBindings registers the tables,
 * and heldClass adds a destroy step that deletes an object only while it belongs to the script.
 */
#include "bindings/network/ScriptHeldTables.h"
#include "framework/math/ToInt.h"
#include "network/RKNetGroup.h"
#include "network/RKNetPlayer.h"
#include "script/binding/Bindings.h"

namespace Bindings {

// The plus before a lambda turns it into a plain function pointer, which can be passed as a
// template argument.
constexpr ScriptFunction playerListFunctions[] = {
    create<+[] { return Give(std::make_unique<RKPlayerList>()); }>(),
    method<+[](RKPlayerList& list, RKNetPlayer& player) {
        // Take gives null when the player is not the script's, for instance because a list owns it
        // already. Adding only what Take returns keeps one player from having two owners that
        // would both delete it.
        std::unique_ptr<RKNetPlayer> taken = Take(player);
        if (taken)
            list.AddPlayer(std::move(taken));
        return true;
    }>("AddPlayer"),
    method<+[](RKPlayerList& list, std::int32_t netID) { list.DeletePlayer(netID); }>("DeletePlayer"),
    method<&RKPlayerList::DeletePlayerAtIndex>("DeletePlayerAtIndex"),
    method<&RKPlayerList::DeleteAllPlayers>("DeleteAllPlayers"),
    method<&RKPlayerList::DeletePlayerByAddress>("DeletePlayerByAddress"),
    method<&RKPlayerList::GetNumPlayers>("GetNumPlayers"),
    method<+[](const RKPlayerList& list, std::int32_t index) { return Show(list.GetPlayerAtIndex(index)); }>(
        "GetPlayerAtIndex"),
    method<+[](const RKPlayerList& list, std::int32_t netID) { return Show(list.GetPlayer(netID)); }>("GetPlayer"),
    method<+[](const RKPlayerList& list, std::uint32_t address) { return Show(list.GetPlayerFromAddress(address)); }>(
        "GetPlayerFromAddress"),
    method<+[](const RKPlayerList& list) {
        std::vector<RKNetPlayer*> all = list.GetPlayerList();
        // The vector holds plain pointers to players that stay in the list, so each is marked as
        // shown before the script gets it.
        for (RKNetPlayer* player : all)
            Show(player);
        return all;
    }>("GetPlayerList"),
    method<+[](RKPlayerList& list, std::uint32_t address, std::int32_t netID) {
        return list.ChangePlayerNetID(address, netID);
    }>("ChangePlayerNetID"),
};

// Field is fixed at compile time, so one body serves several fields. Scripts see a signed 32-bit
// number: an unsigned 4294967295 would read as -1.
template <auto Field> static std::int32_t GetNumber(const RKNetPlayer& player)
{
    return static_cast<std::int32_t>(player.*Field);
}
template <auto Field> static void SetNumber(RKNetPlayer& player, std::int32_t value)
{
    // The type of player.*Field is a reference, and decay_t strips it so that the cast makes a
    // value of the field's own type. In a bool field, a 5 would be stored as true and read back as
    // 1.
    player.*Field = static_cast<std::decay_t<decltype(player.*Field)>>(value);
}

constexpr ScriptFunction netPlayerFunctions[] = {
    create<+[] { return Give(std::make_unique<RKNetPlayer>()); }>(),
    method<+[](const RKNetPlayer&) { // queues, name and numbers stay behind
        auto copy = std::make_unique<RKNetPlayer>();
        copy->SetName("");
        return Give(std::move(copy));
    }>("Copy"),
    method<&RKNetPlayer::SetName>("SetName"),
    method<+[](const RKNetPlayer& player) { return RKString(player.GetName()); }>("GetName"),
    method<&RKNetPlayer::SetNetID>("SetNetID"),
    method<&RKNetPlayer::GetNetID>("GetNetID"),
    method<+[](RKNetPlayer& player, std::uint32_t address) { player.source.ip = address; }>("SetNetAddress"),
    method<&RKNetPlayer::GetNetAddress>("GetNetAddress"),
    method<&SetNumber<&RKNetPlayer::connectID>>("SetConnectUID"),
    method<&GetNumber<&RKNetPlayer::connectID>>("GetConnectUID"),
    method<&SetNumber<&RKNetPlayer::connectAddress>>("SetConnectAddress"),
    method<&GetNumber<&RKNetPlayer::connectAddress>>("GetConnectAddress"),
    method<&SetNumber<&RKNetPlayer::isDisconnected>>("SetDisconnected"),
    method<&GetNumber<&RKNetPlayer::isDisconnected>>("IsDisconnected"),
    method<+[](const RKNetPlayer& player) { return player.sent.perSecond; }>("GetBytesPerSecondTo"),
    method<+[](const RKNetPlayer& player) { return player.received.perSecond; }>("GetBytesPerSecondFrom"),
    method<+[](const RKNetPlayer& player, const RKNetPlayer& other) {
        // The result is the other id minus this one: 3 compared with 5 gives 2. Subtracting as
        // double avoids integer overflow, since 2147483647 minus -1 is 2147483648, one more than a
        // 32-bit int can hold.
        return ToInt(static_cast<double>(other.GetNetID()) - player.GetNetID());
    }>("Compare"),
};

// -- Groups -----------------------------------------------------------------------------------------------------------

constexpr ScriptFunction netGroupFunctions[] = {
    create<+[] { return Give(std::make_unique<RKNetGroup>()); }>(),
    method<+[](const RKNetGroup& group) { return Give(group.Copy()); }>("Copy"),
    method<+[](RKNetGroup& group, const char* name) { // the network has it in the order of names
        // For a group that is not the script's the call does nothing and reports nothing.
        if (group.BelongsToScript())
            group.SetName(name);
    }>("SetName"),
    method<&RKNetGroup::GetName>("GetName"),
    method<&RKNetGroup::GetPlayerList>("GetPlayerList"),
    method<&RKNetGroup::Validate>("Validate"),
    method<&RKNetGroup::AddPlayerToGroup>("AddPlayerToGroup"),
    method<&RKNetGroup::DeletePlayerFromGroup>("DeletePlayerFromGroup"),
    method<&RKNetGroup::IsPlayerInGroup>("IsPlayerInGroup"),
};

constexpr ScriptFunction groupPlayerFunctions[] = {
    field<&RKGroupPlayer::m_iNetID>("m_iNetID"),
};

void AddPlayerBindings()
{
    AddClass(heldClass<RKPlayerList>(playerListFunctions));
    AddClass(heldClass<RKNetPlayer>(netPlayerFunctions));
    AddClass(heldClass<RKNetGroup>(netGroupFunctions));
    // The last two classes use scriptClass directly, so DestroyHeld is not installed for them.
    AddClass(scriptClass<RKGroupList>({}, SINGLETON));
    AddClass(scriptClass<RKGroupPlayer>(groupPlayerFunctions, SINGLETON));
}

} // namespace Bindings
