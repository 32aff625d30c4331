/*
 * Opens network connections to scripts, with care over who owns what crosses the border. Take
 * moves an object out of the script's hands, Give puts one into them, and Show lets a script see
 * an object that stays with the network. Messages and groups going in are therefore taken,
 * received messages are given, and the player list, groups and encryptor are shown.
 * AddConnectionBindings registers the result, including the Winsock network and its bans.
 */
#include "bindings/network/ScriptHeldTables.h"
#include "network/RKWinsockNetwork.h"
#include "script/binding/Bindings.h"

namespace Bindings {

// Functions that read messages of other types are the program's business; a script can only take one away.
struct RKMessageMethodPtr {
    static constexpr NiRTTI ms_RTTI{"RKMessageMethodPtr"};
};

// Null stays apart from empty text: it becomes an empty optional. Otherwise the script gets its
// own copy and not a pointer into the network's string.
static std::optional<RKString> CopyText(const RKString* text) { return text ? std::optional(*text) : std::nullopt; }

// RegisterHandlers, AddClassHandlers and ReceiveMessageHandler have empty bodies; they stay in the
// table so that scripts which call them find the names. RegisterMessageType always registers null,
// whatever the script passes as its second argument.
constexpr ScriptFunction networkFunctions[] = {
    {"DEFAULT_BOOT", RKNetwork::DEFAULT_BOOT},
    {"TIMED_OUT", RKNetwork::TIMED_OUT},
    {"INCORRECT_PASSWORD", RKNetwork::INCORRECT_PASSWORD},
    {"TOO_MANY_PLAYERS", RKNetwork::TOO_MANY_PLAYERS},
    {"SERVER_BOOTED_YOU", RKNetwork::SERVER_BOOTED_YOU},
    {"YOU_ARE_BANNED", RKNetwork::YOU_ARE_BANNED},
    {"RKNETWORK_NULL_ID", RKNetwork::RKNETWORK_NULL_ID},
    {"RKNETWORK_INVALID_ID", RKNetwork::RKNETWORK_INVALID_ID},
    {"RKNETWORK_GAMESPY_PLAYER_ID", RKNetwork::RKNETWORK_GAMESPY_PLAYER_ID},
    {"RKNETWORK_MAX_SENDS_PENDING", static_cast<std::int32_t>(PeerLink::MAX_SENDS_PENDING)},
    {"RKNETWORK_MAX_SEQUENCE_DIFFERENCE", PeerLink::MAX_SEQUENCE_DIFFERENCE},
    {"RKNETWORK_MAX_LOG_ENTRIES", 255},
    create<+[] { return new RKNetwork; }>(),
    method<&RKNetwork::Update>("Update"),
    method<&RKNetwork::Connect>("Connect", nullptr, nullptr),
    method<&RKNetwork::Disconnect>("Disconnect"),
    method<&RKNetwork::GetConnectStatus>("GetConnectStatus"),
    method<&RKNetwork::CreateLocalPlayer>("CreateLocalPlayer"),
    method<&RKNetwork::DeleteLocalPlayer>("DeleteLocalPlayer"),
    method<&RKNetwork::SetName>("SetName"),
    method<+[](const RKNetwork& network) { return CopyText(network.GetName()); }>("GetName"),
    method<+[](const RKNetwork& network) -> std::optional<std::string> {
        const RKString* name = network.GetName();
        // Same source as GetName, but the script receives plain text here and an RKString there.
        return name ? std::optional(name->GetCString()) : std::nullopt;
    }>("GetCName"),
    method<+[](const RKNetwork& network) { return CopyText(network.GetHostName()); }>("GetHostName"),
    method<+[](RKNetwork& network, std::int32_t netID, RKMessage& message, std::int32_t address) {
        // Script integers are signed, so the cast carries the address over bit for bit: -1 arrives
        // as 4294967295. TakeMessage copies a message that is not the script's to give away, so
        // the network gets one of its own either way.
        return network.SendRKMessage(netID, TakeMessage(message), static_cast<std::uint32_t>(address));
    }>("SendRKMessage", 0),
    method<+[](RKNetwork& network, const char* group, RKMessage& message) -> std::int32_t {
        // This test has to come before TakeMessage, which would already have moved the message
        // away from the script by the time the error was returned.
        if (!network.IsOpen()) // the message stays the script's
            return RKNETWORK_ERROR_NOT_CONNECTED;
        return network.SendRKMessageToGroup(group, TakeMessage(message));
    }>("SendRKMessageToGroup"),
    method<&RKNetwork::SetSendTimeout>("SetSendTimeout"),
    method<&RKNetwork::SetConnectionTimeout>("SetConnectionTimeout"),
    method<+[](RKNetwork& network, bool keep) {
        // With keep set, an urgent message is only shown and remains with the network. Without
        // keep, or when nothing urgent waits, GetNextMessage hands over the next message and the
        // script becomes its owner, so even a call with keep can remove one.
        RKMessage* urgent = keep ? network.GetUrgentMessage() : nullptr;
        return urgent ? Show(urgent) : Give(network.GetNextMessage());
    }>("GetNextMessage", false),
    method<&RKNetwork::GetHostID>("GetHostID"),
    method<&RKNetwork::GetLocalID>("GetLocalID"),
    method<&RKNetwork::GetNumPlayers>("GetNumPlayers"),
    method<&RKNetwork::IsHost>("IsHost"),
    method<+[](RKNetwork& network) { return Show(&network.GetPlayerList()); }>("GetPlayerList"),
    method<&RKNetwork::SetPassword>("SetPassword"),
    method<+[](const RKNetwork& network) { return RKString(network.GetPassword()); }>("GetPassword"),
    method<&RKNetwork::GetLocalIPAddress>("GetLocalIPAddress"),
    method<+[](RKNetwork& network, RKEncrypt* encryptor) -> std::int32_t {
        // All that a script can name belong to a network already; it can only take the network's away.
        if (encryptor)
            return network.IsOpen() ? RKNETWORK_ERROR_DO_BEFORE_CONNECTION : RKNETWORK_OKAY;
        // Reached only with null. A non-null encryptor never changes the network; it just selects
        // the result code by whether the connection is open.
        return network.SetEncryptor(nullptr);
    }>("SetEncryptor"),
    method<+[](const RKNetwork& network) { return Show(network.GetEncryptor()); }>("GetEncryptor"),
    method<+[](const RKNetwork& network, const char* name) { return Show(network.GetGroup(name)); }>("GetGroup"),
    method<+[](RKNetwork& network, RKNetGroup& group) {
        // Take comes back empty when the group is not the script's to give, and the && then skips
        // AddGroup and the result is false.
        std::unique_ptr<RKNetGroup> taken = Take(group);
        const bool isAdded = taken && network.AddGroup(taken);
        // AddGroup receives the pointer itself and not a moved one, so a refused group is still in
        // it. Giving it back keeps the script's reference good; otherwise the group would be
        // destroyed when taken goes out of scope.
        Give(std::move(taken));
        return isAdded;
    }>("AddGroup"),
    method<&RKNetwork::DeleteGroup>("DeleteGroup"),
    method<&RKNetwork::SetBootReason>("SetBootReason"),
    method<&RKNetwork::GetBootReason>("GetBootReason"),
    method<&RKNetwork::EnableProfiling>("EnableProfiling", true),
    method<&RKNetwork::GetIPPacketHeaderSize>("GetIPPacketHeaderSize"),
    method<&RKNetwork::GetTimeElapsedSinceLastHostPing>("GetTimeElapsedSinceLastHostPing"),
    function<+[](std::uint8_t type, RKMessageMethodPtr*) { RKMessage::RegisterType(type, nullptr); }>(
        "RegisterMessageType"),
    function<&RKNetwork::GetAll>("GetRKNetworkList"),
    function<+[] {}>("RegisterHandlers"), // it has none
    function<+[] {}>("AddClassHandlers"), // it has none
    method<+[](const RKNetwork&, RKEvent*) {}>("ReceiveMessageHandler"),
};

// SetPortNumber, unlike its getter, has a trailing default of true. BanPlayerByIP casts the signed
// script integer to unsigned just as SendRKMessage does.
constexpr ScriptFunction winsockNetworkFunctions[] = {
    {"WINSOCK_PORT", RKWinsockNetwork::WINSOCK_PORT},
    {"RKWINSOCK_MAX_PACKET_SIZE", RKWinsockNetwork::RKWINSOCK_MAX_PACKET_SIZE},
    {"WINSOCK_VERSION_NUMBER", 0x0101}, // 1.1; it means nothing to our sockets
    create<+[] { return new RKWinsockNetwork; }>(),
    method<&RKWinsockNetwork::SetPortNumber>("SetPortNumber", true),
    method<&RKWinsockNetwork::GetPortNumber>("GetPortNumber"),
    method<&RKWinsockNetwork::GetLocalIPAddress>("GetLocalIPAddress"),
    method<&RKWinsockNetwork::GetIPPacketHeaderSize>("GetIPPacketHeaderSize"),
    function<+[](std::int32_t address) { BanList::Add(static_cast<std::uint32_t>(address)); }>("BanPlayerByIP"),
    function<+[](const char* name) {
        // Building a string_view from a null pointer is undefined, so a null name is ignored.
        if (name)
            BanList::Add(std::string_view(name));
    }>("BanPlayerByName"),
};

void AddConnectionBindings()
{
    AddClass(scriptClass<RKNetwork>(networkFunctions));
    AddClass(scriptClass<RKNetworkListType>({}, SINGLETON));
    // The encryptor goes through heldClass, unlike its neighbours, and has no functions: a script
    // can look at one but do nothing with it.
    AddClass(heldClass<RKEncrypt>({}));
    AddClass(scriptClass<RKWinsockNetwork>(winsockNetworkFunctions));
}

} // namespace Bindings
