#pragma once

#include "screens/MainWindow.h"

// The view from the captain's chair. Mouse and keys go to `BridgeHandlers`.
class BridgeWindow : public MainWindow {
    RK_CLASS(BridgeWindow, MainWindow, CT_BRIDGE_WINDOW, Creatable{}, OwnHandlers{})

    explicit BridgeWindow(std::int32_t id) : MainWindow(id) {}
    BridgeWindow() : MainWindow(MWT_BRIDGE, 1, 1) {}

    void Initialize() override;
    void GotFocus(bool update) override;
    void LostFocus(bool update) override;

    static ClassHandlers Handlers();
};
