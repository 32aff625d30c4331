#include "ships/ShipClasses.h"

#include "ships/ObjectExplodingEvent.h"
#include "ships/WarpEvent.h"

std::span<const ClassRecord* const> ShipClasses()
{
    static constexpr const ClassRecord* classes[] = {
        &ObjectExplodingEvent::ms_RTTI,
        &WarpEvent::ms_RTTI,
    };
    return classes;
}
