// Around the story: who comes and goes, the line between them, and a stranger who knows the cipher.

#include "network/PeerLink.h"
#include "network/RKEncrypt.h"
#include "platform/Clock.h"
#include "platform/Socket.h"
#include "tests/stage/Director.h"
#include "tests/stage/Stage.h"

#include <csignal>
#include <random>

namespace network {

constexpr std::uint16_t PORT = 22101;
constexpr double TICK = 1.0 / 32;

// A goodbye in Ben's name, as it would look on the line.
static std::vector<std::uint8_t> ForgeGoodbye()
{
    std::vector<std::uint8_t> bytes(512);
    PeerLink link;
    link.Queue(NewDisconnect(3, 0), 512);
    bytes[0] = 3;
    bytes.resize(1 + link.Build(std::span(bytes).subspan(1), Clock::Seconds()));
    RKEncrypt("PemvKorax!").Encrypt(std::span(bytes).subspan(1));
    return bytes;
}

static Play Stranger(Stage&)
{
    Socket socket;
    socket.OpenDatagram();
    const SocketAddress host(LookUpHost("127.0.1.1").front(), PORT);
    const std::vector<std::uint8_t> goodbye = ForgeGoodbye();
    std::minstd_rand random(1);
    for (int tick = 0; tick < 60 * 32; ++tick) {
        for (int i = 0; i < 100; ++i) {
            std::vector<std::uint8_t> bytes(i % 3 ? random() % 512 : 0);
            for (std::uint8_t& byte : bytes)
                byte = static_cast<std::uint8_t>(random());
            if (!bytes.empty() && bytes[0] == '\\')
                bytes[0] = 0;
            if (i % 3 == 2)
                bytes = goodbye;
            socket.SendTo(bytes.data(), bytes.size(), host);
        }
        co_yield 1;
    }
}
static const CompiledPart stranger("network", "stranger", Stranger);

static Play Direct(Director& director)
{
    LossyRouter& router =
        director.AddRouter("127.0.1.1", "127.0.0.2", PORT, {.lost = 0.3, .doubled = 0.1, .longest = 4 * TICK});
    router.Translate("127.0.0.2", "127.0.2.2"); // Ann has the host's own address, as happens between two homes
    router.Translate("127.0.0.4", "127.0.2.4"); // Ben and Kim share a house
    router.Translate("127.0.0.5", "127.0.2.4");
    router.Translate("127.0.0.6", "127.0.3.5");
    const auto logged = [&](const char* line, double longest) {
        return Wait([&director, line] { return director.HasLogged(line); }, longest);
    };
    const Director::Options annsPlace{.address = "127.0.0.2", .window = false};

    director.Start("host", {.address = "127.0.0.2", .window = false});
    co_yield logged("host: players: 1 Vera", 10);
    Program* ann = &director.Start("ann", annsPlace);
    co_yield logged("ann: players: 1 Vera 2 Ann", 20);
    director.Start("ben", {.address = "127.0.0.4", .window = false});
    co_yield logged("ben: players: 1 Vera 2 Ann 3 Ben", 20);
    co_yield logged("ann: players: 1 Vera 2 Ann 3 Ben", 20);
    Program& kim = director.Start("kim", {.address = "127.0.0.5", .window = false});
    co_yield Wait([&] { return kim.HasEnded(); }, 60);
    Program& lou = director.Start("lou", {.address = "127.0.0.6", .window = false});
    co_yield Wait([&] { return lou.HasEnded(); }, 60);

    director.Log("direction: talk");
    for (const char* who : {"host: has heard all in time", "ann: has heard all in time", "ben: has heard all in time"})
        co_yield logged(who, 200);
    director.Log("direction: load");
    co_yield logged("ben: has loaded", 70);

    ann->Signal(SIGKILL);
    co_yield 20.0;
    ann = &director.Start("ann", annsPlace);
    co_yield logged("ben: players: 1 Vera 3 Ben 4 Ann", 20);
    ann->Signal(SIGKILL);
    co_yield 44.0;
    director.Log("direction: nobody has missed her yet");
    co_yield logged("host: player 4 has gone", 2);
    co_yield logged("ben: player 4 has gone", 10);
    co_yield 16.0;

    director.Log("direction: stranger");
    const Program& nobody = director.Start("stranger", {.address = "127.0.0.7", .window = false});
    co_yield Wait([&] { return nobody.HasEnded(); }, 70);
    co_yield 5.0;
    director.Log("direction: end");
}
static const CompiledPart direct("network", Direct);

} // namespace network
