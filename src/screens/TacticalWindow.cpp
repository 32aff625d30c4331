/*
 * Runs the outside view as it gains and loses the focus. Gaining it chooses the set to render,
 * moves the subtitles, shows the window, tells the script and then takes in the control window, in
 * that order. Losing it hides the window and tells the script. The camera rotation stands apart
 * from this: it works on whichever set is rendered and uses no state of the window.
 */
#include "screens/TacticalWindow.h"

#include "app/campaign/Game.h"
#include "framework/EventTypes.h"
#include "framework/input/RKInputManager.h"
#include "screens/SubtitleWindow.h"
#include "screens/TopWindow.h"
#include "screens/tactical/TacticalControlWindow.h"
#include "screens/targeting/ReticleManagerWindow.h"
#include "script/PyEmbed.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/sets/SetManager.h"

constexpr const char* TACTICAL_HANDLERS = "TacticalInterfaceHandlers";

void TacticalWindow::Initialize() { PyEmbed_CallFunction(TACTICAL_HANDLERS, "Initialize", this); }

void TacticalWindow::GotFocus(bool update)
{
    const ObjectInUse inUse(this);
    TopWindow* top = TopWindow::GetTopWindow();
    if (const Game* game = Game::GetCurrentGame(); game && top) {
        // The remembered set comes before the player's own. It is cleared below, so the next time
        // the focus comes the player's set is used unless another was remembered.
        const SetClass* set = top->GetLastRenderedSet();
        if (!set)
            set = game->GetPlayerSet();
        if (set)
            g_kSetManager.MakeRenderedSet(set->GetName());
        top->SetLastRenderedSet(nullptr);
    }
    // Without a subtitle window the view stays hidden and the script is not told, though the
    // rendered set has been chosen by then.
    if (!SubtitleWindow::Place(SubtitleWindow::SM_TACTICAL))
        return;
    SetVisible(update);
    // The braces turn the flag into an integer, the form in which the script receives it.
    PyEmbed_CallFunction(TACTICAL_HANDLERS, "GotFocus", this, std::int32_t{update});
    ReticleManagerWindow::UpdateArrowAreas();
    TakeControlWindow(update);
}

void TacticalWindow::TakeControlWindow(bool update)
{
    // Held by reference and tested again after the calls below, since these can run code that
    // deletes the window.
    const ObjRef<TacticalControlWindow> controls = TacticalControlWindow::GetTacticalControlWindow();
    if (controls && controls->GetParent() != this)
        AddChild(controls, 0, 0, false);
    if (const TopWindow* top = TopWindow::GetTopWindow(); controls && top && !top->IsCutsceneMode()) {
        // The target list is found by its position as first child, so the order of the children in
        // the control window matters here.
        const ObjRef<RKUIObject> targetList = controls->GetFirstChild();
        if (targetList)
            targetList->SetVisible(false);
        if (controls)
            controls->SetVisible(false);
        // An open menu keeps the focus within the controls.
        if (controls && !controls->GetOpenMenu())
            controls->SetFocus(targetList, false); // the menu keys choose a target there
    }
    TacticalControlWindow::Refresh();
    if (controls && update)
        controls->Layout();
    // Comes last, when the controls are already a child of this window and laid out.
    if (controls)
        SetFocus(controls, update);
}

void TacticalWindow::LostFocus(bool update)
{
    SetNotVisible(update);
    PyEmbed_CallFunction(TACTICAL_HANDLERS, "LostFocus", this, std::int32_t{update});
}

void TacticalWindow::SpaceCameraRotation()
{
    // A movement of 1000 counts turns the camera by 0.75 radians, about 43 degrees.
    constexpr float radiansACount = 0.00075f;
    const SetClass* set = g_kSetManager.GetRenderedSet();
    CameraObjectClass* camera = set ? set->GetActiveCamera() : nullptr;
    if (!camera)
        return;
    if (const auto across = static_cast<float>(g_kInputManager.GetMouseDeltaX()); across != 0)
        camera->Rotate(NiMatrix3::Rotation(across * radiansACount, camera->GetWorldUp()));
    // The right axis is read after the turn across has been applied, so the tilt follows the
    // camera's new direction.
    if (const auto down = static_cast<float>(g_kInputManager.GetMouseDeltaY()); down != 0)
        camera->Rotate(NiMatrix3::Rotation(down * radiansACount, camera->GetWorldRight()));
}

ClassHandlers TacticalWindow::Handlers()
{
    return {
        OnScript(ET_MOUSE, "TacticalInterfaceHandlers.HandleMouse"),
        OnScript(ET_KEYBOARD, "TacticalInterfaceHandlers.HandleKeyboard"),
    };
}
