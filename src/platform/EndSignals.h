#pragma once

// SIGTERM and SIGINT, which Ctrl+C sends, end the program in good order: `NextMessage` returns QUIT. If a script never
// ends, the game thread does not get there, so after a while `interrupt` is called, by other threads and again and
// again. If even that is in vain, the process is stopped.
class EndSignals {
public:
    explicit EndSignals(void (*interrupt)());
    ~EndSignals();
    EndSignals(const EndSignals&) = delete;
    EndSignals& operator=(const EndSignals&) = delete;

    static bool Take(); // whether one has come since the last call
};
