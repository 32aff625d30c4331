#pragma once

#include "framework/containers/SortedArray.h"
#include "framework/texts/RKString.h"
#include "network/PeerLink.h"
#include "network/ScriptHeld.h"
#include "platform/Socket.h"

// A name from another machine as it may be shown: one line of characters that the game's fonts have, or else a player
// could pass for another one, or speak in his name. Empty when nothing is left of the text.
RKString ToShownName(const RKString& text);
RKString ToPlayerName(const RKString& text); // the same, no longer than the lists of a match

// What a network knows of one player, the local one included. Net IDs have one byte: 0 is everybody, 1 the host, and -1
// any player that has none yet.
class RKNetPlayer : public ScriptHeld {
public:
    static constexpr NiRTTI ms_RTTI{"RKNetPlayer"};
    const NiRTTI& GetRTTI() const override { return ms_RTTI; }

    RKNetPlayer();

    const RKString& GetName() const { return name; }
    void SetName(const RKString& newName); // as `ToPlayerName` has it; when that is empty the name stays
    std::int32_t GetNetID() const { return netID; }
    void SetNetID(std::int32_t id) { netID = id; } // only for records that are in no list
    std::uint32_t GetNetAddress() const { return source.ip; }

    void MarkDisconnected(double now)
    {
        isDisconnected = true;
        disconnectTime = now;
    }

    // -- Traffic, while the network's profile is kept -----------------------------------------------------------------
    struct Traffic {
        void Add(std::size_t bytes, std::int32_t headerSize);
        void Sample(double share); // moves this part of what is pending to the totals

        double pending = 0, pendingWithHeader = 0; // bytes
        double total = 0, totalWithHeader = 0;
        std::int32_t perSecond = 0; // with headers
    };
    Traffic sent, received;
    std::int32_t samples = 0; // one a second
    void UpdateStatistics(double now);

    SocketAddress source;                 // where its datagrams come from
    std::uint32_t connectAddress = 0;     // what it takes for its own address
    std::int32_t connectID = 0;           // of its attempt to join
    double lastReceiveTime, lastSendTime; // seconds on the platform's clock
    double disconnectTime = 0;
    bool isDisconnected = false; // gone; the record stays a while
    bool isAdmitted = false;     // see RKNetwork::RequireAdmission
    PeerLink link;
    std::unique_ptr<RKNetPlayer> elsewhere; // where he seems to be now, and has not yet answered; see RKNetwork::Follow
    RateLimit receiveLimit{10000, 10000};   // bytes of the game's messages: the host may have to relay them all
    RateLimit renameLimit{0.2, 5};
    RateLimit unknownIDs{1, 100}; // connect IDs that his neighbours can try

private:
    RKString name = "Unknown";
    std::int32_t netID = -1;
    double sampleTime = 0;
};

// Owns the player records, sorted by net ID.
class RKPlayerList : public ScriptHeld {
public:
    static constexpr NiRTTI ms_RTTI{"RKPlayerList"};
    const NiRTTI& GetRTTI() const override { return ms_RTTI; }

    RKNetPlayer& AddPlayer(std::unique_ptr<RKNetPlayer> player) { return players.Insert(std::move(player)); }
    void DeletePlayer(std::int32_t netID) { players.Remove(netID); }
    void DeletePlayerAtIndex(std::int32_t index) { players.RemoveAt(index); }
    void DeletePlayer(const RKNetPlayer& player) { players.RemoveAt(IndexOf(player)); }
    void DeleteAllPlayers() { players.DeleteAll(); }
    void DeletePlayerByAddress(std::uint32_t address);

    std::int32_t GetNumPlayers() const { return players.GetCount(); }
    RKNetPlayer* GetPlayerAtIndex(std::int32_t index) const { return players.At(index); }
    RKNetPlayer* GetPlayer(std::int32_t netID) const { return players.FindEntry(netID); }
    RKNetPlayer* GetPlayerFromAddress(std::uint32_t address) const; // the first one
    std::vector<RKNetPlayer*> GetPlayerList() const;

    bool ChangePlayerNetID(std::uint32_t address, std::int32_t netID); // false when nobody has the address
    void ChangePlayerNetID(const RKNetPlayer& player, std::int32_t netID);

private:
    std::int32_t IndexOf(const RKNetPlayer& player) const;

    SortedArray<RKNetPlayer, &RKNetPlayer::GetNetID> players;
};
