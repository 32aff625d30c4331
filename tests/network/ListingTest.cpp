/*
 * Runs the server listing code against a host that records the replies, so whole datagrams can be
 * compared as text. The reporter collects sections from the host, adds its own keys and passes the
 * result to SendDatagram. The tests supply the time themselves, so floods and minutes of
 * heartbeats need no waiting.
 */
#include "network/listing/KeyValueText.h"
#include "network/listing/MasterServer.h"
#include "network/listing/QueryLimit.h"
#include "network/listing/QueryReporter.h"
#include "platform/Format.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace listing_test {

// Keeps what is sent, with "|" for each backslash.
struct ReportedGame : QueryReporter::Host {
    std::string BasicCallback() const override { return "\\b\\1"; }
    std::string InfoCallback() const override { return KeyValueText::Pair("i", name); }
    // The value of r is empty, so the next key follows after two bars, as in "|r||final|".
    std::string RulesCallback() const override { return "\\r\\"; }
    std::string PlayersCallback() const override { return players; }
    void SendDatagram(const SocketAddress&, std::string_view text) override
    {
        std::ranges::replace(sent.emplace_back(text), '\\', '|');
    }

    std::string name = "2", players = "\\p\\4";
    std::vector<std::string> sent;
};

static const SocketAddress SOMEBODY(0x0100007F, 1000);

TEST(Listing, QueriesGetTheirSectionsInAFixedOrder)
{
    // One reporter answers all cases, so the number before the dot grows with each query and the
    // rows depend on their order. The number after it counts the datagrams of one reply: 5.1 to
    // 5.4, with final only in the last.
    const std::pair<const char*, std::vector<std::string>> cases[] = {
        {"\\basic\\", {"|b|1|final||queryid|2.1"}},
        {"\\rules\\\\info\\", {"|i|2|r||final||queryid|3.1"}},
        {"\\status\\", {"|b|1|i|2|r||p|4|final||queryid|4.1"}},
        {"\\packets\\", {"|b|1|queryid|5.1", "|i|2|queryid|5.2", "|r||queryid|5.3", "|p|4|final||queryid|5.4"}},
        {"\\echo\\hello\\basic", {"|echo|hello|final||queryid|6.1"}},
        {"\\nonsense\\", {"|final||queryid|7.1"}},
        {"\\secure\\abcdef", {"|validate|" + MasterServer::AnswerChallenge("abcdef", "key") + "|final||queryid|8.1"}},
    };
    ReportedGame game;
    QueryReporter reporter(game, "key");
    for (const auto& [query, replies] : cases) {
        game.sent.clear();
        reporter.ParseQuery(query, SOMEBODY);
        EXPECT_EQ(game.sent, replies) << query;
    }
    // The secure case gets its expected answer from the same function, so only this line shows
    // that the key matters.
    EXPECT_NE(MasterServer::AnswerChallenge("abcdef", "key"), MasterServer::AnswerChallenge("abcdef", "kez"));
}

TEST(Listing, AHostFloodsNobody)
{
    // Queries come 1 ms apart for ten seconds, from the addresses in turn. With 5000 addresses
    // each asks just twice, so the bound of 40 is one on the total.
    const auto countAnswers = [](std::uint32_t addresses) {
        QueryLimit limit;
        int answers = 0;
        for (std::uint32_t i = 0; i < 10000; ++i)
            answers += limit.MayAnswer(i % addresses, 100 + i * 0.001);
        return answers / 10; // seconds
    };
    EXPECT_LT(countAnswers(1), 5);
    EXPECT_GT(countAnswers(5), 10);
    EXPECT_LT(countAnswers(5000), 40);
}

TEST(Listing, ANameForgesNoKeys)
{
    ReportedGame game;
    game.name = "x\\final\\\\password\\0";
    QueryReporter(game, "").ParseQuery("\\info\\", SOMEBODY);
    // A backslash left in the name would show up here as a bar and start a new key.
    EXPECT_EQ(game.sent, std::vector<std::string>{"|i|x/final//password/0|final||queryid|2.1"});
}

TEST(Listing, ALongSectionIsSplitBetweenItsPairs)
{
    ReportedGame game;
    game.players.clear();
    for (int i = 0; i < 16; ++i)
        game.players += KeyValueText::Pair(Format("player_%d", i), std::string(200, 'n'));
    QueryReporter(game, "").ParseQuery("\\players\\", SOMEBODY);

    int wholeNames = 0;
    for (std::string datagram : game.sent) {
        EXPECT_LT(datagram.find("|queryid|"), QueryReporter::LONGEST_REPLY);
        std::ranges::replace(datagram, '|', '\\');
        for (const auto& [key, value] : KeyValueText::Split(datagram))
            wholeNames += key.starts_with("player_") && value.size() == 200;
    }
    EXPECT_EQ(wholeNames, 16);
}

// The clock wraps on the way.
TEST(Listing, HeartbeatsSlowDownAfterTenOrAQuery)
{
    const auto listBeats = [](int queryAt) {
        ReportedGame game;
        QueryReporter reporter(game, "");
        reporter.SetMaster(SOMEBODY);
        std::vector<int> seconds;
        for (int second = 0; second < 700; ++second) {
            if (second == queryAt)
                reporter.ParseQuery("\\status\\", SOMEBODY);
            game.sent.clear();
            // The counter starts 65536 ms before its overflow, so it wraps between seconds 65 and
            // 66.
            reporter.Think(0xFFFF0000 + static_cast<std::uint32_t>(second) * 1000);
            if (game.sent == std::vector<std::string>{"|heartbeat|0|gamename|helmsreach"})
                seconds.push_back(second);
        }
        return seconds;
    };
    // Ten gaps of 31 seconds lead to 310, then one of 301 to 611. A query at 40 stretches the wait
    // already running: 31 + 301 = 332.
    EXPECT_EQ(listBeats(-1), (std::vector{0, 31, 62, 93, 124, 155, 186, 217, 248, 279, 310, 611}));
    EXPECT_EQ(listBeats(40), (std::vector{0, 31, 332, 633}));
}

} // namespace listing_test
