#include "platform/EndSignals.h"

#include "platform/Clock.h"

#include <atomic>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <thread>
#include <unistd.h>

namespace end_signals {

// Seconds since the signal. Under the sanitizers a mere start takes longer.
#ifdef __SANITIZE_ADDRESS__
constexpr int PATIENCE = 30, LIMIT = 120;
#else
constexpr int PATIENCE = 5, LIMIT = 20;
#endif

static std::atomic_bool isEnding, isWaiting;

static void Handle(int) { isEnding = isWaiting = true; }

static void Watch(void (*interrupt)())
{
    for (int seconds = 0; seconds < LIMIT; seconds += isEnding) {
        if (seconds > 0 && seconds % PATIENCE == 0)
            std::thread(interrupt).detach(); // it may have to wait for the game thread
        Clock::Sleep(1);
    }
    std::fputs("The program was told to end but did not come to it, and was stopped.\n", stderr);
    _exit(EXIT_FAILURE);
}

} // namespace end_signals

EndSignals::EndSignals(void (*interrupt)())
{
    using namespace end_signals;
    for (const int signal : {SIGTERM, SIGINT}) {
        struct sigaction before, action{};
        action.sa_handler = Handle; // it also breaks off a read from the terminal
        sigaction(signal, &action, &before);
        if (before.sa_handler == SIG_IGN) // in the background of a shell script
            sigaction(signal, &before, nullptr);
    }
    std::thread(Watch, interrupt).detach();
}

EndSignals::~EndSignals() { end_signals::isEnding = false; }

bool EndSignals::Take() { return end_signals::isWaiting.exchange(false); }
