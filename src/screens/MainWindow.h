#pragma once

#include "framework/ProgramConstants.h"
#include "ui/RKPane.h"

// Base class of the full-screen views below the top window, which finds them by type (MWT_*): the views of the world,
// the menu, the console, the subtitles.
class MainWindow : public RKPane {
    RK_CLASS(MainWindow, RKPane, CT_MAIN_WINDOW, Creatable{}, OwnHandlers{})

    explicit MainWindow(std::int32_t id = 0) : RKPane(id) {}
    MainWindow(std::int32_t type_, float width, float height) : RKPane(width, height), type(type_) {}

    std::int32_t GetType() const { return type; }
    bool IsWindowActive() const; // it has the top window's focus
    void ToggleVisibility();     // and brings it to the front or the back

    virtual void Initialize() {}           // called when all views exist: its scripts fill it
    virtual void Update(float /*time*/) {} // each frame, with the game time in seconds

    void GotTrueFocusPath(bool update) override;
    void SetVisible(bool update = true) override;
    void SetNotVisible(bool update = true) override;

    void Fields(Record& record) override;

private:
    std::int32_t type = MWT_BRIDGE;
};
