/*
 * Gathers the RTTI records of four classes in a constant static array, so the returned span stays
 * valid for the whole run.
 */
#include "ai/AIClasses.h"

#include "ai/ConditionScript.h"
#include "ai/preprocessors/OSTEventHandler.h"
#include "ai/preprocessors/OptimizedTorpsReady.h"

std::span<const ClassRecord* const> AIClasses()
{
    // clang-format off
    static constexpr const ClassRecord* classes[] = {
        &ConditionScript::ms_RTTI,
        &OptimizedTorpsReady::ms_RTTI,
        &OSTEventHandler::ms_RTTI,
        &OTREventHandler::ms_RTTI,
    };
    // clang-format on
    return classes;
}
