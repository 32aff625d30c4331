#pragma once

#include <cstdint>
#include <map>
#include <netinet/in.h>
#include <random>
#include <string>
#include <vector>

// A simulated bad network with NAT between a host and its clients. Clients send to the router's address (`door`), and
// the host sees the datagrams come from other addresses. What it loses, duplicates or delays, in each direction,
// depends only on the seed.
class LossyRouter {
public:
    struct Line {
        double lost = 0, doubled = 0;     // fractions of all datagrams; a duplicate is delayed independently
        double shortest = 0, longest = 0; // latency in seconds; datagrams can overtake each other
        std::uint32_t seed = 1;
    };

    // Door and host are addresses as "127.0.1.1"; both use the same port.
    LossyRouter(const std::string& door, const std::string& host, std::uint16_t port, const Line& line);
    ~LossyRouter();
    LossyRouter(const LossyRouter&) = delete;
    LossyRouter& operator=(const LossyRouter&) = delete;

    // Has the host see this client under that address, from its next datagram on. Clients that share one differ in
    // their port. Others are seen as 127.0.4.1, 127.0.4.2 ...
    void Translate(const std::string& client, const std::string& seenAs);

    // Receives what has arrived and sends what is due. Returns when the next datagram is due, UINT64_MAX if none. All
    // in nanoseconds.
    std::uint64_t Update(std::uint64_t now);

    // What to wait on when time is real.
    std::vector<int> GetSockets() const;

private:
    struct Client {
        sockaddr_in address;
        int socket; // bound to the address under which the host sees it
    };
    struct Datagram {
        int socket;
        sockaddr_in to;
        std::string bytes;
    };

    Client& FindClient(const sockaddr_in& address);
    void Take(int socket, std::uint64_t now);
    void Forward(const Datagram& datagram, std::uint64_t now);

    int door;
    sockaddr_in host;
    Line line;
    std::minstd_rand random;
    std::map<std::string, std::string> translations;
    std::vector<Client> clients;
    std::multimap<std::uint64_t, Datagram> underway; // by the time at which they arrive
};
