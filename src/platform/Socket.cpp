#include "platform/Socket.h"

#include "platform/Format.h"
#include "platform/files/Settings.h"

#include <arpa/inet.h>
#include <cerrno>
#include <ifaddrs.h>
#include <net/if.h>
#include <netdb.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>
#include <utility>

namespace sockets {

static_assert(sizeof(sockaddr_in) == sizeof(SocketAddress) && AF_INET == 2);

static const sockaddr* ForSystem(const SocketAddress& address) { return reinterpret_cast<const sockaddr*>(&address); }
static sockaddr* ForSystem(SocketAddress& address) { return reinterpret_cast<sockaddr*>(&address); }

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

Socket::Socket(Socket&& other) noexcept : handle(std::exchange(other.handle, -1)) {}

Socket& Socket::operator=(Socket&& other) noexcept
{
    std::swap(handle, other.handle);
    return *this;
}

bool Socket::Open(int type, std::uint16_t port)
{
    Close();
    handle = socket(AF_INET, type | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    const auto address = sockets::AddressFromSettings();
    const SocketAddress own(address.value_or(0), port);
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
    return setsockopt(handle, SOL_SOCKET, SO_BROADCAST, &yes, sizeof yes) == 0;
}

bool Socket::Connect(const SocketAddress& to, double seconds)
{
    if (!Open(SOCK_STREAM, 0))
        return false;
    if (connect(handle, sockets::ForSystem(to), sizeof to) == 0)
        return true;
    int error = errno;
    if (error == EINPROGRESS && sockets::Wait(handle, POLLOUT, seconds)) {
        socklen_t size = sizeof error;
        getsockopt(handle, SOL_SOCKET, SO_ERROR, &error, &size);
    }
    if (error != 0)
        Close();
    return error == 0;
}

bool Socket::Close()
{
    if (!IsOpen())
        return false;
    const bool ended = shutdown(handle, SHUT_WR) == 0;
    return close(std::exchange(handle, -1)) == 0 && ended;
}

bool Socket::CanRead(double seconds) const { return sockets::Wait(handle, POLLIN, seconds); }
bool Socket::CanWrite() const { return sockets::Wait(handle, POLLOUT, 0); }

int Socket::ReceiveFrom(void* buffer, std::size_t size, SocketAddress& from)
{
    socklen_t length = sizeof from;
    return static_cast<int>(recvfrom(handle, buffer, size, 0, sockets::ForSystem(from), &length));
}

bool Socket::SendTo(const void* data, std::size_t size, const SocketAddress& to)
{
    return sendto(handle, data, size, MSG_NOSIGNAL, sockets::ForSystem(to), sizeof to) == static_cast<ssize_t>(size);
}

int Socket::Receive(void* buffer, std::size_t size) { return static_cast<int>(recv(handle, buffer, size, 0)); }

bool Socket::Send(std::string_view data)
{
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

// On the host's own machine each program has an address to itself, by which the host tells them apart.
static std::uint32_t AddressOfProcess()
{
    constexpr std::uint32_t network = 127u << 24, largest = (1u << 24) - 1;
    return htonl(network | (static_cast<std::uint32_t>(getpid()) & largest));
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
            return loopBack;
        return own.ip == host || own.ip == loopBack ? AddressOfProcess() : own.ip;
    }
    ifaddrs* all = nullptr;
    getifaddrs(&all);
    std::uint32_t own = loopBack;
    for (const ifaddrs* one = all; one && own == loopBack; one = one->ifa_next) {
        const bool fits = one->ifa_addr && one->ifa_addr->sa_family == AF_INET && !(one->ifa_flags & IFF_LOOPBACK);
        if (fits && one->ifa_flags & IFF_UP)
            own = reinterpret_cast<const sockaddr_in*>(one->ifa_addr)->sin_addr.s_addr;
    }
    freeifaddrs(all);
    return own;
}
