/*
 * Ends connections, those of single players as well as this machine's own. A numbered player who
 * is booted, says goodbye or falls silent is only marked as disconnected here, and the host tells
 * the others by message. If this machine or the host leaves, the handlers merely set
 * isDisconnectPending; the session itself is torn down by Disconnect. That says goodbye, writes
 * the profile and deletes the records in this order, since each step needs what a later one
 * removes.
 */
#include "network/RKNetwork.h"

#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/Ownership.h"
#include "network/RKMessageEvent.h"
#include "platform/Clock.h"
#include "platform/Format.h"
#include "platform/files/File.h"

void RKNetwork::DeletePlayer(const RKNetPlayer& player)
{
    ReleaseID(player.GetNetID());
    players.DeletePlayer(player);
}

// The record and its ID are kept a while, for datagrams still in flight. A peer that never got an ID was never a
// player.
void RKNetwork::MarkPlayerDisconnected(RKNetPlayer& player)
{
    if (player.GetNetID() != RKNETWORK_INVALID_ID)
        PostPlayerEvent(ET_NETWORK_DELETE_PLAYER, player.GetNetID());
    player.MarkDisconnected(Clock::Seconds());
}

void RKNetwork::ThrowOut(std::int32_t netID, BootReason reason)
{
    if (isHost && netID > RKNETWORK_HOST_ID && netID <= RKNETWORK_LAST_ID)
        SendRKMessage(RKNETWORK_NULL_ID, NewBoot(netID, reason));
}

void RKNetwork::HandleBoot(const RKMessage& message, std::int32_t netID)
{
    // HandleConnectRequest refuses a newcomer with a boot that carries no valid ID. Counting as
    // connected from here on makes Disconnect call SayGoodbye, which it skips for any other
    // status.
    if (netID == RKNETWORK_INVALID_ID && status == RKNETWORK_CONNECT_IN_PROGRESS)
        status = RKNETWORK_CONNECTED; // there is somebody to say goodbye to
    else if (RKNetPlayer* player = netID == RKNETWORK_INVALID_ID ? nullptr : players.GetPlayer(netID))
        MarkPlayerDisconnected(*player);
    else
        ReleaseID(netID);
    if (netID != localID)
        return;
    // Only a flag, because Disconnect deletes all records, and the caller is still working with
    // the sender's.
    isDisconnectPending = true;
    bootReason = message.reason;
}

void RKNetwork::HandleDisconnect(RKNetPlayer& sender, const SystemContent& content)
{
    const std::int32_t netID = content.playerID;
    const bool isFromHost = sender.GetNetID() == RKNETWORK_HOST_ID;
    // The host may report anybody's departure, a client only his own and only once, so a repeated
    // goodbye is not relayed again.
    if (!isFromHost && (netID != sender.GetNetID() || sender.isDisconnected))
        return;
    if (netID == localID || netID == RKNETWORK_HOST_ID)
        isDisconnectPending = true;
    else if (netID == sender.GetNetID())
        MarkPlayerDisconnected(sender);
    else if (RKNetPlayer* player = players.GetPlayer(netID))
        MarkPlayerDisconnected(*player);
    // A peer without a number is unknown to the others, so his goodbye stops here.
    if (isHost && netID != RKNETWORK_INVALID_ID)
        SendToAllClients(*NewDisconnect(netID, content.address));
}

void RKNetwork::TimeOutPlayers()
{
    const double now = Clock::Seconds();
    // Counts down because DeletePlayer removes the record at this index, and those still to be
    // visited keep their places.
    for (std::int32_t i = GetNumPlayers(); i-- > 0;) {
        RKNetPlayer& player = *players.GetPlayerAtIndex(i);
        const std::int32_t netID = player.GetNetID();
        // The limit itself is still in time: with a timeout of 30, a player last heard 30 seconds
        // ago stays, and one at 30.5 is dropped.
        if (netID == localID || player.isDisconnected || now - player.lastReceiveTime <= connectionTimeout)
            continue;
        if (netID == RKNETWORK_INVALID_ID) {
            DeletePlayer(player);
            continue;
        }
        SendRKMessage(RKNETWORK_NULL_ID, NewBoot(netID, TIMED_OUT)); // to him, too: perhaps he hears this machine
        MarkPlayerDisconnected(player);
    }
}

std::int32_t RKNetwork::Disconnect()
{
    // SayGoodbye dispatches events, and a handler may call this again. The flag turns such a
    // nested call away before it deletes records that the outer one still uses.
    if (!IsOpen() || isDisconnecting)
        return RKNETWORK_ERROR_NOT_CONNECTED;
    const ObjectInUse inUse(this); // handlers run while the goodbye is under way
    isDisconnecting = true;
    if (status == RKNETWORK_CONNECTED)
        SayGoodbye();
    if (isProfiling)
        WriteProfile();
    players.DeleteAllPlayers();
    groups.DeleteAll();
    loopBack.clear();
    CloseConnection();
    status = RKNETWORK_ERROR_NOT_CONNECTED;
    isDisconnecting = isRequestPending = false;
    Post(NewEvent(ET_NETWORK_DISCONNECT_EVENT, this, this));
    return RKNETWORK_OKAY;
}

// The game stands still until all peers have acknowledged, so this does not wait long, and not at all for those who say
// nothing themselves. Messages that still arrive are handled at once, because there will be no later chance.
void RKNetwork::SayGoodbye()
{
    constexpr double LONGEST = 1, PAUSE = 0.01; // seconds
    SendRKMessage(RKNETWORK_HOST_ID, NewDisconnect(localID, localAddress));
    const double end = Clock::Seconds() + LONGEST;
    while (Clock::Seconds() < end) {
        BuildPackets();
        ReceivePackets();
        ProcessMessages();
        for (std::unique_ptr<RKMessage> message; Clock::Seconds() < end && (message = GetNextMessage());) {
            auto* const content = NewEvent<RKMessageEvent>(ET_NETWORK_MESSAGE_EVENT, this, this);
            const EventRef event = content;
            content->SetMessage(std::move(message));
            g_kEventManager.DispatchEvent(event);
        }
        bool isSending = false;
        for (std::int32_t i = 0; i < GetNumPlayers(); ++i) {
            const RKNetPlayer& player = *players.GetPlayerAtIndex(i);
            const bool isThere = player.GetNetID() == localID || Clock::Seconds() - player.lastReceiveTime < SILENCE;
            // One link that is still busy with its goodbye is enough to go round again. With the
            // pause below, that makes at most about 100 rounds in the second allowed.
            isSending |= isThere && !player.isDisconnected && player.link.IsStillSending(RKMESSAGE_DISCONNECT);
        }
        if (!isSending)
            return;
        Clock::Sleep(PAUSE);
    }
}

// -- Statistics -------------------------------------------------------------------------------------------------------

void RKNetwork::WriteProfile() const
{
    const RKNetPlayer* own = GetLocalPlayer();
    if (!own)
        return;
    const std::string rule = "--------------------------------------------\n";
    std::string text = isHost ? "HOST profile\n\n" : "CLIENT profile\n\n";
    const auto add = [&](const RKNetPlayer& player) {
        if (player.samples == 0)
            return;
        // Average per sample with the fraction cut off: 1000 bytes over 3 samples give 333. The
        // check above keeps the divisor from being zero.
        const auto each = [&](double bytes) { return static_cast<int>(bytes / player.samples); };
        text += rule + "Network info for player: " + player.GetName().GetCString() + "\n" + rule;
        text += Format("Sent BPS: %d\t\tSent Plus Header BPS: %d\n", each(player.sent.total),
                       each(player.sent.totalWithHeader));
        text += Format("Received BPS: %d\t\tReceived Plus Header BPS: %d\n", each(player.received.total),
                       each(player.received.totalWithHeader));
        text += Format("Num samples %d\n", player.samples) + rule;
    };
    add(*own);
    for (std::int32_t i = 0; i < players.GetNumPlayers(); ++i)
        if (players.GetPlayerAtIndex(i) != own)
            add(*players.GetPlayerAtIndex(i));
    int number = 0;
    // Takes the first free number, so earlier profiles are kept: with netprofile0.txt and
    // netprofile1.txt present, this one becomes netprofile2.txt.
    while (FileExists(Format("netprofile%d.txt", number)))
        ++number;
    ReplaceFile(Format("netprofile%d.txt", number), text);
}
