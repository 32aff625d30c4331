// The menu in a real window, in real time, by mouse: two games are started, and the program ends from the second one.
// Each step waits until the player's part has seen what the one before did.

#include "platform/Format.h"
#include "tests/stage/Director.h"
#include "tests/stage/Display.h"

namespace menu_by_mouse {

static std::string ClickButton(int row) { return Display::ClickAt(0.145, 0.295 + 0.064 * row); }

static Play UseMenu(Director& director)
{
    const std::string escape = "keydown Escape keyup Escape";
    const struct {
        const char* seen;
        std::string answer;
    } steps[] = {
        {"the menu", ClickButton(0)}, // New Game
        {"a game", escape},
        {"the menu over the game", ClickButton(0)}, // Resume
        {"the game goes on", escape},
        {"the menu again", ClickButton(6)},                                 // Exit Game
        {"a question before the game ends", Display::ClickAt(0.38, 0.693)}, // Exit Game
        {"the game is left", ClickButton(0)},                               // New Game
        {"a second game", escape},
        {"the menu over the second game", ClickButton(7)}, // Exit Program
        {"a question", Display::ClickAt(0.5, 0.45)},       // Exit Program
    };

    director.UseRealTime();
    const Display display(1024, 768, director.GetResults() / "display");
    Program& game = director.Start("play", {.environment = display.GetEnvironment()});
    for (const auto& [seen, answer] : steps) {
        co_yield Wait([&director, line = seen] { return director.HasLogged(line); }, 60.0);
        display.TakePicture().Save(director.GetResults() / (std::string(seen) + ".png"));
        display.Do("windowfocus --sync $(xdotool search --name Helmsreach) " + answer);
    }
    co_yield Wait([&game] { return game.HasEnded(); }, 60.0);
    director.Log(Format("the program ends with code %d", game.GetExitCode()));
}
static const CompiledPart use("menu-by-mouse", UseMenu);

} // namespace menu_by_mouse
