// The game in a real window, with a German keyboard, as a person uses it: mouse, accents, another window in front, and
// pictures of the screen.

#include "engine/meshes/NiTriShape.h"
#include "engine/scene/NiCamera.h"
#include "framework/CharacterCodes.h"
#include "framework/RKSystemWrapperClass.h"
#include "framework/events/RKEventManager.h"
#include "framework/input/RKIEvent.h"
#include "framework/input/RKInputManager.h"
#include "platform/Format.h"
#include "platform/files/File.h"
#include "script/PyEmbed.h"
#include "tests/stage/Director.h"
#include "tests/stage/Display.h"
#include "tests/stage/GameProgram.h"
#include "ui/RKRootPane.h"
#include "world/sets/SetManager.h"

#include "app/VeldanModule.h"

#include <csignal>

namespace window {

// -- In the game ------------------------------------------------------------------------------------------------------

static const Stage* log;

// A held key may repeat while the machine is busy; only what is new is worth a line.
static void Log(const std::string& line)
{
    // Compares with the line just before, no further back: a key that goes down, up and down again
    // still gets three lines.
    static std::string last;
    if (line != last)
        log->Log(line);
    last = line;
}

static void TakeInput(RKEventHandlerObject* pane, RKEvent* event)
{
    if (const auto* key = Cast<RKKeyboardEvent>(event)) {
        // The script in UseGame presses F1 twice, which gives the two pictures that it reads at
        // the end.
        if (key->GetUnicode() == WC_F1 && key->GetKeyState() == RKKeyboardEvent::KS_KEYDOWN)
            g_kSystemWrapper.TakeScreenshot();
        Log(Format("key %d state %d", key->GetUnicode(), key->GetKeyState()));
    }
    // Passes the key on, so the handlers that come after this one still get it.
    pane->CallNextHandler(event);
}

// Red, green, blue and white quarters that fill the picture, from the top left one on.
static NiPointer<NiTriShape> MakeCard()
{
    constexpr NiColorA colors[] = {{1, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 1, 1}, {1, 1, 1, 1}};
    NiVertexArrays arrays;
    std::vector<NiTriangle> triangles;
    for (int quarter = 0; quarter < 4; ++quarter) {
        // Seen from the origin along +x: up is y, right is z.
        const float left = quarter % 2 ? 0.0f : -1.0f, top = quarter / 2 ? 0.0f : 1.0f;
        // Number of the quarter's first vertex: 0, 4, 8, 12. The triangles count their corners
        // from it.
        const auto first = static_cast<std::uint16_t>(arrays.vertices.size());
        // At a distance of 2 the camera's frustum, half a unit to each side at 1, reaches from -1
        // to 1, just the size of the four quarters together.
        arrays.vertices.insert(arrays.vertices.end(),
                               {{2, top, left}, {2, top - 1, left}, {2, top - 1, left + 1}, {2, top, left + 1}});
        // One colour for each of the four vertices; the two arrays have to stay equally long.
        arrays.colors.insert(arrays.colors.end(), 4, colors[quarter]);
        const auto corner = [first](int i) { return static_cast<std::uint16_t>(first + i); };
        triangles.push_back({{corner(0), corner(1), corner(2)}});
        triangles.push_back({{corner(0), corner(2), corner(3)}});
    }
    NiPointer<NiTriShape> card = new NiTriShape(std::move(arrays), std::move(triangles));
    // The vertex colours count as light that the card gives off, so they show unchanged without a
    // lamp in the scene.
    card->AttachProperty(
        new NiVertexColorProperty(NiVertexColorProperty::SOURCE_EMISSIVE, NiVertexColorProperty::LIGHTING_E));
    card->UpdateProperties();
    return card;
}

// Prepares the game and then reports the pointer without end; the program stops when UseGame sends
// it a signal.
static Play Sit(Stage& stage)
{
    const GameProgram game(stage);
    // The input handler is called by name and gets no stage, so it logs through this pointer,
    // which must be set before the handler is added.
    log = &stage;
    PyEmbed_SetModuleValue("KeyConfig", "g_pcLayout", "German");
    // Reads the layout set just above, so the order of the two matters.
    PyEmbed_CallFunction("KeyConfig", "MapScancodes");
    g_kEventManager.GetHandlers().Register<&TakeInput>("window::TakeInput");
    g_kRootWindow.AddInstanceHandler(ET_KEYBOARD, "window::TakeInput");

    g_kSetManager.ClearRenderedSet();
    NiCamera& camera = *g_kVeldanModule.GetCamera();
    camera.SetFrustum({-0.5f, 0.5f, 0.5f, -0.5f, 1, 10});
    camera.SetScene(MakeCard());

    stage.AllowEnd();
    co_yield 2; // the menu's first frame frees the pointer, and puts it where the game's is
    stage.Log(Format("open %d x %d", VeldanApp::GetApp()->GetWidth(), VeldanApp::GetApp()->GetHeight()));
    NiPoint2 shown = g_kInputManager.GetMousePos(), before = shown;
    for (int still = 0;; ++still) {
        const NiPoint2 now = g_kInputManager.GetMousePos();
        if (now != before)
            still = 0;
        // Logs a place once the pointer has rested there for eight updates, so positions passed on
        // the way don't get lines. The count then runs past 8 and the place becomes the one shown,
        // so it isn't logged again.
        if (still == 8 && now != shown) {
            Log(Format("cursor at %.2f, %.2f", now.x, now.y));
            shown = now;
        }
        before = now;
        co_yield 1;
    }
}
static const CompiledPart sit("window", "play", Sit);

// -- Around it --------------------------------------------------------------------------------------------------------

// The colour of a picture's quarters, as "red green blue white" when all is in its place.
static std::string DescribeScreenshot(const std::filesystem::path& file)
{
    const std::string bytes = ReadFile(file.string()).value_or("");
    if (bytes.size() < 54)
        return "missing";
    // Reads two bytes, the low one first. The casts keep bytes above 127 from turning negative.
    const auto number = [&](std::size_t at) {
        return static_cast<std::uint8_t>(bytes[at]) + (static_cast<std::uint8_t>(bytes[at + 1]) << 8);
    };
    const int width = number(18), height = number(22);
    std::string text = Format("%d x %d", width, height);
    for (int quarter = 0; quarter < 4; ++quarter) {
        // The middle of each quarter. In a picture of 1024 x 768 the top left one is sampled at x
        // 256, y 576, because rows count from the bottom.
        const int x = width / 4 * (quarter % 2 ? 3 : 1),
                  y = height / 4 * (quarter / 2 ? 1 : 3); // the lowest row comes first
        // Pixels start after 54 bytes of header and take three bytes each. Rows are taken to have
        // no padding, which holds for a width of 1024, as 3072 is a multiple of four.
        const auto pixel = static_cast<std::size_t>(54 + (y * width + x) * 3);
        // A bitmap stores blue, green, red, so red is read from the third byte; the mask drops the
        // second byte that number reads along.
        text += Format(" %02x%02x%02x", number(pixel + 2) & 255, number(pixel + 1) & 255, number(pixel) & 255);
    }
    return text;
}

// Plays the person at the machine. After each action it waits for a line from the game, so the
// next action meets a game that has dealt with the last.
static Play UseGame(Director& director)
{
    director.UseRealTime();
    const Display display(1280, 1024, director.GetResults() / "display");
    const Director::Options options{.environment = display.GetEnvironment()};
    const auto logged = [&](const std::string& line) {
        // Holds a copy of the line, as the condition is called after this function has returned.
        return Wait([&director, line] { return director.HasLogged(line); }, 60.0);
    };
    const auto windows = [&display] { return display.FindWindows("Helmsreach"); };

    Program& game = director.Start("play", options);
    co_yield logged("open 1024 x 768");
    // Taken while there is one window, to tell it from the second game's later on.
    const std::string own = windows().at(0);
    display.Do("windowfocus --sync " + own);
    director.Log("window: " + display.Do("getwindowgeometry " + own + " | tail -n 2 | tr -s '\\n ' ' '"));

    // 256 of 1024 and 192 of 768 are a quarter each, provided that the window sits in the
    // display's top left corner.
    display.Do("mousemove 256 192");
    co_yield logged("cursor at 0.25, 0.25");
    // Still on the display of 1280 x 1024 but outside the window, so the game's cursor has to stop
    // at the edge.
    display.Do("mousemove 1200 900"); // beside the window
    co_yield logged("cursor at 1.00, 1.00");
    director.Log("the menu leaves the pointer free: " +
                 display.Do("getmouselocation | cut -d ' ' -f 1,2 | tr -d '\\n'"));

    display.Do("keydown a keyup a");
    // 97 is the letter a, and state 2 its release. Waiting for the last event sent means that the
    // earlier ones have arrived too.
    co_yield logged("key 97 state 2");
    display.Do("keydown shift keydown a keyup a keyup shift");
    co_yield logged(Format("key %d state 2", WC_SHIFT));
    display.Do("keydown grave keyup grave keydown e keyup e");
    co_yield logged("key 101 state 2");
    // Keys go by their place on an American keyboard. On a German one this is the accent key,
    // which with shift gives a grave accent; the e after it makes 232, an è.
    display.Do("keydown shift keydown equal keyup shift keyup equal keydown e keyup e");
    co_yield logged("key 232 state 0");
    display.Do("keydown F1 keyup F1 keydown F1 keyup F1");
    co_yield logged(Format("key %d state 2", WC_F1));

    // Stays down while the other window comes to the front. The game must then report the release
    // by itself, as the real one goes to the other window.
    display.Do("keydown w");
    co_yield logged("key 119 state 0");
    Program& other = director.Run("other", {Director::GetGame()}, options);
    co_yield Wait([&] { return windows().size() == 2; }, 60.0);
    const std::vector<std::string> both = windows();
    // The comparison gives 1 if the first window is our own, else 0, and so picks the other one.
    display.Do("windowfocus --sync " + both[both[0] == own]);
    co_yield logged("key 119 state 2");
    // Its menu puts the pointer into the middle of the window.
    co_yield Wait([&] { return display.Do("getmouselocation").starts_with("x:512 y:384 "); }, 60.0);
    display.Do("keyup w keydown x keyup x mousemove_relative 64 48");
    // Time for a stray line about the x, which is not meant for this game, to reach the log.
    co_yield 0.5;
    display.Do("mousemove 512 192 windowfocus --sync " + own); // the game does not hear of the motion
    co_yield logged("cursor at 0.50, 0.25");

    for (Program* program : {&other, &game}) {
        program->Signal(SIGTERM);
        co_yield Wait([=] { return program->HasEnded(); }, 60.0);
    }
    // Read after the game has ended, when the files are complete.
    for (const char* name : {"ScreenShot000.bmp", "ScreenShot001.bmp"})
        director.Log(name + (": " + DescribeScreenshot(game.GetFolder() / "Screen Shots" / name)));
}
static const CompiledPart useGame("window", UseGame);

} // namespace window
