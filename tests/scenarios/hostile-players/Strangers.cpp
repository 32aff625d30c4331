// Programs that know the protocol but never pass the script check. They come from one address, all at once.

#include "framework/texts/RKString.h"
#include "network/PeerLink.h"
#include "network/RKEncrypt.h"
#include "platform/Clock.h"
#include "platform/Format.h"
#include "platform/Socket.h"
#include "tests/stage/Stage.h"

#include <array>

namespace hostile_players {

constexpr std::size_t DATAGRAM = 512;
static const SocketAddress& GetHost()
{
    // Looked up at the first call and kept for all later ones.
    static const SocketAddress host(LookUpHost("127.0.1.1").front(), 22101);
    return host;
}

// One client with a socket and a link of its own. A datagram starts with the sender's number in
// the clear; the encrypted rest is the count of messages and then the messages themselves.
class Stranger {
public:
    explicit Stranger(std::int32_t connectID_) : connectID(connectID_)
    {
        // Only queued here; the first Update sends it.
        link.Queue(NewConnectRequest(1, connectID, RKString()), DATAGRAM);
    }

    void Update()
    {
        SocketAddress from;
        std::uint8_t bytes[DATAGRAM];
        // Takes all datagrams that have arrived; a negative length means that none is left.
        for (int length; (length = socket.ReceiveFrom(bytes, sizeof bytes, from)) >= 0;) {
            const std::span received(bytes, static_cast<std::size_t>(length));
            // One byte is only the sender's number, with nothing behind it to decrypt.
            if (length < 2)
                continue;
            cipher.Decrypt(received.subspan(1));
            link.Receive(received.subspan(1), Clock::Seconds(), arrivals);
        }
        while (const std::unique_ptr<RKMessage> message = link.TakeNextSystemMessage()) {
            SystemContent content;
            // The host's answer to the request brings the player number. Until then id stays -1
            // and IsConnected is false.
            if (message->GetType() == RKMESSAGE_CONNECT && ReadContent(*message, content))
                id = content.playerID;
        }
        // The link writes from the second byte on and leaves the first to Send. A size of 0 means
        // there is nothing to send now.
        if (const std::size_t size = link.Build(std::span(bytes).subspan(1), Clock::Seconds()))
            Send({bytes, size + 1});
    }
    bool IsConnected() const { return id > 0; }

    // From a place that does not answer, as if he were there now.
    std::size_t PretendToMove(Socket& to) const
    {
        // Carries the connectID of the stranger who is already connected, but leaves through
        // another socket, so the host sees him at a second address. The result is the number of
        // bytes sent, to be compared with what comes back there.
        const std::unique_ptr<RKMessage> request = NewConnectRequest(1, connectID, RKString());
        // It goes out past the link, which could not repeat it.
        request->isGuaranteed = false;
        std::array<std::uint8_t, DATAGRAM> bytes{0xFF, 1};
        const auto size = static_cast<std::size_t>(request->Serialize(std::span(bytes).subspan(2)));
        // The count byte is encrypted together with the message: a message of 20 bytes makes 21
        // encrypted and 22 sent.
        cipher.Encrypt(std::span(bytes).subspan(1, size + 1));
        to.SendTo(bytes.data(), size + 2, GetHost());
        return size + 2;
    }
    void KeepAlive() { link.Queue(std::make_unique<RKDoNothingMessage>(), DATAGRAM); }

    // As many empty messages as a datagram holds.
    void SendNothing()
    {
        std::array<std::uint8_t, DATAGRAM> bytes{};
        bytes[1] = 170;
        // Each message takes three bytes, the third left at zero. After the two leading bytes
        // there is room for (512 - 2) / 3 = 170, the count given above; the last one starts at
        // 509.
        for (std::size_t i = 2; i + 3 <= bytes.size(); i += 3)
            bytes[i] = RKMESSAGE_STANDARD, bytes[i + 1] = 3;
        Send(bytes);
    }

    // The last fragment of a message that has no others.
    void SendFragment(std::uint16_t number)
    {
        RKMessage message;
        // 400 bytes that the host can never put together, since no other part with this number
        // follows.
        message.SetData(std::vector<std::uint8_t>(400));
        message.isGuaranteed = message.isMultiPart = true;
        message.part = 254;
        message.sequenceNumber = number;
        std::array<std::uint8_t, DATAGRAM> bytes{};
        bytes[1] = 1;
        message.Serialize(std::span(bytes).subspan(2));
        Send(bytes);
    }

private:
    // Fills in the first byte and encrypts in place, so the buffer cannot be sent a second time.
    // Before the host has given a number, -1 becomes 0xFF.
    void Send(std::span<std::uint8_t> bytes)
    {
        bytes[0] = static_cast<std::uint8_t>(id);
        cipher.Encrypt(bytes.subspan(1));
        socket.SendTo(bytes.data(), bytes.size(), GetHost());
    }

    // Opens itself while the members are constructed, so each stranger has a port of his own from
    // the start.
    struct OpenSocket : Socket {
        OpenSocket() { OpenDatagram(); }
    } socket;
    PeerLink link;
    RKEncrypt cipher{"PemvKorax!"};
    std::int32_t id = -1, connectID;
    std::uint32_t arrivals = 0;
};

static Play Crowd(Stage& stage)
{
    std::array<std::unique_ptr<Stranger>, 15> strangers;
    for (std::int32_t i = 0; i < std::ssize(strangers); ++i)
        strangers[static_cast<std::size_t>(i)] = std::make_unique<Stranger>((i + 1) << 20); // each a program of its own
    Socket asker, victim;
    asker.OpenDatagram();
    victim.OpenDatagram();
    std::size_t bytesSent = 0, bytesSuffered = 0;
    std::size_t mostConnected = 0;
    int answers = 0, seconds = 0;
    std::uint16_t number = 0;
    // One pass is one tick, since the yield stands in the loop's step. The strangers go on after
    // the round, until another part has logged that their places are free.
    for (int tick = 0; !stage.HasLogged("their places are free again"); ++tick, co_yield 1) {
        const bool isFight = !stage.HasLogged("the round is over");
        std::size_t connected = 0;
        for (const auto& stranger : strangers) {
            stranger->Update();
            if (tick % 64 == 0)
                stranger->KeepAlive();
            connected += stranger->IsConnected();
            // Half a period away from the KeepAlive above, so the two never fall on the same tick.
            if (isFight && tick % 64 == 32 && stranger->IsConnected())
                bytesSent += stranger->PretendToMove(victim);
            // Ten datagrams per tick from each connected stranger, about 320 a second.
            for (int i = 0; isFight && i < 5 && stranger->IsConnected(); ++i) {
                stranger->SendNothing();
                // The numbers stay within 1 to 16000 (15999 gives 16000, 16000 gives 1). All
                // strangers share the counter, so neighbouring fragments differ.
                stranger->SendFragment(++number % 16000 + 1);
            }
        }
        // The highest number connected at one time, as some may lose their places later.
        mostConnected = std::max(mostConnected, connected);

        SocketAddress from;
        char reply[2048];
        // Ten queries a tick are about 320 a second, far more than the host is expected to answer.
        for (int i = 0; isFight && i < 10; ++i)
            asker.SendTo("\\status\\", 8, GetHost());
        while (asker.ReceiveFrom(reply, sizeof reply, from) >= 0)
            ++answers;
        for (int length; (length = victim.ReceiveFrom(reply, sizeof reply, from)) >= 0;)
            bytesSuffered += static_cast<std::size_t>(length);
        seconds += isFight && tick % 32 == 0;
    }
    stage.Log(Format("of 15 requests %d are answered", static_cast<int>(mostConnected)));
    // Up to five answers a second and ten to spare count as "now and then": after 20 seconds that
    // is fewer than 110 for some 6400 queries. No answer at all fails as well.
    stage.Log(Format("server queries are answered %s",
                     answers > 0 && answers < 5 * seconds + 10 ? "now and then" : "every time"));
    // The address that was named should hear something, but less than was sent in its name;
    // otherwise the host would multiply the traffic.
    stage.Log(Format("whoever is said to have moved gets %s",
                     bytesSuffered > 0 && bytesSuffered < bytesSent ? "a question" : "what another one asked for"));
}
static const CompiledPart crowd("hostile-players", "crowd", Crowd);

// Has the address of an honest player, as if they shared a home, and speaks in his name.
static Play Neighbour(Stage& stage)
{
    Socket socket;
    socket.OpenDatagram();
    const RKEncrypt cipher("PemvKorax!");
    while (!stage.HasLogged("the round is over")) {
        // The first byte names the player, so each datagram claims to come from one of the players
        // 2 to 5.
        for (std::uint8_t player = 2; player < 6; ++player) {
            auto destruction = std::make_unique<RKMessage>();
            const std::uint8_t opcode = SELF_DESTRUCT_REQUEST_MESSAGE;
            destruction->SetData(&opcode, 1);
            // A new link each time, so it knows nothing of the numbering in the real player's
            // connection.
            PeerLink link;
            link.Queue(std::move(destruction), DATAGRAM);
            link.Queue(NewDisconnect(player, 0), DATAGRAM);
            std::array<std::uint8_t, DATAGRAM> bytes{player};
            const std::size_t size = 1 + link.Build(std::span(bytes).subspan(1), Clock::Seconds());
            cipher.Encrypt(std::span(bytes).subspan(1, size - 1));
            socket.SendTo(bytes.data(), size, GetHost());
        }
        co_yield 1.0;
    }
}
static const CompiledPart neighbour("hostile-players", "neighbour", Neighbour);

} // namespace hostile_players
