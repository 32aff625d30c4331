#include "app/VeldanModule.h"

#include "app/VeldanApp.h"
#include "engine/scene/NiCamera.h"
#include "framework/EventTypes.h"
#include "framework/input/RKInputManager.h"
#include "framework/objects/Record.h"

VeldanModule g_kVeldanModule;

VeldanModule::VeldanModule() = default;
VeldanModule::~VeldanModule() = default;

// --- Pause ---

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

// --- Numbers ---

std::int32_t VeldanModule::GetNextEventType()
{
    constexpr std::int32_t most = 0x4000;
    const std::int32_t type = ET_FIRST_APP_SCRIPT_EVENT + eventTypes;
    eventTypes = (eventTypes + 1) % most;
    return type;
}

void VeldanModule::IncrementClientID()
{
    constexpr std::int64_t first = 0x3FFFFFFF, block = 0x40000;
    const std::int64_t start = first + playerNumber * block;
    do {
        const std::int64_t next = std::int64_t{unusedClientID} + 1;
        unusedClientID = static_cast<std::int32_t>(next < start + block ? next : start);
    } while (RKObject::GetObjectByID(unusedClientID));
}

// --- Saved games ---

bool VeldanModule::Transfer(RKFileStream& stream, bool save)
{
    Record record(stream, save ? Record::Task::SAVE : Record::Task::LOAD);
    record.Values(friendlyFire.most, friendlyFire.current, friendlyFire.warning);
    record.Values(friendlyFire.tractorTime, friendlyFire.tractorWarning, friendlyFire.mostTractorTime);
    for (std::int32_t type = 0; type < TORPEDO_TYPES; ++type)
        record.Values(maxTorpedoLoad.count[type], starbaseTorpedoLoad.count[type]);
    for (OptionalText* text : {&gameName, &gamePath, &dataPath, &episodeSoundName, &episodeSoundExtra})
        record.TextOrNull(*text);
    record.Values(pauses);
    record.WideText(captainName);
    return record.IsOk();
}
