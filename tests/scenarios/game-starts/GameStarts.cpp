// The game itself, as a player starts it in a window, runs until it is told to end.

#include "tests/stage/Director.h"
#include "tests/stage/Display.h"

#include <csignal>

static Play RunGame(Director& director)
{
    director.UseRealTime();
    const Display display(1024, 768, director.GetResults() / "display");
    Program& game = director.Run("game", {Director::GetGame()}, {.environment = display.GetEnvironment()});
    co_yield 1.0;
    game.Signal(SIGTERM);
    co_yield Wait([&] { return game.HasEnded(); }, 30.0);
}
static const CompiledPart runGame("game-starts", RunGame);
