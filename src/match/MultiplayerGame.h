#pragma once

#include "app/campaign/Game.h"
#include "match/PlayerSlot.h"
#include "world/objects/NetPeer.h"

#include <array>
#include <map>

class ObjectClass;
class PhysicsObjectClass;
class RKMessage;

// The game of a multiplayer match. It admits players and mirrors objects, orders and ship states between the machines.
// The rules (ships to choose, scores, rounds) are its scripts' business.
//
// Each machine flies its own player's ship, and the host flies everything else, also what a client has created. Damage,
// repairs and death are decided by the host alone. Only the host fills the slots, so on a client no player counts as
// being in the game.
//
// A physics object with a net type is mirrored on the other machines when its ET_OBJECT_CREATED is handled. That event
// is queued: give the object its net type, name and player in the same call that creates it. A ship's subsystems take
// the IDs after its own, so create nothing else between the ship and `SetupProperties`. The host takes only so many
// objects from each client, and only in regions that it has too. It deletes there what it does not take.
//
// A player joins in these steps:
//   ET_NETWORK_NEW_PLAYER     he gets a slot as soon as the game is ready for new players, and NetFile checks his scripts
//   ET_CHECKSUM_COMPLETE      he is sent his number and the mission, which he loads
//   CLIENT_READY_MESSAGE      the mission's InitNetwork runs, he is sent the world, and from then on every message
//
// The sources are split by subject: _Join, _Send and _Receive. GameMessages.h has the protocol.
class MultiplayerGame : public Game {
    RK_CLASS(MultiplayerGame, Game, CT_MULTIPLAYER_GAME, Creatable{}, OwnHandlers{})

    static constexpr std::int32_t MAX_PLAYERS = NetPeer::MAX_COUNT;

    explicit MultiplayerGame(std::int32_t id = 0) : Game(id) {} // for loads
    ~MultiplayerGame() override;
    // Null while another game runs.
    static MultiplayerGame* Create(const char* script, std::int32_t maxPlayers = MAX_PLAYERS);
    static MultiplayerGame* GetCurrent() { return Cast<MultiplayerGame>(GetCurrentGame()); }

    void OnIdle() override;
    void Terminate(RKEvent* done) override; // closes the network too

    // -- Players, by their net IDs ------------------------------------------------------------------------------------
    // Until the game is ready, a new player waits for up to 45 seconds.
    bool IsReadyForNewPlayers() const { return isReadyForNewPlayers; }
    void SetReadyForNewPlayers(bool on);
    // A dedicated host keeps the first slot's block of IDs for itself, so it takes at most 15 players.
    std::int32_t GetMaxPlayers() const { return maxPlayers; }
    void SetMaxPlayers(std::int32_t count) { maxPlayers = count; }

    std::int32_t GetNumberPlayersInGame() const;
    bool IsPlayerInGame(std::int32_t netID) const { return FindSlot(netID); }
    bool HasPassedCheck(std::int32_t netID) const; // until then the game takes no message from him
    bool IsPlayerUsingModem(std::int32_t netID) const;
    const RKString* GetPlayerName(std::int32_t netID) const; // null for an unknown player

    // -- Objects ------------------------------------------------------------------------------------------------------
    ShipClass* GetShipFromPlayerID(std::int32_t netID) const; // a living one rather than one that still burns
    void DeletePlayerShipsAndTorps();                         // on this machine only
    void DeleteObjectFromGame(ObjectClass* object);           // on all machines; for the host only

    void SendStateUpdates(); // part of `OnIdle`

    static ClassHandlers Handlers();

private:
    // The host's group for what it relays. It has the same members as PeerMessage::OTHER_PLAYERS.
    static constexpr char RELAY_GROUP[] = "Forward";

    struct Subscription;
    static std::span<const Subscription> GetSubscriptions();

    MultiplayerGame(const char* script, std::int32_t maxPlayers_);
    void BeginHosting();
    void EndMatch();
    bool IsMissionRunning() const;
    static void EndWarpOf(const ObjectClass& object);
    static void DeleteLocally(ObjectClass& object);
    static void ShowPlayerNotice(const char* key, const RKString& name);
    void KillGameHandler(RKEvent*) { Terminate(nullptr); }
    void QuitHandler(RKEvent* event);
    void Ignore(RKEvent*) {}

    // _Join
    const PlayerSlot* FindSlot(std::int32_t netID) const;
    PlayerSlot* FindSlot(std::int32_t netID);
    std::int32_t GetNumber(const PlayerSlot& slot) const { return static_cast<std::int32_t>(&slot - slots.data()); }
    PlayerSlot* FindFreeSlot();
    void WelcomePlayer(std::int32_t netID);
    void AdmitPlayer(std::int32_t netID);
    void ThrowOutIdleJoiners();
    void SendWorldToWaitingPlayers();
    void RemoveShipOf(const PlayerSlot& slot);
    void NewPlayerHandler(RKEvent* event);
    void RetryConnectHandler(RKEvent* event);
    void SystemChecksumPassedHandler(RKEvent* event);
    void ChecksumCompleteHandler(RKEvent* event);
    void NewPlayerInGameHandler(RKEvent* event);
    void DeletePlayerHandler(RKEvent* event);

    // _Send
    void SendEventMessage(std::uint8_t opcode, RKEvent* event);
    static bool IsLeaving(const ObjectClass& object);
    static bool IsMirrored(const PhysicsObjectClass& object);
    // `ownerID` is the player whose ship it is, or 0.
    static std::unique_ptr<RKMessage> MakeCreationMessage(PhysicsObjectClass& object, std::int32_t ownerID);
    static std::unique_ptr<RKMessage> MakeDeletionMessage(std::int32_t id);
    static void FollowUpdates(PhysicsObjectClass& object);
    static void SendObject(PhysicsObjectClass& object, std::int32_t netID);
    static void SendWorld(std::int32_t netID);
    void SendStateUpdatesTo(const PlayerSlot& slot);
    NetPeer DescribePeer(std::int32_t number, const ShipClass* ship, bool usesModem) const;
    template <std::uint8_t OPCODE> void ForwardHandler(RKEvent* event) { SendEventMessage(OPCODE, event); }
    template <std::uint8_t OPCODE> void ForwardOwnHandler(RKEvent* event)
    {
        if (GetPlayer() && GetPlayer() == GetAddressedShip(*event))
            SendEventMessage(OPCODE, event);
    }
    static const ShipClass* GetAddressedShip(const RKEvent& event); // also where one of its subsystems is addressed
    void ObjectCreatedHandler(RKEvent* event);
    void ObjectExplodingHandler(RKEvent* event);
    void EnterSetHandler(RKEvent* event);

    // _Receive
    void ReceiveMessageHandler(RKEvent* event);
    bool IsWithinLimit(const RKMessage& message);
    void CountReceived(PhysicsObjectClass* object);
    static void Relay(std::unique_ptr<RKMessage> message, std::int32_t senderID);
    static void Relay(const RKMessage& message);
    void Dispatch(RKEvent& event);
    bool MayCreate(const RKMessage& message, std::int32_t number, std::int32_t ownerID) const;
    static void Refuse(const RKMessage& creation);
    static void VacateIDsFrom(std::int32_t id);
    std::string FindFreeName(const std::string& original, const PlayerSlot& creator) const;
    void ProcessCreateObjectMessage(const RKMessage& message);
    void ProcessEventMessage(const RKMessage& message);
    void ProcessNewPlayerInGameMessage(const RKMessage& message);
    bool IsFirstToReport(const ShipClass& ship, const ShipClass& other);
    void ProcessClientCollisionMessage(const RKMessage& message);
    void ProcessSelfDestructRequestMessage(const RKMessage& message);
    void ProcessClientReadyMessage(const RKMessage& message);
    void ProcessLaunchMessage(const RKMessage& message);
    static void ProcessShipUpdateMessage(const RKMessage& message);
    static void ProcessDeleteObjectFromGameMessage(const RKMessage& message);
    static void ProcessDeletePlayerFromGameMessage(const RKMessage& message);
    static void ProcessSendObjectMessage(const RKMessage& message);
    static void ProcessVerifyMessage(const RKMessage& message);

    std::array<PlayerSlot, MAX_PLAYERS> slots;
    std::map<std::int32_t, std::int32_t> retries; // by the net IDs of the players who wait for admission
    std::int32_t maxPlayers = MAX_PLAYERS;
    bool isReadyForNewPlayers = false;
    std::map<std::uint8_t, RateLimit> hostLimits;       // on a client, by opcode
    std::vector<ObjRef<PhysicsObjectClass>> fromOthers; // on a client: what it has created for the host
    RateLimit shipLimit{10, 300};                       // how fast those may come
    bool isFlooded = false;                             // and that this was too much: nothing more is read
    struct Collision {
        std::int32_t reporterID, otherID; // two ships
        double time;                      // seconds on the platform's clock
    };
    std::vector<Collision> collisions; // of the last seconds
    ObjRef<RKEvent> receivedEvent;     // while it is dispatched: it must not be sent on
};
