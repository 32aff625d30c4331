/*
 * Answers server queries and sends heartbeats through the Host, which supplies both the sections
 * of text and the way out. ParseQuery looks for known keys and collects the matching sections in a
 * Reply, which packs them into numbered datagrams. Think and SendStateChanged both lead to
 * SendHeartbeat. The two sides share quickHeartbeatsLeft: a query sets it to zero, which ends the
 * quick heartbeats.
 */
#include "network/listing/QueryReporter.h"

#include "network/listing/KeyValueText.h"
#include "network/listing/MasterServer.h"
#include "platform/Format.h"

// Collects the sections of one reply and sends them in as few datagrams as they fit.
class QueryReporter::Reply {
public:
    Reply(Host& host_, const SocketAddress& to_, std::uint32_t queryNumber_)
        : host(host_), to(to_), queryNumber(queryNumber_)
    {}

    // A section stays in one datagram if it can. A longer one is split between its pairs.
    void Append(std::string_view section)
    {
        if (section.size() <= LONGEST_REPLY)
            return AppendWhole(section);
        // What is pending goes first, so the long section starts in a fresh datagram.
        Send();
        for (const auto& [key, value] : KeyValueText::Split(section))
            AppendWhole(KeyValueText::Pair(key, value));
    }

    void Send()
    {
        // An empty text sends nothing and uses up no number. The second datagram of query 7 ends
        // in \queryid\7.2.
        if (!text.empty())
            host.SendDatagram(to, text + Format("\\queryid\\%u.%d", queryNumber, ++packetNumber));
        text.clear();
    }

private:
    void AppendWhole(std::string_view piece)
    {
        // With 900 characters pending, a piece of 500 would make 1400, so the 900 are sent and the
        // piece starts the next datagram.
        if (text.size() + piece.size() >= LONGEST_REPLY)
            Send();
        text += piece;
    }

    Host& host;
    SocketAddress to;
    std::uint32_t queryNumber;
    int packetNumber = 0;
    std::string text;
};

void QueryReporter::ParseQuery(std::string_view query, const SocketAddress& sender)
{
    static constexpr std::pair<const char*, std::string (Host::*)() const> sections[] = {
        {"basic", &Host::BasicCallback},
        {"info", &Host::InfoCallback},
        {"rules", &Host::RulesCallback},
        {"players", &Host::PlayersCallback},
    };
    constexpr std::size_t longestChallenge = 128;
    const auto find = [query](std::string_view key) { return KeyValueText::FindValue(query, key); };

    quickHeartbeatsLeft = 0;
    Reply reply(host, sender, ++queryNumber);
    // A key counts even with an empty value, as in the query \info\.
    for (const auto& [key, describe] : sections)
        if (find(key))
            reply.Append((host.*describe)());
    if (find("status"))
        for (const auto& section : sections)
            reply.Append((host.*section.second)());
    if (find("packets")) {
        // Each section after the first starts a new datagram; the first joins what is already
        // pending.
        for (const auto& section : sections) {
            if (&section != sections)
                reply.Send();
            reply.Append((host.*section.second)());
        }
    }
    if (const auto echo = find("echo"))
        reply.Append(KeyValueText::Pair("echo", *echo));
    if (const auto challenge = find("secure"); challenge && challenge->size() <= longestChallenge)
        reply.Append(KeyValueText::Pair("validate", MasterServer::AnswerChallenge(*challenge, secretKey)));
    // Appended even if no key was known, so such a query still gets a reply.
    reply.Append(KeyValueText::FINAL);
    reply.Send();
}

void QueryReporter::Think(std::uint32_t milliseconds)
{
    constexpr std::uint32_t interval = 300000, quickInterval = 30000;
    // The unsigned difference stays right when the clock wraps: from 4294967290 to 5 is 11 ms.
    if (lastHeartbeat && milliseconds - *lastHeartbeat <= interval) {
        if (quickHeartbeatsLeft == 0 || milliseconds - *lastHeartbeat <= quickInterval)
            return;
        --quickHeartbeatsLeft;
    }
    lastHeartbeat = milliseconds;
    SendHeartbeat();
}

// Goes out at once and leaves the timing of Think alone.
void QueryReporter::SendStateChanged(std::int32_t code) { SendHeartbeat(KeyValueText::Pair("statechanged", code)); }

// The port 0 tells the master server to send its queries to the port that the heartbeat came from.
void QueryReporter::SendHeartbeat(const std::string& suffix)
{
    if (master)
        host.SendDatagram(*master, KeyValueText::Pair("heartbeat", 0) +
                                       KeyValueText::Pair("gamename", MasterServer::GAME_NAME) + suffix);
}
