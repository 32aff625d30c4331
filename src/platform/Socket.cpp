/*
 * Puts IPv4 sockets, host lookup and the choice of addresses on top of the system's calls. Open()
 * makes the handle for both kinds of socket, binding it where the settings or the port ask for
 * that. Received datagrams note in `reachedIP` which own address they came to, and SendTo()
 * answers from there. The free functions below look up hosts and list this machine's addresses,
 * kept in network byte order.
 */
#include "platform/Socket.h"

#include "platform/Format.h"
#include "platform/files/Settings.h"

#include <algorithm>
#include <arpa/inet.h>
#include <cerrno>
#include <filesystem>
#include <ifaddrs.h>
#include <net/if.h>
#include <netdb.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>
#include <utility>

namespace sockets {

// The casts below hand a SocketAddress to the system in place of a sockaddr_in, so the size and
// the default family 2 have to agree with it.
static_assert(sizeof(sockaddr_in) == sizeof(SocketAddress) && AF_INET == 2);

static const sockaddr* ForSystem(const SocketAddress& address) { return reinterpret_cast<const sockaddr*>(&address); }
static sockaddr* ForSystem(SocketAddress& address) { return reinterpret_cast<sockaddr*>(&address); }

// A datagram as the system takes and gives it, with room for the own address that it uses.
struct Envelope {
    // The message points to `other` and to members of this object: `other` must outlive it, and a
    // copy would still point into the original. iovec has one pointer type for both directions,
    // hence the const_cast; sending only reads the data.
    Envelope(const void* data, std::size_t size, SocketAddress& other) : content{const_cast<void*>(data), size}
    {
        message.msg_name = &other;
        message.msg_namelen = sizeof other;
        message.msg_iov = &content;
        message.msg_iovlen = 1;
        message.msg_control = control;
        message.msg_controllen = sizeof control;
    }

    iovec content;
    msghdr message{};
    alignas(cmsghdr) char control[CMSG_SPACE(sizeof(in_pktinfo))] = {};
};

// Fractions of a millisecond are cut off: 0.25 waits up to 250 ms, 0.0005 not at all. An error or
// hang-up also counts as ready, since poll() reports those unasked.
static bool Wait(int handle, short what, double seconds)
{
    pollfd request{handle, what, 0};
    return handle >= 0 && poll(&request, 1, static_cast<int>(seconds * 1000)) > 0;
}

// 0 = the system chooses. Empty for an invalid address: a typing error must not pass for another machine.
static std::optional<std::uint32_t> AddressFromSettings()
{
    const std::string text = GetSetting("Local Address").value_or("");
    in_addr address{};
    if (!text.empty() && !inet_aton(text.c_str(), &address))
        return {};
    return address.s_addr;
}

} // namespace sockets

// The source is left with -1, so its destructor doesn't close the handle taken over here.
Socket::Socket(Socket&& other) noexcept : handle(std::exchange(other.handle, -1)) {}

Socket& Socket::operator=(Socket&& other) noexcept
{
    // The old handle goes to `other` and is closed when that one closes or dies.
    std::swap(handle, other.handle);
    return *this;
}

bool Socket::Open(int type, std::uint16_t port)
{
    Close();
    handle = socket(AF_INET, type | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    const auto address = sockets::AddressFromSettings();
    const SocketAddress own(address.value_or(0), port);
    // Without an address and a port there is nothing to bind, and IsOpen() tells whether socket()
    // succeeded. An unreadable setting skips this and closes the new handle.
    if (address && (own == SocketAddress() || bind(handle, sockets::ForSystem(own), sizeof own) == 0))
        return IsOpen();
    Close();
    return false;
}

bool Socket::OpenDatagram(std::uint16_t port)
{
    if (!Open(SOCK_DGRAM, port))
        return false;
    const int yes = 1;
    // IP_PKTINFO makes the system attach to each datagram the address it reached, which
    // ReceiveFrom() reads.
    return setsockopt(handle, SOL_SOCKET, SO_BROADCAST, &yes, sizeof yes) == 0 &&
           setsockopt(handle, IPPROTO_IP, IP_PKTINFO, &yes, sizeof yes) == 0;
}

bool Socket::Connect(const SocketAddress& to)
{
    if (!Open(SOCK_STREAM, 0))
        return false;
    // A non-blocking connect normally ends with EINPROGRESS, while the connection is still being
    // made.
    if (connect(handle, sockets::ForSystem(to), sizeof to) == 0 || errno == EINPROGRESS)
        return true;
    Close();
    return false;
}

bool Socket::Close()
{
    if (!IsOpen())
        return false;
    const bool ended = shutdown(handle, SHUT_WR) == 0;
    // close() stands before `ended`, so that the handle is released even if shutdown() failed.
    return close(std::exchange(handle, -1)) == 0 && ended;
}

bool Socket::CanRead(double seconds) const { return sockets::Wait(handle, POLLIN, seconds); }
bool Socket::CanWrite() const { return sockets::Wait(handle, POLLOUT, 0); }

int Socket::ReceiveFrom(void* buffer, std::size_t size, SocketAddress& from)
{
    sockets::Envelope envelope(buffer, size, from);
    const ssize_t length = recvmsg(handle, &envelope.message, 0);
    const cmsghdr* const header = length < 0 ? nullptr : CMSG_FIRSTHDR(&envelope.message);
    // For a broadcast, ipi_spec_dst holds the own local address, not the broadcast address, so it
    // can serve as the sender of an answer.
    if (header && header->cmsg_level == IPPROTO_IP && header->cmsg_type == IP_PKTINFO)
        from.reachedIP = reinterpret_cast<const in_pktinfo*>(CMSG_DATA(header))->ipi_spec_dst.s_addr;
    return static_cast<int>(length);
}

bool Socket::SendTo(const void* data, std::size_t size, const SocketAddress& to)
{
    SocketAddress receiver = to;
    sockets::Envelope envelope(data, size, receiver);
    if (to.reachedIP != 0) {
        cmsghdr* const header = CMSG_FIRSTHDR(&envelope.message);
        header->cmsg_level = IPPROTO_IP;
        header->cmsg_type = IP_PKTINFO;
        header->cmsg_len = CMSG_LEN(sizeof(in_pktinfo));
        // When sending, ipi_spec_dst sets the source address. The interface index stays 0 from the
        // zeroed buffer, which leaves the interface to the routing.
        reinterpret_cast<in_pktinfo*>(CMSG_DATA(header))->ipi_spec_dst.s_addr = to.reachedIP;
    } else {
        // The zeroed buffer is no valid control header; the system would refuse the datagram if
        // its length stayed.
        envelope.message.msg_controllen = 0;
    }
    return sendmsg(handle, &envelope.message, MSG_NOSIGNAL) == static_cast<ssize_t>(size);
}

int Socket::Receive(void* buffer, std::size_t size) { return static_cast<int>(recv(handle, buffer, size, 0)); }

bool Socket::Send(std::string_view data)
{
    // MSG_NOSIGNAL turns a broken connection into an error; otherwise SIGPIPE would end the
    // program.
    return send(handle, data.data(), data.size(), MSG_NOSIGNAL) == static_cast<ssize_t>(data.size());
}

SocketAddress Socket::LocalAddress() const
{
    SocketAddress address;
    socklen_t length = sizeof address;
    getsockname(handle, sockets::ForSystem(address), &length);
    return address;
}

std::vector<std::uint32_t> LookUpHost(const std::string& name)
{
    in_addr dotted;
    if (inet_aton(name.c_str(), &dotted))
        return {dotted.s_addr};
    addrinfo wanted{};
    wanted.ai_family = AF_INET;
    // Without a socket type, each address would be listed once for every type.
    wanted.ai_socktype = SOCK_DGRAM;
    addrinfo* found = nullptr;
    if (name.empty() || getaddrinfo(name.c_str(), nullptr, &wanted, &found) != 0)
        return {};
    std::vector<std::uint32_t> addresses;
    for (const addrinfo* one = found; one; one = one->ai_next)
        addresses.push_back(reinterpret_cast<const sockaddr_in*>(one->ai_addr)->sin_addr.s_addr);
    freeaddrinfo(found);
    return addresses;
}

std::string DottedAddress(std::uint32_t ip)
{
    return Format("%u.%u.%u.%u", ip & 255, ip >> 8 & 255, ip >> 16 & 255, ip >> 24);
}

// On the host's own machine each program has an address to itself, by which the host tells them apart. It comes from
// the folder, where no other game runs meanwhile, so that the host knows the program again after a restart.
static std::uint32_t AddressOfProgram()
{
    constexpr std::uint32_t network = 127u << 24, largest = (1u << 24) - 1;
    // Computed once, so a later change of the working folder doesn't change the address. A hash
    // ending in 0x345678 gives 127.52.86.120.
    static const auto folder = static_cast<std::uint32_t>(hash_value(std::filesystem::current_path()));
    return htonl(network | (folder & largest));
}

namespace {

struct Interface {
    std::uint32_t address, broadcast; // 0: it has none, like most tunnels
};

} // namespace

// All that are up, but for the loopback.
static std::vector<Interface> FindInterfaces()
{
    const auto ipOf = [](const sockaddr* address) {
        return reinterpret_cast<const sockaddr_in*>(address)->sin_addr.s_addr;
    };
    ifaddrs* all = nullptr;
    getifaddrs(&all);
    std::vector<Interface> interfaces;
    for (const ifaddrs* one = all; one; one = one->ifa_next) {
        const bool fits = one->ifa_addr && one->ifa_addr->sa_family == AF_INET && !(one->ifa_flags & IFF_LOOPBACK);
        // The broadcast address shares its place with a tunnel's far end, so the flag decides
        // which it is.
        if (fits && one->ifa_flags & IFF_UP)
            interfaces.push_back({ipOf(one->ifa_addr),
                                  one->ifa_flags & IFF_BROADCAST && one->ifa_broadaddr ? ipOf(one->ifa_broadaddr) : 0});
    }
    freeifaddrs(all);
    return interfaces;
}

std::vector<std::uint32_t> BroadcastAddresses()
{
    std::vector<std::uint32_t> addresses{INADDR_BROADCAST};
    // Two interfaces in one network share a broadcast address, which must not get the question
    // twice.
    for (const Interface& one : FindInterfaces())
        if (one.broadcast != 0 && std::ranges::count(addresses, one.broadcast) == 0)
            addresses.push_back(one.broadcast);
    return addresses;
}

std::uint32_t OwnAddress(std::uint32_t host)
{
    const std::uint32_t loopBack = htonl(INADDR_LOOPBACK);
    if (const std::uint32_t fixed = sockets::AddressFromSettings().value_or(0))
        return fixed;
    if (host != 0) {
        // Connecting a datagram socket sends nothing: the system only chooses the route.
        const SocketAddress to(host, 9);
        const int handle = ::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
        SocketAddress own;
        socklen_t length = sizeof own;
        const bool known = connect(handle, sockets::ForSystem(to), sizeof to) == 0 &&
                           getsockname(handle, sockets::ForSystem(own), &length) == 0;
        close(handle);
        if (!known)
            return 0;
        return own.ip == host || own.ip == loopBack ? AddressOfProgram() : own.ip;
    }
    const std::vector<Interface> interfaces = FindInterfaces();
    return interfaces.empty() ? loopBack : interfaces.front().address;
}
