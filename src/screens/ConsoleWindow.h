#pragma once

#include "screens/MainWindow.h"

class RKConsole;

// The upper half of the screen with the script console, which always has its focus.
class ConsoleWindow : public MainWindow {
    RK_CLASS(ConsoleWindow, MainWindow, CT_CONSOLE_WINDOW, Creatable{}, OwnHandlers{})

    explicit ConsoleWindow(std::int32_t id) : MainWindow(id) {}
    ConsoleWindow();

    RKConsole* GetConsole() const;
    void SetFocus(RKUIObject* child, bool update = true) override;
};
