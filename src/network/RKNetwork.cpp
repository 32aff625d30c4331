/*
 * Runs a session from Connect through the Update of each frame to its end, and looks after the
 * local player, names and groups. The status decides which calls are accepted: a host is connected
 * at once, while a client stays in progress and asks the host to let it in. Update sends before it
 * receives, then turns the game's messages into events, and deals with timeouts and a pending
 * disconnect last.
 */
#include "network/RKNetwork.h"

#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/Ownership.h"
#include "network/RKMessageEvent.h"
#include "network/RKPlayerEvent.h"
#include "platform/Clock.h"

#include <algorithm>

RKNetworkListType RKNetwork::all;
static ObjRef<RKNetwork> networkOfMatch;

RKNetwork* RKNetwork::GetCurrent() { return networkOfMatch; }
void RKNetwork::SetCurrent(RKNetwork* network) { networkOfMatch = network; }

RKNetwork::RKNetwork(std::int32_t id)
    : RKEventHandlerObject(id), lastHeardFromHost(Clock::Seconds()), encryptor(std::make_unique<RKEncrypt>())
{
    // Marked as in use from the start: 0 means everybody, 1 is the host's own, and 92 is never
    // assigned.
    for (const int taken : {RKNETWORK_NULL_ID, RKNETWORK_HOST_ID, RKNETWORK_GAMESPY_PLAYER_ID})
        idsInUse.set(static_cast<std::size_t>(taken));
    all.push_back(this);
}

RKNetwork::~RKNetwork()
{
    // During this destructor, virtual calls reach only the empty transport functions of this
    // class. A derived transport must have called it from its own destructor, while it could still
    // send.
    DisconnectForGood();
    all.erase(std::ranges::find(all, this));
}

// -- The connection ---------------------------------------------------------------------------------------------------

std::int32_t RKNetwork::Connect(const char* host, const RKString* withPassword)
{
    if (status == RKNETWORK_CONNECTED)
        return RKNETWORK_ERROR_ALREADY_CONNECTED;
    if (status == RKNETWORK_CONNECT_IN_PROGRESS)
        return status;
    isHost = !host;
    bootReason = DEFAULT_BOOT;
    // The status is set only further down, so after an error the network still counts as not
    // connected and Connect may be tried again.
    if (const std::int32_t error = OpenConnection(host))
        return error;
    isDisconnectPending = false;
    SetPassword(withPassword ? *withPassword : RKString());
    // Otherwise the time since construction would count as silence of the host: a client made 60
    // seconds before it connects would exceed the default timeout of 45 in its first Update.
    lastHeardFromHost = Clock::Seconds();
    // A client has no ID yet, so GetLocalPlayer gives null until it gets one.
    localID = isHost ? RKNETWORK_HOST_ID : RKNETWORK_INVALID_ID;
    isRequestPending = !isHost;
    status = isHost ? RKNETWORK_CONNECTED : RKNETWORK_CONNECT_IN_PROGRESS;
    if (isHost)
        Post(NewEvent(ET_NETWORK_CONNECT_EVENT, this, this));
    return RKNETWORK_OKAY;
}

void RKNetwork::Update()
{
    if (!IsOpen() || isDisconnecting)
        return;
    const ObjectInUse inUse(this); // it may disconnect at the end
    if (isRequestPending)
        RequestConnection();
    if (status == RKNETWORK_CONNECTED)
        KeepAlive();
    // After this machine has stood still for so long, others have given it up, whatever still waits in its socket.
    const bool isCutOff = !isHost && Clock::Seconds() - lastHeardFromHost > connectionTimeout;
    BuildPackets();
    ReceivePackets();
    ProcessMessages();
    while (std::unique_ptr<RKMessage> message = GetNextMessage()) {
        auto* event = NewEvent<RKMessageEvent>(ET_NETWORK_MESSAGE_EVENT, this, this);
        event->SetMessage(std::move(message));
        Post(event);
    }
    // Comes after the loop above, so that messages which arrived before the end are still posted
    // as events.
    if (isHost) {
        TimeOutPlayers();
    } else if (isDisconnectPending || isCutOff) {
        // A pending disconnect keeps the reason that is already set; only the host's silence
        // counts as a timeout.
        if (!isDisconnectPending)
            bootReason = TIMED_OUT;
        Disconnect();
    }
    for (std::int32_t i = 0; isProfiling && i < GetNumPlayers(); ++i)
        players.GetPlayerAtIndex(i)->UpdateStatistics(Clock::Seconds());
}

void RKNetwork::SetPassword(const RKString& text) { password = RKString(text.GetText().substr(0, LONGEST_PASSWORD)); }

float RKNetwork::GetTimeElapsedSinceLastHostPing() const
{
    return isHost ? 0 : static_cast<float>(Clock::Seconds() - lastHeardFromHost);
}

std::int32_t RKNetwork::SetEncryptor(std::unique_ptr<RKEncrypt> newEncryptor)
{
    // The encryptor is taken by value, so a refused one is deleted on return.
    if (IsOpen())
        return RKNETWORK_ERROR_DO_BEFORE_CONNECTION;
    encryptor = std::move(newEncryptor);
    return RKNETWORK_OKAY;
}

std::int32_t RKNetwork::SetSendTimeout(float seconds)
{
    if (status != RKNETWORK_CONNECTED)
        return RKNETWORK_ERROR_NOT_CONNECTED;
    // Written this way round to refuse NaN as well as negative numbers.
    if (!(seconds >= 0))
        return RKNETWORK_ERROR;
    sendTimeout = seconds;
    return RKNETWORK_OKAY;
}

// -- Players ----------------------------------------------------------------------------------------------------------

std::int32_t RKNetwork::CreateLocalPlayer(const RKString& name)
{
    if (status != RKNETWORK_CONNECTED)
        return RKNETWORK_ERROR_NOT_CONNECTED;
    // When the local player exists already, the call only renames him.
    if (!GetLocalPlayer()) {
        auto player = std::make_unique<RKNetPlayer>();
        // The ID must be set before AddPlayer, which sorts by it.
        player->SetNetID(localID);
        player->source.ip = player->connectAddress = localAddress;
        player->isAdmitted = true;
        players.AddPlayer(std::move(player));
    }
    return SetName(name);
}

std::int32_t RKNetwork::DeleteLocalPlayer()
{
    if (status != RKNETWORK_CONNECTED)
        return RKNETWORK_ERROR_NOT_CONNECTED;
    if (const RKNetPlayer* player = GetLocalPlayer())
        DeletePlayer(*player);
    return RKNETWORK_OKAY;
}

std::int32_t RKNetwork::SetName(const RKString& name)
{
    if (status != RKNETWORK_CONNECTED)
        return RKNETWORK_ERROR_NOT_CONNECTED;
    RKNetPlayer* player = GetLocalPlayer();
    if (!player)
        return RKNETWORK_ERROR;
    player->SetName(name);
    // Sends the name as stored, not as given: it may have been cleaned or shortened, or the old
    // one kept because nothing was left of the new one.
    SendRKMessage(RKNETWORK_HOST_ID, NewNameChange(localID, localAddress, player->GetName()));
    return RKNETWORK_OKAY;
}

const RKString* RKNetwork::GetNameOf(std::int32_t netID) const
{
    // The result points into the player's record, so it must not be kept beyond the record's life.
    const RKNetPlayer* player = status == RKNETWORK_CONNECTED ? players.GetPlayer(netID) : nullptr;
    return player ? &player->GetName() : nullptr;
}

bool RKNetwork::Reaches(const RKNetPlayer& player) const
{
    return isHost || player.GetNetID() == RKNETWORK_HOST_ID || player.GetNetID() == localID;
}

// -- Groups -----------------------------------------------------------------------------------------------------------

bool RKNetwork::AddGroup(std::unique_ptr<RKNetGroup>& group)
{
    if (groups.FindEntry(group->GetKey()))
        return false;
    // From here on the caller's pointer is empty and the list owns the group.
    groups.Insert(std::move(group));
    return true;
}

RKNetGroup* RKNetwork::GetGroup(const char* name) const
{
    // Null is caught first, because a string_view cannot be made from it.
    return name ? groups.FindEntry(std::string_view(name)) : nullptr;
}

void RKNetwork::DeleteGroup(const char* name)
{
    if (name)
        groups.Remove(std::string_view(name));
}

// -- Events -----------------------------------------------------------------------------------------------------------

// They mean nothing in a saved game.
void RKNetwork::Post(RKEvent* event)
{
    event->SetNotSaved(true);
    g_kEventManager.AddEvent(event);
}

void RKNetwork::PostPlayerEvent(std::int32_t type, std::int32_t netID)
{
    auto* event = NewEvent<RKPlayerEvent>(type, this, this);
    // The event carries the ID and no pointer, so it stays valid when the player's record is
    // deleted.
    event->SetPlayerID(netID);
    Post(event);
}
