#include "app/VeldanModule.h"

#include "app/VeldanApp.h"
#include "engine/scene/NiCamera.h"
#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/input/RKInputManager.h"

VeldanModule g_kVeldanModule;

VeldanModule::VeldanModule() = default;
VeldanModule::~VeldanModule() = default;

// -- Pause ------------------------------------------------------------------------------------------------------------

bool VeldanModule::ShallPause() const { return (pauses > 0 || isMinimized) && !localMachine.IsMultiplayer(); }

void VeldanModule::Pause(bool on)
{
    if (localMachine.IsMultiplayer())
        return;
    if (on) {
        ++pauses;
        VeldanApp::GetApp()->SetPause(true);
        g_kInputManager.PauseMouseCursorMoveTo();
        return;
    }
    pauses = pauses > 0 ? pauses - 1 : 0;
    if (pauses == 0)
        VeldanApp::GetApp()->SetPause(ShallPause());
    g_kInputManager.ResumeMouseCursorMoveTo();
}

// Unlike `Pause`, it also works in a match, which may begin while the menu has paused the game.
void VeldanModule::ForceUnpause()
{
    for (; pauses > 0; --pauses)
        g_kInputManager.ResumeMouseCursorMoveTo();
    VeldanApp::GetApp()->SetPause(ShallPause());
}

void VeldanModule::SetMinimized(bool on)
{
    isMinimized = on;
    VeldanApp::GetApp()->SetPause(ShallPause());
}

// After a load. The sounds may have been saved in another state.
void VeldanModule::ApplyPauseNow() const
{
    VeldanApp::GetApp()->SetPause(ShallPause());
    VeldanApp::GetApp()->SetPauseNow(ShallPause());
}

// -- Event types ------------------------------------------------------------------------------------------------------

std::int32_t VeldanModule::GetNextEventType()
{
    const std::int32_t type = ET_FIRST_APP_SCRIPT_EVENT + eventTypes;
    eventTypes = (eventTypes + 1) % SCRIPT_EVENT_TYPES;
    return type;
}
