#pragma once

#include "screens/MainWindow.h"

#include "engine/math/NiColor.h"

class RKIcon;
class SetClass;

// The pane below the root pane that holds all full-screen views; the current view is its focus child. It switches
// views, opens menu and console, and filters keyboard and mouse events. It also draws the letterbox bars of cutscenes
// and the fades.
class TopWindow : public RKPane {
    RK_CLASS(TopWindow, RKPane, CT_TOP_WINDOW, Creatable{}, OwnHandlers{})

    explicit TopWindow(std::int32_t id); // for loads
    TopWindow();                         // with menu, console and lobby; scripts add the subtitles
    ~TopWindow() override;

    static TopWindow* GetTopWindow() { return current; } // null before the first

    // -- Views --------------------------------------------------------------------------------------------------------
    MainWindow* FindMainWindow(std::int32_t type) const; // null when there is none
    bool IsWindowVisible(std::int32_t type) const;
    bool IsWindowActive(std::int32_t type) const;
    bool IsBridgeVisible() const { return IsWindowActive(MWT_BRIDGE); }
    bool IsTacticalVisible() const { return IsWindowActive(MWT_TACTICAL); }
    void ForceBridgeVisible() { Force(MWT_BRIDGE); }
    void ForceTacticalVisible() { Force(MWT_TACTICAL); }
    void ToggleBridgeAndTactical();
    void ToggleMapWindow();
    void ToggleCinematicWindow();
    void ToggleConsole(); // both pause the game while they are up
    void ToggleOptionsMenu();
    void DisableOptionsMenu(bool on) { optionsMenuDisabled = on; }
    void AskToQuit(); // as the menu does, which opens over a game
    void MoveToFront(RKUIObject* child, bool update = true) override;

    void Initialize();       // of the script and all views
    void Update(float time); // of all views

    // The set that was shown when the menu opened; the next view shows it again, once.
    SetClass* GetLastRenderedSet() const;
    void SetLastRenderedSet(const SetClass* set);
    void ToggleWireframe(); // of the set that is shown

    // -- The editors --------------------------------------------------------------------------------------------------
    // They open only while the player has a living ship. When they close, the view from before comes back.
    bool IsEditModeEnabled() const { return editMode; }
    void SetEditMode(bool on);
    void ToggleEditMode(); // the same, and the game is paused meanwhile
    void CloseEditor();    // however it was opened

    // -- Input --------------------------------------------------------------------------------------------------------
    // Call it each frame. When a menu, a dialog or a text field takes the keyboard, held keys let go of the ship: their
    // releases would not reach her.
    void ReleaseLostKeys();
    bool IsKeyboardInputAllowed() const { return keyboardAllowed; }
    void AllowKeyboardInput(bool on = true) { keyboardAllowed = on; }
    bool IsMouseInputAllowed() const { return mouseAllowed; }
    void AllowMouseInput(bool on = true) { mouseAllowed = on; }

    // -- Cutscenes: letterbox bars slide in, and the player's input is blocked ----------------------------------------
    // Times in seconds; the height is a fraction of the screen. False when that is so already. A cutscene can begin
    // while the bars of the last one slide out.
    bool StartCutscene(float transitionTime = 1, float barHeight = 0.15f, bool updateReticles = true);
    bool EndCutscene(float transitionTime = 1);
    void AbortCutscene();
    bool IsCutsceneMode() const { return cutscene != NO_CUTSCENE; }
    std::int32_t GetCutsceneState() const { return cutscene; }
    void UpdateCutscene(float step);

    // -- Fades: to black, and back. Times in seconds, for the whole way -----------------------------------------------
    bool FadeOut(float time);
    bool FadeIn(float time);
    void AbortFade();
    bool IsFading() const;
    void UpdateFade(float step);

    void ShowBadConnectionText(bool show);

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    enum Cutscene : std::int32_t { NO_CUTSCENE, SLIDING_IN, BARS_SHOWN, SLIDING_OUT };

    void Force(std::int32_t type);
    void Show(MainWindow* view);
    static void Hide(MainWindow* view, bool update = false);
    static void DropMenus();

    RKIcon* AddBlackIcon(const NiColorA& color);
    void PlaceBars(float height);
    void RemoveBars();
    void FinishCutscene();

    void KeyboardHandler(RKEvent* event);
    void MouseHandler(RKEvent* event);
    bool PassToModalDialog(RKEvent* event);
    void ResolutionChangeHandler(RKEvent* event);
    void ResolutionChangeBackHandler(RKEvent* event);
    void ToggleConsoleHandler(RKEvent* event);
    void ToggleOptionsHandler(RKEvent* event);
    void ToggleEditHandler(RKEvent* event);
    void TabFocusHandler(RKEvent* event);
    void PrintScreenHandler(RKEvent* event);
    void SelfDestructHandler(RKEvent* event);
    void ToggleBridgeAndTacticalHandler(RKEvent* event);

    static inline TopWindow* current = nullptr;

    bool editMode = false, isPausedForEditor = false;
    ObjRef<MainWindow> viewBeforeEditor;
    bool mouseWasLocked = false; // when the menu opened
    bool optionsMenuDisabled = false;
    bool isTogglingOptions = false;
    bool keyboardAllowed = true, mouseAllowed = true;
    bool keysReachShip = false; // in the last frame
    ObjRef<RKObject> lastRenderedSet;
    ObjRef<RKUIObject> badConnectionText;

    Cutscene cutscene = NO_CUTSCENE;
    float transitionTime = 0, timeLeft = 0; // seconds
    float barHeight = 0;
    ObjRef<RKIcon> topBar, bottomBar; // while they are shown

    ObjRef<RKIcon> fadeIcon;
    float fadeEnd = 0; // game time
    NiColorA fadeTarget;
};
