/*
 * Gathers the framework's script tables and registers them in one call. The tables are only
 * declared here, and a constant array collects their addresses. AddFrameworkScripts first links
 * the global objects, then adds the class tables, the free functions and finally the named
 * numbers. A new class has to be both declared and put in the array before scripts can see it.
 */
#include "bindings/framework/FrameworkBindings.h"

#include "engine/math/NiColor.h"
#include "engine/math/NiPoint2.h"
#include "framework/CharacterCodes.h"
#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/ProgramConstants.h"
#include "framework/RKSystemWrapperClass.h"
#include "framework/actions/RKActionManager.h"
#include "framework/events/FloatRangeWatcher.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "framework/input/RKInputManager.h"
#include "framework/objects/ClassTypes.h"
#include "framework/objects/RKPoolManager.h"
#include "framework/texts/RKConfigMapping.h"
#include "framework/texts/RKLocalizationDatabase.h"
#include "framework/properties/RKModelPropertyManager.h"
#include "platform/input/KeyCodes.h"
#include "script/binding/LinkedGlobals.h"
#include "script/binding/ScriptClasses.h"

namespace Bindings {

// A const object at namespace scope is private to its source file by default, so extern is needed
// for these names to refer to tables defined elsewhere. The definitions must have external linkage
// too, or the link fails.
extern const ScriptClass objectScript, attrObjectScript, templatedAttrObjectScript, poolManagerScript, bufferStreamScript;
extern const ScriptClass actionScript, actionManagerScript, sequenceScript, timedActionScript, scriptActionScript,
    soundActionScript, animActionScript, animPositionScript, conditionScript, conditionHandlerScript, conditionActionScript,
    eventCreatorScript;
extern const ScriptClass niColorScript, niColorAScript, rkColorAScript, niPoint2Script, niPoint3Script, rkPoint3Script,
    rkMatrix3Script, niFrustumScript;
extern const ScriptClass stringScript, localizationDatabaseScript, localizationManagerScript, configMappingScript;
// These are bare function arrays that belong to no class. Their lengths are written out so that
// the type is complete and AddFunctions can tell the size. The 2 and the 10 must change together
// with the definitions.
extern const ScriptFunction geometryFunctions[2], modelFunctions[10];
extern const ScriptClass inputEventScript, mouseEventScript, keyboardEventScript, gamepadEventScript, inputManagerScript;
extern const ScriptClass systemWrapperScript, profilingInfoScript;
extern const ScriptClass eventScript, boolEventScript, charEventScript, shortEventScript, intEventScript,
    floatEventScript, stringEventScript, objPtrEventScript, voidPtrEventScript, eventHandlerObjectScript,
    instanceWrapperScript, eventManagerScript;
extern const ScriptClass timerScript, timerManagerScript, timeSliceProcessScript, methodProcessScript, rangeWatcherScript;
extern const ScriptClass modelPropertyScript, modelPropertyInstanceScript, modelPropertyListScript, modelPropertySetScript,
    modelPropertyManagerScript;

// Only addresses are stored, which are constant expressions for objects with static storage, so
// the array can be constexpr although the tables themselves are not visible here. A table that is
// declared above but missing from this list causes no compile error; its class just does not get
// registered through it.
static constexpr const ScriptClass* frameworkTables[] = {
    &objectScript,
    &attrObjectScript,
    &templatedAttrObjectScript,
    &poolManagerScript,
    &bufferStreamScript,
    &actionScript,
    &actionManagerScript,
    &sequenceScript,
    &timedActionScript,
    &scriptActionScript,
    &soundActionScript,
    &animActionScript,
    &animPositionScript,
    &conditionScript,
    &conditionHandlerScript,
    &conditionActionScript,
    &niColorScript,
    &niColorAScript,
    &rkColorAScript,
    &eventCreatorScript,
    &niPoint2Script,
    &niPoint3Script,
    &rkPoint3Script,
    &rkMatrix3Script,
    &niFrustumScript,
    &stringScript,
    &localizationDatabaseScript,
    &localizationManagerScript,
    &configMappingScript,
    &eventScript,
    &boolEventScript,
    &charEventScript,
    &shortEventScript,
    &intEventScript,
    &floatEventScript,
    &stringEventScript,
    &objPtrEventScript,
    &voidPtrEventScript,
    &eventHandlerObjectScript,
    &instanceWrapperScript,
    &eventManagerScript,
    &inputEventScript,
    &mouseEventScript,
    &keyboardEventScript,
    &gamepadEventScript,
    &inputManagerScript,
    &timerScript,
    &timerManagerScript,
    &timeSliceProcessScript,
    &methodProcessScript,
    &rangeWatcherScript,
    &modelPropertyScript,
    &modelPropertyInstanceScript,
    &modelPropertyListScript,
    &modelPropertySetScript,
    &modelPropertyManagerScript,
    &systemWrapperScript,
    &profilingInfoScript,
};

// Turns a list entry into a pair of text and value. For a constant FOO listed with 5, the result
// is {"FOO", FOO}: the value is read from the constant, and the 5 is ignored.
#define NAMED(name, number) {#name, name},
static constexpr std::pair<const char*, std::int32_t> frameworkNumbers[] = {
    // clang-format off
    SCRIPT_CLASS_TYPES(NAMED)
    EVENT_TYPES(NAMED)
    CHARACTER_CODES(NAMED)
    KEY_CODES(NAMED)
    PROGRAM_CONSTANTS(NAMED)
    CONTENT_CONSTANTS(NAMED)
    // clang-format on
};
// Kept apart from the integers because the value type is double. The macro is still needed on this
// line, so its #undef has to come after it.
static constexpr std::pair<const char*, double> frameworkReals[] = {PROGRAM_REALS(NAMED)};
#undef NAMED

} // namespace Bindings

// Stands outside the namespace, to match its declaration in the header, and so names the tables
// with Bindings:: in front.
void AddFrameworkScripts()
{
    // The array is static, so it is filled on the first call and stays in memory after the return.
    // RKPoolManager::Get() is called at that moment and not at program start. Some objects have
    // two names: NiColorA::WHITE is linked as NiColorA_WHITE and as RKColorA_WHITE, and both lead
    // to the same colour. The last entry is a number and also carries the name of its script type.
    static const LinkedGlobal globals[] = {
        linkedReadOnly(g_kConfigMapping, "g_kConfigMapping"),
        linkedReadOnly(RKPoolManager::Get(), "g_kPoolManager"),
        linkedReadOnly(g_kLocalizationManager, "g_kLocalizationManager"),
        linkedReadOnly(g_kSystemWrapper, "g_kSystemWrapper"),
        linked(ANY_TARGET, "ANY_TARGET"),
        linked(INVALID_DESTINATION, "INVALID_DESTINATION"),
        linkedReadOnly(g_kRKActionManager, "g_kRKActionManager"),
        linkedReadOnly(g_kEventManager, "g_kEventManager"),
        linkedReadOnly(g_kTimerManager, "g_kTimerManager"),
        linkedReadOnly(g_kRealtimeTimerManager, "g_kRealtimeTimerManager"),
        linked(INFINITE_LIFE, "INFINITE_LIFE"),
        linkedReadOnly(NiColor::WHITE, "NiColor_WHITE"),
        linkedReadOnly(NiColor::BLACK, "NiColor_BLACK"),
        linkedReadOnly(NiColorA::WHITE, "NiColorA_WHITE"),
        linkedReadOnly(NiColorA::BLACK, "NiColorA_BLACK"),
        linkedReadOnly(NiPoint2::ZERO, "NiPoint2_ZERO"),
        linkedReadOnly(NiPoint2::UNIT_X, "NiPoint2_UNIT_X"),
        linkedReadOnly(NiPoint2::UNIT_Y, "NiPoint2_UNIT_Y"),
        linkedReadOnly(NiColorA::WHITE, "RKColorA_WHITE"),
        linkedReadOnly(NiColorA::BLACK, "RKColorA_BLACK"),
        linkedReadOnly(g_kModelPropertyManager, "g_kModelPropertyManager"),
        linkedReadOnly(g_kInputManager, "g_kInputManager"),
        linkedNumber(FloatRangeWatcher::RID_INVALID, "FloatRangeWatcher_RID_INVALID", "FloatRangeWatcher::RangeID"),
    };
    AddLinkedGlobals(globals);
    // One call covers all the classes, whereas the free functions follow in two calls because they
    // lie in two separate arrays.
    ScriptClasses::AddTables(Bindings::frameworkTables);
    ScriptClasses::AddFunctions(Bindings::geometryFunctions);
    ScriptClasses::AddFunctions(Bindings::modelFunctions);
    // Integers and reals go through the same name, AddConstants, with a different value type.
    ScriptClasses::AddConstants(Bindings::frameworkNumbers);
    ScriptClasses::AddConstants(Bindings::frameworkReals);
}
