/*
 * Receives the events of the top window and decides who gets them. Raw keys and mouse events pass
 * a chain of filters: a running movie, a modal dialog, then the input lock, and only then the
 * child windows. Keys that get through also go to the key binding with this window as receiver,
 * and the handlers further down carry out commands such as toggling the console or the menu.
 * Handlers() ties the event types to the methods.
 */
#include "screens/TopWindow.h"
#include "app/VeldanApp.h"
#include "app/campaign/Game.h"
#include "framework/LocalMachine.h"
#include "framework/RKSystemWrapperClass.h"
#include "framework/events/TypedEvents.h"
#include "framework/input/RKIEvent.h"
#include "movies/RKMovieManager.h"
#include "network/PeerMessage.h"
#include "screens/GraphicsMenu.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "ui/FocusManager.h"
#include "ui/RKRootPane.h"
#include "widgets/HXStylizedWindow.h"
#include "widgets/KeyboardBinding.h"
#include "world/objects/ObjectClass.h"

#include <algorithm>
#include <utility>

// -- Input filtering --------------------------------------------------------------------------------------------------

// Returns false when no dialog is shown.
bool TopWindow::PassToModalDialog(RKEvent* event)
{
    // Read before the event is passed on, because the dialog may close in answer to it. The key
    // that closes a dialog still counts as taken by it.
    const bool isShown = IsWindowVisible(MWT_MODAL_DIALOG);
    PassOn(event, FindMainWindow(MWT_MODAL_DIALOG));
    return isShown;
}

void TopWindow::KeyboardHandler(RKEvent* event)
{
    auto* key = Cast<RKKeyboardEvent>(event);
    if (!key)
        return;
    // The order matters: during a movie the dialog gets nothing, and the wheel scrolls a window
    // only when no dialog is shown.
    if (g_kMovieManager.IsMovieMode() || PassToModalDialog(key) || HXStylizedWindow::ScrollByWheel(*key))
        return key->SetHandled();

    // Asks the binding which key belongs to an event type, so the test follows the current key
    // assignment.
    const auto isKeyOf = [key](std::initializer_list<std::int32_t> types) {
        return std::ranges::any_of(types, [key](std::int32_t type) {
            return g_kKeyboardBinding.FindKey(type, KeyboardBinding::GET_EVENT, 0) == key->GetUnicode();
        });
    };
    // These come before everybody else, also before the console that is typed in.
    if (isKeyOf({ET_INPUT_TOGGLE_CONSOLE, ET_INPUT_TOGGLE_OPTIONS, ET_INPUT_DEBUG_TOGGLE_EDIT_MODE,
                 ET_INPUT_TAB_FOCUS_CHANGE}) &&
        !g_kRootWindow.GetMouseGrabOwner())
        g_kKeyboardBinding.HandleKey(key, this);

    // With input locked, keys still get through if the console or menu is visible, or if it is the
    // key for skipping events. The rest end here.
    if (!keyboardAllowed && !IsWindowVisible(MWT_CONSOLE) && !IsWindowVisible(MWT_OPTIONS) &&
        !isKeyOf({ET_INPUT_SKIP_EVENTS})) {
        if (key->GetKeyState() == RKKeyboardEvent::KS_KEYUP) // or what the key has begun would go on afterwards
            g_kKeyboardBinding.HandleKey(key, this);
        return key->SetHandled();
    }
    // Child windows get the key before the general binding below, unless it was handled above.
    if (!key->EventHandled())
        CallNextHandler(key);
    g_kKeyboardBinding.HandleKey(key, this);
}

void TopWindow::MouseHandler(RKEvent* event)
{
    auto* mouse = Cast<RKIEvent>(event);
    if (!mouse)
        return;
    if (g_kMovieManager.IsMovieMode() || PassToModalDialog(mouse))
        return mouse->SetHandled();
    // Console and menu need the mouse even while a cutscene has locked it.
    const bool passes = mouseAllowed || IsWindowVisible(MWT_CONSOLE) || IsWindowVisible(MWT_OPTIONS);
    if (passes)
        CallNextHandler(mouse);
    else
        mouse->SetHandled();
}

// Notices when the ship's views lose the keyboard. keysReachShip keeps the answer of the previous
// call, so the script runs once at the change from true to false and not on each call while
// another window is active.
void TopWindow::ReleaseLostKeys()
{
    // Without a parent there is no rival for the focus, so this window counts as in front.
    const bool isInFront = !GetParent() || GetParent()->GetFocus() == this;
    const bool showsWorld = IsWindowActive(MWT_BRIDGE) || IsWindowActive(MWT_TACTICAL) ||
                            IsWindowActive(MWT_TACTICAL_MAP) || IsWindowActive(MWT_CINEMATIC);
    const bool reachedShip = std::exchange(keysReachShip, isInFront && showsWorld);
    if (reachedShip && !keysReachShip)
        PyEmbed_CallFunction("TacticalInterfaceHandlers", "ReleaseKeys");
}

// -- Keys of the game as a whole --------------------------------------------------------------------------------------

void TopWindow::ToggleConsoleHandler(RKEvent* event)
{
    constexpr int forTesters = 2;
    // Below state 2 the key can close an open console but not open one.
    if (VeldanApp::GetApp()->GetTestMenuState() >= forTesters ||
        IsWindowVisible(MWT_CONSOLE)) // a script may have opened it
        ToggleConsole();
    event->SetDestination(nullptr);
}

void TopWindow::ToggleOptionsHandler(RKEvent* event)
{
    // The event keeps its destination here, unlike after a toggle.
    if (!Game::GetCurrentGame() || optionsMenuDisabled)
        return;
    ToggleOptionsMenu();
    event->SetDestination(nullptr);
}

void TopWindow::TabFocusHandler(RKEvent* event)
{
    g_kFocusManager.Tab();
    event->SetDestination(nullptr);
}

void TopWindow::PrintScreenHandler(RKEvent* event)
{
    g_kSystemWrapper.TakeScreenshot();
    event->SetDestination(nullptr);
}

void TopWindow::ToggleBridgeAndTacticalHandler(RKEvent* event)
{
    // In these cases the event is left untouched. With a dead or missing player, in contrast, the
    // code below uses it up without switching.
    if (localMachine.IsMultiplayer() || !VeldanApp::GetApp()->IsRunning() || !keyboardAllowed ||
        !Game::GetCurrentGame())
        return;
    if (const ObjectClass* player = Game::GetCurrentPlayer(); player && !player->IsDeadOrDying()) {
        DropMenus();
        ToggleBridgeAndTactical();
    }
    event->SetDestination(nullptr);
}

// -- Changing the resolution: see GraphicsMenu ------------------------------------------------------------------------

void TopWindow::ResolutionChangeHandler(RKEvent* event)
{
    // The event's number is the mode. Two event types arrive here, and the flag is true for stage
    // 2 and false for a revert.
    if (const auto* mode = Cast<RKIntEvent>(event))
        GraphicsMenu::ChangeResolution(mode->GetValue(), event->GetEventType() == ET_GRAPHICS_RESOLUTION_CHANGE_STAGE2);
}

void TopWindow::ResolutionChangeBackHandler(RKEvent* event)
{
    // Shared in the same way by stages 3 and 4, with true for stage 4.
    if (const auto* oldMode = Cast<RKIntEvent>(event))
        GraphicsMenu::AskToKeepResolution(oldMode->GetValue(),
                                          event->GetEventType() == ET_GRAPHICS_RESOLUTION_CHANGE_STAGE4);
}

// Only the host of a multiplayer game may destroy a ship, so a client asks him to.
void TopWindow::SelfDestructHandler(RKEvent* event)
{
    const bool isMultiplayer = localMachine.IsMultiplayer();
    ShipClass* const player = Game::GetCurrentPlayer();
    // Three cases: a client sends the request and changes nothing itself; a host destroys his ship
    // even during a pause; in single player a paused game ignores the key.
    if (isMultiplayer && !localMachine.IsHost()) {
        std::unique_ptr<RKMessage> request = PeerMessage::Make(SELF_DESTRUCT_REQUEST_MESSAGE);
        request->isGuaranteed = false;
        PeerMessage::Send(std::move(request));
    } else if (player && (isMultiplayer || !VeldanApp::GetApp()->IsPaused())) {
        // The ship is destroyed by way of its hull.
        player->DestroySystem(player->GetHull<ShipSubsystem>());
    }
    // Passed on in each case, even when no ship was destroyed.
    CallNextHandler(event);
}

ClassHandlers TopWindow::Handlers()
{
    // The resolution methods are each entered under two event types and tell them apart by
    // GetEventType, so a new stage needs both an entry here and a look at that test.
    return {
        On<&TopWindow::SelfDestructHandler>(ET_INPUT_SELF_DESTRUCT, "TopWindow::SelfDestructHandler"),
        On<&TopWindow::ResolutionChangeHandler>(ET_GRAPHICS_RESOLUTION_CHANGE_STAGE2,
                                                "TopWindow::ResolutionChangeHandler"),
        On<&TopWindow::ResolutionChangeHandler>(ET_GRAPHICS_RESOLUTION_REVERT, "TopWindow::ResolutionChangeHandler"),
        On<&TopWindow::ResolutionChangeBackHandler>(ET_GRAPHICS_RESOLUTION_CHANGE_STAGE3,
                                                    "TopWindow::ResolutionChangeBackHandler"),
        On<&TopWindow::ResolutionChangeBackHandler>(ET_GRAPHICS_RESOLUTION_CHANGE_STAGE4,
                                                    "TopWindow::ResolutionChangeBackHandler"),
        On<&TopWindow::KeyboardHandler>(ET_KEYBOARD, "TopWindow::KeyboardHandler"),
        On<&TopWindow::MouseHandler>(ET_MOUSE, "TopWindow::MouseHandler"),
        On<&TopWindow::ToggleConsoleHandler>(ET_INPUT_TOGGLE_CONSOLE, "TopWindow::ToggleConsoleHandler"),
        On<&TopWindow::ToggleOptionsHandler>(ET_INPUT_TOGGLE_OPTIONS, "TopWindow::ToggleOptionsHandler"),
        On<&TopWindow::ToggleEditHandler>(ET_INPUT_DEBUG_TOGGLE_EDIT_MODE, "TopWindow::ToggleEditHandler"),
        On<&TopWindow::TabFocusHandler>(ET_INPUT_TAB_FOCUS_CHANGE, "TopWindow::TabFocusHandler"),
        On<&TopWindow::PrintScreenHandler>(ET_INPUT_PRINT_SCREEN, "TopWindow::PrintScreenHandler"),
        On<&TopWindow::ToggleBridgeAndTacticalHandler>(ET_INPUT_TOGGLE_BRIDGE_AND_TACTICAL,
                                                       "TopWindow::ToggleBridgeAndTacticalHandler"),
    };
}
