#pragma once

#include "platform/Clock.h"

// Lockstep: the processes share one clock and only one of them runs at a time, so every run is the same. The director
// grants a turn with the current time; the process returns it with the time at which it wants the next one. Times are
// nanoseconds.

// The time source of a process in lockstep. Time stands still while it works; when it sleeps, the others have their
// turns.
class TurnTime : public SteppedTime {
public:
    // Waits for the first turn. The socket is the program's end of a `TurnGiver`.
    explicit TurnTime(int socket);

    void Sleep(std::uint64_t nanoseconds) override;

private:
    int socket;
};

// The director's side.
class TurnGiver {
public:
    TurnGiver();
    ~TurnGiver();
    TurnGiver(const TurnGiver&) = delete;
    TurnGiver& operator=(const TurnGiver&) = delete;

    int GetProgramsEnd() const { return programsEnd; }
    void CloseProgramsEnd(); // once the program has it, or its death would go unnoticed

    // Returns when the process wants its next turn, or NEVER if it has ended. Throws if it does not return the turn.
    static constexpr std::uint64_t NEVER = ~0ull;
    std::uint64_t Give(std::uint64_t now);

private:
    int ownEnd, programsEnd;
};
