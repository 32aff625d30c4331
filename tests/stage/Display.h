#pragma once

#include "tests/stage/Picture.h"
#include "tests/stage/Process.h"

#include <memory>

// A screen that nobody sees, without a window manager, for programs that need a real window; and a hand that uses mouse
// and keyboard there.
class Display {
public:
    // The folder takes the screen's memory and what the server says.
    Display(int width, int height, std::string folder);
    ~Display();

    // For the programs that shall open their window here.
    Process::Environment GetEnvironment() const;
    // Runs xdotool with these words, written as for a shell, and answers what it says. Throws when it fails.
    std::string Do(const std::string& words) const;
    // The windows with that title, by the numbers that xdotool knows them by.
    std::vector<std::string> FindWindows(const std::string& title) const;
    Picture TakePicture() const;

private:
    std::string RunHand(const std::string& words, int& exitCode) const;

    std::string folder;
    std::string number; // ":3"
    std::unique_ptr<Process> server;
};
