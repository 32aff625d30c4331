#include "network/RKNetwork.h"

#include "framework/EventTypes.h"
#include "platform/Clock.h"

#include <algorithm>
#include <random>

// -- IDs --------------------------------------------------------------------------------------------------------------

// Continues from the last ID assigned, because others may still associate a recently freed one with its former owner.
std::int32_t RKNetwork::GetNextFreeID()
{
    constexpr std::int32_t FIRST = 2;
    for (std::int32_t tries = FIRST; tries <= RKNETWORK_LAST_ID; ++tries) {
        const std::int32_t id = nextID;
        nextID = id < RKNETWORK_LAST_ID ? id + 1 : FIRST;
        if (idsInUse.test(static_cast<std::size_t>(id)))
            continue;
        idsInUse.set(static_cast<std::size_t>(id));
        return id;
    }
    return RKNETWORK_INVALID_ID;
}

void RKNetwork::ReleaseID(std::int32_t id)
{
    if (id > RKNETWORK_HOST_ID && id <= RKNETWORK_LAST_ID && id != RKNETWORK_GAMESPY_PLAYER_ID)
        idsInUse.reset(static_cast<std::size_t>(id));
}

// -- The client -------------------------------------------------------------------------------------------------------

// The connect ID proves who somebody is, so it must not be guessed: the game's own random numbers would not do. Its
// upper bits are those of the program, by which a host knows it again after a restart.
constexpr int RANDOM_BITS = 19;
static bool IsSameProgram(std::int32_t connectID, std::int32_t other)
{
    return (connectID ^ other) >> RANDOM_BITS == 0;
}

void RKNetwork::RequestConnection()
{
    isRequestPending = false;
    std::random_device random;
    connectID = std::uniform_int_distribution<std::int32_t>(1, (1 << RANDOM_BITS) - 1)(random) |
                static_cast<std::int32_t>(programID << RANDOM_BITS & INT32_MAX);
    SendRKMessage(RKNETWORK_HOST_ID, NewConnectRequest(localAddress, connectID, password));
}

// This machine may have got another address, by a cable or a tunnel, or after a silence a home router may give its
// datagrams another port. The host does not hear it from there. The connect ID proves that it is the same player. The
// request is not guaranteed, so that it never begins a new connection.
void RKNetwork::RenewAddress()
{
    RKNetPlayer host;
    host.source = hostAddress;
    std::unique_ptr<RKMessage> request = NewConnectRequest(localAddress, connectID, password);
    request->isGuaranteed = false;
    host.link.Queue(std::move(request), maxPacketSize);
    lastRenewal = Clock::Seconds();
    BuildPacket(host, lastRenewal, RKNETWORK_INVALID_ID);
}

void RKNetwork::HandleConnectReply(std::int32_t netID)
{
    if (status != RKNETWORK_CONNECT_IN_PROGRESS || netID <= RKNETWORK_HOST_ID)
        return;
    status = RKNETWORK_CONNECTED;
    localID = netID;
    Post(NewEvent(ET_NETWORK_CONNECT_EVENT, this, this));
}

// -- The host ---------------------------------------------------------------------------------------------------------

void RKNetwork::RequireAdmission(std::vector<std::uint8_t> allowedOpcodes)
{
    opcodesBeforeAdmission = std::move(allowedOpcodes);
    for (RKNetPlayer* player : players.GetPlayerList())
        player->isAdmitted = player->GetNetID() == localID;
}

bool RKNetwork::IsAdmitted(std::int32_t netID) const
{
    const RKNetPlayer* const player = players.GetPlayer(netID);
    return player && player->isAdmitted;
}

void RKNetwork::Admit(std::int32_t netID)
{
    if (RKNetPlayer* const player = players.GetPlayer(netID))
        player->isAdmitted = true;
}

bool RKNetwork::IsNameTaken(const RKString& name, const RKNetPlayer& except) const
{
    return std::ranges::any_of(players.GetPlayerList(), [&](const RKNetPlayer* player) {
        return player != &except && player->isAdmitted && !player->isDisconnected &&
               player->GetName().Compare(name, true) == 0;
    });
}

// The player who shows his connect ID, from wherever he does. Nobody has the time to guess it. Guesses from elsewhere
// do not keep a player from coming back at his own address. Who has no number yet cannot move, or else one machine
// could gather more than its share of the places by requests from made-up addresses.
RKNetPlayer* RKNetwork::FindByConnectID(const SocketAddress& from, std::int32_t shownID)
{
    const double now = Clock::Seconds();
    const std::vector<RKNetPlayer*> records = players.GetPlayerList();
    const auto isNeighbour = [&](const RKNetPlayer* player) { return player->GetNetAddress() == from.ip; };
    for (RKNetPlayer* player : records)
        if (player->connectID == shownID && !player->isDisconnected && player->GetNetID() != RKNETWORK_INVALID_ID &&
            (isNeighbour(player) ? player->unknownIDs : unknownIDs).HasRoom(now))
            return player;
    unknownIDs.Take(now);
    for (RKNetPlayer* player : records)
        if (isNeighbour(player))
            player->unknownIDs.Take(now);
    return nullptr;
}

// A player shows that he has another address; see `RenewAddress`.
RKNetPlayer* RKNetwork::FindMoved(const Datagram& datagram, const SystemContent& request)
{
    const double now = Clock::Seconds();
    RKNetPlayer* const player = FindByConnectID(datagram.from, request.connectID);
    if (!player || player->source == datagram.from)
        return player;
    std::unique_ptr<RKNetPlayer>& newcomer = player->elsewhere;
    if (!newcomer || newcomer->source != datagram.from || now - newcomer->lastReceiveTime > SILENCE) {
        newcomer = std::make_unique<RKNetPlayer>();
        newcomer->source = datagram.from;
        newcomer->connectAddress = request.address;
        newcomer->link.Challenge(std::random_device()(), player->link);
    }
    return Follow(*player, datagram);
}

// Null for a datagram from elsewhere, until the new address has answered. Or else a player could have the host send
// everything to somebody who has never asked for it.
RKNetPlayer* RKNetwork::Follow(RKNetPlayer& player, const Datagram& datagram)
{
    if (player.source == datagram.from)
        return &player;
    if (!player.elsewhere || player.elsewhere->source != datagram.from)
        return nullptr;
    RKNetPlayer& newcomer = *player.elsewhere;
    newcomer.link.Receive(std::span(datagram.bytes).subspan(1), Clock::Seconds(), arrivals, PeerLink::Peer::DEPARTED);
    if (newcomer.link.IsChallenged()) {
        BuildPacket(newcomer, Clock::Seconds(), localID);
        return nullptr;
    }
    player.connectAddress = newcomer.connectAddress;
    player.elsewhere = nullptr;
    return &player;
}

// A sender without an ID may only ask for one or disconnect, after any acknowledgements. Address and port identify it.
//
// Anybody can forge a request with a player's address and port. So a new one takes the place of the old connection only
// when that has gone silent, as after a restart of the player's program. Until then it is ignored, and the program asks
// again.
//
// A restarted program has another port, but it is the same program, and has the same address at home.
RKNetPlayer* RKNetwork::FindJoining(const Datagram& datagram)
{
    const std::unique_ptr<RKMessage> message = PeerLink::GetFirstContent(std::span(datagram.bytes).subspan(1));
    SystemContent request;
    const bool isRequest = message && message->GetType() == RKMESSAGE_CONNECT && IsConnectRequest(*message) &&
                           ReadContent(*message, request) && request.connectID != 0;
    if (isRequest && !message->isGuaranteed)
        return FindMoved(datagram, request);

    RKNetPlayer* known = nullptr;
    std::vector<RKNetPlayer*> former;
    std::int32_t waiting = 0;
    bool isStillThere = false;
    for (RKNetPlayer* player : players.GetPlayerList()) {
        if (player->GetNetID() == localID || player->GetNetAddress() != datagram.from.ip)
            continue;
        const bool hasSamePort = player->source.Port() == datagram.from.Port();
        const bool isSame = hasSamePort || (player->connectAddress == request.address &&
                                            IsSameProgram(player->connectID, request.connectID));
        const bool isNumbered = player->GetNetID() != RKNETWORK_INVALID_ID;
        // Who does not know his number yet cannot say goodbye when he gives up. It is the first thing that he is told.
        const bool hasGone = player->isDisconnected || Clock::Seconds() - player->lastReceiveTime > SILENCE ||
                             !isNumbered || player->link.IsStillSendingFirst();
        if (hasSamePort && (isRequest ? player->connectID == request.connectID : !isNumbered))
            known = player;
        else if (isSame && hasGone)
            former.push_back(player);
        else if (isSame)
            isStillThere = true;
        else
            waiting += !player->isAdmitted;
    }
    if (known || !isRequest)
        return !message || isRequest || message->GetType() == RKMESSAGE_DISCONNECT ? known : nullptr;
    if (isStillThere || message->sequenceNumber != 0 || waiting >= MAX_WAITING_PER_ADDRESS)
        return nullptr;

    for (RKNetPlayer* player : former)
        ReplacePlayer(*player);
    MakeRoomForStranger();
    auto player = std::make_unique<RKNetPlayer>();
    player->source = datagram.from;
    player->connectAddress = request.address;
    player->connectID = request.connectID;
    // Or else datagrams from made-up addresses could take all places.
    player->link.Challenge(std::random_device()(), player->link);
    return &players.AddPlayer(std::move(player));
}

// Nobody shall keep a ghost of him.
void RKNetwork::ReplacePlayer(RKNetPlayer& player)
{
    const std::int32_t netID = player.GetNetID();
    const bool wasPlayer = netID != RKNETWORK_INVALID_ID && !player.isDisconnected;
    if (wasPlayer)
        MarkPlayerDisconnected(player);
    DeletePlayer(player);
    if (wasPlayer)
        SendRKMessage(RKNETWORK_NULL_ID, NewBoot(netID, TIMED_OUT));
}

void RKNetwork::MakeRoomForStranger()
{
    std::vector<RKNetPlayer*> strangers = players.GetPlayerList();
    std::erase_if(strangers, [](const RKNetPlayer* player) { return player->GetNetID() != RKNETWORK_INVALID_ID; });
    if (std::ssize(strangers) >= MAX_STRANGERS)
        DeletePlayer(*std::ranges::min(strangers, {}, &RKNetPlayer::lastReceiveTime));
}

void RKNetwork::HandleConnectRequest(RKNetPlayer& sender, const SystemContent& content)
{
    if (sender.GetNetID() != RKNETWORK_INVALID_ID)
        return;
    const auto refuse = [&](BootReason reason) { QueueTo(sender, NewBoot(RKNETWORK_INVALID_ID, reason)); };
    if (IsAddressBanned(sender.GetNetAddress()) || IsAddressBanned(content.address))
        return refuse(YOU_ARE_BANNED);
    if (password.GetLength() > 0 && password.Compare(RKString(content.text), true) != 0)
        return refuse(INCORRECT_PASSWORD);
    const std::int32_t netID = GetNextFreeID();
    if (netID == RKNETWORK_INVALID_ID)
        return refuse(TOO_MANY_PLAYERS);

    sender.isAdmitted = opcodesBeforeAdmission.empty();
    players.ChangePlayerNetID(sender, netID);
    QueueTo(sender, NewConnectReply(netID));
    for (std::int32_t i = 0; i < GetNumPlayers(); ++i) {
        const RKNetPlayer& other = *players.GetPlayerAtIndex(i);
        if (&other != &sender && other.GetNetID() != RKNETWORK_INVALID_ID && !other.isDisconnected)
            QueueTo(sender, NewNameChange(other.GetNetID(), other.GetNetAddress(), other.GetName()));
    }
    PostPlayerEvent(ET_NETWORK_NEW_PLAYER, netID);
}

// -- Both -------------------------------------------------------------------------------------------------------------

// Where players must be admitted, none can pass himself off as another later on.
bool RKNetwork::MayBeCalled(RKNetPlayer& player, const RKString& name) const
{
    const bool isKnown = player.isAdmitted && !opcodesBeforeAdmission.empty();
    return name.GetLength() > 0 && !(isKnown && IsNameTaken(name, player)) && player.renameLimit.Take(Clock::Seconds());
}

void RKNetwork::HandleNameChange(const RKNetPlayer& sender, const RKMessage& message, const SystemContent& content)
{
    const std::int32_t netID = content.playerID;
    const bool isFromHost = sender.GetNetID() == RKNETWORK_HOST_ID;
    if (netID < RKNETWORK_HOST_ID || (!isFromHost && netID != sender.GetNetID()))
        return;
    RKNetPlayer* player = players.GetPlayer(netID);
    if (!player) {
        if (isHost) // it has gone
            return;
        auto newPlayer = std::make_unique<RKNetPlayer>();
        newPlayer->SetNetID(netID);
        newPlayer->source.ip = newPlayer->connectAddress = content.address;
        player = &players.AddPlayer(std::move(newPlayer));
    }
    if (isHost && !isFromHost && !MayBeCalled(*player, ToPlayerName(RKString(content.text))))
        return;
    player->SetName(RKString(content.text));
    if (isHost)
        SendToAllClients(message);
    PostPlayerEvent(ET_NETWORK_NAME_CHANGE_EVENT, netID);
}
