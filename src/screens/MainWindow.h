#pragma once

#include "ui/RKPane.h"

// A full view of the game below the top window, which finds it by its type: one of the views of the world, the menu, the
// console, the subtitles.
class MainWindow : public RKPane {
    RK_CLASS(MainWindow, RKPane, CT_MAIN_WINDOW, Creatable{}, OwnHandlers{})

    enum Type : std::int32_t {
        MWT_BRIDGE = 0,
        MWT_TACTICAL = 1,
        MWT_CONSOLE = 2,
        MWT_EDITOR = 3,
        MWT_OPTIONS = 4,
        MWT_SUBTITLE = 5,
        MWT_TACTICAL_MAP = 6,
        MWT_CINEMATIC = 7,
        MWT_MULTIPLAYER = 8,
        MWT_MODAL_DIALOG = 10,
    };

    explicit MainWindow(std::int32_t id = 0) : RKPane(id) {}
    MainWindow(std::int32_t type_, float width, float height) : RKPane(width, height), type(type_) {}

    std::int32_t GetType() const { return type; }
    bool IsWindowActive() const; // it has the top window's focus
    void ToggleVisibility();     // and brings it to the front or the back

    virtual void Initialize() {}            // when all views of the game stand: its scripts fill it
    virtual void Update(float /*time*/) {}  // each frame, with the game time in seconds

    void GotTrueFocusPath(bool update) override;
    void SetVisible(bool update = true) override;
    void SetNotVisible(bool update = true) override;

    void Fields(Record& record) override;

private:
    std::int32_t type = MWT_BRIDGE;
};
