#pragma once

#include "screens/MainWindow.h"

// The cutscene view. Mouse and keys go to `CinematicInterfaceHandlers`.
class CinematicWindow : public MainWindow {
    RK_CLASS(CinematicWindow, MainWindow, CT_CINEMATIC_WINDOW, Creatable{}, OwnHandlers{})

    explicit CinematicWindow(std::int32_t id) : MainWindow(id) {}
    CinematicWindow();

    bool IsInteractive() const { return GetFlags() & INTERACTIVE; } // the player may break it off
    void SetInteractive(bool on) { SetFlag(INTERACTIVE, on); }

    void Initialize() override;
    void GotFocus(bool update) override;
    void LostFocus(bool update) override;

    static ClassHandlers Handlers();

private:
    static constexpr std::uint32_t INTERACTIVE = 0x80000000;
};
