/*
 * Gathers the run-time type records of framework classes into one constant table and hands it out
 * as a read-only span. The entries are the addresses of static ms_RTTI members, so nothing is
 * created or registered here, and the headers above serve to declare those members. Objects,
 * events, actions and model properties come first, then the values and services that scripts hold.
 */
#include "framework/FrameworkClasses.h"

#include "framework/RKProfilingInfo.h"
#include "framework/RKSystemWrapperClass.h"
#include "framework/actions/ConditionEventCreator.h"
#include "framework/actions/RKActionManager.h"
#include "framework/actions/RKAnimAction.h"
#include "framework/actions/RKAnimPosition.h"
#include "framework/actions/RKConditionAction.h"
#include "framework/actions/RKSequence.h"
#include "framework/actions/RKSequenceEvent.h"
#include "framework/actions/RKSoundAction.h"
#include "framework/actions/RKTimedAction.h"
#include "framework/events/FloatRangeWatcher.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "framework/events/TimeSliceProcess.h"
#include "framework/faces/RKOverlayAction.h"
#include "framework/faces/RKPhonemeAction.h"
#include "framework/faces/RKPhonemeSequence.h"
#include "framework/input/RKIEvent.h"
#include "framework/input/RKInputManager.h"
#include "framework/math/RKColorA.h"
#include "framework/math/RKMatrix3.h"
#include "framework/objects/RKAttrObject.h"
#include "framework/properties/RKModelPropertySet.h"
#include "framework/streams/RKBufferStream.h"
#include "framework/texts/RKConfigMapping.h"
#include "framework/texts/RKLocalizationDatabase.h"

// The table is static, so the span stays valid after the return; a plain local array would leave
// it dangling. Being constexpr, it is filled in before any code runs, so a caller may fetch it
// even during static initialisation, though the records it points to have their own
// initialisation. No entry is null, as each is the address of an object. The span takes its length
// from the array: a further class needs its line here and its header above, and no count to
// update.
std::span<const ClassRecord* const> FrameworkClasses()
{
    // clang-format off
    static constexpr const ClassRecord* classes[] = {
        &RKObject::ms_RTTI,
        &RKAttrObject::ms_RTTI,
        &RKTemplatedAttrObject::ms_RTTI,
        &RKEventHandlerObject::ms_RTTI,
        &RKTimer::ms_RTTI,
        &RKEvent::ms_RTTI,
        &RKBoolEvent::ms_RTTI,
        &RKCharEvent::ms_RTTI,
        &RKShortEvent::ms_RTTI,
        &RKIntEvent::ms_RTTI,
        &RKFloatEvent::ms_RTTI,
        &RKStringEvent::ms_RTTI,
        &RKObjPtrEvent::ms_RTTI,
        &RKVoidPtrEvent::ms_RTTI,
        &RKIEvent::ms_RTTI,
        &RKKeyboardEvent::ms_RTTI,
        &RKMouseEvent::ms_RTTI,
        &RKGamepadEvent::ms_RTTI,
        &ConditionEventCreator::ms_RTTI,
        &RKAction::ms_RTTI,
        &RKActionManager::ms_RTTI,
        &RKAnimAction::ms_RTTI,
        &RKAnimPosition::ms_RTTI,
        &RKCondition::ms_RTTI,
        &RKConditionAction::ms_RTTI,
        &RKOverlayAction::ms_RTTI,
        &RKPhonemeAction::ms_RTTI,
        &RKPhonemeSequence::ms_RTTI,
        &RKSequence::ms_RTTI,
        &RKSequenceEvent::ms_RTTI,
        &RKSoundAction::ms_RTTI,
        &RKTimedAction::ms_RTTI,
        &RKModelProperty::ms_RTTI,
        &RKModelPropertySet::ms_RTTI,
        // values and services that scripts hold
        &FloatRangeWatcher::ms_RTTI,
        &RKConditionHandler::ms_RTTI,
        &RKBufferStream::ms_RTTI,
        &RKColorA::ms_RTTI,
        &RKConfigMapping::ms_RTTI,
        &RKEventManager::ms_RTTI,
        &RKInputManager::ms_RTTI,
        &RKLocalizationDatabase::ms_RTTI,
        &RKLocalizationManager::ms_RTTI,
        &RKMatrix3::ms_RTTI,
        &RKPoint3::ms_RTTI,
        &RKProfilingInfo::ms_RTTI,
        &RKString::ms_RTTI,
        &RKSystemWrapperClass::ms_RTTI,
        &RKTimerManager::ms_RTTI,
        &TimeSliceProcess::ms_RTTI,
    };
    // clang-format on
    return classes;
}
