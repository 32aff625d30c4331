/*
 * Gathers the class records of the network's objects and events in one constant array and returns
 * a view of it. The array is static, so the view stays valid after the call.
 */
#include "network/NetworkClasses.h"

#include "network/RKMessageEvent.h"
#include "network/RKPlayerEvent.h"
#include "network/RKWinsockNetwork.h"
#include "network/listing/RKGameSpyEvent.h"
#include "network/listing/ServerListEvent.h"
#include "network/listing/SortServerListEvent.h"

std::span<const ClassRecord* const> NetworkClasses()
{
    // clang-format off
    static constexpr const ClassRecord* classes[] = {
        &RKNetwork::ms_RTTI,
        &RKWinsockNetwork::ms_RTTI,
        &RKMessageEvent::ms_RTTI,
        &RKPlayerEvent::ms_RTTI,
        &RKGameSpyEvent::ms_RTTI,
        &ServerListEvent::ms_RTTI,
        &SortServerListEvent::ms_RTTI,
    };
    // clang-format on
    return classes;
}
