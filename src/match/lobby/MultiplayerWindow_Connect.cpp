/*
 * Takes the lobby from the start event to a running match and back out again. StartGameHandler
 * ends a running game or reads the options and opens the network, at once for a numeric address or
 * from Update when a name has been looked up. The connect handler then creates the local player,
 * and the host's messages bring the welcome and the signal to begin, after which CreateGame makes
 * the game. isConnected guards this path: it is set on connecting, and messages are ignored
 * without it. Failures show a status text, and EndConnection closes the network.
 */
#include "match/lobby/MultiplayerWindow.h"

#include "app/VeldanModule.h"
#include "framework/LocalMachine.h"
#include "framework/events/TypedEvents.h"
#include "framework/texts/RKConfigMapping.h"
#include "match/GameMessages.h"
#include "match/MultiplayerGame.h"
#include "match/NetFile.h"
#include "match/lobby/MatchSettings.h"
#include "network/PeerMessage.h"
#include "network/RKNetwork.h"
#include "network/RKPlayerEvent.h"
#include "network/RKWinsockNetwork.h"
#include "screens/TopWindow.h"
#include "script/PyEmbed.h"
#include "widgets/HXButton.h"
#include "world/collision/ProximityManager.h"

#include <cmath>

namespace lobby_connection {

static RKString ReadOption(const char* key)
{
    constexpr const char* section = "Multiplayer Options";
    // The wide form of an option goes first, and the plain string serves when there is none.
    const RKString* wide = g_kConfigMapping.GetRKStringValue(section, key);
    return wide ? *wide : RKString(g_kConfigMapping.GetStringValue(section, key));
}

// The console's chat has a network of its own, whose events are broadcast too. And a script may open the game's network
// for something else than a match.
static bool IsFromMatch(const RKEvent& event)
{
    const RKNetwork* const network = RKNetwork::GetCurrent();
    return localMachine.IsMultiplayer() && network && event.GetSource() == network;
}

static void TakePlayerNumber(std::int32_t number)
{
    // The first unused client ID follows from the player number, so the two are always set
    // together.
    localMachine.SetPlayerNumber(number);
    localMachine.SetUnusedClientID(PlayerSlot::GetFirstID(number));
}

static void ReadCollisionSetting(const RKMessage& message)
{
    PeerMessage::Reader stream(message);
    const bool on = stream.ReadBool();
    // The flag is used only after the stream has been checked, so a message cut short changes
    // nothing.
    if (stream.GetError())
        return;
    ProximityManager::StoreMultiplayerPlayerCollisions(on);
    // The button in the main menu follows the host's setting, if that menu exists.
    if (auto* button = PyEmbed_GetModuleValue<HXButton*>("MainMenu.mainmenu", "g_pCollisionButton").value_or(nullptr))
        button->SetChosen(on);
}

// Null when the status is to stay: the script check has put its own reason there.
static const char* GetReasonKey(std::int32_t bootReason)
{
    switch (bootReason) {
    case RKNetwork::TIMED_OUT: return "Timed Out";
    case RKNetwork::INCORRECT_PASSWORD: return "Incorrect Password";
    case RKNetwork::TOO_MANY_PLAYERS: return "Too Many Players";
    case RKNetwork::SERVER_BOOTED_YOU: return "Server Booted You";
    case RKNetwork::YOU_ARE_BANNED: return "You Are Banned";
    case NetFile::CHECK_FAILED: return nullptr;
    default: return "Disconnected";
    }
}

} // namespace lobby_connection

// -- Starting ---------------------------------------------------------------------------------------------------------

// A game that runs ends first and then sends the event once more.
void MultiplayerWindow::StartGameHandler(RKEvent* event)
{
    if (Game* running = Game::GetCurrentGame()) {
        // This has to come before Terminate, which clears the selection on its way.
        nextServer = selectedServer;
        running->Terminate(event);
    } else {
        ShowStatusAlone();
        ShowStatus("Connecting");
        Connect();
    }
    CallNextHandler(event);
}

void MultiplayerWindow::ShowStatusAlone()
{
    HideAllChildren();
    TopWindow* top = TopWindow::GetTopWindow();
    if (top)
        top->MoveToFront(this, false);
    if (RKUIObject* status = GetPane(STATUS_WINDOW))
        status->SetVisible();
    // The menu has to close before the SetVisible below: while it is open, that call would only
    // put this window on the menu's list.
    if (top && top->IsWindowVisible(MWT_OPTIONS))
        top->ToggleOptionsMenu();
    SetVisible();
}

void MultiplayerWindow::Connect()
{
    using lobby_connection::ReadOption;
    const bool isHost = localMachine.IsHost();
    // The server kept over the end of the last game goes first, since by then the selection is
    // gone.
    const NiPointer<ServerRecord> server = nextServer ? std::move(nextServer) : selectedServer;
    std::string address;
    std::int32_t port = RKWinsockNetwork::WINSOCK_PORT;
    if (isHost) {
        // A host's address stays empty, which the test for a numeric address below lets through.
        gameName = ReadOption("Game Name");
    } else if (isDirectJoin) {
        address = ReadOption("Direct Join Address").GetCString();
        std::erase(address, ' '); // it may have been pasted with some around it
    } else if (server) {
        address = server->GetAddressString();
        port = server->GetPort();
    }
    // A host that does not play has a fixed name, whatever the options say.
    playerName = isHost && !localMachine.IsClient() ? "Dedicated Server0123" : ReadOption("Player Name");
    password = ReadOption("Password");
    // ConnectHandler ignores the event while this is true, so a new attempt must begin with false.
    isConnected = false;
    if (!isHost && address.empty())
        return ShowStatus("Invalid Address");

    // Text made of digits and dots alone, or none at all, needs no lookup, and the network opens
    // at once. Anything else is taken for a name and waits for Update.
    if (address.find_first_not_of("0123456789.") == address.npos)
        return OpenNetwork(address, port);
    lookup = HostLookup(address);
}

// Only the address of a direct join can be a name.
void MultiplayerWindow::Update(float)
{
    // No value means that there is nothing to act on yet. An empty list means that the name led to
    // no address; otherwise the first address is used, with the default port, as a direct join
    // names none.
    const auto addresses = lookup.Take();
    if (addresses && addresses->empty())
        ShowStatus("Invalid Address");
    else if (addresses)
        OpenNetwork(DottedAddress(addresses->front()), RKWinsockNetwork::WINSOCK_PORT);
}

void MultiplayerWindow::OpenNetwork(const std::string& address, std::int32_t port)
{
    const std::int32_t result = g_kVeldanModule.InitializeNetwork(address.c_str(), &password, port);
    // Success is judged by whether a network exists now. The result serves only to pick the text:
    // a bad address is named first, then a host is told of the port, and a client gets the general
    // message.
    if (RKNetwork::GetCurrent())
        return;
    ShowStatus(result == RKNETWORK_ERROR_INVALID_ADDRESS ? "Invalid Address"
               : localMachine.IsHost()                   ? "Port In Use"
                                                         : "Disconnected");
}

// The host sends itself the message that it sends each client, so both create their games the same way.
void MultiplayerWindow::ConnectHandler(RKEvent* event)
{
    // A repeated connect event must not create the local player a second time.
    if (isConnected || !lobby_connection::IsFromMatch(*event))
        return;
    isConnected = true;
    // The option may be empty, but a player needs a name.
    if (playerName.GetLength() == 0)
        playerName = "Player";
    RKNetwork& network = *RKNetwork::GetCurrent();
    network.CreateLocalPlayer(playerName);
    // A client has no more to do here: its number and the signal to begin come in the host's
    // messages.
    if (!localMachine.IsHost())
        return;
    PeerMessage::SendTo(network.GetHostID(), PeerMessage::Make(GAME_INITIALIZE_DONE_MESSAGE));
    // The host is always player 0 and gets no welcome, so it takes its number here.
    lobby_connection::TakePlayerNumber(0);
}

// -- The host's messages ----------------------------------------------------------------------------------------------

void MultiplayerWindow::ReceiveMessageHandler(RKEvent* event)
{
    const RKMessage* message = isConnected ? GameMessages::Accept(event) : nullptr;
    if (!message)
        return;
    const std::uint8_t opcode = message->GetData().front();
    // The first two messages count only while no game exists, so a late or repeated one cannot
    // disturb a running match. The collision setting is taken at any time.
    const bool isJoining = !Game::GetCurrentGame();
    if (opcode == GAME_INITIALIZE_MESSAGE && isJoining)
        ReadWelcome(*message);
    else if (opcode == GAME_INITIALIZE_DONE_MESSAGE && isJoining)
        g_kVeldanModule.GetNetFile()->BeginMatch(CreateGame);
    else if (opcode == COLLISION_ENABLED_MESSAGE)
        lobby_connection::ReadCollisionSetting(*message);
}

// A welcome that makes no sense ends the attempt: the game that follows it would have no player number or mission.
void MultiplayerWindow::ReadWelcome(const RKMessage& message)
{
    // The fields must be read in the order in which the host writes them. All are read and checked
    // before any is used, so a refused welcome leaves no half-applied settings. The new name
    // follows only if the flag before it is set.
    PeerMessage::Reader stream(message);
    const float gameTime = stream.ReadFloat();
    const bool collisionsOn = stream.ReadBool();
    const bool usesModem = stream.ReadBool();
    const std::int32_t playerNumber = stream.ReadChar();
    const std::string mission = stream.ReadText();
    RKString newName;
    const bool isRenamed = stream.ReadBool() && newName.LoadFromStream(stream);
    // Valid numbers run from 0 to MAX_PLAYERS - 1, and isfinite turns away a time that is infinite
    // or not a number. An empty mission is allowed, and leaves the stored one as it is.
    if (stream.GetError() || !std::isfinite(gameTime) || playerNumber < 0 ||
        playerNumber >= MultiplayerGame::MAX_PLAYERS || !(mission.empty() || GameMessages::IsMissionName(mission)))
        return EndConnection(RKNetwork::DEFAULT_BOOT);

    g_kVeldanModule.SetGameTime(gameTime);
    ProximityManager::StoreMultiplayerPlayerCollisions(collisionsOn);
    isHostUsingModem = usesModem;
    // The number has to be in place before the game is created, which happens on a later message.
    lobby_connection::TakePlayerNumber(playerNumber);
    if (!mission.empty())
        MatchSettings::SetMission(mission);
    ShowStatus("Synchronizing Game Data");
    if (isRenamed)
        RKNetwork::GetCurrent()->SetName(newName);
}

void MultiplayerWindow::CreateGame()
{
    PyEmbed_CallFunction("AI.Setup", "GameInit");
    const ObjRef<MultiplayerGame> game = MultiplayerGame::Create("Multiplayer.MultiplayerGame");
    // The limit is the host's to set, so a client leaves its game's maximum alone. Without a value
    // from the scripts the limit is MAX_PLAYERS.
    if (localMachine.IsHost())
        if (const std::int32_t limit = MatchSettings::GetPlayerLimit(); game)
            game->SetMaxPlayers(limit);
    ShowStatus("Connection Completed");
}

// -- Leaving ----------------------------------------------------------------------------------------------------------

// In the middle of a match the mission tells the player, and ends the game when he has read it.
void MultiplayerWindow::DisconnectHandler(RKEvent* event)
{
    if (!lobby_connection::IsFromMatch(*event))
        return;
    // The flag is cleared before the dialog runs, so further messages are ignored while the player
    // reads it. The network stays open in this case. A second disconnect event finds the flag down
    // and goes to EndConnection instead.
    if (std::exchange(isConnected, false) && Game::GetCurrentGame())
        PyEmbed_CallFunction<std::int32_t>(MatchSettings::GetMission() + "Menus", "DoEndGameDialog");
    else
        EndConnection(RKNetwork::GetCurrent()->GetBootReason());
}

void MultiplayerWindow::EndConnection(std::int32_t reason)
{
    if (const char* key = lobby_connection::GetReasonKey(reason))
        ShowStatus(key);
    isConnected = false;
    // This comes last, since callers take the boot reason from the network before they get here.
    g_kVeldanModule.TerminateNetwork();
}

// Scripts name the player by an RKIntEvent, and the check of ship data does by an RKPlayerEvent.
void MultiplayerWindow::BootPlayerHandler(RKEvent* event)
{
    std::int32_t netID = RKNetwork::RKNETWORK_HOST_ID;
    if (const auto* number = Cast<RKIntEvent>(event))
        netID = number->GetValue();
    else if (const auto* player = Cast<RKPlayerEvent>(event))
        netID = player->GetPlayerID();
    if (RKNetwork* const network = RKNetwork::GetCurrent())
        network->ThrowOut(netID, RKNetwork::SERVER_BOOTED_YOU);
    // The event goes on to the next handler even when there was no network to throw anyone out of.
    CallNextHandler(event);
}
