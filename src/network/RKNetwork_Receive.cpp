/*
 * Takes datagrams in and hands their messages on. ReceivePackets reads the socket and the loopback
 * queue, and each datagram is matched to a player record, whose link then holds the messages.
 * Those for the network itself are carried out by ProcessMessages, while the game's are fetched
 * one at a time through GetNextMessage. Both choose with FindNext, which only looks, so a message
 * stays in its link until it is taken.
 */
#include "network/RKNetwork.h"

#include "platform/Clock.h"

#include <algorithm>

// Alternates between the socket and the loopback queue, so that neither starves. A flood from outside is cut off at the
// end of the update.
void RKNetwork::ReceivePackets()
{
    constexpr int MOST = 1000;
    Datagram datagram;
    bool isMore = true;
    for (int i = 0; i < MOST && (isMore || !loopBack.empty()); ++i) {
        isMore = isMore && ReceivePacket(datagram);
        // The first byte is the sender's ID and is not encrypted. A datagram with nothing after it
        // has no content for the link.
        if (isMore && datagram.bytes.size() > 1) {
            if (encryptor)
                encryptor->Decrypt(std::span(datagram.bytes).subspan(1));
            Receive(datagram, false);
        }
        if (!loopBack.empty()) {
            const Datagram own = std::move(loopBack.front());
            loopBack.pop_front();
            Receive(own, true);
        }
    }
}

void RKNetwork::Receive(const Datagram& datagram, bool isOwn)
{
    RKNetPlayer* sender = FindSender(datagram, isOwn);
    if (!sender)
        return;
    const double now = Clock::Seconds();
    if (!isOwn) {
        // FindSender may have accepted a player at a new address, and this is where the move takes
        // effect.
        sender->source = datagram.from;
        if (isProfiling) {
            sender->received.Add(datagram.bytes.size(), GetIPPacketHeaderSize());
            if (RKNetPlayer* own = GetLocalPlayer())
                own->received.Add(datagram.bytes.size(), GetIPPacketHeaderSize());
        }
    }
    sender->lastReceiveTime = now;
    if (sender->GetNetID() == RKNETWORK_HOST_ID)
        lastHeardFromHost = now;
    // A departed player still has his ID for a while, so this has to be tested first, or he would
    // pass for a present one.
    const PeerLink::Peer peer = sender->isDisconnected                       ? PeerLink::Peer::DEPARTED
                                : sender->GetNetID() == RKNETWORK_INVALID_ID ? PeerLink::Peer::STRANGER
                                                                             : PeerLink::Peer::PLAYER;
    if (!sender->link.Receive(std::span(datagram.bytes).subspan(1), now, arrivals, peer))
        return;
    sender->lastSendTime = now; // acknowledgements count as keep-alive
    if (sender->GetNetID() == RKNETWORK_HOST_ID)
        lastSentToHost = now;
}

// A datagram counts as a player's only if it comes from his address and port, since others may share his address.
// Clients accept only the host.
RKNetPlayer* RKNetwork::FindSender(const Datagram& datagram, bool isOwn)
{
    if (isOwn)
        return GetLocalPlayer();
    // Read as signed, so that a negative ID survives the single byte: 255 becomes -1.
    const std::int32_t netID = static_cast<std::int8_t>(datagram.bytes[0]);
    if (netID == RKNETWORK_INVALID_ID)
        return isHost ? FindJoining(datagram) : nullptr;
    if (netID == localID || (!isHost && netID != RKNETWORK_HOST_ID))
        return nullptr;
    RKNetPlayer* player = players.GetPlayer(netID);
    return player ? Follow(*player, datagram) : nullptr;
}

// Whether a game message of that player may be delivered now. The host relays much of what clients tell him, so one who
// says too much has to wait, or the others' connections would be busy with him alone.
bool RKNetwork::CanDeliverFrom(RKNetPlayer& player, double now) const
{
    return !areMessagesHeld && player.GetNetID() != RKNETWORK_INVALID_ID &&
           (!isHost || player.GetNetID() == localID || player.receiveLimit.HasRoom(now));
}

// The player whose message is next across all connections.
template <const RKMessage* (PeerLink::*Next)() const> RKNetPlayer* RKNetwork::FindNext(bool isForGame) const
{
    const double now = Clock::Seconds();
    RKNetPlayer* first = nullptr;
    const RKMessage* next = nullptr;
    for (std::int32_t i = 0; i < players.GetNumPlayers(); ++i) {
        RKNetPlayer* player = players.GetPlayerAtIndex(i);
        const RKMessage* message = (player->link.*Next)();
        // A player over his limit is passed over, not dropped: his message stays in the link, and
        // those of others overtake it.
        if (message && isForGame && !CanDeliverFrom(*player, now))
            continue;
        if (message && (!next || PeerLink::ComesBefore(*message, *next))) {
            next = message;
            first = player;
        }
    }
    return first;
}

bool RKNetwork::IsAllowed(const RKNetPlayer& sender, const RKMessage& message) const
{
    // Before admission the first byte decides: if the list holds just 5, a message starting with 5
    // passes, while one starting with 6 or an empty one does not.
    return !isHost || sender.isAdmitted ||
           (!message.GetData().empty() && std::ranges::count(opcodesBeforeAdmission, message.GetData()[0]) > 0);
}

std::unique_ptr<RKMessage> RKNetwork::GetNextMessage()
{
    constexpr double overhead = 40; // bytes

    while (RKNetPlayer* sender = status == RKNETWORK_CONNECTED ? FindNext<&PeerLink::GetNextMessage>(true) : nullptr) {
        std::unique_ptr<RKMessage> message = sender->link.TakeNextMessage();
        // Charged before the check below, so that discarded messages use up the allowance too. A
        // message of 60 bytes costs 100.
        sender->receiveLimit.Take(Clock::Seconds(), overhead + static_cast<double>(message->GetData().size()));
        if (!IsAllowed(*sender, *message))
            continue;
        message->fromID = sender->GetNetID();
        message->fromAddress = static_cast<std::int32_t>(sender->GetNetAddress());
        message->toID = localID;
        return message;
    }
    return nullptr;
}

RKMessage* RKNetwork::GetUrgentMessage() const
{
    const RKNetPlayer* sender = status == RKNETWORK_CONNECTED ? FindNext<&PeerLink::GetNextMessage>(true) : nullptr;
    const RKMessage* message = sender ? sender->link.GetNextMessage() : nullptr;
    // The link keeps the message, so the pointer holds only until that is taken. Only the very
    // next message is considered; an urgent one further back is not found.
    return message && message->isHighPriority && !message->isGuaranteed ? const_cast<RKMessage*>(message) : nullptr;
}

void RKNetwork::ProcessMessages()
{
    // Searches afresh for each message, since handling one may add players. Neither the limits for
    // game messages nor the status matter here, as connecting itself depends on these messages.
    while (RKNetPlayer* sender = FindNext<&PeerLink::GetNextSystemMessage>(false))
        ProcessMessage(*sender, *sender->link.TakeNextSystemMessage());
}

void RKNetwork::ProcessMessage(RKNetPlayer& sender, const RKMessage& message)
{
    SystemContent content;
    if (!ReadContent(message, content))
        return;
    switch (message.GetType()) {
    case RKMESSAGE_NAME_CHANGE: return HandleNameChange(sender, message, content);
    // One type serves as request and reply: a host takes only requests, a client only replies from
    // the host.
    case RKMESSAGE_CONNECT:
        if (isHost && IsConnectRequest(message))
            HandleConnectRequest(sender, content);
        else if (!isHost && sender.GetNetID() == RKNETWORK_HOST_ID)
            HandleConnectReply(content.playerID);
        return;
    case RKMESSAGE_BOOT_PLAYER:
        if (sender.GetNetID() == RKNETWORK_HOST_ID)
            HandleBoot(message, content.playerID);
        return;
    case RKMESSAGE_DISCONNECT: return HandleDisconnect(sender, content);
    default: return;
    }
}
