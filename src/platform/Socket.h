#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// An IPv4 address with a port, laid out like sockaddr_in.
struct SocketAddress {
    SocketAddress() = default;
    SocketAddress(std::uint32_t ip_, std::uint16_t number) : ip(ip_) { SetPort(number); }

    std::uint16_t Port() const { return static_cast<std::uint16_t>(port[0] << 8 | port[1]); }
    void SetPort(std::uint16_t number)
    {
        port[0] = static_cast<std::uint8_t>(number >> 8);
        port[1] = static_cast<std::uint8_t>(number);
    }
    friend bool operator==(const SocketAddress& a, const SocketAddress& b)
    {
        return a.ip == b.ip && a.Port() == b.Port();
    }

    std::uint16_t family = 2;
    std::uint8_t port[2] = {}; // high byte first
    std::uint32_t ip = 0;      // the first octet in the lowest byte: 127.0.0.1 is 0x0100007F
    // Of a datagram's sender: the own address that it has reached. Answers leave from there, since the sender expects
    // them from the address that it knows. 0: the system chooses.
    std::uint32_t reachedIP = 0;
    std::uint8_t unused[4] = {};
};
static_assert(sizeof(SocketAddress) == 16);

// A non-blocking UDP or TCP socket. Only CanRead() waits, when asked to.
//
// Where the setting "Local Address" names an address, sockets use that one alone: so several games run on one machine,
// each at 127.0.0.x.
class Socket {
public:
    Socket() = default;
    ~Socket() { Close(); }
    Socket(Socket&& other) noexcept;
    Socket& operator=(Socket&& other) noexcept;

    // UDP, allowed to broadcast. Port 0 = the system chooses. False when the port is taken or the address is not ours.
    bool OpenDatagram(std::uint16_t port = 0);
    // TCP. True while the other side has not refused: whether it answers shows when there is something to read.
    bool Connect(const SocketAddress& to);
    bool IsOpen() const { return handle >= 0; }
    bool Close(); // false when it was not open or the other side has gone already

    // Is there something to read: data, the end of a connection, or an error? Waits so many seconds of real time for
    // it.
    bool CanRead(double seconds = 0) const;
    bool CanWrite() const;

    // UDP. The length of the datagram (0: an empty one), or -1 when there is none or an error was waiting. What does
    // not fit is cut off.
    int ReceiveFrom(void* buffer, std::size_t size, SocketAddress& from);
    bool SendTo(const void* data, std::size_t size, const SocketAddress& to);

    // TCP. How many bytes came; 0 when the other side has closed, -1 when nothing waits or the connection broke.
    int Receive(void* buffer, std::size_t size);
    bool Send(std::string_view data); // false when not all of it was taken

    // The address and port it is bound to.
    SocketAddress LocalAddress() const;

private:
    bool Open(int type, std::uint16_t port);

    int handle = -1;
};

// The addresses of a dotted text or a host name, the best first. It waits for the name service; HostLookup does not.
std::vector<std::uint32_t> LookUpHost(const std::string& name);
std::string DottedAddress(std::uint32_t ip);

// The address at which others reach this machine: the setting "Local Address"; else the one that the system uses toward
// `host`, or one of this program's own if that is the same machine, or 0 if there is no way to it; else, for a host
// (0), the first that is not loopback, or 127.0.0.1 without a network.
std::uint32_t OwnAddress(std::uint32_t host = 0);
// Where a question to all machines nearby has to go: everybody, as the system understands it, and each network that
// this machine is part of. The former reaches only one of these, or none when everything else goes through a tunnel.
std::vector<std::uint32_t> BroadcastAddresses();
