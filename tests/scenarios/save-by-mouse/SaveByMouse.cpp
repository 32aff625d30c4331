// A game is saved as "Test1" in a real window, in real time, and the next program loads it. Each step waits until the
// player's part has seen what the one before did.

#include "platform/Format.h"
#include "tests/stage/Director.h"
#include "tests/stage/Display.h"

namespace save_by_mouse {

static std::string ClickButton(int row) { return Display::ClickAt(0.145, 0.295 + 0.064 * row); }

static Play SaveAndLoad(Director& director)
{
    struct Step {
        std::string seen, answer;
    };
    const struct {
        const char* part;
        std::vector<Step> steps;
    } sessions[] = {
        {"save",
         {{"the cutscene", "key Escape"},
          {"the menu", ClickButton(3)}, // Save Game
          {"the save page", "key shift+t e s t 1 Return"},
          {"the file", ClickButton(7)}, // Exit Program
          {"a question", Display::ClickAt(0.5, 0.45)}}},
        {"load",
         {{"the menu", ClickButton(1)}, // Load Game
          {"the load page", "key Return"},
          {"the cutscene", ""}}},
    };
    constexpr double longestWait = 120;
    constexpr int pixelsOfPointer = 32 * 32;

    director.UseRealTime();
    const Display display(1024, 768, director.GetResults() / "display");
    std::vector<Picture> cutscenes;
    for (const auto& [part, steps] : sessions) {
        Program& game = director.Start(part, {.folder = "game", .environment = display.GetEnvironment()});
        for (const auto& [seen, answer] : steps) {
            const std::string line = Format("%s: %s", part, seen.c_str());
            co_yield Wait([&] { return director.HasLogged(line); }, longestWait);
            const Picture picture = display.TakePicture();
            picture.Save(director.GetResults() / Format("%s, %s.png", part, seen.c_str()));
            if (seen == "the cutscene")
                cutscenes.push_back(picture);
            display.Do("windowfocus --sync $(xdotool search --name Helmsreach) " + answer);
        }
        if (cutscenes.size() == 2) {
            const int pixels = cutscenes[0].CountDifferences(cutscenes[1]);
            director.Log(pixels <= 2 * pixelsOfPointer ? "the screenshots are alike"
                                                       : Format("%d pixels differ", pixels));
        }
        co_yield Wait([&game] { return game.HasEnded(); }, longestWait);
    }
}
static const CompiledPart saveAndLoad("save-by-mouse", SaveAndLoad);

} // namespace save_by_mouse
