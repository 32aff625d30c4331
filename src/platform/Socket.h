#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// An IPv4 address with a port, laid out like sockaddr_in, so that messages can carry its 16 bytes as they are.
struct SocketAddress {
    SocketAddress() = default;
    SocketAddress(std::uint32_t ip_, std::uint16_t number) : ip(ip_) { SetPort(number); }

    std::uint16_t Port() const { return static_cast<std::uint16_t>(port[0] << 8 | port[1]); }
    void SetPort(std::uint16_t number)
    {
        port[0] = static_cast<std::uint8_t>(number >> 8);
        port[1] = static_cast<std::uint8_t>(number);
    }
    friend bool operator==(const SocketAddress&, const SocketAddress&) = default;

    std::uint16_t family = 2;
    std::uint8_t port[2] = {}; // high byte first
    std::uint32_t ip = 0;      // the first octet in the lowest byte: 127.0.0.1 is 0x0100007F
    std::uint8_t unused[8] = {};
};
static_assert(sizeof(SocketAddress) == 16);

// A non-blocking UDP or TCP socket. Only Connect() waits, and CanRead() when asked to.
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
    // TCP; waits for the other side, at most so many seconds of real time.
    bool Connect(const SocketAddress& to, double seconds);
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

// The addresses of a dotted text or a host name, in the order of the name service, which may take its time to answer.
std::vector<std::uint32_t> LookUpHost(const std::string& name);
std::string DottedAddress(std::uint32_t ip);

// The address at which others reach this machine: the setting "Local Address"; else the one that the system uses toward
// `host`, or one of this program's own if that is the same machine; else, for a host (0), the first that is not
// loopback. 127.0.0.1 without a network.
std::uint32_t OwnAddress(std::uint32_t host = 0);
