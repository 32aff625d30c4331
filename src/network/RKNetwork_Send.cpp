/*
 * Messages leave in two stages. The send methods pick the receivers and, through QueueTo, put the
 * message or a copy into each receiver's link. BuildPackets, called later, draws at most one
 * datagram per call from each link, and BuildPacket encrypts it and hands it to the transport or,
 * for the local player, to `loopBack`. KeepAlive reads the send times that QueueTo writes, so real
 * traffic postpones the empty messages.
 */
#include "network/RKNetwork.h"

#include "platform/Clock.h"

constexpr double KEEPS_RECORD = 15; // seconds after a player has gone

// Takes the message over and returns the link's error code, zero for success. The send times are
// set even if the link refuses the message.
std::int32_t RKNetwork::QueueTo(RKNetPlayer& player, std::unique_ptr<RKMessage> message)
{
    const double now = Clock::Seconds();
    player.lastSendTime = now;
    // A client's KeepAlive looks at this copy, so it needs no record of the host, who may not have
    // one yet.
    if (player.GetNetID() == RKNETWORK_HOST_ID)
        lastSentToHost = now;
    message->toID = player.GetNetID();
    message->fromID = localID;
    return player.link.Queue(std::move(message), maxPacketSize);
}

std::int32_t RKNetwork::SendRKMessage(std::int32_t netID, std::unique_ptr<RKMessage> message, std::uint32_t address)
{
    if (!IsOpen())
        return RKNETWORK_ERROR_NOT_CONNECTED;
    if (netID == RKNETWORK_NULL_ID)
        return SendToAll(*message, [](const RKNetPlayer&) { return true; });
    RKNetPlayer* player =
        netID == RKNETWORK_INVALID_ID ? players.GetPlayerFromAddress(address) : players.GetPlayer(netID);
    // The link belongs to a player's record, so the first message to the host has to create one
    // from the address that OpenConnection stored.
    if (!player && netID == RKNETWORK_HOST_ID) {
        auto host = std::make_unique<RKNetPlayer>();
        host->SetNetID(RKNETWORK_HOST_ID);
        host->source = hostAddress;
        host->connectAddress = hostAddress.ip;
        player = &players.AddPlayer(std::move(host));
    }
    if (!player || !Reaches(*player))
        return RKNETWORK_ERROR_INVALID_ADDRESS;
    return QueueTo(*player, std::move(message));
}

// A full queue affects only that player: the others still get the message.
template <class Choice> std::int32_t RKNetwork::SendToAll(const RKMessage& message, Choice isChosen)
{
    std::int32_t answer = RKNETWORK_OKAY;
    for (std::int32_t i = 0; i < GetNumPlayers(); ++i) {
        RKNetPlayer& player = *players.GetPlayerAtIndex(i);
        if (player.isDisconnected || player.GetNetID() == RKNETWORK_INVALID_ID || !Reaches(player) || !isChosen(player))
            continue;
        // Each player needs a copy, because QueueTo writes the receiver into it and gives it to
        // the link.
        if (const std::int32_t error = QueueTo(player, message.Copy()))
            answer = error;
    }
    return answer;
}

std::int32_t RKNetwork::SendRKMessageToGroup(const char* name, std::unique_ptr<RKMessage> message, std::int32_t except)
{
    if (!IsOpen())
        return RKNETWORK_ERROR_NOT_CONNECTED;
    RKNetGroup* group = GetGroup(name);
    if (!group)
        return RKNETWORK_ERROR_GROUP_NOT_FOUND;
    group->Validate(players);
    return SendToAll(*message, [&](const RKNetPlayer& player) {
        return player.GetNetID() != except && group->IsPlayerInGroup(player.GetNetID());
    });
}

void RKNetwork::SendToAllClients(const RKMessage& message)
{
    SendToAll(message, [](const RKNetPlayer& player) { return player.GetNetID() != RKNETWORK_HOST_ID; });
}

void RKNetwork::KeepAlive()
{
    const double now = Clock::Seconds();
    if (!isHost) {
        if (now - lastSentToHost > KEEP_ALIVE)
            SendRKMessage(RKNETWORK_HOST_ID, std::make_unique<RKDoNothingMessage>());
        if (now - lastAddressCheck > 1) {
            lastAddressCheck = now;
            if (HasMoved())
                lastMove = now;
            // Now and then in any case: if two players behind one router swap ports, each hears what is meant for the
            // other.
            if (now - lastMove < SILENCE || now - lastHeardFromHost > SILENCE || now - lastRenewal > KEEP_ALIVE)
                RenewAddress();
        }
        return;
    }
    for (std::int32_t i = 0; i < GetNumPlayers(); ++i) {
        RKNetPlayer& player = *players.GetPlayerAtIndex(i);
        if (player.GetNetID() != localID && !player.isDisconnected && now - player.lastSendTime > KEEP_ALIVE)
            QueueTo(player, std::make_unique<RKDoNothingMessage>());
    }
}

// -- Datagrams --------------------------------------------------------------------------------------------------------

void RKNetwork::BuildPackets()
{
    const double now = Clock::Seconds();
    const std::int32_t count = GetNumPlayers();
    // While the socket takes nothing, messages stay in their links, and the records of gone
    // players stay too.
    if (!CanSend())
        return;
    // Each call starts one player further on: with three players and firstServed 1 the order is 1,
    // 2, 0, and the next call starts at 2. The remainder also keeps the index in range after
    // players were deleted.
    for (std::int32_t i = 0; i < count; ++i)
        BuildPacket(*players.GetPlayerAtIndex((firstServed + i) % count), now, localID);
    firstServed = count ? (firstServed + 1) % count : 0;

    // Backwards, so that a deletion does not shift players still to be visited. One who left at
    // 100 s is deleted after 115 s.
    for (std::int32_t i = GetNumPlayers(); i-- > 0;) {
        const RKNetPlayer& player = *players.GetPlayerAtIndex(i);
        if (player.isDisconnected && now - player.disconnectTime > KEEPS_RECORD)
            DeletePlayer(player);
    }
}

// The sender's ID, then the link's messages.
void RKNetwork::BuildPacket(RKNetPlayer& player, double now, std::int32_t senderID)
{
    std::uint8_t bytes[1024];
    // maxPacketSize must not exceed the 1024 bytes of the buffer. The UDP transport sets 512,
    // which leaves 511 for the link.
    const std::span<std::uint8_t> room(bytes, static_cast<std::size_t>(maxPacketSize));
    bytes[0] = static_cast<std::uint8_t>(senderID);
    player.link.SetSendTimeout(sendTimeout);
    std::size_t size = player.link.Build(room.subspan(1), now, player.isDisconnected);
    if (size == 0)
        return;
    ++size;
    if (player.GetNetID() == localID) {
        loopBack.push_back({player.source, {bytes, bytes + size}});
        return;
    }
    if (isProfiling) {
        player.sent.Add(size, GetIPPacketHeaderSize());
        if (RKNetPlayer* own = GetLocalPlayer())
            own->sent.Add(size, GetIPPacketHeaderSize());
    }
    // The ID byte stays plain, so the receiver can tell the sender before decrypting.
    if (encryptor)
        encryptor->Encrypt(room.subspan(1, size - 1));
    SendPacket(player.source, room.first(size));
}
