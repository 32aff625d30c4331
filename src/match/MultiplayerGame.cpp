/*
 * Runs the life of a match on one machine: it binds the event handlers for the machine's role,
 * creates and ends the game, does the work of each frame, and deletes objects here or everywhere.
 * One table of subscriptions feeds both the class's handler list and the constructor, which picks
 * rows by role. Create prepares a host before the script starts; Terminate and QuitHandler both
 * close through EndMatch, which shuts the network down and tells the lobby. Deletions go through
 * DeleteLocally, and DeleteObjectFromGame adds the message to the others.
 */
#include "match/MultiplayerGame.h"

#include "app/VeldanApp.h"
#include "app/VeldanModule.h"
#include "app/campaign/Episode.h"
#include "app/campaign/Mission.h"
#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/actions/RKSequence.h"
#include "framework/events/RKEventManager.h"
#include "framework/texts/RKLocalizationDatabase.h"
#include "match/NetFile.h"
#include "match/lobby/MultiplayerWindow.h"
#include "network/PeerMessage.h"
#include "network/RKNetwork.h"
#include "network/RateLimit.h"
#include "platform/Clock.h"
#include "screens/SubtitleAction.h"
#include "screens/TopWindow.h"
#include "ships/ShipClass.h"
#include "ships/warp/WarpSequence.h"
#include "ships/weapons/Torpedo.h"
#include "world/sets/SetManager.h"

// -- Handlers ---------------------------------------------------------------------------------------------------------

struct MultiplayerGame::Subscription {
    enum Role { ALL, HOST, CLIENTS, NONE } role; // who listens; NONE only names a handler for scripts
    HandlerEntry handler;
};

// Each row pairs a function with a name, and the constructor binds events by that name alone. Rows
// may therefore share a name only if they share the function, as the three for repair events do.
std::span<const MultiplayerGame::Subscription> MultiplayerGame::GetSubscriptions()
{
    using Self = MultiplayerGame;
    using enum Subscription::Role;
    constexpr auto hostEvent = &Self::ForwardHandler<HOST_EVENT_MESSAGE>;
    // clang-format off
    static constexpr Subscription subscriptions[] = {
        {ALL, On<&Self::ReceiveMessageHandler>(ET_NETWORK_MESSAGE_EVENT, "MultiplayerGame :: ReceiveMessageHandler")},

        {HOST, On<&Self::NewPlayerHandler>(ET_NETWORK_NEW_PLAYER, "MultiplayerGame :: NewPlayerHandler")},
        {HOST, On<&Self::SystemChecksumPassedHandler>(ET_SYSTEM_CHECKSUM_COMPLETE,
                                                      "MultiplayerGame::SystemChecksumPassedHandler")},
        {HOST, On<&Self::ChecksumCompleteHandler>(ET_CHECKSUM_COMPLETE, "MultiplayerGame :: ChecksumCompleteHandler")},
        {ALL, On<&Self::NewPlayerInGameHandler>(ET_NEW_PLAYER_IN_GAME, "MultiplayerGame :: NewPlayerInGameHandler")},
        {HOST, On<&Self::DeletePlayerHandler>(ET_NETWORK_DELETE_PLAYER, "MultiplayerGame :: DeletePlayerHandler")},

        {ALL, On<&Self::ObjectCreatedHandler>(ET_OBJECT_CREATED, "MultiplayerGame :: ObjectCreatedHandler")},
        {ALL, On<&Self::ObjectExplodingHandler>(ET_OBJECT_EXPLODING, "MultiplayerGame :: ObjectExplodingHandler")},
        {HOST, On<&Self::EnterSetHandler>(ET_ENTERED_SET, "MultiplayerGame :: EnterSetHandler")},

        {HOST, On<hostEvent>(ET_ADD_TO_REPAIR_LIST, "MultiplayerGame :: HostEventHandler")},
        {HOST, On<hostEvent>(ET_REPAIR_COMPLETED, "MultiplayerGame :: HostEventHandler")},
        {HOST, On<hostEvent>(ET_REPAIR_CANNOT_BE_COMPLETED, "MultiplayerGame :: HostEventHandler")},
        {ALL, On<&Self::ForwardHandler<START_FIRING_MESSAGE>>(
            ET_START_FIRING_NOTIFY, "MultiplayerGame :: StartFiringHandler")},
        {ALL, On<&Self::ForwardHandler<STOP_FIRING_MESSAGE>>(
            ET_STOP_FIRING_NOTIFY, "MultiplayerGame :: StopFiringHandler")},
        {ALL, On<&Self::ForwardHandler<STOP_FIRING_AT_TARGET_MESSAGE>>(
            ET_STOP_FIRING_AT_TARGET_NOTIFY, "MultiplayerGame :: StopFiringAtTargetHandler")},
        {ALL, On<&Self::ForwardHandler<SUBSYSTEM_STATE_CHANGED_MESSAGE>>(
            ET_SUBSYSTEM_STATE_CHANGED_NOTIFY, "MultiplayerGame :: SubsystemStateChangedHandler")},
        {ALL, On<&Self::ForwardHandler<START_CLOAKING_MESSAGE>>(
            ET_START_CLOAKING_NOTIFY, "MultiplayerGame :: StartCloakingHandler")},
        {ALL, On<&Self::ForwardHandler<STOP_CLOAKING_MESSAGE>>(
            ET_STOP_CLOAKING_NOTIFY, "MultiplayerGame :: StopCloakingHandler")},
        {ALL, On<&Self::ForwardHandler<START_WARP_MESSAGE>>(
            ET_START_WARP_NOTIFY, "MultiplayerGame :: StartWarpHandler")},
        {ALL, On<&Self::ForwardHandler<TORPEDO_TYPE_CHANGED_MESSAGE>>(
            ET_NET_TORPEDO_TYPE_CHANGED_NOTIFY, "MultiplayerGame :: TorpedoTypeChangedHandler")},
        {ALL, On<&Self::ForwardOwnHandler<REPAIR_LIST_PRIORITY_MESSAGE>>(
            ET_REPAIR_INCREASE_PRIORITY, "MultiplayerGame :: RepairListPriorityHandler")},
        {ALL, On<&Self::ForwardOwnHandler<SET_PHASER_LEVEL_MESSAGE>>(
            ET_SET_PHASER_LEVEL, "MultiplayerGame :: SetPhaserLevelHandler")},
        {CLIENTS, On<&Self::ForwardOwnHandler<CHANGED_TARGET_MESSAGE>>(
            ET_TARGET_WAS_CHANGED, "MultiplayerGame :: ChangedTargetHandler")},

        {NONE, Unbound<&Self::ForwardHandler<ADD_TO_REPAIR_LIST_MESSAGE>>("MultiplayerGame :: AddToRepairListHandler")},
        {NONE, Unbound<&Self::ForwardHandler<CLIENT_EVENT_MESSAGE>>("MultiplayerGame :: ClientEventHandler")},
        {NONE, Unbound<&Self::Ignore>("MultiplayerGame :: DisconnectHandler")},
        {NONE, Unbound<&Self::Ignore>("MultiplayerGame :: DeleteObjectHandler")},
        {NONE, Unbound<&Self::Ignore>("MultiplayerGame :: ExitedWarpHandler")},
        {NONE, Unbound<&Self::Ignore>("MultiplayerGame::SystemChecksumFailedHandler")},
    };
    // clang-format on
    return subscriptions;
}

ClassHandlers MultiplayerGame::Handlers()
{
    ClassHandlers handlers = {
        On<&MultiplayerGame::KillGameHandler>(ET_KILL_GAME, "MultiplayerGame :: KillGameHandler"),
        On<&MultiplayerGame::RetryConnectHandler>(ET_RETRY_CONNECTION, "MultiplayerGame :: RetryConnectHandler"),
        On<&MultiplayerGame::QuitHandler>(ET_QUIT, "MultiplayerGame :: QuitHandler"),
    };
    // These go in as UNBOUND, so the class only learns which function a name stands for. The
    // constructor binds their event types, because they are broadcast and depend on the machine's
    // role.
    for (const Subscription& subscription : GetSubscriptions())
        handlers.push_back({HandlerEntry::UNBOUND, subscription.handler.function, subscription.handler.name});
    return handlers;
}

// -- Start and end ----------------------------------------------------------------------------------------------------

MultiplayerGame::MultiplayerGame(const char* script, std::int32_t maxPlayers_)
    : Game(script), maxPlayers(std::min(maxPlayers_, MAX_PLAYERS))
{
    // A host that also plays counts as HOST alone. It gets the rows for ALL and HOST but not those
    // for CLIENTS, so its own change of target is not forwarded by ChangedTargetHandler.
    const Subscription::Role role = localMachine.IsHost() ? Subscription::HOST : Subscription::CLIENTS;
    for (const Subscription& subscription : GetSubscriptions())
        if (subscription.role == Subscription::ALL || subscription.role == role)
            g_kEventManager.AddBroadcastHandler(subscription.handler.eventType, this, subscription.handler.name);
}

MultiplayerGame::~MultiplayerGame()
{
    // The groups are deleted by name, so a game that is no longer the current one leaves them
    // alone: they may belong to its successor.
    if (RKNetwork* const network = RKNetwork::GetCurrent(); network && GetCurrent() == this)
        for (const char* group : {PeerMessage::OTHER_PLAYERS, RELAY_GROUP})
            network->DeleteGroup(group);
}

MultiplayerGame* MultiplayerGame::Create(const char* script, std::int32_t maxPlayers)
{
    if (GetCurrentGame())
        return nullptr;
    const bool isHosting = RKNetwork::GetCurrent() && localMachine.IsHost();
    if (isHosting) // before the game exists, which would unload these modules when it ends
        NetFile::CompileScripts();
    localMachine.SetMultiplayer(true);
    g_kVeldanModule.ForceUnpause();
    if (MultiplayerWindow* const lobby = MultiplayerWindow::Find()) {
        lobby->SetGameOver(false);
        if (isHosting)
            lobby->SetHostUsingModem(g_kVeldanModule.IsModemConnection());
    }

    const ObjRef<MultiplayerGame> game = new MultiplayerGame(script, maxPlayers); // its scripts may end it at once
    if (isHosting)
        game->BeginHosting();
    // By now a host has its groups, and players who came early are queued for admission, so the
    // script finds both when it begins.
    game->Start();
    return game;
}

void MultiplayerGame::Terminate(RKEvent* done)
{
    // A second call only has its event sent when the game is gone; the match is not closed twice.
    if (IsTerminating())
        return SendWhenGone(done);
    // The base class may drop the last reference to the game, which EndMatch still needs.
    const ObjectInUse inUse(this);
    Game::Terminate(done);
    EndMatch();
}

void MultiplayerGame::QuitHandler(RKEvent* event)
{
    // The next handler decides whether quitting ends the game. The state is compared before and
    // after, so EndMatch runs only if the ending began during this event.
    const bool wasTerminating = IsTerminating();
    CallNextHandler(event);
    if (IsTerminating() && !wasTerminating)
        EndMatch();
}

void MultiplayerGame::EndMatch()
{
    if (TopWindow* const top = TopWindow::GetTopWindow())
        top->ShowBadConnectionText(false);
    // Copies of objects in regions that this machine has never built belong to no set.
    for (PhysicsObjectClass* object : GetAllObjects<PhysicsObjectClass>())
        if (object->GetNetType() != 0 && !object->GetContainingSet())
            DeleteLocally(*object);
    g_kVeldanModule.TerminateNetwork();
    // Counterpart of the SetGameOver(false) in Create.
    if (MultiplayerWindow* const lobby = MultiplayerWindow::Find())
        lobby->SetGameOver(true);
}

// -- Each frame -------------------------------------------------------------------------------------------------------

void MultiplayerGame::OnIdle()
{
    constexpr float longestSilence = 5; // seconds

    // A script run by Game::OnIdle may end the match, and the steps after it still need this
    // object.
    const ObjectInUse inUse(this);
    Game::OnIdle();
    ThrowOutIdleJoiners();
    // Goes before the state updates, so a player who is let in during this frame has been sent the
    // objects before news of them.
    SendWorldToWaitingPlayers();
    SendStateUpdates();

    // Looked up only now, since the steps above may have closed the network. The warning is worked
    // out anew in each frame, so it vanishes once the host is heard again.
    const RKNetwork* const network = RKNetwork::GetCurrent();
    if (TopWindow* const top = TopWindow::GetTopWindow(); top && network)
        top->ShowBadConnectionText(network->GetConnectStatus() == RKNETWORK_CONNECTED &&
                                   network->GetTimeElapsedSinceLastHostPing() > longestSilence);
    // Set anew each frame, so a time scale chosen elsewhere does not last in a match.
    if (VeldanApp* const app = VeldanApp::GetApp())
        app->SetTimeScale(1);
}

// A mission whose models are still being read has no sets yet.
bool MultiplayerGame::IsMissionRunning() const
{
    // Without an episode or a mission the answer is false too, and SendWorldToWaitingPlayers then
    // keeps its players waiting.
    const Mission* const mission = GetCurrentEpisode() ? GetCurrentEpisode()->GetCurrentMission() : nullptr;
    return mission && mission->AreAssetsLoaded();
}

void MultiplayerGame::ShowPlayerNotice(const char* key, const RKString& name)
{
    constexpr float duration = 5;                 // seconds
    static RateLimit noticeLimit(1, MAX_PLAYERS); // the subtitles are laid out anew for each, and nobody reads so fast

    // All notices share this one limit. After a burst of MAX_PLAYERS they come at about one a
    // second, and one beyond that is dropped, not put off.
    if (!noticeLimit.Take(Clock::Seconds()))
        return;
    RKString text = g_kLocalizationManager.GetString("data/RKL/Multiplayer.rkl", key);
    text.ReplacePlaceholder(name);
    auto* const subtitle = new SubtitleAction(text);
    subtitle->SetDuration(duration);
    auto* const sequence = new RKSequence;
    sequence->AddAction(subtitle);
    sequence->Play();
}

// -- Objects ----------------------------------------------------------------------------------------------------------

ShipClass* MultiplayerGame::GetShipFromPlayerID(std::int32_t netID) const
{
    // A player who has a new ship while his old one burns has two under his net ID. The search
    // stops at a living one; a burning one is only remembered, and returned if no living one turns
    // up. Ships outside the sets are not found, and the result can be null.
    ShipClass* burning = nullptr;
    for (const auto& set : g_kSetManager.GetSets()) {
        for (ShipClass* ship : set->GetClassObjects<ShipClass>()) {
            if (ship->GetNetPlayerID() != netID)
                continue;
            if (!ship->IsDeadOrDying())
                return ship;
            burning = ship;
        }
    }
    return burning;
}

void MultiplayerGame::DeletePlayerShipsAndTorps()
{
    // The game lets go of its player's ship before that ship is deleted below. No message goes
    // out, so the other machines keep their copies.
    SetPlayer(nullptr);
    for (Torpedo* torpedo : GetAllObjects<Torpedo>())
        if (torpedo->GetContainingSet())
            DeleteLocally(*torpedo);
    for (ShipClass* ship : GetAllObjects<ShipClass>())
        if (ship->GetContainingSet() && ship->IsPlayerShip())
            DeleteLocally(*ship);
}

void MultiplayerGame::DeleteObjectFromGame(ObjectClass* object)
{
    if (!object || !localMachine.IsHost() || !RKNetwork::GetCurrent())
        return;
    // Read before the deletion, after which the object may be gone.
    const std::int32_t id = object->GetObjID();
    DeleteLocally(*object);
    PeerMessage::Send(MakeDeletionMessage(id));
}

void MultiplayerGame::EndWarpOf(const ObjectClass& object)
{
    // Aborting one warp may end others in the list, so they are held by reference and each is
    // tested before use.
    const std::vector<WarpSequence*> all = RKObject::GetAllObjects<WarpSequence>();
    for (WarpSequence* warp : std::vector<ObjRef<WarpSequence>>(all.begin(), all.end()))
        if (warp && warp->GetShip() == &object)
            warp->Abort();
}

// Either way the object lives until its ET_DELETE_OBJECT_PUBLIC is handled, which also clears its AI.
void MultiplayerGame::DeleteLocally(ObjectClass& object)
{
    // The steps of a warp know the ship by its ID. Another player's next ship may get that, and would be moved in its
    // place.
    if (PlayerSlot::GetNumberFromID(object.GetObjID()) != localMachine.GetPlayerNumber())
        EndWarpOf(object);
    if (SetClass* const set = object.GetContainingSet())
        return set->DeleteObjectByID(object.GetObjID());
    // Without a set to do it, the object is marked and its deletion event queued here.
    object.SetDeleteMe(true);
    g_kEventManager.AddEvent(NewEvent(ET_DELETE_OBJECT_PUBLIC, nullptr, &object));
}
