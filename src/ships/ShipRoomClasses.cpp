/*
 * Lists two event classes, both also in `ShipClasses`, in a static array that outlives the call.
 */
#include "ships/ShipRoomClasses.h"

#include "ships/ObjectExplodingEvent.h"
#include "ships/WarpEvent.h"

std::span<const ClassRecord* const> ShipRoomClasses()
{
    static constexpr const ClassRecord* classes[] = {
        &ObjectExplodingEvent::ms_RTTI,
        &WarpEvent::ms_RTTI,
    };
    return classes;
}
