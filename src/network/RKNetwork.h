#pragma once

#include "framework/events/RKEventHandlerObject.h"
#include "network/RKEncrypt.h"
#include "network/RKNetGroup.h"
#include "network/RKNetPlayer.h"

#include <bitset>
#include <deque>

class RKNetwork;
struct RKNetworkListType : std::vector<RKNetwork*> {
    static constexpr NiRTTI ms_RTTI{"RKNetworkListType"};
};

// A network session, as host or as client of one host; RKWinsockNetwork adds the UDP transport. It is created just
// before `Connect` and deleted after `Disconnect`.
//
// The topology is a star. The host reaches everybody; a client reaches the host and itself, and the host relays what
// others need. All machines know the same players under the same IDs.
//
// The network module updates it each frame. Work that takes longer than a frame must call `Update` now and then, or the
// others time this machine out. It reads the platform's clock, which keeps running then.
//
// What happens comes as events (ET_NETWORK_*) with the network as source and destination. Listen to your own network's,
// for there may be several.
class RKNetwork : public RKEventHandlerObject {
    RK_CLASS(RKNetwork, RKEventHandlerObject, CT_NETWORK, Creatable{}, OwnHandlers{})

    enum NetID : std::int32_t {
        RKNETWORK_INVALID_ID = -1,
        RKNETWORK_NULL_ID = 0, // everybody
        RKNETWORK_HOST_ID = 1,
        RKNETWORK_GAMESPY_PLAYER_ID = 92, // a backslash, with which server queries begin: never assigned
        RKNETWORK_LAST_ID = 126,
    };
    enum BootReason : std::int32_t {
        DEFAULT_BOOT,
        TIMED_OUT,
        INCORRECT_PASSWORD,
        TOO_MANY_PLAYERS,
        SERVER_BOOTED_YOU,
        YOU_ARE_BANNED,
    };

    // How many peers without an ID the host remembers. One more replaces the one that has been silent longest.
    static constexpr std::int32_t MAX_STRANGERS = 256;
    // How many peers of one address may wait for their admission. Others are not answered, and ask again each second.
    static constexpr std::int32_t MAX_WAITING_PER_ADDRESS = 4;

    explicit RKNetwork(std::int32_t id = 0);
    ~RKNetwork() override;

    // -- The connection. Results are RKNETWORK_* ----------------------------------------------------------------------
    // Null: this machine is the host.
    std::int32_t Connect(const char* host = nullptr, const RKString* password = nullptr);
    // Tells the others and waits up to a second until they know. Nothing while it runs already.
    std::int32_t Disconnect();
    void Update();
    std::int32_t GetConnectStatus() const { return status; } // connected, in progress or not connected
    bool IsOpen() const { return status != RKNETWORK_ERROR_NOT_CONNECTED; }
    bool IsHost() const { return isHost; }
    std::int32_t GetBootReason() const { return bootReason; } // why this machine had to go
    void SetBootReason(std::int32_t reason) { bootReason = reason; }
    const RKString& GetPassword() const { return password; }
    void SetPassword(const RKString& text);
    void SetConnectionTimeout(float seconds) { connectionTimeout = seconds; } // how long others may be silent
    float GetTimeElapsedSinceLastHostPing() const;
    RKEncrypt* GetEncryptor() const { return encryptor.get(); }
    std::int32_t SetEncryptor(std::unique_ptr<RKEncrypt> newEncryptor); // null: none; before the connection only

    // -- Players ------------------------------------------------------------------------------------------------------
    std::int32_t GetLocalID() const { return localID; }
    std::int32_t GetHostID() const { return RKNETWORK_HOST_ID; }
    std::int32_t GetNumPlayers() const { return players.GetNumPlayers(); }
    RKPlayerList& GetPlayerList() { return players; }
    // For a host that checks who comes. From now on, messages of a player whom it has not admitted are dropped, unless
    // they begin with one of these opcodes.
    void RequireAdmission(std::vector<std::uint8_t> allowedOpcodes);
    bool IsAdmitted(std::int32_t netID) const;
    void Admit(std::int32_t netID);
    // By an admitted player who is still there. Upper and lower case make no difference.
    bool IsNameTaken(const RKString& name, const RKNetPlayer& except) const;
    // For the host: all machines forget the player, whether or not his own obeys.
    void ThrowOut(std::int32_t netID, BootReason reason);

    std::int32_t CreateLocalPlayer(const RKString& name);
    std::int32_t DeleteLocalPlayer();
    std::int32_t SetName(const RKString& name);
    const RKString* GetName() const { return GetNameOf(localID); } // null for none
    const RKString* GetHostName() const { return GetNameOf(RKNETWORK_HOST_ID); }

    // -- Messages -----------------------------------------------------------------------------------------------------
    // With RKNETWORK_INVALID_ID the receiver is found by address.
    std::int32_t SendRKMessage(std::int32_t netID, std::unique_ptr<RKMessage> message, std::uint32_t address = 0);
    std::int32_t SendRKMessageToGroup(const char* group, std::unique_ptr<RKMessage> message,
                                      std::int32_t except = RKNETWORK_INVALID_ID);
    std::int32_t SetSendTimeout(float seconds);
    // The game's messages that are due. `Update` makes events of them, so there is rarely one left.
    std::unique_ptr<RKMessage> GetNextMessage();
    // While the program stands still, the game's messages of all networks wait in their connections, which limit them.
    static void HoldMessages(bool on) { areMessagesHeld = on; }
    RKMessage* GetUrgentMessage() const; // the next one when it overtakes all others, else null; it stays

    bool AddGroup(std::unique_ptr<RKNetGroup>& group); // false, with the group left, when there is one of that name
    RKNetGroup* GetGroup(const char* name) const;
    void DeleteGroup(const char* name);

    // -- Statistics ---------------------------------------------------------------------------------------------------
    void EnableProfiling(bool on = true) { isProfiling = on; } // they go into netprofile<n>.txt at the end

    // -- The transport ------------------------------------------------------------------------------------------------
    virtual std::optional<std::string> GetLocalIPAddress() const { return std::nullopt; }
    virtual std::int32_t GetIPPacketHeaderSize() const { return 0; }

    static RKNetworkListType& GetAll() { return all; }
    // That of the match in which this machine takes part; null while there is none.
    static RKNetwork* GetCurrent();
    static void SetCurrent(RKNetwork* network);

protected:
    struct Datagram {
        SocketAddress from;
        std::vector<std::uint8_t> bytes;
    };

    // For the destructor of each transport, while there is still something to say goodbye through.
    void DisconnectForGood()
    {
        SetOwned(true); // the handlers that run meanwhile must not delete it a second time
        Disconnect();
    }

    virtual bool IsAddressBanned(std::uint32_t) { return false; }
    virtual std::int32_t OpenConnection(const char*) { return RKNETWORK_OKAY; }
    // For a client: whether its own address is another one than at the last call.
    virtual bool HasMoved() { return false; }
    virtual void CloseConnection() {}
    virtual bool CanSend() { return true; }
    virtual bool ReceivePacket(Datagram&) { return false; } // false when nothing is there
    virtual void SendPacket(const SocketAddress&, std::span<std::uint8_t>) {}

    SocketAddress hostAddress;
    std::uint32_t localAddress = 0;
    std::uint32_t programID = 0; // a client's, the same whenever it runs; two programs should have different ones
    std::int32_t maxPacketSize = 1024;
    bool isHost = false;

private:
    static constexpr double KEEP_ALIVE = 5, SILENCE = 6; // seconds; whoever says nothing for longer may have gone

    RKNetPlayer* GetLocalPlayer() const
    {
        return localID == RKNETWORK_INVALID_ID ? nullptr : players.GetPlayer(localID);
    }
    const RKString* GetNameOf(std::int32_t netID) const;
    bool Reaches(const RKNetPlayer& player) const;
    void Post(RKEvent* event);
    void PostPlayerEvent(std::int32_t type, std::int32_t netID);

    // RKNetwork_Send.cpp
    std::int32_t QueueTo(RKNetPlayer& player, std::unique_ptr<RKMessage> message);
    template <class Choice> std::int32_t SendToAll(const RKMessage& message, Choice isChosen);
    void SendToAllClients(const RKMessage& message);
    void KeepAlive();
    void BuildPackets();
    void BuildPacket(RKNetPlayer& player, double now, std::int32_t senderID);

    // RKNetwork_Receive.cpp
    void ReceivePackets();
    void Receive(const Datagram& datagram, bool isOwn);
    RKNetPlayer* FindSender(const Datagram& datagram, bool isOwn);
    bool CanDeliverFrom(RKNetPlayer& player, double now) const;
    bool IsAllowed(const RKNetPlayer& sender, const RKMessage& message) const;
    template <const RKMessage* (PeerLink::*Next)() const> RKNetPlayer* FindNext(bool isForGame) const;
    void ProcessMessages();
    void ProcessMessage(RKNetPlayer& sender, const RKMessage& message);

    // RKNetwork_Join.cpp
    std::int32_t GetNextFreeID();
    void ReleaseID(std::int32_t id);
    void RequestConnection();
    void RenewAddress();
    RKNetPlayer* FindByConnectID(const SocketAddress& from, std::int32_t shownID);
    RKNetPlayer* FindMoved(const Datagram& datagram, const SystemContent& request);
    RKNetPlayer* Follow(RKNetPlayer& player, const Datagram& datagram);
    RKNetPlayer* FindJoining(const Datagram& datagram);
    void ReplacePlayer(RKNetPlayer& player);
    void MakeRoomForStranger();
    void HandleConnectRequest(RKNetPlayer& sender, const SystemContent& content);
    void HandleConnectReply(std::int32_t netID);
    bool MayBeCalled(RKNetPlayer& player, const RKString& name) const;
    void HandleNameChange(const RKNetPlayer& sender, const RKMessage& message, const SystemContent& content);

    // RKNetwork_Leave.cpp
    void DeletePlayer(const RKNetPlayer& player);
    void MarkPlayerDisconnected(RKNetPlayer& player);
    void HandleBoot(const RKMessage& message, std::int32_t netID);
    void HandleDisconnect(RKNetPlayer& sender, const SystemContent& content);
    void TimeOutPlayers();
    void SayGoodbye();
    void WriteProfile() const;

    static RKNetworkListType all;
    static inline bool areMessagesHeld = false;

    std::int32_t status = RKNETWORK_ERROR_NOT_CONNECTED;
    std::int32_t localID = RKNETWORK_INVALID_ID;
    RKPlayerList players;
    SortedArray<RKNetGroup, &RKNetGroup::GetKey> groups;
    std::deque<Datagram> loopBack; // what this machine sends itself
    std::uint32_t arrivals = 0;
    std::int32_t firstServed = 0;                    // index of the player who gets the next datagram first
    float sendTimeout = 360, connectionTimeout = 45; // seconds
    double lastHeardFromHost, lastSentToHost = 0;    // seconds on the platform's clock
    double lastAddressCheck = 0, lastRenewal = 0, lastMove = -SILENCE;
    std::int32_t connectID = 0;                       // a client's: the host knows him by it wherever he is
    RateLimit unknownIDs{1, 100};                     // how many of them can be tried from elsewhere
    std::vector<std::uint8_t> opcodesBeforeAdmission; // empty: whoever comes is admitted
    RKString password;
    std::unique_ptr<RKEncrypt> encryptor;
    std::int32_t bootReason = DEFAULT_BOOT;
    std::int32_t nextID = 2; // where the search for a free one begins
    std::bitset<RKNETWORK_LAST_ID + 1> idsInUse;
    bool isDisconnectPending = false, isRequestPending = false, isDisconnecting = false, isProfiling = false;
};
