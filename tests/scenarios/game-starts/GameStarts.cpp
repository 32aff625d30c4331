// The game itself, as a player starts it in a window, runs until it is told to end. A second one in the same folder,
// one without a display, and a dedicated host that cannot host end at once with a sentence. A script that never ends
// does not keep it from ending in good order. When it crashes, a report says where.

#include "network/RKWinsockNetwork.h"
#include "platform/files/File.h"
#include "tests/stage/Director.h"
#include "tests/stage/Display.h"

#include <algorithm>
#include <csignal>

namespace game_starts {

static const std::string report = Director::GetGame() + ".RPT";

// How often the text is in the report.
static std::string Count(const std::string& text)
{
    const std::string all = ReadFile(report).value_or("");
    int count = 0;
    for (std::size_t at = all.find(text); at != all.npos; at = all.find(text, at + 1))
        ++count;
    return std::to_string(count) + " x " + text;
}

static Play RunGame(Director& director)
{
    director.UseRealTime();
    const Display display(1024, 768, director.GetResults() / "display");
    Process::Environment environment = display.GetEnvironment();
    environment.emplace_back("ASAN_OPTIONS", "handle_segv=0"); // the report is the game's own
    const auto hasEnded = [](const Program& program) { return Wait([&program] { return program.HasEnded(); }, 120.0); };
    const auto isOpen = [&display] {
        return Wait([&display] { return !display.FindWindows("Helmsreach").empty(); }, 60.0);
    };

    const Program& blind = director.Run("without display", {Director::GetGame()},
                                        {.environment = {{"SDL_VIDEODRIVER", "x11"}, {"DISPLAY", "none"}}});
    co_yield hasEnded(blind);
    director.Log("it said: " + blind.ReadOutput());
    director.Log(exists(blind.GetFolder() / "settings.ini") ? "something was written" : "nothing was written");

    Socket harbour;
    harbour.OpenDatagram(RKWinsockNetwork::WINSOCK_PORT);
    for (const char* mission : {"Mission=", "Mission=Nope", "Mission=Mission1"}) {
        const Program& host = director.Run(mission, {Director::GetGame(), "Dedicated", mission}, {});
        co_yield hasEnded(host);
        const std::string said = host.ReadOutput(); // without a sound card it has said so first
        director.Log("it said: " + said.substr(said.rfind('\n', said.size() - 2) + 1));
    }

    // Some launchers close the standard streams.
    Program& game = director.Run("game", {"sh", "-c", "exec \"$0\" <&- >&- 2>&-", Director::GetGame()},
                                 {.environment = environment});
    co_yield isOpen();
    const Program& second =
        director.Run("second", {Director::GetGame()}, {.folder = "game", .environment = environment});
    co_yield hasEnded(second);
    director.Log("it said: " + second.ReadOutput());
    game.Signal(SIGTERM);
    co_yield hasEnded(game);

    Program& endless =
        director.Run("endless script", {Director::GetGame()}, {.files = "endless", .environment = environment});
    co_yield isOpen();
    endless.Signal(SIGINT);
    co_yield hasEnded(endless);
    const std::string said = endless.ReadOutput();
    const std::size_t place = std::min(said.find("  File \"Scripts/"), said.size());
    director.Log("it was in" + said.substr(place, said.find('\n', place) - place));

    DeleteFile(report);
    for (const char* name : {"first crash", "second crash"}) {
        Program& crashing = director.Run(name, {Director::GetGame()}, {.folder = "game", .environment = environment});
        co_yield isOpen();
        crashing.Signal(SIGSEGV);
        co_yield hasEnded(crashing);
    }
    for (const char* text : {"ACCESS_VIOLATION", " main+", "src/main.cpp:"})
        director.Log(Count(text));
    DeleteFile(report);
}
static const CompiledPart runGame("game-starts", RunGame);

} // namespace game_starts
