#include "ships/ShipClasses.h"

#include "ships/ObjectExplodingEvent.h"
#include "ships/WarpEvent.h"

std::span<const ClassRecord* const> ShipClasses()
{
    // clang-format off
    static constexpr const ClassRecord* classes[] = {
        &ObjectExplodingEvent::ms_RTTI,
        &WarpEvent::ms_RTTI,
    };
    // clang-format on
    return classes;
}
