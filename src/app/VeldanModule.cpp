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
        VeldanApp::GetApp()->SetPause(false);
    g_kInputManager.ResumeMouseCursorMoveTo();
}

void VeldanModule::ForceUnpause()
{
    while (pauses > 0 && !localMachine.IsMultiplayer())
        Pause(false);
}

// -- Event types ------------------------------------------------------------------------------------------------------

std::int32_t VeldanModule::GetNextEventType()
{
    const std::int32_t type = ET_FIRST_APP_SCRIPT_EVENT + eventTypes;
    eventTypes = (eventTypes + 1) % SCRIPT_EVENT_TYPES;
    return type;
}
