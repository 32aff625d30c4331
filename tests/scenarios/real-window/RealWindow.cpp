// A program in a real window, in real time: what it draws is seen on the display, a key pressed there reaches it, and
// SIGTERM ends it in good order.

#include "engine/renderer/NiRenderer.h"
#include "platform/Format.h"
#include "platform/Window.h"
#include "tests/stage/Director.h"
#include "tests/stage/Display.h"
#include "tests/stage/Stage.h"

#include <csignal>
#include <stdexcept>

namespace real_window {

static void LogInput(const Stage& stage)
{
    std::vector<KeyRecord> keys;
    Keyboard::Get().Read(keys);
    for (const KeyRecord& record : keys)
        stage.Log(Format("key %d %s", record.key, record.down ? "down" : "up"));
}

static Play Show(Stage& stage)
{
    std::string error;
    const auto window = Window::Open("Card", 320, 240, false, error);
    if (!window)
        throw std::runtime_error(error);
    const auto renderer = NiRenderer::Create(false, 320, 240);
    renderer->SetBackgroundColor({1, 0.5f, 0});
    stage.AllowEnd();
    stage.Log("open");
    for (;;) {
        renderer->Clear(NiRenderer::CLEAR_ALL);
        renderer->Present();
        LogInput(stage);
        co_yield 1;
    }
}
static const CompiledPart show("real-window", "play", Show);

static Play UseWindow(Director& director)
{
    director.UseRealTime();
    const Display display(400, 300, director.GetResults() / "display");
    Program& program = director.Start("play", {.environment = display.GetEnvironment()});
    const auto logged = [&](const char* line) {
        return Wait([&director, line] { return director.HasLogged(line); }, 30.0);
    };
    co_yield logged("open");
    co_yield Wait([&] { return display.TakePicture().Count({255, 128, 0}) == 320 * 240; }, 30.0);
    const Area area = display.TakePicture().Find({255, 128, 0});
    director.Log(Format("seen from %d, %d to %d, %d", area.left, area.top, area.right, area.bottom));

    display.Do("mousemove 100 100");
    display.Do("windowfocus --sync $(xdotool search --name Card)");
    display.Do("key a");
    co_yield logged("key 30 up");
    program.Signal(SIGTERM);
    co_yield Wait([&] { return program.HasEnded(); }, 30.0);
}
static const CompiledPart use("real-window", UseWindow);

} // namespace real_window
