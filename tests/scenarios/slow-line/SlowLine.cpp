// A host and a client, each with an address of its own, on a line on which every datagram takes a tenth of a second.

#include "platform/Clock.h"
#include "platform/Format.h"
#include "platform/Socket.h"
#include "tests/stage/Director.h"
#include "tests/stage/Stage.h"

namespace slow_line {

constexpr std::uint16_t PORT = 22101;

// Logs a datagram that has arrived. False if there is none.
static bool Receive(const Stage& stage, Socket& socket, SocketAddress& from)
{
    char text[16];
    const int length = socket.ReceiveFrom(text, sizeof text, from);
    if (length < 0)
        return false;
    stage.Log(Format("%.3f %.*s from %s", Clock::Seconds(), length, text, DottedAddress(from.ip).c_str()));
    return true;
}

static Play Host(Stage& stage)
{
    Socket socket;
    socket.OpenDatagram(PORT);
    SocketAddress from;
    for (int answers = 0; answers < 2; co_yield 1) {
        if (!Receive(stage, socket, from))
            continue;
        socket.SendTo("pong", 4, from);
        ++answers;
    }
}
static const CompiledPart host("slow-line", "host", Host);

static Play Client(Stage& stage)
{
    Socket socket;
    socket.OpenDatagram();
    SocketAddress from;
    for (int i = 0; i < 2; ++i) {
        socket.SendTo("ping", 4, {LookUpHost("127.0.1.1").front(), PORT});
        while (!Receive(stage, socket, from))
            co_yield 1;
    }
}
static const CompiledPart client("slow-line", "client", Client);

static Play Direct(Director& director)
{
    director.AddRouter("127.0.1.1", "127.0.0.2", PORT, {.shortest = 0.1, .longest = 0.1})
        .Translate("127.0.0.4", "127.0.3.4");
    director.Start("host", {.address = "127.0.0.2"});
    director.Start("client", {.address = "127.0.0.4"});
    co_return;
}
static const CompiledPart direct("slow-line", Direct);

} // namespace slow_line
