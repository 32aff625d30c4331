#include "screens/TopWindow.h"
#include "app/VeldanApp.h"
#include "app/VeldanModule.h"
#include "app/campaign/Game.h"
#include "framework/RKSystemWrapperClass.h"
#include "framework/events/RKEventManager.h"
#include "framework/input/RKIEvent.h"
#include "movies/RKMovieManager.h"
#include "screens/KeyboardBinding.h"
#include "ships/ShipClass.h"
#include "ui/FocusManager.h"
#include "ui/RKRootPane.h"

#include <algorithm>

// -- What comes through -----------------------------------------------------------------------------------------------

// Fires what the key is bound to. Handlers of such events take the destination away when they did something.
bool TopWindow::LaunchKey(RKEvent* event)
{
    auto* key = Cast<RKKeyboardEvent>(event);
    if (!g_kKeyboardBinding.LaunchEvent(key->GetUnicode(), key->GetKeyState(), this))
        return false;
    key->SetHandled();
    return true;
}

void TopWindow::KeyboardHandler(RKEvent* event)
{
    auto* key = Cast<RKKeyboardEvent>(event);
    if (!key)
        return;
    if (g_kMovieManager.IsMovieMode())
        return key->SetHandled();

    const auto isKeyOf = [key](std::initializer_list<std::int32_t> types) {
        return std::ranges::any_of(types, [key](std::int32_t type) {
            return g_kKeyboardBinding.FindKey(type, KeyboardBinding::GET_EVENT, 0) == key->GetUnicode();
        });
    };
    // These come before everybody else, also before the console that is typed in.
    if (isKeyOf({ET_INPUT_TOGGLE_CONSOLE, ET_INPUT_TOGGLE_OPTIONS, ET_INPUT_DEBUG_TOGGLE_EDIT_MODE,
                 ET_INPUT_TAB_FOCUS_CHANGE}) &&
        !g_kRootWindow.GetMouseGrabOwner())
        LaunchKey(key);

    if (!keyboardAllowed && !IsWindowVisible(MWT_CONSOLE) && !IsWindowVisible(MWT_OPTIONS) &&
        !isKeyOf({ET_INPUT_SKIP_EVENTS}))
        return key->SetHandled();
    if (!key->EventHandled())
        CallNextHandler(key);
    if (!key->EventHandled())
        LaunchKey(key);
}

void TopWindow::MouseHandler(RKEvent* event)
{
    auto* mouse = Cast<RKIEvent>(event);
    if (!mouse)
        return;
    const bool passes = mouseAllowed || IsWindowVisible(MWT_CONSOLE) || IsWindowVisible(MWT_OPTIONS);
    if (passes && !g_kMovieManager.IsMovieMode())
        CallNextHandler(mouse);
    else
        mouse->SetHandled();
}

// -- Keys of the game as a whole --------------------------------------------------------------------------------------

void TopWindow::ToggleConsoleHandler(RKEvent* event)
{
    constexpr int forTesters = 2;
    if (VeldanApp::GetApp()->GetTestMenuState() >= forTesters)
        ToggleConsole();
    event->SetDestination(nullptr);
}

void TopWindow::ToggleOptionsHandler(RKEvent* event)
{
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
    if (g_kVeldanModule.IsMultiplayer() || VeldanApp::GetApp()->IsPaused() || !keyboardAllowed ||
        !Game::GetCurrentGame())
        return;
    if (const ObjectClass* player = Game::GetCurrentPlayer(); player && !player->IsDeadOrDying()) {
        DropMenus();
        ToggleBridgeAndTactical();
    }
    event->SetDestination(nullptr);
}

ClassHandlers TopWindow::Handlers()
{
    return {
        On<&TopWindow::KeyboardHandler>(ET_KEYBOARD, "TopWindow::KeyboardHandler"),
        On<&TopWindow::MouseHandler>(ET_MOUSE, "TopWindow::MouseHandler"),
        On<&TopWindow::ToggleConsoleHandler>(ET_INPUT_TOGGLE_CONSOLE, "TopWindow::ToggleConsoleHandler"),
        On<&TopWindow::ToggleOptionsHandler>(ET_INPUT_TOGGLE_OPTIONS, "TopWindow::ToggleOptionsHandler"),
        On<&TopWindow::TabFocusHandler>(ET_INPUT_TAB_FOCUS_CHANGE, "TopWindow::TabFocusHandler"),
        On<&TopWindow::PrintScreenHandler>(ET_INPUT_PRINT_SCREEN, "TopWindow::PrintScreenHandler"),
        On<&TopWindow::ToggleBridgeAndTacticalHandler>(ET_INPUT_TOGGLE_BRIDGE_AND_TACTICAL,
                                                       "TopWindow::ToggleBridgeAndTacticalHandler"),
    };
}
