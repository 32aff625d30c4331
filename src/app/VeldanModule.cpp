#include "app/VeldanModule.h"

#include "app/VeldanApp.h"
#include "engine/scene/NiCamera.h"
#include "framework/EventTypes.h"
#include "framework/input/RKInputManager.h"

#include <algorithm>

VeldanModule g_kVeldanModule;

VeldanModule::VeldanModule() = default;
VeldanModule::~VeldanModule() = default;

// -- Pause ------------------------------------------------------------------------------------------------------------

void VeldanModule::Pause(bool on)
{
    if (isMultiplayer)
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
    while (pauses > 0 && !isMultiplayer)
        Pause(false);
}

// -- Event types and client IDs ---------------------------------------------------------------------------------------

std::int32_t VeldanModule::GetNextEventType()
{
    const std::int32_t type = ET_FIRST_APP_SCRIPT_EVENT + eventTypes;
    eventTypes = (eventTypes + 1) % SCRIPT_EVENT_TYPES;
    return type;
}

void VeldanModule::IncrementClientID()
{
    constexpr std::int64_t first = RKObject::FIRST_PLAYER_ID, block = CLIENT_RANGE;
    // The IDs of a block further away do not fit, and the search would never end.
    constexpr std::int32_t maxBlocks = 4095;
    const std::int64_t start = first + std::clamp(playerNumber, -maxBlocks, maxBlocks) * block;
    do {
        const std::int64_t next = std::int64_t{unusedClientID} + 1;
        unusedClientID = static_cast<std::int32_t>(next < start + block ? next : start);
    } while (RKObject::GetObjectByID(unusedClientID));
}
