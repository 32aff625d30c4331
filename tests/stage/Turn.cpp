#include "tests/stage/Turn.h"

#include <cerrno>
#include <poll.h>
#include <stdexcept>
#include <sys/socket.h>
#include <unistd.h>

namespace turn_socket {

// Real seconds that a program may take for one turn. Loading under the sanitizers is slow; only one that hangs takes
// longer.
constexpr int LONGEST_TURN = 120;

static std::uint64_t WaitForTurn(int socket)
{
    std::uint64_t now;
    for (;;) {
        const ssize_t size = recv(socket, &now, sizeof now, 0);
        if (size == sizeof now)
            return now;
        // Without a director there is nobody to play for.
        if (size >= 0 || errno != EINTR)
            _exit(1);
    }
}

} // namespace turn_socket

// The first second of 2000 is at 0, for all programs.
TurnTime::TurnTime(int socket_) : socket(socket_) { SteppedTime::Sleep(turn_socket::WaitForTurn(socket)); }

void TurnTime::Sleep(std::uint64_t nanoseconds)
{
    const std::uint64_t wanted = Nanoseconds() + nanoseconds;
    send(socket, &wanted, sizeof wanted, MSG_NOSIGNAL);
    SteppedTime::Sleep(turn_socket::WaitForTurn(socket) - Nanoseconds());
}

TurnGiver::TurnGiver()
{
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, ends))
        throw std::runtime_error("no socket for a program's turns");
    ownEnd = ends[0];
    programsEnd = ends[1];
}

TurnGiver::~TurnGiver()
{
    CloseProgramsEnd();
    close(ownEnd);
}

void TurnGiver::CloseProgramsEnd()
{
    if (programsEnd >= 0)
        close(programsEnd);
    programsEnd = -1;
}

std::uint64_t TurnGiver::Give(std::uint64_t now)
{
    if (send(ownEnd, &now, sizeof now, MSG_NOSIGNAL) != sizeof now)
        return NEVER;
    pollfd answer{ownEnd, POLLIN, 0};
    if (poll(&answer, 1, turn_socket::LONGEST_TURN * 1000) == 0)
        throw std::runtime_error("a program does not end its turn");
    std::uint64_t wanted;
    return recv(ownEnd, &wanted, sizeof wanted, 0) == sizeof wanted ? wanted : NEVER;
}
