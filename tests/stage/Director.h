#pragma once

#include "tests/stage/LossyRouter.h"
#include "tests/stage/Process.h"
#include "tests/stage/Scene.h"
#include "tests/stage/Turn.h"

#include <list>
#include <memory>

// One process of a scenario.
class Program {
public:
    Program(const std::string& name, const Process::Command& command, std::unique_ptr<TurnGiver> turns, bool playsPart);

    const std::string& GetName() const { return name; }
    const std::filesystem::path& GetFolder() const { return folder; } // where it runs
    std::string ReadOutput() const;                                   // what it wrote to stdout and stderr

    void Signal(int signal) { process.Signal(signal); }
    bool HasEnded() const { return hasEnded; }
    int GetExitCode() const { return process.GetExitCode(); } // -1 when a signal ended it
    int GetSignal() const { return process.GetSignal(); }     // -1 when it ended by itself

private:
    friend class Director;

    std::string name;
    std::filesystem::path folder, output;
    std::unique_ptr<TurnGiver> turns; // null when it is not in lockstep
    std::uint64_t next = 0;           // when it wants its next turn
    std::uint64_t lastTurn = 0;       // breaks ties: the one that has waited longer goes first
    bool playsPart;
    bool hasEnded = false;
    Process process;
};

// Runs a scenario from outside: starts its processes, schedules them and routes their datagrams. All run in lockstep on
// one fake clock, unless the direction first asks for real time. The clock starts at 0; a direction that wants another
// start value sleeps before it starts a process. The scenario ends when the direction and all processes with a Part
// have ended; other processes are then killed.
//
// A program that ends by a signal, or with another code than 0, is a line in the log.
class Director {
public:
    struct Options {
        double tick = 1.0 / 32;     // seconds
        std::uint32_t seed = 1;     // of the program's random numbers
        std::string address = "";   // its "Local Address"; "" = none
        std::string folder = "";    // where it runs; "" = one of its own name. An earlier program's is as it left it
        bool window = true;         // whether the game opens one, and draws
        std::string files = "game"; // the scenario's folder that is copied over a new working folder; may be missing
        Process::Environment environment = {};
    };

    explicit Director(const Scene& scene_) : scene(scene_) { Clock::SetSource(&steppedTime); }
    ~Director() { Clock::SetSource(nullptr); }
    Director(const Director&) = delete;
    Director& operator=(const Director&) = delete;

    void Play();
    void KeepStacks() const; // of the programs that still run, among the results: what they do when the scenario fails

    // -- For the direction --------------------------------------------------------------------------------------------

    void UseRealTime() { Clock::SetSource(nullptr); } // before the first program
    void Log(const std::string& line) const { scene.Log(line); }
    bool HasLogged(const std::string& line) const { return scene.HasLogged(line); }
    const std::filesystem::path& GetResults() const { return scene.results; }

    // Starts a process that runs the Part of this name.
    Program& Start(const std::string& part, const Options& options);
    Program& Start(const std::string& part) { return Start(part, Options()); }
    // Starts another program, the game itself or a tool, in a working folder of the game. In lockstep it has ended when
    // this returns.
    Program& Run(const std::string& name, const std::vector<std::string>& words, const Options& options);

    // The path of the real game executable, for Run.
    static std::string GetGame();

    // Puts a simulated network between a host and its clients (see LossyRouter).
    LossyRouter& AddRouter(const std::string& door, const std::string& host, std::uint16_t port,
                           const LossyRouter::Line& line);

private:
    std::filesystem::path PrepareFolder(const std::string& name, const Options& options) const;
    Program* FindNextProgram();
    void GiveTurn(Program& program);
    void NoteEnd(Program& program) const;
    bool IsPartPlayed() const;
    void WaitUntil(std::uint64_t time);

    const Scene& scene;
    SteppedTime steppedTime;
    std::uint64_t turns = 0; // given so far
    std::list<Program> programs;
    std::list<LossyRouter> routers;
};
