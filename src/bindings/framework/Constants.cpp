/*
 * Registers the framework's named numbers with ScriptClasses, as one table of integers and one of
 * doubles built from the shared list macros.
 */
#include "bindings/framework/FrameworkScripts.h"

#include "framework/CharacterCodes.h"
#include "framework/EventTypes.h"
#include "framework/ProgramConstants.h"
#include "framework/objects/ClassTypes.h"
#include "platform/KeyCodes.h"
#include "script/ScriptClasses.h"

// An entry holds the name as text and the constant of that name; the second argument is not used.
#define NAMED(name, number) {#name, name},

void AddFrameworkConstants()
{
    // Static storage keeps both tables in place after the function returns.
    static constexpr std::pair<const char*, std::int32_t> numbers[] = {
        SCRIPT_CLASS_TYPES(NAMED) EVENT_TYPES(NAMED) CHARACTER_CODES(NAMED) KEY_CODES(NAMED) PROGRAM_CONSTANTS(NAMED)};
    static constexpr std::pair<const char*, double> reals[] = {PROGRAM_REALS(NAMED)};
    ScriptClasses::AddConstants(numbers);
    ScriptClasses::AddConstants(reals);
}

#undef NAMED
