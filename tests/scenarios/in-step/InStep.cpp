// Three programs on one clock: each has its turn when it wants it, and what they say stands in the log in that order.

#include "tests/stage/Director.h"
#include "tests/stage/Stage.h"

#include "platform/Clock.h"
#include "platform/Format.h"
#include "platform/Random.h"
#include "platform/files/File.h"

#include <csignal>

namespace in_step {

static Play Tick(Stage& stage)
{
    for (int i = 0; i < 4; ++i) {
        stage.Log(Format("%.3f", Clock::Seconds()));
        co_yield 1;
    }
    stage.LengthenTick(1);
    co_yield 1;
    stage.Log(Format("%.3f after a hitch", Clock::Seconds()));
}
static const CompiledPart tick("in-step", "ticker", Tick);

static Play Sleep(Stage& stage)
{
    stage.Log("sleeps");
    Clock::Sleep(0.3);
    stage.Log(Format("%.3f awake, draws %d", Clock::Seconds(), Random::Draw()));
    ReplaceFile("Saves/left.txt", "left by the sleeper");
    co_yield 0.5;
    stage.Log(Format("%.3f ends", Clock::Seconds()));
}
static const CompiledPart sleep("in-step", "sleeper", Sleep);

static Play Read(Stage& stage)
{
    stage.Log(ReadFile("Saves/left.txt").value_or("nothing"));
    stage.Log(ReadFile("scripts/laid over.txt").value_or("nothing"));
    co_yield 1000;
}
static const CompiledPart read("in-step", "reader", Read);

static Play Direct(Director& director)
{
    Clock::Sleep(10); // its first value for the programs
    director.Start("ticker", {.tick = 0.125});
    const Program& sleeper = director.Start("sleeper", {.seed = 7});
    co_yield Wait([&] { return sleeper.HasEnded(); }, 5.0);
    Program& reader = director.Start("reader", {.folder = "sleeper"});
    co_yield 1.0;
    reader.Signal(SIGKILL);
}
static const CompiledPart direct("in-step", Direct);

} // namespace in_step
