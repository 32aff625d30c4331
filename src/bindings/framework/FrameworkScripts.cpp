/*
 * Collects the script tables of two point classes and the string class and returns them as one
 * span.
 */
#include "bindings/framework/FrameworkScripts.h"

namespace Bindings {
extern const ScriptClass niPoint3Script, rkPoint3Script, stringScript;
}

std::span<const ScriptClass* const> FrameworkScripts()
{
    // Must be static: the span only points at the array, which would otherwise be gone after the
    // return.
    static constexpr const ScriptClass* tables[] = {
        &Bindings::niPoint3Script,
        &Bindings::rkPoint3Script,
        &Bindings::stringScript,
    };
    return tables;
}
