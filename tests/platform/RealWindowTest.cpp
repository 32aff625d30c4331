/*
 * Opens a real window on a display of its own and sends it mouse and keyboard input from outside.
 * The environment must point to that display before Neighbour forks, and the fork must come before
 * the first window here. Input arrives late, so each step waits through ListenUntil until the last
 * thing it caused has been heard, and then compares what was collected since the wait before.
 */
#include "platform/Clock.h"
#include "platform/Format.h"
#include "platform/Window.h"
#include "platform/WindowMessage.h"
#include "platform/input/Keyboard.h"
#include "platform/input/Mouse.h"
#include "tests/platform/TestFolder.h"
#include "tests/stage/Display.h"

#include <csignal>
#include <cstdlib>
#include <functional>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

// Another program, whose window takes the focus when it opens. It has to start before this one talks to the server.
class Neighbour {
public:
    // Both processes return from fork here. The parent goes on with the test; the child stays in
    // this constructor until it is killed or exits.
    Neighbour()
    {
        EXPECT_EQ(pipe(orders), 0);
        process = fork();
        if (process != 0)
            return;
        // With its own copy of the write end open, the child would never see the pipe close when
        // the parent goes away.
        close(orders[1]);
        char order;
        std::string error;
        std::unique_ptr<Window> window;
        // Blocks until OpenWindow sends its byte. If the pipe closes instead, there is no window,
        // the loop below is skipped and the child exits.
        if (read(orders[0], &order, 1) == 1)
            window = Window::Open("neighbour", 300, 300, false, error);
        for (WindowMessage message; window;) {
            while (NextMessage(message)) {
            }
            Clock::Sleep(0.01);
        }
        // Leaves without running the exit handlers and destructors that the child has copied from
        // the test program.
        _exit(0);
    }
    ~Neighbour()
    {
        // The child's loop has no end of its own. Waiting afterwards keeps it from staying behind
        // as a zombie.
        kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
    }
    void OpenWindow() { EXPECT_EQ(write(orders[1], "o", 1), 1); }

private:
    int orders[2];
    pid_t process;
};

// What the program has heard since the last look, as text.
struct Heard {
    std::string messages, keys, buttons;
    int x = 0, y = 0;

    void Listen()
    {
        for (WindowMessage message; NextMessage(message);) {
            if (message.kind == WindowMessage::ACTIVATION)
                messages += message.active ? "active " : "inactive ";
            if (message.kind == WindowMessage::SIZE)
                messages += Format("%dx%d ", message.width, message.height);
            if (message.kind == WindowMessage::QUIT)
                messages += "quit ";
        }
        std::vector<KeyRecord> keyRecords;
        // Read fails while the device is not acquired, as at the start and after a loss of focus.
        // Records then come with a later round.
        if (!Keyboard::Get().Read(keyRecords))
            Keyboard::Get().Acquire();
        for (const KeyRecord& record : keyRecords)
            keys += Format("%c%d ", record.down ? '+' : '-', record.key);
        std::vector<MouseRecord> mouseRecords;
        if (!Mouse::Get().Read(mouseRecords))
            Mouse::Get().Acquire();
        for (const MouseRecord& record : mouseRecords) {
            if (record.kind == MouseRecord::BUTTON)
                buttons += Format("%c%d ", record.down ? '+' : '-', record.button);
            x += record.x;
            y += record.y;
        }
    }
};

// Starts empty, so the result holds what was heard during this call. When time runs out it returns
// what there is, and the caller's comparison fails.
Heard ListenUntil(const std::function<bool(const Heard&)>& enough)
{
    Heard heard;
    const double end = Clock::Seconds() + 60; // A busy machine takes long to open a window.
    while (!enough(heard) && Clock::Seconds() < end) {
        Clock::Sleep(0.01);
        heard.Listen();
    }
    return heard;
}

Heard ListenForMessage(const std::string& message)
{
    return ListenUntil([&](const Heard& heard) { return heard.messages.find(message) != std::string::npos; });
}

} // namespace

TEST(RealWindow, ReceivesRealMouseAndKeyboardInput)
{
    const TestFolder folder;
    const Display display(1280, 1024, "display");
    for (const auto& [name, value] : display.GetEnvironment())
        setenv(name.c_str(), value.c_str(), 1);
    Neighbour neighbour;
    std::string error;
    const auto window = Window::Open("the game", 1024, 768, false, error);
    ASSERT_TRUE(window) << error;
    ListenForMessage("active");
    EXPECT_TRUE(window->IsForeground());
    EXPECT_EQ(Format("%dx%d", window->Width(), window->Height()), "1024x768");

    // Eight times farther than the screen is wide, and back a little.
    for (int i = 0; i < 8; ++i)
        display.Do("mousemove_relative 1200 48");
    // The "--" keeps -64 from being taken for an option.
    display.Do("mousemove_relative -- -64 0");
    display.Do("keydown shift key a keyup shift click 3");
    // The click was sent last, so once it is here the movements and keys before it are too. Button
    // 3 of the display is button 1 here.
    Heard heard = ListenUntil([](const Heard& sofar) { return sofar.buttons == "+1 -1 "; });
    // Far beyond the 1280 points of the screen, so the movement must not stop at its edge.
    EXPECT_EQ(heard.x, 8 * 1200 - 64);
    EXPECT_EQ(heard.y, 8 * 48);
    EXPECT_EQ(heard.keys, "+42 +30 -30 -42 ");

    // Keys and buttons that are let go elsewhere.
    display.Do("keydown w mousedown 1");
    // The presses have to be heard before the neighbour takes the focus; that leaves just the
    // releases for the next wait.
    ListenUntil([](const Heard& sofar) { return sofar.buttons == "+0 "; });
    neighbour.OpenWindow();
    heard = ListenForMessage("inactive");
    // Both are still held down on the display: these releases come from the loss of focus.
    EXPECT_EQ(heard.keys + heard.buttons, "-17 -0 ");
    // Goes to the neighbour. None of it may turn up when the focus returns.
    display.Do("keyup w mouseup 1 key b mousemove_relative 5 5");
    display.Do("search --sync --name '^the game$' windowfocus");
    heard = ListenForMessage("active");
    EXPECT_EQ(heard.keys + heard.buttons, "");
    EXPECT_EQ(heard.x, 0);
    display.Do("mousedown 1");
    EXPECT_EQ(ListenUntil([](const Heard& sofar) { return !sofar.buttons.empty(); }).buttons, "+0 ");
    display.Do("mouseup 1 click 1");
    // Three records of three characters each, nine in all.
    EXPECT_EQ(ListenUntil([](const Heard& sofar) { return sofar.buttons.size() > 8; }).buttons, "-0 +0 -0 ");

    EXPECT_TRUE(window->SetMode(640, 480, true));
    // Full screen takes the size of the display, not the 640x480 asked for.
    ListenForMessage("1280x1024");
    EXPECT_EQ(window->Width(), 1280);
    EXPECT_TRUE(window->SetMode(640, 480, false));
    ListenForMessage("640x480");
    EXPECT_EQ(window->Width(), 640);

    // The signal arrives as a message to quit instead of ending the program.
    raise(SIGTERM);
    EXPECT_EQ(ListenForMessage("quit").messages, "quit ");
}
