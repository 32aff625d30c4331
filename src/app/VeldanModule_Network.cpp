#include "app/VeldanModule.h"

#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "match/NetFile.h"
#include "match/lobby/GameSpy.h"
#include "match/lobby/MultiplayerWindow.h"
#include "network/RKWinsockNetwork.h"

RKNetwork* VeldanModule::GetNetwork() const { return network; }
NetFile* VeldanModule::GetNetFile() const { return netFile; }
GameSpy* VeldanModule::GetGameSpy() const { return gameSpy; }

std::int32_t VeldanModule::InitializeNetwork(const char* host, const RKString* password, std::int32_t port)
{
    TerminateNetwork();
    auto* const opened = new RKWinsockNetwork;
    network = opened;
    opened->SetPortNumber(isHost ? RKWinsockNetwork::WINSOCK_PORT : port, false);
    const std::int32_t status = opened->Connect(isHost ? nullptr : host ? host : "", password);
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
    if (network)
        network->Disconnect();
    if (NetFile* const ended = std::exchange(netFile, nullptr))
        ended->RequestDestroy();
    if (!network) // handlers that ran meanwhile may have deleted it
        return;
    RKEvent* const end = NewEvent(ET_DELETE_OBJECT_PUBLIC, nullptr, network.Get());
    end->SetPrivate(true);
    end->SetNotSaved(true);
    g_kEventManager.AddEvent(end);
    network = nullptr;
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
