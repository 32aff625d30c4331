/*
 * Runs the router between real sockets on loopback addresses, with the time passed in by hand. The
 * first test uses a perfect line to check which addresses each side sees and who is let in. The
 * second sends numbered datagrams over a bad line twice and compares both the two runs and the
 * rates of loss and duplication.
 */
#include "tests/stage/LossyRouter.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <arpa/inet.h>
#include <set>
#include <sys/socket.h>
#include <unistd.h>

namespace {

// Other tests may use the same addresses at the same time.
const auto port = static_cast<std::uint16_t>(20000 + getpid() % 20000);

class Peer {
public:
    // Port 0 lets the system choose a free one, which suits clients; the host needs the port that
    // the router sends to.
    explicit Peer(const char* address, std::uint16_t at = 0)
    {
        const sockaddr_in own = Make(address, at);
        if (bind(socket, reinterpret_cast<const sockaddr*>(&own), sizeof own))
            ADD_FAILURE() << "no socket at " << address;
    }
    ~Peer() { close(socket); }

    void Send(const char* address, std::uint16_t to, int number) const
    {
        const sockaddr_in there = Make(address, to);
        sendto(socket, &number, sizeof number, 0, reinterpret_cast<const sockaddr*>(&there), sizeof there);
    }
    // All that waits; `from` is then the last sender as "address:port".
    std::vector<int> Receive(std::string& from) const
    {
        std::vector<int> numbers;
        int number;
        sockaddr_in sender{};
        socklen_t size = sizeof sender;
        while (recvfrom(socket, &number, sizeof number, MSG_DONTWAIT, reinterpret_cast<sockaddr*>(&sender), &size) >
               0) {
            numbers.push_back(number);
            // The port is given relative to the test's own, so the expected strings do not depend
            // on the process id.
            from = std::string(inet_ntoa(sender.sin_addr)) + ":" + std::to_string(ntohs(sender.sin_port) - port);
        }
        return numbers;
    }

private:
    static sockaddr_in Make(const char* address, std::uint16_t port)
    {
        sockaddr_in made{};
        made.sin_family = AF_INET;
        made.sin_port = htons(port);
        made.sin_addr.s_addr = inet_addr(address);
        return made;
    }

    // This initializer runs before the constructor's body, which binds the socket.
    int socket = ::socket(AF_INET, SOCK_DGRAM, 0);
};

TEST(LossyRouter, TranslatesLikeARouterAtHome)
{
    // The default line loses and delays nothing, so one Update both receives a datagram and sends
    // it on.
    LossyRouter router("127.0.1.1", "127.0.0.2", port, {});
    router.Translate("127.0.0.4", "127.0.3.4");
    router.Translate("127.0.0.5", "127.0.3.4");
    const Peer host("127.0.0.2", port), ben("127.0.0.4"), kim("127.0.0.5"), stranger("127.0.0.9");
    std::string from;
    ben.Send("127.0.1.1", port, 1);
    router.Update(0);
    EXPECT_EQ(host.Receive(from), std::vector{1});
    EXPECT_EQ(from, "127.0.3.4:0");
    kim.Send("127.0.1.1", port, 2);
    router.Update(0);
    EXPECT_EQ(host.Receive(from), std::vector{2});
    // Ben's socket already holds the first port at the shared address, so Kim gets the next one.
    EXPECT_EQ(from, "127.0.3.4:1");

    stranger.Send("127.0.3.4", port, 3);
    host.Send("127.0.3.4", port, 4);
    router.Update(0);
    // The stranger's 3 reached the same socket, but only what comes from the host is passed on.
    EXPECT_EQ(ben.Receive(from), std::vector{4});
    EXPECT_EQ(from, "127.0.1.1:0");
}

TEST(LossyRouter, LosesDoublesAndDelaysTheSameWithTheSameSeed)
{
    constexpr int SENT = 2000;
    constexpr std::uint64_t SECOND = 1000000000;
    std::vector<int> first;
    for (int run = 0; run < 2; ++run) {
        LossyRouter router("127.0.1.1", "127.0.0.2", port,
                           {.lost = 0.3, .doubled = 0.1, .shortest = 0.5, .longest = 1.0});
        const Peer host("127.0.0.2", port), client("127.0.0.4");
        std::vector<int> arrived;
        std::string from;
        std::uint64_t now = 0;
        for (int i = 0; i < SENT; ++i, now += SECOND / 100) {
            client.Send("127.0.1.1", port, i);
            router.Update(now);
            for (const int number : host.Receive(from)) {
                // One step is 10 ms, so a latency of 0.5 to 1 s is 50 to 100 steps. The upper
                // limit leaves one step to spare.
                EXPECT_GE(i - number, 50);
                EXPECT_LE(i - number, 101);
                arrived.push_back(number);
            }
        }
        if (run) {
            EXPECT_EQ(arrived, first);
        }
        first = arrived;
    }
    const std::set<int> different(first.begin(), first.end());
    // Datagrams still underway at the end are missing: about 75 of 2000, which makes some 0.67 of
    // the expected 0.7.
    EXPECT_NEAR(static_cast<double>(different.size()) / SENT, 0.7, 0.07);
    EXPECT_NEAR(static_cast<double>(first.size()) / static_cast<double>(different.size()), 1.1, 0.03);
    EXPECT_FALSE(std::is_sorted(first.begin(), first.end()));
}

} // namespace
