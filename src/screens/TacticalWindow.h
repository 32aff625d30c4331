#pragma once

#include "screens/MainWindow.h"

// The view of the ship from outside. Mouse and keys go to `TacticalInterfaceHandlers`.
class TacticalWindow : public MainWindow {
    RK_CLASS(TacticalWindow, MainWindow, CT_TACTICAL_WINDOW, Creatable{}, OwnHandlers{})

    explicit TacticalWindow(std::int32_t id) : MainWindow(id) {}
    TacticalWindow() : MainWindow(MWT_TACTICAL, 1, 1) {}

    // Turns the camera of the set that is shown as the mouse has moved since the last frame.
    static void SpaceCameraRotation();

    // Takes in the tactical panels and gives them the focus. Unless a cutscene runs, it also shows them.
    void TakeControlWindow(bool update);

    void Initialize() override;
    void GotFocus(bool update) override;
    void LostFocus(bool update) override;

    static ClassHandlers Handlers();
};
