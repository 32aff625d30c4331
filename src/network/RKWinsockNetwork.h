#pragma once

#include "network/BanList.h"
#include "network/RKNetwork.h"

// The UDP transport. The host listens on a well-known port and replies to the address that each client's datagrams come
// from.
class RKWinsockNetwork : public RKNetwork {
    RK_CLASS(RKWinsockNetwork, RKNetwork, TYPE_OF_BASE, Creatable{})

    static constexpr std::int32_t WINSOCK_PORT = 22101;
    static constexpr std::int32_t RKWINSOCK_MAX_PACKET_SIZE = 512;

    explicit RKWinsockNetwork(std::int32_t id = 0) : RKNetwork(id) { maxPacketSize = RKWINSOCK_MAX_PACKET_SIZE; }
    ~RKWinsockNetwork() override { DisconnectForGood(); }

    std::int32_t GetPortNumber() const { return port; }
    // False, with nothing changed, for a port that players should not use.
    bool SetPortNumber(std::int32_t number, bool check = true);

    std::optional<std::string> GetLocalIPAddress() const override;
    std::int32_t GetIPPacketHeaderSize() const override { return 34; }

    // Answers a server query in plain text, from the port at which it came.
    void Answer(const SocketAddress& to, std::string_view text) { socket.SendTo(text.data(), text.size(), to); }

protected:
    bool IsAddressBanned(std::uint32_t address) override { return banList.IsBanned(address); }
    std::int32_t OpenConnection(const char* host) override;
    void CloseConnection() override { socket.Close(); }
    bool HasMoved() override;
    bool CanSend() override { return socket.CanWrite(); }
    bool ReceivePacket(Datagram& datagram) override;
    void SendPacket(const SocketAddress& to, std::span<std::uint8_t> bytes) override
    {
        socket.SendTo(bytes.data(), bytes.size(), to);
    }

private:
    Socket socket;
    std::int32_t port = WINSOCK_PORT;
    BanList banList;
};
