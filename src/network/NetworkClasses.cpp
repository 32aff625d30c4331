#include "network/NetworkClasses.h"

#include "network/ServerListEvent.h"
#include "network/SortServerListEvent.h"

std::span<const ClassRecord* const> NetworkClasses()
{
    static constexpr const ClassRecord* classes[] = {
        &ServerListEvent::ms_RTTI,
        &SortServerListEvent::ms_RTTI,
    };
    return classes;
}
