#pragma once

#include "screens/MainWindow.h"

class RKConsole;

// The upper half of the screen with the script console, which always has its focus. The game is paused while it is
// shown, and it closes when another view takes the keyboard.
class ConsoleWindow : public MainWindow {
    RK_CLASS(ConsoleWindow, MainWindow, CT_CONSOLE_WINDOW, Creatable{}, OwnHandlers{})

    explicit ConsoleWindow(std::int32_t id) : MainWindow(id) {}
    ConsoleWindow();

    RKConsole* GetConsole() const;
    void SetFocus(RKUIObject* child, bool update = true) override;
    void LostFocus(bool update) override;
    void Update(float time) override; // shows what scripts print meanwhile
    void SetVisible(bool update = true) override;
    void SetNotVisible(bool update = true) override;
};
