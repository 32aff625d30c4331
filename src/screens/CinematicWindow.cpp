/*
 * Switches the screen to the cutscene view when it gets the focus: it picks the set to render, has
 * a script turn the player's camera into the cinematic one, moves the subtitles and refreshes the
 * reticles. LostFocus hides the window and updates the reticles and subtitles again, but leaves
 * the camera and the set alone.
 */
#include "screens/CinematicWindow.h"

#include "app/campaign/Game.h"
#include "framework/EventTypes.h"
#include "screens/SubtitleWindow.h"
#include "screens/TopWindow.h"
#include "screens/targeting/ReticleManagerWindow.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "world/sets/SetManager.h"

CinematicWindow::CinematicWindow() : MainWindow(MWT_CINEMATIC, 1, 1)
{
    SetNotVisible();
    SetInteractive(true);
}

void CinematicWindow::Initialize() { PyEmbed_CallIfPresent("CinematicInterfaceHandlers", "Initialize", this); }

void CinematicWindow::GotFocus(bool update)
{
    TopWindow* top = TopWindow::GetTopWindow();
    if (!top)
        return;
    const ObjectInUse inUse(this);
    const auto isInUse = [top](std::int32_t view) {
        const MainWindow* window = top->FindMainWindow(view);
        return window && window->IsInTrueFocusPath();
    };
    const Game* game = Game::GetCurrentGame();
    const ShipClass* player = Game::GetCurrentPlayer();
    const bool isWarping = player && player->IsWarping(); // The warp's scripts choose the set then.
    // The rendered set also stays as it is while the options or the console lie in the focus path.
    // The steps after this run in either case.
    if (const SetClass* set = game ? game->GetPlayerSet() : nullptr;
        set && !isWarping && !isInUse(MWT_OPTIONS) && !isInUse(MWT_CONSOLE))
        g_kSetManager.MakeRenderedSet(set->GetName());
    // Otherwise BridgeWindow::GotFocus would bring back a set remembered from before the cutscene.
    top->SetLastRenderedSet(nullptr);
    PyEmbed_CallFunction("Camera", "PlayerCameraAsCinematic");
    SubtitleWindow::Place(SubtitleWindow::SM_CINEMATIC);
    SetVisible(update);
    ReticleManagerWindow::UpdateVisibility();
}

void CinematicWindow::LostFocus(bool update)
{
    SetNotVisible(update);
    ReticleManagerWindow::UpdateVisibility();
    SubtitleWindow::Place(SubtitleWindow::SM_END_CINEMATIC);
}

ClassHandlers CinematicWindow::Handlers()
{
    return {
        OnScript(ET_MOUSE, "CinematicInterfaceHandlers.HandleMouse"),
        OnScript(ET_KEYBOARD, "CinematicInterfaceHandlers.HandleKeyboard"),
    };
}
