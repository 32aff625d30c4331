#pragma once

#include "framework/events/TypedEvents.h"
#include "screens/MainWindow.h"

#include <vector>

// The menu, filled by `MainMenu.mainmenu`. While it is up, all other views are hidden; when it closes, those that could
// be seen come back, and the focus with them.
class OptionsWindow : public MainWindow {
    RK_CLASS(OptionsWindow, MainWindow, CT_OPTIONS_WINDOW, Creatable{}, OwnHandlers{})

    explicit OptionsWindow(std::int32_t id) : MainWindow(id) {}
    OptionsWindow() : MainWindow(MWT_OPTIONS, 0.55f, 0.65f) {}

    // The views to restore. A view that wants to become visible meanwhile is added to them.
    void AddToPreviouslyVisible(RKUIObject* view);
    void RemoveFromPreviouslyVisible(RKUIObject* view) { std::erase(hiddenViews, ObjRef<RKUIObject>(view)); }
    void RemoveAllPreviouslyVisible();
    void SetHasFocusObject(RKUIObject* view) { focusView = view; }
    void ShowAfterwards(RKUIObject* view) // with the focus
    {
        AddToPreviouslyVisible(view);
        SetHasFocusObject(view);
    }

    void AskToQuit(); // quits at once if the player has switched the question off

    void Initialize() override;
    void GotFocus(bool update) override;
    void LostFocus(bool update) override;
    void SetVisible(bool update = true) override;
    void SetNotVisible(bool update = true) override;
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    void HideOthers(RKPane& top);

    void KeyboardHandler(RKEvent* event);
    void NewGameHandler(RKEvent* event);
    void NewMultiplayerGameHandler(RKEvent* event);
    void QuitHandler(RKEvent* event);
    // The scripts and the file dialogs do the loading and saving; these events end here.
    void LoadGameHandler(RKEvent*) {}
    void SaveGameHandler(RKEvent*) {}

    std::vector<ObjRef<RKUIObject>> hiddenViews;
    ObjRef<RKUIObject> focusView;
    ObjRef<RKStringEvent> nextGame; // follows the running game, which is ending
};
