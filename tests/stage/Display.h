#pragma once

#include "tests/stage/Picture.h"
#include "tests/stage/Process.h"

#include <memory>

// A virtual X display (Xvfb) without a window manager, for tests that need a real window, with xdotool for mouse and
// keyboard.
class Display {
public:
    // The folder takes the screen's memory and what the server says.
    Display(int width, int height, std::string folder);
    ~Display();

    // For the programs that shall open their window here.
    Process::Environment GetEnvironment() const;
    // Runs xdotool with these arguments, written as for a shell, and returns its output. Throws if it fails.
    std::string Do(const std::string& words) const;
    // The arguments for a click on a point of the game's menu, given in fractions of its window of 1024 x 768.
    static std::string ClickAt(double x, double y);
    // The windows with that title, by the numbers that xdotool knows them by.
    std::vector<std::string> FindWindows(const std::string& title) const;
    Picture TakePicture() const;

private:
    std::string RunHand(const std::string& words, int& exitCode) const;

    std::string folder;
    std::string number; // ":3"
    std::unique_ptr<Process> server;
};
