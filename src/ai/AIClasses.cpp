#include "ai/AIClasses.h"

#include "ai/ConditionScript.h"

std::span<const ClassRecord* const> AIClasses()
{
    // clang-format off
    static constexpr const ClassRecord* classes[] = {
        &ConditionScript::ms_RTTI,
    };
    // clang-format on
    return classes;
}
