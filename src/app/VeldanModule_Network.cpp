#include "app/VeldanModule.h"

#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/events/RKEventManager.h"
#include "match/NetFile.h"
#include "match/lobby/GameSpy.h"
#include "match/lobby/MultiplayerWindow.h"
#include "network/RKWinsockNetwork.h"

NetFile* VeldanModule::GetNetFile() const { return netFile; }
GameSpy* VeldanModule::GetGameSpy() const { return gameSpy; }

std::int32_t VeldanModule::InitializeNetwork(const char* host, const RKString* password, std::int32_t port)
{
    TerminateNetwork();
    auto* const opened = new RKWinsockNetwork;
    RKNetwork::SetCurrent(opened);
    opened->SetPortNumber(localMachine.IsHost() ? RKWinsockNetwork::WINSOCK_PORT : port, false);
    const std::int32_t status = opened->Connect(localMachine.IsHost() ? nullptr : host ? host : "", password);
    if (status == RKNETWORK_OKAY) {
        netFile = new NetFile;
        CreateGameSpy();
    } else {
        TerminateNetwork();
    }
    isModemConnection = DetermineModemConnection();
    return status;
}

// It is deleted after its last events have been handled.
void VeldanModule::TerminateNetwork()
{
    TerminateGameSpy(); // first: it signs off at the master server through the network's socket
    if (RKNetwork* const network = RKNetwork::GetCurrent())
        network->Disconnect();
    if (NetFile* const ended = std::exchange(netFile, nullptr))
        ended->RequestDestroy();
    RKNetwork* const network = RKNetwork::GetCurrent();
    if (!network) // handlers that ran meanwhile may have deleted it
        return;
    RKEvent* const end = NewEvent(ET_DELETE_OBJECT_PUBLIC, nullptr, network);
    end->SetPrivate(true);
    end->SetNotSaved(true);
    g_kEventManager.AddEvent(end);
    RKNetwork::SetCurrent(nullptr);
    if (!localMachine.IsHost()) // the host has set the clock, perhaps so far ahead that a float cannot count frames
        SetGameTime(0);
}

void VeldanModule::CreateGameSpy()
{
    TerminateGameSpy();
    gameSpy = new GameSpy;
}

void VeldanModule::TerminateGameSpy()
{
    if (GameSpy* const ended = std::exchange(gameSpy, nullptr))
        ended->RequestDestroy();
    if (MultiplayerWindow* const lobby = MultiplayerWindow::Find())
        lobby->ForgetServer();
}
