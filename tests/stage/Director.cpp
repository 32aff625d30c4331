/*
 * Drives a scenario from one loop, Play. Each round asks the direction, the routers and the
 * programs in lockstep for the time they next want to act, moves or awaits the clock to the
 * earliest, and then lets either the direction or one program act. Start connects a program to
 * this loop through a TurnGiver when the clock is stepped. Programs without one run freely, and
 * their ends are noticed in WaitUntil or, under the stepped clock, awaited in Run.
 */
#include "tests/stage/Director.h"

#include "tests/stage/GameFolder.h"

#include "platform/Clock.h"
#include "platform/Format.h"
#include "platform/files/File.h"
#include "platform/files/Path.h"

#include <algorithm>
#include <poll.h>
#include <stdexcept>

namespace director_part {

constexpr std::uint64_t TICK = Clock::COUNTS_PER_SECOND / 32; // the director's own tick

// The default direction, for a scenario that has none.
static Play StartPlay(Director& director)
{
    // The direction is over once the part has started; the loop in Play then lasts as long as the
    // part does.
    director.Start("play");
    co_return;
}

// Frames are rendered off screen and in software, so that screenshots are the same on every machine. Several scenarios
// run at once, so each process draws with few threads. SDL pretends that there is a sound card: where there is none,
// the program would say so.
static const Process::Environment STAGE{{"SDL_VIDEODRIVER", "offscreen"},
                                        {"LIBGL_ALWAYS_SOFTWARE", "1"},
                                        {"LP_NUM_THREADS", "2"},
                                        {"SDL_AUDIODRIVER", "dummy"}};

} // namespace director_part

Program::Program(const std::string& name_, const Process::Command& command, std::unique_ptr<TurnGiver> turns_,
                 bool playsPart_)
    : name(name_), folder(command.folder), output(command.output), turns(std::move(turns_)), playsPart(playsPart_),
      process(command)
{
    // The process was started in the initializer list and has its own copy of this descriptor. If
    // the director kept its copy open, the connection would not close when the program dies.
    if (turns)
        turns->CloseProgramsEnd();
}

std::string Program::ReadOutput() const { return ReadFile(output.string()).value_or(""); }

// Only a new folder is built and gets the scenario's files. A later program that names the same
// folder finds it as it is, and its own `files` option has no effect.
std::filesystem::path Director::PrepareFolder(const std::string& name, const Options& options) const
{
    const auto folder = scene.results / (options.folder.empty() ? name : options.folder);
    if (exists(folder))
        return folder;
    // The stage is built two folders below the repository's top.
    MakeGameFolder(std::filesystem::path(ExecutablePath()).parent_path() / "../../game", folder);
    if (exists(scene.folder / options.files))
        LayOver(scene.folder / options.files, folder);
    return folder;
}

Program& Director::Start(const std::string& part, const Options& options)
{
    // In real time there is no turn giver: the process is told -1 as its descriptor, and
    // FindNextProgram passes it over.
    auto turnGiver = Clock::IsStepped() ? std::make_unique<TurnGiver>() : nullptr;
    Process::Command command;
    command.inherited = turnGiver ? turnGiver->GetProgramsEnd() : -1;
    // Empty words keep their place, so the number of arguments stays the same. 17 significant
    // digits bring a double back exactly.
    command.words = {ExecutablePath(),
                     "--part",
                     scene.folder,
                     scene.results,
                     part,
                     Format("%.17g", options.tick),
                     std::to_string(options.seed),
                     std::to_string(command.inherited),
                     options.address,
                     options.window ? "window" : ""};
    command.folder = PrepareFolder(part, options);
    command.output = scene.results / (part + ".output");
    command.environment = director_part::STAGE;
    command.environment.insert(command.environment.end(), options.environment.begin(), options.environment.end());
    // A list never moves its elements, so the references that the direction holds stay valid when
    // more programs start.
    Program& program = programs.emplace_back(part, command, std::move(turnGiver), true);
    // Due at once, but not ahead of programs that were due before it started, as the field's
    // initial 0 would make it.
    program.next = Clock::Counter();
    return program;
}

Program& Director::Run(const std::string& name, const std::vector<std::string>& words, const Options& options)
{
    Process::Command command{words, PrepareFolder(name, options), scene.results / (name + ".output"),
                             options.environment};
    Program& program = programs.emplace_back(name, command, nullptr, false);
    // Without turns it cannot share the stepped clock, so it runs to its end here while the
    // stage's time stands still.
    if (Clock::IsStepped()) {
        program.process.Wait();
        NoteEnd(program);
    }
    return program;
}

std::string Director::GetGame() { return std::filesystem::path(ExecutablePath()).replace_filename("helmsreach"); }

LossyRouter& Director::AddRouter(const std::string& door, const std::string& host, std::uint16_t port,
                                 const LossyRouter::Line& line)
{
    return routers.emplace_back(door, host, port, line);
}

// Picks the earliest next turn, and among equals the one whose last turn is longest ago: of two
// due at 500 with last turns 7 and 4, the second goes. Null when no program in lockstep is left.
Program* Director::FindNextProgram()
{
    Program* next = nullptr;
    for (Program& program : programs) {
        if (!program.turns || program.hasEnded)
            continue;
        if (!next || std::pair(program.next, program.lastTurn) < std::pair(next->next, next->lastTurn))
            next = &program;
    }
    return next;
}

void Director::GiveTurn(Program& program)
{
    program.lastTurn = ++turns;
    program.next = program.turns->Give(Clock::Counter());
    // NEVER means that the program takes no more turns. Its exit code and signal are known only
    // after the wait, and NoteEnd needs them.
    if (program.next != TurnGiver::NEVER)
        return;
    program.process.Wait();
    NoteEnd(program);
}

void Director::NoteEnd(Program& program) const
{
    program.hasEnded = true;
    // The signal is asked first, because a program ended by one has the exit code -1, which would
    // pass for a failure code.
    if (program.GetSignal() >= 0)
        Log(Format("%s ended by signal %d", program.name.c_str(), program.GetSignal()));
    else if (program.GetExitCode() != 0)
        Log(Format("%s ended with code %d", program.name.c_str(), program.GetExitCode()));
}

bool Director::IsPartPlayed() const
{
    return std::any_of(programs.begin(), programs.end(),
                       [](const Program& program) { return program.playsPart && !program.hasEnded; });
}

void Director::WaitUntil(std::uint64_t time)
{
    const std::uint64_t now = Clock::Counter();
    if (Clock::IsStepped()) {
        // The times are unsigned: for a time already past, the plain difference would wrap round
        // to a huge sleep.
        steppedTime.Sleep(time > now ? time - now : 0);
        return;
    }
    // A datagram may arrive earlier, or a program end.
    std::vector<pollfd> sockets;
    for (const LossyRouter& router : routers) {
        for (const int socket : router.GetSockets())
            sockets.push_back({socket, POLLIN, 0});
    }
    // Poll takes whole milliseconds. The 1 rounds up, so that 400000 counts wait 1 ms and not 0,
    // which would make the loop spin. The limit of 10 ms is there because a program's end does not
    // wake poll.
    constexpr std::uint64_t MILLISECOND = 1000000, LONGEST = 10;
    if (now < time)
        poll(sockets.data(), sockets.size(), static_cast<int>(std::min((time - now) / MILLISECOND + 1, LONGEST)));
    for (Program& program : programs) {
        if (!program.hasEnded && program.process.HasEnded())
            NoteEnd(program);
    }
}

void Director::KeepStacks() const
{
    for (const Program& program : programs)
        if (!program.hasEnded)
            program.process.WriteStacks(scene.results / (program.name + ".stacks"));
}

void Director::Play()
{
    auto story = FindDirection(scene, *this);
    Performance direction(story ? std::move(story) : std::make_unique<::Play>(director_part::StartPlay(*this)));
    bool directs = true;
    std::uint64_t nextDirection = Clock::Counter();
    while (directs || IsPartPlayed()) {
        // A direction that has ended must not hold the clock back, so it asks for the latest time
        // there is.
        std::uint64_t next = directs ? nextDirection : UINT64_MAX;
        for (LossyRouter& router : routers)
            next = std::min(next, router.Update(Clock::Counter()));
        Program* program = FindNextProgram();
        if (program)
            next = std::min(next, program->next);
        WaitUntil(next);

        const std::uint64_t now = Clock::Counter();
        // One actor per round, the direction first when both are due. The routers are thus updated
        // between any two turns.
        if (directs && nextDirection <= now) {
            directs = direction.Tick();
            // Counted from the clock after the tick, so a direction that took long or slept does
            // not get the missed ticks in a burst.
            nextDirection = Clock::Counter() + director_part::TICK;
        } else if (program && program->next <= now)
            GiveTurn(*program);
    }
}
