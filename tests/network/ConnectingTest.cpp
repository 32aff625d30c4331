/*
 * Runs several networks in one process and checks how they join, time out, move, get thrown out or
 * are refused. NearNetwork takes the place of sockets: what one sends goes into the mail of the
 * instance with that source address, whose Update fetches it through ReceivePacket. The fixture
 * supplies a clock that moves only in steps, so minutes pass at once, and Run updates every
 * network in everybody. A test takes a network out of that list to have it fall silent without a
 * goodbye, and uses Forge for datagrams with a chosen sender. The last two tests work with real
 * sockets, host lookups and files instead.
 */
#include "tests/platform/TestFolder.h"

#include "app/Modules.h"
#include "framework/EventTypes.h"
#include "framework/events/EventModule.h"
#include "framework/events/RKEventManager.h"
#include "network/RKWinsockNetwork.h"
#include "platform/Clock.h"
#include "platform/Format.h"
#include "platform/files/File.h"
#include "platform/files/Settings.h"

#include <gtest/gtest.h>

#include <ctime>

namespace {

// Networks of one process that reach each other without sockets. Others see the source of their datagrams; what they
// take for their own address may be another.
class NearNetwork : public RKNetwork {
public:
    explicit NearNetwork(const SocketAddress& source_, std::uint32_t ownAddress = 0) : source(source_)
    {
        localAddress = ownAddress ? ownAddress : source.ip;
        // Clients look for their host at this address, so the host of a test has to have it as its
        // source.
        hostAddress = {1, 1};
        everybody.push_back(this);
    }
    ~NearNetwork() override
    {
        // The goodbye has to go out here, while this is still a NearNetwork: in the destructor of
        // the base class the call would no longer reach the SendPacket below. It must also still
        // be in the list to get an answer.
        DisconnectForGood();
        std::erase(everybody, this);
    }

    // Delivers one message as if it came from anywhere, in a datagram of its own.
    void Forge(const SocketAddress& from, std::int32_t netID, const RKMessage& message)
    {
        // The first byte, with the sender's number, stays readable, while everything from the
        // second on is encrypted. The receiver's own encryptor is used because the datagram goes
        // straight into its mail.
        std::vector<std::uint8_t> bytes(2 + static_cast<std::size_t>(message.GetBufferSpaceRequired()));
        bytes[0] = static_cast<std::uint8_t>(netID);
        bytes[1] = 1;
        message.Serialize(std::span(bytes).subspan(2));
        GetEncryptor()->Encrypt(std::span(bytes).subspan(1));
        mail.push_back({from, std::move(bytes)});
    }

    // Its datagrams come from elsewhere now. It may not know, as when a home router has forgotten it.
    void MoveTo(const SocketAddress& place, bool knows)
    {
        // The source changes in either case. Only a network that knows of it reports the move,
        // once, by HasMoved, and takes the new address for its own.
        source = place;
        hasMoved = knows;
        if (knows)
            localAddress = place.ip;
    }

    void SetProgram(std::uint32_t id) { programID = id; }

    // Since the last call, while it does not listen.
    std::size_t CountBytesReceived()
    {
        // The exchange empties the mail, so each call counts only what has come since the last
        // one. What an update has already taken out is not in it.
        std::size_t count = 0;
        for (const Datagram& datagram : std::exchange(mail, {}))
            count += datagram.bytes.size();
        return count;
    }

    bool isMute = false; // nobody gets what it sends

    inline static std::vector<NearNetwork*> everybody;

protected:
    bool ReceivePacket(Datagram& datagram) override
    {
        if (mail.empty())
            return false;
        datagram = std::move(mail.front());
        mail.pop_front();
        return true;
    }
    bool HasMoved() override { return std::exchange(hasMoved, false); }
    // A datagram for an address that nobody has is lost without an error, as with real ones. The
    // bytes are copied, so the sender may reuse its buffer.
    void SendPacket(const SocketAddress& to, std::span<std::uint8_t> bytes) override
    {
        for (NearNetwork* other : everybody)
            if (other->source == to && !isMute)
                other->mail.push_back({source, {bytes.begin(), bytes.end()}});
    }

private:
    SocketAddress source;
    bool hasMoved = false;
    std::deque<Datagram> mail;
};

struct Connecting : testing::Test {
    Connecting()
    {
        EXPECT_TRUE(EnterAllClasses());
        EventModule::Get().Initialize();
        EventModule::Get().PostInitialize();
        Clock::SetSource(&time);
    }
    ~Connecting() override
    {
        EventModule::Get().Terminate();
        // The clock must let go of time, which is a member and is destroyed right after this.
        Clock::SetSource(nullptr);
    }

    // Each step of 0.1 seconds updates every network once, in the order of the list. The events
    // are thrown away after each step, so a test that wants to see one calls Update itself.
    void Run(double seconds)
    {
        for (const double end = Clock::Seconds() + seconds; Clock::Seconds() < end; time.Step(0.1)) {
            for (NearNetwork* network : NearNetwork::everybody) {
                network->Update();
                // A name is given once, as soon as the host has assigned a number.
                if (network->GetLocalID() != RKNetwork::RKNETWORK_INVALID_ID && !network->GetName())
                    network->CreateLocalPlayer("somebody");
            }
            g_kEventManager.ClearEventQueue();
        }
    }
    // The first one is the host; the others get the numbers from 2 on.
    void Join(std::initializer_list<NearNetwork*> networks)
    {
        // Each has a second to itself before the next one asks, which is what makes the numbers
        // follow the order of the list.
        for (NearNetwork* network : networks) {
            network->Connect(network == *networks.begin() ? nullptr : "host");
            Run(1);
        }
    }
    // Whom it knows; those who have gone in brackets.
    static std::string Players(NearNetwork& network)
    {
        std::string ids;
        for (const RKNetPlayer* player : network.GetPlayerList().GetPlayerList())
            ids += Format(player->isDisconnected ? "(%d) " : "%d ", player->GetNetID());
        return ids;
    }

    TestFolder folder;
    SteppedTime time{1};
};

TEST_F(Connecting, GivesEachPlayerAUniqueID)
{
    NearNetwork host({1, 1});
    ASSERT_EQ(host.Connect(), RKNETWORK_OKAY);
    EXPECT_EQ(host.Connect(), RKNETWORK_ERROR_ALREADY_CONNECTED);
    std::vector<std::unique_ptr<NearNetwork>> clients;
    // These are 125 clients, one more than there are places. The first 90 get 2 to 91, the next 34
    // get 93 to 126, and the last one is refused. With the host that makes 125 players.
    for (std::uint32_t i = 2; i <= 126; ++i) {
        clients.push_back(std::make_unique<NearNetwork>(SocketAddress(i, 1)));
        ASSERT_EQ(clients.back()->Connect("host"), RKNETWORK_OKAY);
        EXPECT_EQ(clients.back()->Connect("host"), RKNETWORK_CONNECT_IN_PROGRESS);
    }
    Run(20);
    for (std::int32_t i = 0; i < 124; ++i)
        EXPECT_EQ(clients[static_cast<std::size_t>(i)]->GetLocalID(), i < 90 ? i + 2 : i + 3); // 92 is nobody's
    EXPECT_EQ(clients[124]->GetBootReason(), RKNetwork::TOO_MANY_PLAYERS);
    EXPECT_EQ(clients[124]->GetConnectStatus(), RKNETWORK_ERROR_NOT_CONNECTED);
    EXPECT_EQ(clients[7]->GetNumPlayers(), 125);

    clients[7]->Disconnect();
    Run(16); // so long the host remembers him
    NearNetwork next({200, 1});
    next.Connect("host");
    Run(1);
    // The client at index 7 had number 9, and all the others are still taken.
    EXPECT_EQ(next.GetLocalID(), 9);
}

TEST_F(Connecting, TellsNeighboursFromARestart)
{
    // Ann is 2, Ben 3 and the far one 4. Ann and the far player believe they have address 1, which
    // is the host's, so an inner address alone cannot identify anybody.
    constexpr std::uint32_t HOME = 7;
    NearNetwork host({1, 1}), ann({HOME, 1}, 1), ben({HOME, 2}, 102), far({8, 1}, 1); // the host's own address twice
    Join({&host, &ann, &ben, &far});
    EXPECT_EQ(Players(host), "1 2 3 4 ");

    // Two homes have the same address outside, and Ben's machine the same one in each. His neighbour leaves again.
    NearNetwork neighbour({HOME, 4}, 102), benAgain({HOME, 3}, 102);
    // He matches Ben in both the outer and the inner address, so only the program number tells
    // them apart.
    neighbour.SetProgram(1);
    // Ben falls silent as in a crash. After 4 seconds of it his number is still kept, after 8 it
    // is given up for the restarted program, which becomes 5.
    std::erase(NearNetwork::everybody, &ben);
    Run(3);
    benAgain.Connect("host");
    Run(1);
    EXPECT_EQ(Players(host), "1 2 3 4 "); // somebody may speak in his name
    Run(4);
    EXPECT_EQ(Players(host), "1 2 4 5 ");
    // The host has already dropped 3 from its list, while Ann still keeps it as gone.
    EXPECT_EQ(Players(ann), "1 2 (3) 4 5 ");
    std::erase(NearNetwork::everybody, &benAgain);
    Run(8);
    // The restarted Ben has been silent for 8 seconds, yet a neighbour with another program number
    // must not push him out. Both stay, as 5 and 6, and Ben can go on when he is back.
    neighbour.Connect("host");
    Run(1);
    EXPECT_EQ(Players(host), "1 2 4 5 6 ");
    NearNetwork::everybody.push_back(&benAgain);
    Run(2);
    EXPECT_LT(benAgain.GetTimeElapsedSinceLastHostPing(), 2);
    neighbour.Disconnect();
    Run(16);

    // Sends one guaranteed message a second to everybody, so that unacknowledged ones pile up for
    // a player who has fallen silent.
    const auto play = [&](int seconds) {
        for (int second = 0; second < seconds; ++second) {
            auto message = std::make_unique<RKMessage>();
            message->isGuaranteed = true;
            host.SendRKMessage(RKNetwork::RKNETWORK_NULL_ID, std::move(message));
            Run(1);
        }
    };
    play(10);
    std::erase(NearNetwork::everybody, &far);
    NearNetwork farAgain({8, 1}, 1); // from the same port
    // The new program has the address, port and program number of the old one, whose place it must
    // not take while the host still waits for 4. After 5 seconds 4 is still there, after 10 it has
    // become 7.
    farAgain.Connect("host");
    play(5);
    EXPECT_EQ(Players(host), "1 2 4 5 ");
    play(5);
    EXPECT_EQ(Players(host), "1 2 5 7 ");
}

TEST_F(Connecting, ANeighbourDoesNotSpeakForAPlayer)
{
    constexpr std::uint32_t HOME = 7, ANNS_ADDRESS = 101;
    NearNetwork host({1, 1}), ann({HOME, 1}, ANNS_ADDRESS), neighbour({HOME, 2}, ANNS_ADDRESS);
    neighbour.SetProgram(1);
    Join({&host, &ann, &neighbour});
    // Two attempts against Ann: a goodbye in her name from the neighbour's port, and a request to
    // join with another connect ID from her own port. Neither may remove or replace her.
    host.Forge({HOME, 2}, 2, *NewDisconnect(2, ANNS_ADDRESS));
    host.Forge({HOME, 1}, RKNetwork::RKNETWORK_INVALID_ID,
               *NewConnectRequest(ANNS_ADDRESS, 6, "")); // from her own port
    Run(1);
    EXPECT_EQ(Players(host), "1 2 3 "); // he may play, but beside her
}

TEST_F(Connecting, APlayerMayMove)
{
    NearNetwork host({1, 1}), ann({7, 1});
    Join({&host, &ann});
    // A player who knows of her move is found again within 2 seconds. One who does not has to
    // notice the silence first, which takes longer.
    const struct {
        SocketAddress place;
        bool knows;
        double seconds; // until the host hears her again
    } cases[] = {{{7, 9}, false, 12}, {{8, 1}, true, 2}};
    for (const auto& test : cases) {
        ann.MoveTo(test.place, test.knows);
        Run(test.seconds);
        EXPECT_EQ(host.GetPlayerList().GetPlayer(2)->source, test.place);
    }
    Run(5);
    EXPECT_LT(ann.GetTimeElapsedSinceLastHostPing(), 5);

    // Many wrong connect IDs from elsewhere must not keep the host from following her when she
    // really moves.
    for (int guess = 1; guess < 1000; ++guess) { // who has no chance leaves her alone
        const std::unique_ptr<RKMessage> request = NewConnectRequest(7, guess, "");
        request->isGuaranteed = false;
        host.Forge({9, 1}, RKNetwork::RKNETWORK_INVALID_ID, *request);
    }
    ann.MoveTo({8, 2}, true);
    Run(2);
    EXPECT_EQ(host.GetPlayerList().GetPlayer(2)->source, SocketAddress(8, 2));

    NearNetwork annAgain({8, 3}); // after a crash
    std::erase(NearNetwork::everybody, &ann);
    // Together with the second after it, the silence lasts 8 seconds, after which the new program
    // takes over from the old one and number 2 is gone.
    Run(7);
    annAgain.Connect("host");
    Run(1);
    EXPECT_EQ(Players(host), "1 3 ");
}

// As after the restart of their router. Each then hears what is meant for the other, so neither notices a silence.
TEST_F(Connecting, NeighboursMaySwapPorts)
{
    NearNetwork host({1, 1}), ann({7, 1}, 101), ben({7, 2}, 102);
    ben.SetProgram(1);
    Join({&host, &ann, &ben});
    ann.MoveTo({7, 2}, false);
    ben.MoveTo({7, 1}, false);
    // A minute is enough for any timeout to show, and the list must still have both without
    // brackets.
    Run(60);
    EXPECT_EQ(Players(host), "1 2 3 ");
}

// Or else she could have the host send everything to somebody who has never asked for it. Her neighbour may know half
// of her connect ID, if he was once her host.
TEST_F(Connecting, ANewAddressHasToAnswer)
{
    NearNetwork host({1, 1}), ann({7, 1}), neighbour({7, 5}), stranger({9, 1});
    Join({&host, &ann});
    // This refers to the host's own entry for Ann, so later changes of its source are seen here,
    // and it gives the test the connect ID that an outsider would have to know.
    const RKNetPlayer& record = *host.GetPlayerList().GetPlayer(2);
    const auto showID = [&](const SocketAddress& from, std::int32_t connectID) {
        const std::unique_ptr<RKMessage> request = NewConnectRequest(7, connectID, "");
        request->isGuaranteed = false;
        host.Forge(from, RKNetwork::RKNETWORK_INVALID_ID, *request);
    };
    // Even with the right connect ID neither address becomes hers without an answer, because
    // nobody at these two places replies.
    showID({9, 1}, record.connectID);
    showID({7, 5}, record.connectID);
    for (int second = 0; second < 10; ++second) {
        auto message = std::make_unique<RKMessage>();
        // With 900 bytes a second meant for Ann, a redirected stream would show at once. Fewer
        // than 20 bytes in ten seconds leave room for a short question only.
        message->SetData(std::vector<std::uint8_t>(900));
        host.SendRKMessage(2, std::move(message));
        Run(1);
    }
    EXPECT_EQ(record.source, SocketAddress(7, 1));
    for (NearNetwork* other : {&neighbour, &stranger}) {
        const std::size_t bytes = other->CountBytesReceived();
        EXPECT_TRUE(bytes > 0 && bytes < 20) << bytes;
    }

    // Nor can a request from a made-up address become one from his own.
    host.Forge({50, 1}, RKNetwork::RKNETWORK_INVALID_ID, *NewConnectRequest(50, 5, ""));
    showID({9, 1}, 5);
    Run(1);
    EXPECT_EQ(stranger.CountBytesReceived(), 0u);

    // None of these can be right, as exclusive or with a number other than 0 always changes the
    // ID. After so many wrong ones even the right ID gets no answer in the following second.
    for (int guess = 1; guess < 1000; ++guess)
        showID({7, 5}, record.connectID ^ guess);
    showID({7, 5}, record.connectID);
    Run(1);
    EXPECT_EQ(neighbour.CountBytesReceived(), 0u);
}

TEST_F(Connecting, WhoGivesUpMayTryAgainAtOnce)
{
    // Giving up after 0.1 to 1.9 seconds cuts the joining off at many different stages, and a new
    // attempt from another port has to succeed within 2 seconds after each.
    for (int tenths = 1; tenths < 20; ++tenths) {
        NearNetwork host({1, 1}), ann({7, 1}), annAgain({7, 2});
        host.Connect();
        ann.Connect("host");
        Run(0.1 * tenths);
        ann.Disconnect();
        annAgain.Connect("host");
        Run(2);
        EXPECT_EQ(annAgain.GetConnectStatus(), RKNETWORK_CONNECTED) << tenths;
    }
}

// Her own datagrams are lost, or she has stood still and finds old ones of the host.
TEST_F(Connecting, WhoIsGivenUpHearsOfIt)
{
    NearNetwork host({1, 1}), ann({2, 1}), ben({3, 1});
    Join({&host, &ann, &ben});
    ann.isMute = true;
    // Ann still receives but is not heard. The host drops her, and its notice reaches her, so she
    // gives up with the same reason.
    Run(52);
    EXPECT_EQ(Players(host), "1 (2) 3 ");
    EXPECT_EQ(ann.GetConnectStatus(), RKNETWORK_ERROR_NOT_CONNECTED);
    EXPECT_EQ(ann.GetBootReason(), RKNetwork::TIMED_OUT);

    host.SendRKMessage(3, std::make_unique<RKMessage>());
    // This puts a datagram into Ben's mail before the clock jumps. Finding it after 50 seconds
    // must not pass for a sign of life from the host.
    host.Update();
    time.Step(50);
    ben.Update();
    EXPECT_EQ(ben.GetConnectStatus(), RKNETWORK_ERROR_NOT_CONNECTED);
    EXPECT_EQ(ben.GetBootReason(), RKNetwork::TIMED_OUT);
}

TEST_F(Connecting, NobodyLooksLikeAnotherPlayer)
{
    NearNetwork host({1, 1}), ann({2, 1}), ben({3, 1});
    host.RequireAdmission({0});
    Join({&host, &ann, &ben});
    host.Admit(2);
    host.Admit(3);
    ann.SetName("Ann");
    ben.SetName("Ben");
    // The second column is the name that the host shows afterwards. Names that match Ann's but for
    // case, spaces or invisible characters, or that are blank, leave Ben as he was; a line break
    // becomes a space. The last name is written in pieces because the e would otherwise be read as
    // part of the escape before it.
    const std::pair<RKString, const char*> cases[] = {
        {"ANN", "Ben"},
        {" Ann\xAD\n", "Ben"},
        {RKString(u"\u200BAnn"), "Ben"},
        {"\t\xA0", "Ben"},
        {"Ben\nAnn: I", "Ben Ann: I"},
        {"Ren\xE9"
         "e",
         "Ren\xE9"
         "e"},
    };
    for (const auto& [wanted, seen] : cases) {
        time.Step(10);
        ben.SetName(wanted);
        Run(1);
        EXPECT_STREQ(host.GetPlayerList().GetPlayer(3)->GetName().GetCString().c_str(), seen) << wanted;
    }
}

TEST_F(Connecting, TheHostHearsOfNewPlayersOnlyWhatTheyMaySay)
{
    constexpr std::uint8_t ANSWER = 33, CHAT = 43;
    NearNetwork host({1, 1}), ann({2, 1}), ben({3, 1});
    host.RequireAdmission({ANSWER});
    Join({&host, &ann, &ben});
    // Sends a message with this opening byte and tells whether it became an event at the host. The
    // event is removed at the same time, so that the next call starts afresh. Run would have
    // cleared it before anybody looked.
    const auto hears = [&](NearNetwork& from, std::uint8_t opening) {
        auto message = std::make_unique<RKMessage>();
        message->SetData(&opening, 1);
        from.SendRKMessage(1, std::move(message));
        from.Update();
        host.Update();
        return g_kEventManager.RemoveEventsForDestination(&host, ET_NETWORK_MESSAGE_EVENT);
    };
    EXPECT_TRUE(hears(ann, ANSWER));
    EXPECT_FALSE(hears(ann, CHAT));
    host.Admit(2);
    // Admission lifts the limit for Ann alone; Ben, who still waits, may say no more than before.
    EXPECT_TRUE(hears(ann, CHAT));
    EXPECT_FALSE(hears(ben, CHAT));
}

// Each of its programs has a number and a port of its own. One that is admitted makes room for the next.
TEST_F(Connecting, OneAddressCannotTakeAllPlaces)
{
    NearNetwork host({1, 1});
    host.RequireAdmission({0});
    host.Connect();
    std::vector<std::unique_ptr<NearNetwork>> programs;
    // Fifteen programs ask from one address, and the host counts itself besides those it lets
    // wait. The limit has to stay below 14 for both checks to mean something: otherwise all
    // fifteen would be in after the admission.
    for (std::uint16_t i = 2; i < 17; ++i) {
        programs.push_back(std::make_unique<NearNetwork>(SocketAddress(2, i), 100 + i));
        programs.back()->Connect("host");
    }
    Run(3);
    EXPECT_EQ(host.GetNumPlayers(), 1 + RKNetwork::MAX_WAITING_PER_ADDRESS);
    host.Admit(2);
    Run(3);
    EXPECT_EQ(host.GetNumPlayers(), 2 + RKNetwork::MAX_WAITING_PER_ADDRESS);
}

// Or else a few who acknowledge nothing could have the host stand still, by asking to join from other ports.
TEST_F(Connecting, ARequestCostsNoMoreWhenMuchWaitsForAPlayer)
{
    constexpr std::uint32_t HOME = 7;
    NearNetwork host({1, 1}), ann({HOME, 1});
    Join({&host, &ann});
    // Ten updates deal with 998 requests each, every one from another port and with a connect ID
    // of its own.
    const auto measure = [&] {
        const std::clock_t start = std::clock(); // counts what this program does, not how long it takes
        for (int update = 0; update < 10; ++update) {
            for (std::uint16_t port = 2; port < 1000; ++port)
                host.Forge({HOME, port}, RKNetwork::RKNETWORK_INVALID_ID, *NewConnectRequest(HOME, port << 20, ""));
            host.Update();
        }
        return std::clock() - start;
    };
    const std::clock_t before = measure();
    // Fills Ann's queue until the host refuses more; she is not updated meanwhile and acknowledges
    // nothing.
    while (host.SendRKMessage(2, std::make_unique<RKMessage>()) == RKNETWORK_OKAY)
        continue;
    // The factor of 10 absorbs the noise of a measurement, but not a search through the whole
    // queue for each request.
    EXPECT_LT(measure(), 10 * before);
}

TEST_F(Connecting, TheGoodbyeIsShort)
{
    NearNetwork host({1, 1}), ann({2, 1}), ben({3, 1});
    Join({&host, &ann, &ben});
    // Nothing here steps the clock except the waiting within Disconnect, so the difference is the
    // time that a player would have to wait.
    const auto timeGoodbye = [](RKNetwork& network) {
        const double start = Clock::Seconds();
        network.Disconnect();
        return Clock::Seconds() - start;
    };
    EXPECT_LT(timeGoodbye(ann), 1.1); // the host stands still just now
    // Ben has heard nothing from the host for 8 seconds and therefore no longer waits for its
    // answer.
    time.Step(8);
    EXPECT_LT(timeGoodbye(ben), 0.1);
}

TEST_F(Connecting, IsAStar)
{
    NearNetwork host({1, 1}), ann({2, 1}), ben({3, 1});
    Join({&host, &ann, &ben});
    // A client can reach the host or everybody, but no other client directly.
    EXPECT_EQ(ann.SendRKMessage(3, std::make_unique<RKMessage>()), RKNETWORK_ERROR_INVALID_ADDRESS);
    EXPECT_EQ(ann.SendRKMessage(0, std::make_unique<RKMessage>()), RKNETWORK_OKAY);
    const auto group = [] {
        auto made = std::make_unique<RKNetGroup>();
        made->SetName("NoMe");
        // There is no player 77, and the host leaves him out when it adds the group.
        for (const int netID : {2, 3, 77})
            made->AddPlayerToGroup(netID);
        return made;
    };
    std::unique_ptr<RKNetGroup> first = group(), second = group();
    EXPECT_TRUE(host.AddGroup(first));
    // The name is taken, so the call fails, and it must leave the second group with the caller; a
    // null pointer here would mean that it was lost.
    EXPECT_FALSE(host.AddGroup(second) || !second);
    // Names of groups are compared with regard to case.
    EXPECT_EQ(host.SendRKMessageToGroup("nome", std::make_unique<RKMessage>()), RKNETWORK_ERROR_GROUP_NOT_FOUND);
    EXPECT_EQ(host.SendRKMessageToGroup("NoMe", std::make_unique<RKMessage>()), RKNETWORK_OKAY);
    EXPECT_FALSE(host.GetGroup("NoMe")->IsPlayerInGroup(77));
    EXPECT_EQ(host.GetNumPlayers(), 3);
    EXPECT_EQ(ann.Disconnect(), RKNETWORK_OKAY); // the host does not answer meanwhile
    EXPECT_EQ(ann.Disconnect(), RKNETWORK_ERROR_NOT_CONNECTED);
    Run(1);
    EXPECT_EQ(Players(host), "1 (2) 3 ");
    EXPECT_EQ(Players(ben), "1 (2) 3 ");
}

// As a script of the host does it, and as a client would like to.
TEST_F(Connecting, OnlyTheHostThrowsPlayersOut)
{
    NearNetwork host({1, 1}), ann({2, 1}), ben({3, 1});
    Join({&host, &ann, &ben});
    // Ann tries to boot, sign off and rename player 3, and the host must ignore all three. The
    // same boot message sent by the host itself takes effect below.
    ann.SendRKMessage(1, NewBoot(3, RKNetwork::SERVER_BOOTED_YOU));
    ann.SendRKMessage(1, NewDisconnect(3, 3));
    ann.SendRKMessage(1, NewNameChange(3, 3, "Ann's friend"));
    Run(1);
    EXPECT_EQ(Players(host), "1 2 3 ");
    EXPECT_EQ(host.GetPlayerList().GetPlayer(3)->GetName().GetCString(), "somebody");

    host.SendRKMessage(0, NewBoot(3, RKNetwork::SERVER_BOOTED_YOU));
    Run(1);
    EXPECT_EQ(Players(host), "1 2 (3) ");
    EXPECT_EQ(Players(ann), "1 2 (3) ");
    EXPECT_EQ(ben.GetBootReason(), RKNetwork::SERVER_BOOTED_YOU);
    EXPECT_EQ(ben.GetConnectStatus(), RKNETWORK_ERROR_NOT_CONNECTED);
}

TEST_F(Connecting, APlayerWhoWasThrownOutIsNoLongerHeard)
{
    NearNetwork host({1, 1}), ann({2, 1});
    Join({&host, &ann});
    // Forges a message with Ann's address and number and tells whether it led to an event of the
    // given type. The first use shows that such a forgery is heard while she is still a player;
    // without it the later silence would prove nothing.
    const auto tells = [&](std::int32_t eventType, std::unique_ptr<RKMessage> message) {
        host.Forge({2, 1}, 2, *message);
        host.Update();
        return g_kEventManager.RemoveEventsForDestination(&host, eventType);
    };
    EXPECT_TRUE(tells(ET_NETWORK_MESSAGE_EVENT, std::make_unique<RKMessage>()));

    host.SendRKMessage(0, NewBoot(2, RKNetwork::YOU_ARE_BANNED));
    Run(1);
    EXPECT_FALSE(tells(ET_NETWORK_MESSAGE_EVENT, std::make_unique<RKMessage>()));
    // Several sequence numbers are tried so that the result does not depend on the one the host
    // would expect next.
    for (std::uint16_t number = 0; number < 8; ++number) {
        std::unique_ptr<RKMessage> goodbye = NewDisconnect(2, 2);
        goodbye->sequenceNumber = number;
        EXPECT_FALSE(tells(ET_NETWORK_DELETE_PLAYER, std::move(goodbye))) << number;
    }
}

TEST_F(Connecting, StrangersCannotFillTheHost)
{
    NearNetwork host({1, 1}), ann({2, 1});
    const RKString password = "secret";
    host.Connect(nullptr, &password);
    Run(1);
    // Sends 300 requests, each from another address, and returns how many of them the host counts
    // as players after one step.
    const auto flood = [&](std::uint16_t sequenceNumber, const char* guess) {
        for (std::uint32_t address = 100; address < 400; ++address) {
            const std::unique_ptr<RKMessage> request = NewConnectRequest(address, 7, guess);
            request->sequenceNumber = sequenceNumber;
            host.Forge({address, 1}, RKNetwork::RKNETWORK_INVALID_ID, *request);
        }
        Run(0.1);
        return host.GetNumPlayers() - 1;
    };
    // A sequence number other than the first gets nobody in. With 0 the places for strangers fill
    // up, but no further, and not even the right password gets more of them in.
    EXPECT_EQ(flood(16383, "guess"), 0);
    EXPECT_EQ(flood(0, "guess"), RKNetwork::MAX_STRANGERS);
    EXPECT_EQ(flood(0, "secret"), RKNetwork::MAX_STRANGERS); // from addresses where nobody answers
    ann.Connect("host", &password);
    Run(1);
    // Ann gets the first free number, so the strangers have used up none, and there is room for
    // her in spite of them.
    EXPECT_EQ(ann.GetLocalID(), 2);
}

// Deletes each network that has got a message.
class Deleter : public RKEventHandlerObject {
    RK_CLASS(Deleter, RKEventHandlerObject, TYPE_OF_BASE)

    Deleter()
    {
        g_kEventManager.GetHandlers().Register<&Deleter::Delete>("Deleter::Delete");
        g_kEventManager.AddBroadcastHandler(ET_NETWORK_MESSAGE_EVENT, this, "Deleter::Delete");
    }
    void Delete(RKEvent* event)
    {
        // Asks for the destruction instead of deleting at once, since the event may come while the
        // network is still at work.
        event->GetSource()->RequestDestroy();
        ++calls;
    }
    int calls = 0;
};

TEST_F(Connecting, MayBeDeletedWhileItSaysGoodbye)
{
    for (const bool timesOut : {true, false}) {
        NearNetwork host({1, 1});
        // Not held by a smart pointer, because in the first round the handler brings about its end
        // and a second delete would follow.
        auto* const ann = new NearNetwork({2, 1});
        Join({&host, ann});
        for (int i = 0; i < 3; ++i) { // to herself, one in each datagram
            auto message = std::make_unique<RKMessage>();
            message->SetData(std::vector<std::uint8_t>(900));
            ann->SendRKMessage(ann->GetLocalID(), std::move(message));
        }
        // Made only now, so that it hears nothing of the joining.
        Deleter deleter;
        if (timesOut) {
            // The jump is far beyond any timeout, so a single update has both messages to deliver
            // and a connection to give up.
            time.Step(100);
            ann->Update();
        } else {
            delete ann;
        }
        EXPECT_GT(deleter.calls, 0) << timesOut;
        // Only the host may be left, whichever way Ann went.
        EXPECT_EQ(RKNetwork::GetAll().size(), 1u) << timesOut;
    }
}

TEST_F(Connecting, WritesTrafficStatistics)
{
    NearNetwork host({1, 1}), ann({2, 1});
    host.EnableProfiling();
    Join({&host, &ann});
    for (int second = 0; second < 5; ++second) {
        auto message = std::make_unique<RKMessage>();
        message->SetData(std::vector<std::uint8_t>(97));
        host.SendRKMessage(2, std::move(message));
        Run(1);
    }
    // The 97 bytes of data and 5 of header make 102 in each second.
    EXPECT_NEAR(host.GetPlayerList().GetPlayer(2)->sent.perSecond, 102, 20); // with header; acknowledgements ride along
    // The file is read after this because the host writes its profile when it disconnects.
    host.Disconnect();
    const std::string profile = ReadFile("netprofile0.txt").value_or("");
    EXPECT_EQ(profile.find("HOST profile\n\n----"), 0u);
    EXPECT_NE(profile.find("Network info for player: somebody\n"), std::string::npos);
    EXPECT_NE(profile.find("Sent BPS: "), std::string::npos);
}

TEST_F(Connecting, ReportsWhatFailsAndTriesAgain)
{
    ASSERT_TRUE(SetSetting("Local Address", "127.9.0.1"));
    Socket taken;
    // Occupies the port, so that the attempt to be a host fails until this socket is closed.
    ASSERT_TRUE(taken.OpenDatagram(22109));
    RKWinsockNetwork network;
    network.SetPortNumber(22109);
    // Joins the status and the number of lines written to the error output in one text. Each
    // failure has to give exactly one line, and a success none.
    const auto attempt = [&](const char* host) {
        testing::internal::CaptureStderr();
        const std::int32_t status = network.Connect(host);
        const std::string said = testing::internal::GetCapturedStderr();
        return Format("%d, lines: %d", status, static_cast<int>(std::ranges::count(said, '\n')));
    };
    EXPECT_EQ(attempt(nullptr), "13, lines: 1");
    EXPECT_EQ(attempt("no such host"), "11, lines: 1");
    EXPECT_EQ(attempt("127.9.0.1"), "11, lines: 1");
    EXPECT_EQ(network.GetConnectStatus(), RKNETWORK_ERROR_NOT_CONNECTED);
    taken.Close();
    // The same object has to succeed after three failures, so none of them may leave anything
    // open.
    EXPECT_EQ(attempt(nullptr), "0, lines: 0");
}

TEST_F(Connecting, KeepsTheBannedOut)
{
    const struct {
        const char* line;
        const char* address;
        bool isBanned;
    } cases[] = {
        {"10.0.255.255", "10.0.7.9", true}, {"10.0.255.255", "10.1.0.1", false},  {"127.0.0.9\r", "127.0.0.9", true},
        {"localhost", "127.0.0.1", true},   {"no such host", "127.0.0.1", false}, {"", "127.0.0.9", false},
    };
    // One list serves all cases, so it has to notice each time that the file has been replaced.
    // Before the first case there is no file, and nobody is banned.
    BanList list;
    const auto isBanned = [&](const char* address) { return list.IsBanned(LookUpHost(address).front()); };
    EXPECT_FALSE(isBanned("127.0.0.9"));
    for (const auto& test : cases) {
        ASSERT_TRUE(ReplaceFile("banlist.txt", std::string("\n") + test.line + "\n"));
        EXPECT_EQ(isBanned(test.address), test.isBanned) << test.line;
    }
    // The file ends without a line break, so Add has to begin a new line; otherwise the next
    // address would run into this one and both would be lost.
    ASSERT_TRUE(ReplaceFile("banlist.txt", "127.0.0.4"));
    BanList::Add(LookUpHost("127.0.0.5").front());
    BanList::Add("127.0.0.6\n");
    EXPECT_TRUE(isBanned("127.0.0.4") && isBanned("127.0.0.5") && isBanned("127.0.0.6"));
}

} // namespace
