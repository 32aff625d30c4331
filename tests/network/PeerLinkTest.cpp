/*
 * Runs PeerLink ends without a socket or a real clock: the tests hand over the time as a number
 * and carry each datagram themselves. What Queue takes in, Build writes into datagrams, Receive
 * reads on the other side and TakeNextMessage gives out again. Some tests join two ends by lines
 * that lose and delay, others feed one end with datagrams made by hand. The random numbers have
 * fixed seeds, so a failure comes back on the next run.
 */
#include "network/PeerLink.h"

#include <gtest/gtest.h>

#include <cstring>
#include <map>
#include <random>

namespace {

constexpr std::int32_t DATAGRAM = 512;
constexpr double TICK = 1.0 / 32;

// The content follows from the number and the size alone, so a test can build the expected message
// again instead of keeping it. The size must be at least 4 for the number to fit.
std::unique_ptr<RKMessage> Numbered(std::uint32_t number, std::size_t size = 24, bool isGuaranteed = true)
{
    auto message = std::make_unique<RKMessage>();
    std::vector<std::uint8_t> data(size);
    for (std::size_t i = 0; i < size; ++i)
        data[i] = static_cast<std::uint8_t>(number * 31 + i);
    // The pattern alone repeats after 256 numbers, as 0 and 256 give the same bytes. The number in
    // front tells them apart.
    std::memcpy(data.data(), &number, sizeof number);
    message->SetData(data);
    message->isGuaranteed = isGuaranteed;
    return message;
}

// The line between two ends: it loses, doubles and delays.
struct Line {
    double lost = 0, doubled = 0, longest = 0;
    std::minstd_rand random{1};
    // Sorted by the time of arrival. Datagrams of the same time keep the order they were sent in,
    // so a line without delay does not mix them up.
    std::multimap<double, std::vector<std::uint8_t>> underway = {};

    bool Happens(double share) { return std::uniform_real_distribution<>()(random) < share; }
    void Send(const std::vector<std::uint8_t>& datagram, double now)
    {
        // Each copy is lost and delayed by itself, so the second can overtake the first. With a
        // quarter lost and a quarter doubled, 0.75 * 0.25 + 0.25 * 0.25 * 0.25 or about 20 % of
        // the datagrams do not arrive at all.
        for (int copies = Happens(doubled) ? 2 : 1; copies > 0; --copies)
            if (!Happens(lost))
                underway.emplace(now + std::uniform_real_distribution<>(0, longest)(random), datagram);
    }
};

struct Pair {
    PeerLink ends[2];
    Line lines[2]; // from the end of that number
    double now = 0;
    std::uint32_t arrivals = 0;
    int datagrams = 1; // that each end sends in a tick

    // Both ends build before either receives. Without delay a datagram arrives in the tick that
    // sent it, but the answer to it leaves in the next.
    void Tick()
    {
        now += TICK;
        for (int i = 0; i < 2 * datagrams; ++i) {
            std::vector<std::uint8_t> datagram(DATAGRAM - 1);
            datagram.resize(ends[i % 2].Build(datagram, now));
            if (!datagram.empty())
                lines[i % 2].Send(datagram, now);
        }
        for (int i = 0; i < 2; ++i) {
            auto& underway = lines[i].underway;
            for (; !underway.empty() && underway.begin()->first <= now; underway.erase(underway.begin()))
                ends[1 - i].Receive(underway.begin()->second, now, arrivals);
        }
    }
};

// 140,000 numbers, so the 16-bit ones of the messages wrap twice.
TEST(PeerLink, BringsEverythingOnceAndInOrder)
{
    constexpr std::uint32_t COUNT = 140000;
    Pair pair;
    for (Line& line : pair.lines) {
        line.lost = line.doubled = 0.25;
        line.longest = 1;
    }
    std::uint32_t sent[2] = {}, received[2] = {};
    while (received[0] < COUNT || received[1] < COUNT) {
        for (int i = 0; i < 2; ++i) {
            for (int k = 0; k < 2 && sent[i] < COUNT; ++k)
                ASSERT_EQ(pair.ends[i].Queue(Numbered(sent[i]++), DATAGRAM), RKNETWORK_OKAY);
            while (const std::unique_ptr<RKMessage> message = pair.ends[i].TakeNextMessage()) {
                const auto expected = Numbered(received[i]++);
                ASSERT_TRUE(std::ranges::equal(message->GetData(), expected->GetData())) << received[i] - 1;
            }
        }
        pair.Tick();
        // Two messages a tick need at least 70000 ticks, or 2187.5 s of this time. The limit
        // leaves room for repeats and ends a link that is stuck.
        ASSERT_LT(pair.now, 10000);
    }
}

// More than the numbers reach at once, and faster than the other side reads: the sender waits for it.
TEST(PeerLink, SurvivesAFlood)
{
    constexpr std::uint32_t COUNT = 22000;
    Pair pair;
    pair.datagrams = 10;
    pair.lines[0].lost = pair.lines[1].lost = 0.1;
    for (std::uint32_t i = 0; i < COUNT; ++i)
        ASSERT_EQ(pair.ends[0].Queue(Numbered(i, 4), DATAGRAM), RKNETWORK_OKAY);
    std::uint32_t received = 0;
    for (; received < COUNT && pair.now < 1000; pair.Tick()) {
        // Only the expected message counts. If one went missing, none after it would match, and
        // the loop would run into its time limit.
        while (const std::unique_ptr<RKMessage> message = pair.ends[1].TakeNextMessage())
            received += std::ranges::equal(message->GetData(), Numbered(received, 4)->GetData());
    }
    EXPECT_EQ(received, COUNT);
}

TEST(PeerLink, KeepsTheOrderOfLargePlainAndSmall)
{
    Pair pair;
    pair.lines[0].lost = 0.3;
    const std::size_t sizes[] = {24, 90000, 30, 500, 24}; // what does not fit into a datagram becomes guaranteed
    std::uint32_t count = 0;
    // Only 24, 30 and 24 are queued as guaranteed. The other two could get lost on this line if
    // the link did not change them.
    for (const std::size_t size : sizes)
        ASSERT_EQ(pair.ends[0].Queue(Numbered(count++, size, size < 500), DATAGRAM), RKNETWORK_OKAY);
    ASSERT_NE(pair.ends[0].Queue(Numbered(9, 110000), DATAGRAM), RKNETWORK_OKAY);
    std::uint32_t received = 0;
    for (; received < count && pair.now < 100; pair.Tick()) {
        while (const std::unique_ptr<RKMessage> message = pair.ends[1].TakeNextMessage()) {
            EXPECT_TRUE(std::ranges::equal(message->GetData(), Numbered(received, sizes[received])->GetData()));
            ++received;
        }
    }
    EXPECT_EQ(received, count);
}

TEST(PeerLink, AcceptsWhatIsAheadAndNothingElse)
{
    // Numbers count modulo 65536, and a new link expects 0. 16383 is the farthest ahead that is
    // accepted. -1 becomes 65535 and -16385 becomes 49151: both count as old, so they are
    // acknowledged but not delivered.
    const struct {
        int ahead; // of what is expected
        bool isAcknowledged;
    } cases[] = {{0, true}, {16383, true}, {16384, false}, {-1, true}, {-16385, true}};
    for (const auto& test : cases) {
        PeerLink link;
        std::uint32_t arrivals = 0;
        const auto message = Numbered(0);
        message->sequenceNumber = static_cast<std::uint16_t>(test.ahead);
        std::vector<std::uint8_t> datagram(100, 0);
        datagram[0] = 1;
        message->Serialize(std::span(datagram).subspan(1));
        EXPECT_EQ(link.Receive(datagram, 1, arrivals), test.isAcknowledged) << test.ahead;
        EXPECT_EQ(link.TakeNextMessage() != nullptr, test.ahead == 0) << test.ahead;
    }
}

// Fragments of messages that never become whole, while the one before them is missing.
TEST(PeerLink, KeepsOnlySoMuchOfWhatCannotBeDelivered)
{
    // Below the 16384 where the link refuses a number, so a refusal here comes from how much it
    // already keeps.
    constexpr std::uint16_t COUNT = 16000;
    PeerLink link;
    std::uint32_t arrivals = 0;
    double now = 0;
    const auto receive = [&](std::uint16_t number, bool isFragment) {
        const auto message = Numbered(number, 400);
        message->sequenceNumber = number;
        message->isMultiPart = isFragment;
        message->part = 200;
        std::vector<std::uint8_t> datagram(DATAGRAM, 0);
        datagram[0] = 1;
        message->Serialize(std::span(datagram).subspan(1));
        return link.Receive(datagram, now, arrivals);
    };
    int kept = 0;
    for (std::uint16_t number = 1; number < COUNT; ++number, now += TICK) {
        kept += receive(number, true);
        std::uint8_t answer[511];
        link.Build(answer, now + TICK / 2);
    }
    EXPECT_GT(kept, 1000); // a message has up to 255 fragments
    EXPECT_LT(kept, 5000);
    // The missing message must get in even when the link keeps no more fragments, or it would wait
    // for ever.
    EXPECT_TRUE(receive(0, false));
    EXPECT_TRUE(link.TakeNextMessage());
}

// States that nobody takes, as while a connection is made or a question is open. A machine that has stood still for
// seconds reads all that has come meanwhile.
TEST(PeerLink, KeepsTheStatesOfSecondsButNoFlood)
{
    PeerLink link;
    std::uint32_t arrivals = 0;
    const auto receive = [&](int datagrams, std::uint8_t messages, double now) {
        std::vector<std::uint8_t> datagram(DATAGRAM, 0);
        datagram[0] = messages;
        for (std::size_t i = 0, at = 1; i < messages; ++i)
            at += static_cast<std::size_t>(Numbered(7, 4, false)->Serialize(std::span(datagram).subspan(at)));
        for (int i = 0; i < datagrams; ++i)
            link.Receive(datagram, now, arrivals);
    };
    const auto take = [&] {
        int count = 0;
        while (link.TakeNextMessage())
            ++count;
        return count;
    };
    receive(300, 13, 1);
    EXPECT_EQ(take(), 300 * 13);

    std::vector<std::uint8_t> datagram(DATAGRAM, 0);
    const auto urgent = Numbered(8, 4, false);
    urgent->isHighPriority = true;
    datagram[0] = 1;
    urgent->Serialize(std::span(datagram).subspan(1));
    link.Receive(datagram, 2, arrivals);
    // 320 ticks of 94 * 70 messages are over two million, of which at most 5000 may stay. The
    // urgent one came before them and must survive.
    for (double now = 2; now < 12; now += TICK)
        receive(94, 70, now);
    ASSERT_TRUE(link.GetNextMessage());
    EXPECT_TRUE(link.GetNextMessage()->isHighPriority);
    EXPECT_LE(take(), 5000);
}

// Whatever somebody sends, nothing breaks, and what is meant for the game is no longer than the datagram.
TEST(PeerLink, SurvivesRandomBytes)
{
    std::minstd_rand random(1);
    const std::uint8_t types[] = {0, 1, 2, 3, 4, 5, 50, 51};
    for (int link = 0; link < 200; ++link) {
        PeerLink end;
        std::uint32_t arrivals = 0;
        for (int i = 0; i < 100; ++i) {
            std::vector<std::uint8_t> datagram(random() % 60);
            for (std::uint8_t& byte : datagram)
                byte = static_cast<std::uint8_t>(random() % 3 ? random() % 8 : random());
            if (datagram.size() > 3) {
                datagram[1] = types[random() % std::size(types)];
                datagram[2] = static_cast<std::uint8_t>(random() % datagram.size());
            }
            end.Receive(datagram, i, arrivals);
            std::uint8_t answer[511];
            end.Build(answer, i + 0.5);
            while (const auto message = end.TakeNextSystemMessage()) {
                SystemContent content;
                ReadContent(*message, content);
            }
            // A message may be put together from up to 255 fragments, each out of a datagram of
            // less than 60 bytes.
            while (const auto message = end.TakeNextMessage())
                EXPECT_LT(message->GetData().size(), 60u * 255);
        }
    }
}

TEST(PeerLink, AcknowledgesThreeTimesThenPiggybacked)
{
    Pair pair;
    pair.ends[0].Queue(Numbered(0), DATAGRAM);
    std::vector<std::uint8_t> datagram(DATAGRAM - 1);
    pair.ends[0].Build(datagram, 1);
    pair.ends[1].Receive(datagram, 1, pair.arrivals);
    int alone = 0, beside = 0;
    for (double now = 1 + TICK; now < 20; now += TICK)
        alone += pair.ends[1].Build(datagram, now) > 0;
    for (double now = 20; now < 40; now += TICK) {
        pair.ends[1].Queue(std::make_unique<RKDoNothingMessage>(), DATAGRAM);
        pair.ends[1].Build(datagram, now);
        // The first byte counts the messages: 2 means that the acknowledgement travels beside the
        // one just queued.
        beside += datagram[0] == 2;
    }
    EXPECT_EQ(alone, 3);
    EXPECT_EQ(beside, 6);
}

TEST(PeerLink, SendsOneNonAggregateMessagePerDatagram)
{
    Pair pair;
    for (std::uint32_t i = 0; i < 4; ++i) {
        auto message = Numbered(i, 24, false);
        message->isAggregate = i % 2;
        pair.ends[0].Queue(std::move(message), DATAGRAM);
    }
    std::vector<int> counts;
    for (int i = 0; i < 3; ++i) {
        std::vector<std::uint8_t> datagram(DATAGRAM - 1);
        counts.push_back(pair.ends[0].Build(datagram, i) ? datagram[0] : 0);
    }
    // The first datagram takes message 0 and the two aggregate ones, the second takes message 2,
    // which had to wait. Nothing is guaranteed, so nothing is repeated and the third stays empty.
    EXPECT_EQ(counts, (std::vector{3, 1, 0}));
}

} // namespace
