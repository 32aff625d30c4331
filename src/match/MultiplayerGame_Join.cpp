// How the host lets players in and sees them out.

#include "match/MultiplayerGame.h"
#include "app/VeldanModule.h"
#include "app/campaign/Mission.h"
#include "app/campaign/VarManagerClass.h"
#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "match/GameMessages.h"
#include "match/NetFile.h"
#include "match/lobby/GameSpy.h"
#include "network/PeerMessage.h"
#include "network/RKNetwork.h"
#include "network/RKPlayerEvent.h"
#include "platform/Clock.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "world/collision/ProximityManager.h"

#include <bitset>

// 0, which is nobody's, for an event of another class or of another network.
static std::int32_t GetPlayerOf(RKEvent* event)
{
    const auto* const playerEvent = Cast<RKPlayerEvent>(event);
    const auto* const network = Cast<RKNetwork>(event->GetDestination());
    // Only an event addressed to another network is turned away. One that is addressed to the game
    // itself, such as ET_RETRY_CONNECTION, has no network as its destination and passes.
    return playerEvent && (!network || network == RKNetwork::GetCurrent()) ? playerEvent->GetPlayerID() : 0;
}

static RKNetPlayer* FindPlayer(std::int32_t netID)
{
    RKNetwork* const network = RKNetwork::GetCurrent();
    return network ? network->GetPlayerList().GetPlayer(netID) : nullptr;
}

static RKNetPlayer* FindConnectedPlayer(std::int32_t netID)
{
    // The list can still hold a player whose connection is gone. FindPlayer returns him, as his
    // name may be needed for the farewell, but he must not be admitted.
    RKNetPlayer* const player = FindPlayer(netID);
    return player && !player->isDisconnected ? player : nullptr;
}

void MultiplayerGame::BeginHosting()
{
    RKNetwork& network = *RKNetwork::GetCurrent();
    for (const char* name : {PeerMessage::OTHER_PLAYERS, RELAY_GROUP}) {
        auto group = std::make_unique<RKNetGroup>();
        group->SetName(name);
        network.AddGroup(group);
    }
    ProximityManager::SetMultiplayerPlayerCollisionsEnabled(ProximityManager::GetPlayerCollisionsEnabled());

    // A host that plays takes the first slot without any check and is announced at once. On a
    // dedicated host the slot stays empty.
    if (localMachine.IsClient()) {
        slots[0].netID = network.GetHostID();
        g_kEventManager.AddEvent(NewPlayerEvent(ET_NEW_PLAYER_IN_GAME, this, network.GetHostID()));
    }
    network.RequireAdmission(GameMessages::GetOpcodesOfJoiningPlayers());
    // The game is not ready for new players yet, so these start on their retries. WelcomePlayer
    // sifts out the host's own ID.
    for (const RKNetPlayer* early : network.GetPlayerList().GetPlayerList()) // they came before the game existed
        WelcomePlayer(early->GetNetID());
}

void MultiplayerGame::SetReadyForNewPlayers(bool on)
{
    // Nobody is admitted right here. Players who wait see the change at their next
    // ET_RETRY_CONNECTION. Switching it off leaves filled slots as they are.
    isReadyForNewPlayers = on;
    GameSpy* const listing = g_kVeldanModule.GetGameSpy();
    if (!listing)
        return;
    if (on)
        listing->InitQueryReporting(GameSpy::IsLanOnly());
    listing->SetGameMode(on ? "openplaying" : "debriefing");
}

// -- Slots ------------------------------------------------------------------------------------------------------------

const PlayerSlot* MultiplayerGame::FindSlot(std::int32_t netID) const
{
    const auto found = std::ranges::find(slots, netID, &PlayerSlot::netID);
    return found != slots.end() && found->IsInUse() ? &*found : nullptr;
}

PlayerSlot* MultiplayerGame::FindSlot(std::int32_t netID)
{
    return const_cast<PlayerSlot*>(std::as_const(*this).FindSlot(netID));
}

std::int32_t MultiplayerGame::GetNumberPlayersInGame() const
{
    return static_cast<std::int32_t>(std::ranges::count_if(slots, &PlayerSlot::IsInUse));
}

bool MultiplayerGame::HasPassedCheck(std::int32_t netID) const
{
    const RKNetwork* const network = RKNetwork::GetCurrent();
    return network && network->IsAdmitted(netID) && FindSlot(netID);
}

bool MultiplayerGame::IsPlayerUsingModem(std::int32_t netID) const
{
    const PlayerSlot* const slot = FindSlot(netID);
    return (slot ? *slot : slots[0]).usesModem;
}

const RKString* MultiplayerGame::GetPlayerName(std::int32_t netID) const
{
    const RKNetPlayer* const record = FindPlayer(netID);
    return record ? &record->GetName() : nullptr;
}

// A new player numbers his objects from the start of his block, so one in which an old ship still burns comes last.
// The first block is the host's, whether he plays or not.
PlayerSlot* MultiplayerGame::FindFreeSlot()
{
    std::bitset<MAX_PLAYERS> isInhabited;
    for (const PhysicsObjectClass* object : GetAllObjects<PhysicsObjectClass>())
        if (const std::int32_t number = PlayerSlot::GetNumberFromID(object->GetObjID());
            number > 0 && number < MAX_PLAYERS)
            isInhabited.set(static_cast<std::size_t>(number));

    // The first pass takes only blocks without objects, the second any free one. Say slot 2 is
    // free but a ship still burns in its block, slot 3 is free and empty, and the rest are in use:
    // the first pass gives 3, and only when 3 is taken too does the second give 2.
    for (const bool takesInhabited : {false, true})
        for (std::size_t number = 1; number < slots.size(); ++number)
            if (!slots[number].IsInUse() && (takesInhabited || !isInhabited[number]))
                return &slots[number];
    return nullptr;
}

// -- Admission --------------------------------------------------------------------------------------------------------

void MultiplayerGame::NewPlayerHandler(RKEvent* event) { WelcomePlayer(GetPlayerOf(event)); }

void MultiplayerGame::WelcomePlayer(std::int32_t netID)
{
    // The comparison shuts out the host and the 0 of GetPlayerOf. try_emplace fails for a player
    // who already waits, so a repeated event does not start a second chain of timers.
    if (netID > RKNetwork::RKNETWORK_HOST_ID && !FindSlot(netID) && retries.try_emplace(netID, 0).second)
        AdmitPlayer(netID);
}

void MultiplayerGame::RetryConnectHandler(RKEvent* event)
{
    // DeletePlayerHandler removes the entry of a player who leaves, so a timer still running for
    // him comes to nothing.
    if (const std::int32_t netID = GetPlayerOf(event); retries.contains(netID))
        AdmitPlayer(netID);
}

void MultiplayerGame::AdmitPlayer(std::int32_t netID)
{
    constexpr float retryDelay = 1; // seconds
    constexpr std::int32_t mostRetries = 45;

    // While the game is not ready, each call counts one try and orders the next. Once it is ready
    // the count is not touched, and when the tries are used up the player falls through to be
    // thrown out as timed out.
    if (!isReadyForNewPlayers && retries[netID]++ <= mostRetries) {
        g_kTimerManager.SendAt(gameClock.gameTime + retryDelay, NewPlayerEvent(ET_RETRY_CONNECTION, this, netID));
        return;
    }
    retries.erase(netID);
    NetFile* const netFile = g_kVeldanModule.GetNetFile();
    if (!netFile || !FindConnectedPlayer(netID))
        return;

    // The count includes a host who plays. With maxPlayers at 4 he and three others fit, while a
    // dedicated host takes four.
    PlayerSlot* const slot = GetNumberPlayersInGame() < maxPlayers ? FindFreeSlot() : nullptr;
    if (!isReadyForNewPlayers) {
        RKNetwork::GetCurrent()->ThrowOut(netID, RKNetwork::TIMED_OUT);
    } else if (!slot) {
        RKNetwork::GetCurrent()->ThrowOut(netID, RKNetwork::TOO_MANY_PLAYERS);
    } else {
        *slot = {.netID = netID, .admissionTime = Clock::Seconds()};
        // The slot is filled first, because ChecksumCompleteHandler finds the player by it.
        netFile->StartChecksums(netID);
    }
}

// Nobody keeps a slot from the others without ever playing. There is time for all files on a bad line, for the question
// about them, and to load the mission. Whoever is ready may wait for the host as long as it takes.
void MultiplayerGame::ThrowOutIdleJoiners()
{
    constexpr double longestJoin = 300; // seconds

    RKNetwork* const network = RKNetwork::GetCurrent();
    if (!network || !network->IsHost())
        return;
    // announcedMission stays 0 until his first world is sent, so the test spares whoever has once
    // been in.
    for (const PlayerSlot& slot : std::span(slots).subspan(1)) // the first one is the host's
        if (slot.IsInUse() && slot.announcedMission == 0 && !slot.isWaitingForWorld &&
            Clock::Seconds() - slot.admissionTime > longestJoin)
            network->ThrowOut(slot.netID, RKNetwork::SERVER_BOOTED_YOU);
}

void MultiplayerGame::SystemChecksumPassedHandler(RKEvent* event)
{
    if (NetFile* const netFile = g_kVeldanModule.GetNetFile())
        netFile->RequestMultiplayerChecksum(GetPlayerOf(event));
}

static RKString MakeNameUnique(const RKNetPlayer& newcomer)
{
    // Leaves room for a number of two digits. The number is put on the original name each time: if
    // Scout and Scout1 are taken, the next try is Scout2, not Scout12.
    constexpr std::size_t longestStem = LONGEST_NAME - 2;
    const RKNetwork& network = *RKNetwork::GetCurrent();
    const RKString& name = newcomer.GetName();
    RKString unique = name;
    for (int number = 1; network.IsNameTaken(unique, newcomer); ++number)
        unique = RKString(name.GetText().substr(0, longestStem)) + RKString(std::to_string(number));
    return unique;
}

void MultiplayerGame::ChecksumCompleteHandler(RKEvent* event)
{
    PlayerSlot* const slot = FindSlot(GetPlayerOf(event));
    RKNetPlayer* const record = slot ? FindConnectedPlayer(slot->netID) : nullptr;
    // A repeated event for a player who is already in must not send him the mission again.
    if (!record || HasPassedCheck(slot->netID))
        return;
    const RKString name = MakeNameUnique(*record);
    const bool isRenamed = name != record->GetName();
    record->SetName(name);
    RKNetwork::GetCurrent()->Admit(slot->netID);

    const char* const mission = g_kVarManager.GetStringVariable("Multiplayer", "Mission");
    // The reader must take the fields in this order. The name follows only if the flag before it
    // is true, and an empty text stands for no mission.
    PeerMessage::SendTo(slot->netID, PeerMessage::Make(GAME_INITIALIZE_MESSAGE, [&](RKFileStream& stream) {
                            stream.WriteFloat(gameClock.gameTime);
                            stream.WriteBool(ProximityManager::ArePlayerCollisionsOn());
                            stream.WriteBool(g_kVeldanModule.IsModemConnection());
                            stream.WriteByte(static_cast<std::uint8_t>(GetNumber(*slot)));
                            PeerMessage::WriteText(stream, mission ? mission : "");
                            stream.WriteBool(isRenamed);
                            if (isRenamed)
                                name.SaveToStream(stream);
                        }));
    PeerMessage::SendTo(slot->netID, PeerMessage::Make(GAME_INITIALIZE_DONE_MESSAGE));
}

// A client is ready again after each mission that it loads. If the host is between two missions, he waits for the next.
void MultiplayerGame::ProcessClientReadyMessage(const RKMessage& message)
{
    PeerMessage::Reader stream(message);
    const bool usesModem = stream.ReadBool();
    PlayerSlot* const slot = FindSlot(message.fromID);
    // Checked after the read and before the slot changes, so a message cut short has no effect.
    if (!slot || stream.GetError())
        return;
    slot->usesModem = usesModem;
    slot->isWaitingForWorld = true;
    // This may serve him at once; if not, the flag stays and OnIdle tries again in each frame.
    SendWorldToWaitingPlayers();
}

// The world comes before the groups, or objects would be missing or double.
void MultiplayerGame::SendWorldToWaitingPlayers()
{
    for (PlayerSlot& slot : slots) {
        // worldLimit is asked last, so waiting for the mission uses up none of it. A player over
        // his limit stays flagged and gets his world later.
        if (!slot.isWaitingForWorld || !IsMissionRunning() || !slot.worldLimit.Take(Clock::Seconds()))
            continue;
        // Cleared before the script runs, so nothing that it sets off sends this world a second
        // time.
        slot.isWaitingForWorld = false;
        const std::int32_t netID = slot.netID;
        const Mission* const mission = Mission::GetCurrent();
        // True only for his first world of a mission. With announcedMission at 0 and a mission ID
        // of 7 it is true, and 7 is stored. If he reports ready again in that mission, 7 meets 7,
        // and he is sent the world without a new announcement.
        const bool isNew = mission && std::exchange(slot.announcedMission, mission->GetObjID()) != mission->GetObjID();
        if (mission && mission->GetScript())
            PyEmbed_CallFunction(mission->GetScript(), "InitNetwork", netID);
        SendWorld(netID);

        // Looked up after the script, which may have ended the match. Players stay in the groups
        // from one mission to the next, hence the test before adding.
        const RKNetwork* const network = RKNetwork::GetCurrent();
        for (const char* name : {PeerMessage::OTHER_PLAYERS, RELAY_GROUP})
            if (RKNetGroup* const group = network ? network->GetGroup(name) : nullptr;
                group && !group->IsPlayerInGroup(netID))
                group->AddPlayerToGroup(netID);
        if (isNew)
            g_kEventManager.AddEvent(NewPlayerEvent(ET_NEW_PLAYER_IN_GAME, this, netID));
    }
}

void MultiplayerGame::NewPlayerInGameHandler(RKEvent* event)
{
    const RKNetwork* const network = RKNetwork::GetCurrent();
    const std::int32_t netID = GetPlayerOf(event);
    if (!network)
        return;
    if (localMachine.IsHost())
        SendEventMessage(NEW_PLAYER_IN_GAME_MESSAGE, event);
    if (const RKString* const name = GetPlayerName(netID); name && netID != network->GetLocalID())
        ShowPlayerNotice("New Player", *name);
}

// -- Leaving ----------------------------------------------------------------------------------------------------------

void MultiplayerGame::DeletePlayerHandler(RKEvent* event)
{
    const std::int32_t netID = GetPlayerOf(event);
    retries.erase(netID);
    PlayerSlot* const slot = FindSlot(netID);
    if (!slot)
        return;
    const std::int32_t number = GetNumber(*slot);
    // The slot is emptied first: from here he counts as gone, and the removal works on its old
    // contents.
    RemoveShipOf(std::exchange(*slot, {}));
    for (PhysicsObjectClass* object : GetAllObjects<PhysicsObjectClass>()) {
        // The number may go to another player, who must not inherit what was noted for this one.
        object->ForgetPeer(number);
        if (PlayerSlot::GetNumberFromID(object->GetObjID()) == number && IsMirrored(*object))
            DeleteObjectFromGame(object); // his scripts had created it, and are gone
    }

    const RKNetwork* const network = RKNetwork::GetCurrent();
    for (const char* name : {PeerMessage::OTHER_PLAYERS, RELAY_GROUP})
        if (RKNetGroup* const group = network ? network->GetGroup(name) : nullptr)
            group->DeletePlayerFromGroup(netID);
}

void MultiplayerGame::RemoveShipOf(const PlayerSlot& slot)
{
    // Held by reference, since the destruction below may delete the ship.
    const ObjRef<ShipClass> ship = GetObjectByID<ShipClass>(slot.shipID);
    if (!ship)
        return;
    if (const RKString* const name = GetPlayerName(slot.netID)) {
        const std::string text = name->GetCString();
        PeerMessage::SendTo(RKNetwork::RKNETWORK_NULL_ID,
                            PeerMessage::Make(DELETE_PLAYER_FROM_GAME_MESSAGE, [&](RKFileStream& stream) {
                                // The length goes first, as the text is written without a
                                // terminator.
                                stream.WriteInt(static_cast<std::int32_t>(text.size()));
                                stream.Write(text.data(), static_cast<std::int32_t>(text.size()));
                            }));
    }
    // Losing its hull lets the ship die instead of vanishing, so it can still burn in his block of
    // IDs when FindFreeSlot looks for a slot.
    ship->DestroySystem(ship->GetHull<ShipSubsystem>());
    if (ship && !ship->IsDeadOrDying()) // it is invincible, as during a warp
        DeleteObjectFromGame(ship);
}
