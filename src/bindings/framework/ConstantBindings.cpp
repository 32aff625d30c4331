/*
 * Expands the framework's lists of constants into tables of names and values, and registers whole
 * numbers and reals separately.
 */
#include "framework/CharacterCodes.h"
#include "framework/EventTypes.h"
#include "framework/ProgramConstants.h"
#include "framework/objects/ClassTypes.h"
#include "platform/input/KeyCodes.h"
#include "script/binding/Bindings.h"

namespace Bindings {

// The list macros call this once per constant. The text comes from #name and the value from the
// constant itself; the number argument is dropped, so the name must already be declared.
#define NAMED(name, number) {#name, name},
constexpr std::pair<const char*, std::int32_t> frameworkNumbers[] = {
    // clang-format off
    SCRIPT_CLASS_TYPES(NAMED)
    EVENT_TYPES(NAMED)
    CHARACTER_CODES(NAMED)
    KEY_CODES(NAMED)
    PROGRAM_CONSTANTS(NAMED)
    CONTENT_CONSTANTS(NAMED)
    // clang-format on
};
// Reals need a table of doubles, since an int32 would lose the fraction.
constexpr std::pair<const char*, double> frameworkReals[] = {PROGRAM_REALS(NAMED)};
#undef NAMED

void AddConstantBindings()
{
    AddConstants(frameworkNumbers);
    AddConstants(frameworkReals);
}

} // namespace Bindings
