/*
 * Decides which main view is in front and opens and closes the menu and the console. Views are
 * looked up by type at each call, and the toggles do nothing if the view they need is missing.
 * Show and Hide do the single steps from which the switches between bridge, tactical view and
 * editor are built. Opening the menu also pauses the game and locks the mouse, and closing it
 * undoes both, so these changes must stay paired.
 */
#include "screens/TopWindow.h"
#include "app/VeldanModule.h"
#include "app/campaign/Game.h"
#include "app/campaign/VarManagerClass.h"
#include "engine/renderer/NiRenderer.h"
#include "framework/LocalMachine.h"
#include "framework/events/RKEventManager.h"
#include "screens/OptionsWindow.h"
#include "screens/SubtitleWindow.h"
#include "screens/targeting/ReticleManagerWindow.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "ui/drawing/RKIconManager.h"
#include "world/sets/SetManager.h"

void TopWindow::DropMenus() { PyEmbed_CallFunction("BridgeHandlers", "DropMenusTurnBack"); }

// The view must not be null. Moving and showing are done without an update, and one Layout at the
// end covers both.
void TopWindow::Show(MainWindow* view)
{
    const ObjectInUse inUse(view);
    MoveToFront(view, false);
    view->SetVisible(false);
    view->Layout();
}

void TopWindow::Hide(MainWindow* view, bool update)
{
    // Null is allowed, so callers can hand over the result of FindMainWindow unchecked.
    if (view)
        view->SetNotVisible(update);
}

// From the editor and the map the way leads outside. While there is an editor, it takes the place of the bridge.
void TopWindow::ToggleBridgeAndTactical()
{
    const ObjectClass* player = Game::GetCurrentPlayer();
    if (!FindMainWindow(MWT_BRIDGE) || !FindMainWindow(MWT_TACTICAL) || !player || player->IsDeadOrDying())
        return;
    const bool toTactical = IsBridgeVisible() || IsWindowActive(MWT_EDITOR) || IsWindowActive(MWT_TACTICAL_MAP);
    // From bridge, editor or map this gives the tactical view. From the tactical view it gives the
    // editor if one exists, otherwise the bridge.
    const std::int32_t next = toTactical ? MWT_TACTICAL : FindMainWindow(MWT_EDITOR) ? MWT_EDITOR : MWT_BRIDGE;
    // The next view comes up before the others are hidden, so there is no moment without one.
    Show(FindMainWindow(next));
    for (const std::int32_t view : {MWT_BRIDGE, MWT_TACTICAL, MWT_EDITOR})
        if (view != next)
            Hide(FindMainWindow(view));
    Hide(FindMainWindow(MWT_TACTICAL_MAP), true);
}

void TopWindow::Force(std::int32_t type)
{
    // Asked before the focus moves, because afterwards another view is active and the answer would
    // be lost.
    const bool wasCinematic = IsWindowActive(MWT_CINEMATIC);
    MainWindow* view = FindMainWindow(type);
    if (!view)
        return;
    const ObjectInUse inUse(view);
    // A view that already has the focus keeps the bridge menus as they are.
    if (GetFocus() != view)
        DropMenus();
    SetFocus(view, false);
    Show(view);
    if (wasCinematic)
        SubtitleWindow::Place(SubtitleWindow::SM_CINEMATIC);
}

// Map and cutscene view show and hide themselves when the focus comes and goes.
void TopWindow::ToggleMapWindow()
{
    MainWindow* map = FindMainWindow(MWT_TACTICAL_MAP);
    if (!map)
        return;
    // Focus decides, not visibility: a map that is visible behind another view is brought to the
    // front instead of being closed.
    if (GetFocus() == map)
        return MoveToBack(map);
    const ObjectInUse inUse(map);
    if (IsBridgeVisible() && Game::GetCurrentGame())
        DropMenus();
    MoveToFront(map);
}

void TopWindow::ToggleCinematicWindow()
{
    MainWindow* cinematic = FindMainWindow(MWT_CINEMATIC);
    if (!cinematic)
        return;
    if (GetFocus() == cinematic)
        return MoveToBack(cinematic);
    MoveToFront(cinematic);
    DropMenus();
}

// -- Menu and console -------------------------------------------------------------------------------------------------

void TopWindow::ToggleConsole()
{
    MainWindow* console = FindMainWindow(MWT_CONSOLE);
    // Refused only during a multiplayer game; without a game the console opens in either case.
    if (!console || (Game::GetCurrentGame() && localMachine.IsMultiplayer()))
        return;
    const ObjectInUse inUse(console);
    console->ToggleVisibility();
}

void TopWindow::ToggleOptionsMenu()
{
    MainWindow* options = FindMainWindow(MWT_OPTIONS);
    const MainWindow* console = FindMainWindow(MWT_CONSOLE);
    // Processing events and toggling visibility below can lead back here. The flag stops such a
    // nested call, which would pause or resume a second time. A console that has the focus also
    // blocks the toggle.
    if (!options || isTogglingOptions || (console && console->IsVisible() && GetFocus() == console))
        return;
    const ObjectInUse inUse(options);
    isTogglingOptions = true;
    // Pausing comes before the menu shows, and resuming further down after it has gone, so the
    // game stands still for the whole time between.
    if (!options->IsVisible())
        g_kVeldanModule.Pause(true);
    g_kEventManager.ProcessEvents(); // a key that went down in the same frame may have chosen another view
    // Its scripts run meanwhile and show what they like behind the menu.
    const ObjRef<SetClass> rendered = g_kSetManager.GetRenderedSet();
    options->ToggleVisibility();
    if (options->IsVisible()) {
        SetFocus(options);
        // Remembers an earlier lock. If the variable was 1 before, closing leaves it at 1;
        // otherwise closing sets it back to 0.
        mouseWasLocked = g_kVarManager.GetFloatVariable("global", "fLockMouse") == 1;
        g_kVarManager.SetFloatVariable("global", "fLockMouse", 1);
        SetLastRenderedSet(rendered);
        if (const NiCamera* camera = g_kIconManager.GetCamera(); camera && camera->GetRenderer())
            camera->GetRenderer()->SetBackgroundColor(NiColor::BLACK);
    } else {
        g_kVeldanModule.Pause(false);
        if (MainWindow* subtitles = FindMainWindow(MWT_SUBTITLE))
            subtitles->SetVisible();
        if (!mouseWasLocked)
            g_kVarManager.SetFloatVariable("global", "fLockMouse", 0);
    }
    ReticleManagerWindow::UpdateVisibility();
    isTogglingOptions = false;
}

void TopWindow::AskToQuit()
{
    if (IsWindowVisible(MWT_MODAL_DIALOG)) // another question waits for its answer
        return;
    // During a game the question needs the menu, so it is opened first. That call may refuse, but
    // the question is still passed to the options window.
    if (Game::GetCurrentGame() && !IsWindowVisible(MWT_OPTIONS))
        ToggleOptionsMenu();
    if (auto* options = Cast<OptionsWindow>(FindMainWindow(MWT_OPTIONS)))
        options->AskToQuit();
}

// The lobby stays behind the menu.
void TopWindow::MoveToFront(RKUIObject* child, bool update)
{
    const ObjectInUse inUse(child);
    RKPane::MoveToFront(child, update);
    if (const auto* window = Cast<MainWindow>(child);
        window && window->GetType() == MWT_MULTIPLAYER && IsWindowVisible(MWT_OPTIONS))
        MoveTowardsBack(child, update);
}
