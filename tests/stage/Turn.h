#pragma once

#include "platform/Clock.h"

// Programs that play in step share one clock, and only one of them runs at a time, so that every run is the same. The
// director gives the turn away with the time that it is now; the program gives it back with the time at which it wants
// the next one. Times are nanoseconds.

// The source of time of a program that plays in step. Time stands still while the program works; when it sleeps, the
// others have their turns.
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

    // Answers when the program wants the next turn; NEVER when it has ended. Throws when it does not give the turn
    // back.
    static constexpr std::uint64_t NEVER = ~0ull;
    std::uint64_t Give(std::uint64_t now);

private:
    int ownEnd, programsEnd;
};
