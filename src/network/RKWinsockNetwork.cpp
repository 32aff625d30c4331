/*
 * Opens the UDP socket for a host or a client, notices when the local address changes, and
 * receives datagrams. A client's OpenConnection works in steps that build on each other: it looks
 * up the host, finds the local address that faces him, and only then opens a socket. HasMoved
 * later repeats the second step with the same hostAddress. ReceivePacket turns server queries into
 * events and leaves other datagrams to its caller.
 */
#include "network/RKWinsockNetwork.h"

#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "network/listing/RKGameSpyEvent.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>
#include <utility>

bool RKWinsockNetwork::SetPortNumber(std::int32_t number, bool check)
{
    // 5000 and 49150 themselves are allowed. With `check` false any number is taken.
    if (check && (number < 5000 || number > 49150))
        return false;
    port = number;
    return true;
}

std::optional<std::string> RKWinsockNetwork::GetLocalIPAddress() const
{
    return DottedAddress(IsOpen() ? localAddress : OwnAddress());
}

// By the machine and the folder, in which no other game runs meanwhile.
static std::uint32_t GetProgramID()
{
    std::string name = std::filesystem::current_path().string();
    std::ifstream machine("/etc/machine-id");
    std::copy(std::istreambuf_iterator<char>(machine), {}, std::back_inserter(name));
    return static_cast<std::uint32_t>(std::hash<std::string>()(name));
}

std::int32_t RKWinsockNetwork::OpenConnection(const char* host)
{
    const auto portNumber = static_cast<std::uint16_t>(port);
    if (!host) {
        localAddress = OwnAddress();
        hostAddress = {localAddress, portNumber};
        if (socket.OpenDatagram(portNumber))
            return RKNETWORK_OKAY;
        std::fprintf(stderr, "No game can be hosted: port %d is in use.\n", port);
        return RKNETWORK_ERROR_DRIVER_STARTUP;
    }
    const std::vector<std::uint32_t> addresses = LookUpHost(host);
    if (addresses.empty()) {
        std::fprintf(stderr, "There is no host \"%s\".\n", host);
        return RKNETWORK_ERROR_INVALID_ADDRESS;
    }
    hostAddress = {addresses.front(), portNumber};
    // A machine can have several addresses; the host's is passed to get the one that leads to him.
    localAddress = OwnAddress(hostAddress.ip);
    if (localAddress == 0) {
        std::fputs("There is no way to the host: this machine is not connected to its network.\n", stderr);
        return RKNETWORK_ERROR_DRIVER_STARTUP;
    }
    if (hostAddress.ip == localAddress) {
        std::fputs(
            "The host's address is this machine's own. Two games on one machine need a \"Local Address\" each.\n",
            stderr);
        return RKNETWORK_ERROR_INVALID_ADDRESS;
    }
    programID = GetProgramID();
    // Unlike a host, a client asks for no particular port.
    if (socket.OpenDatagram())
        return RKNETWORK_OKAY;
    std::fputs("The network cannot be used.\n", stderr);
    return RKNETWORK_ERROR_DRIVER_STARTUP;
}

bool RKWinsockNetwork::HasMoved()
{
    // Stores the new address while fetching the old one, so each move is reported once.
    const std::uint32_t before = std::exchange(localAddress, OwnAddress(hostAddress.ip));
    return localAddress != before;
}

// True, with an empty datagram, for what is nobody's message: queries, empty datagrams and errors that were waiting.
bool RKWinsockNetwork::ReceivePacket(Datagram& datagram)
{
    datagram.bytes.resize(RKWINSOCK_MAX_PACKET_SIZE);
    const int length = socket.ReceiveFrom(datagram.bytes.data(), datagram.bytes.size(), datagram.from);
    datagram.bytes.resize(static_cast<std::size_t>(std::max(length, 0)));
    // A negative length can mean an error or that nothing waits. If more can be read, the caller
    // is told to go on.
    if (length < 0)
        return socket.CanRead();
    // BuildPacket puts the sender's ID into this byte, so a player must not have this ID, or his
    // datagrams would be taken for queries.
    if (length > 0 && datagram.bytes[0] == RKNETWORK_GAMESPY_PLAYER_ID) {
        auto* event = NewEvent<RKGameSpyEvent>(ET_NETWORK_GAMESPY_MESSAGE, nullptr, this);
        event->SetQuery(std::string(datagram.bytes.begin(), datagram.bytes.end()).c_str(), datagram.from);
        event->SetNotSaved(true);
        g_kEventManager.AddEvent(event);
        datagram.bytes.clear();
    }
    return true;
}
