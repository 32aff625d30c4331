/*
 * Lists the class records of the bridge and its crew for whoever builds the class table.
 */
#include "bridge/BridgeClasses.h"

#include "bridge/BridgeEffectAction.h"
#include "bridge/BridgeObjectClass.h"
#include "bridge/BridgeSet.h"
#include "bridge/ViewScreenObject.h"
#include "bridge/ZoomCameraObjectClass.h"
#include "bridge/crew/CharacterAction.h"
#include "bridge/crew/CharacterClass.h"
#include "bridge/crew/CharacterSpeakingQueue.h"
#include "bridge/crew/SayLineEvent.h"
#include "bridge/crew/SpokenLine.h"

// The returned span refers to the array and does not copy it, so the array has to be static: an
// automatic one would be gone before the caller reads it.
std::span<const ClassRecord* const> BridgeClasses()
{
    // clang-format off
    static constexpr const ClassRecord* classes[] = {
        &BridgeSet::ms_RTTI,
        &BridgeObjectClass::ms_RTTI,
        &BridgeEffectAction::ms_RTTI,
        &ViewScreenObject::ms_RTTI,
        &ZoomCameraObjectClass::ms_RTTI,
        &CharacterClass::ms_RTTI,
        &CharacterAction::ms_RTTI,
        &CharacterSpeakingQueue::ms_RTTI,
        &SayLineEvent::ms_RTTI,
        &SpokenLine::ms_RTTI,
    };
    // clang-format on
    return classes;
}
