#include "bridge/BridgeClasses.h"

#include "bridge/BridgeEffectAction.h"
#include "bridge/BridgeObjectClass.h"
#include "bridge/BridgeSet.h"
#include "bridge/ViewScreenObject.h"
#include "bridge/ZoomCameraObjectClass.h"

std::span<const ClassRecord* const> BridgeClasses()
{
    // clang-format off
    static constexpr const ClassRecord* classes[] = {
        &BridgeSet::ms_RTTI,
        &BridgeObjectClass::ms_RTTI,
        &BridgeEffectAction::ms_RTTI,
        &ViewScreenObject::ms_RTTI,
        &ZoomCameraObjectClass::ms_RTTI,
    };
    // clang-format on
    return classes;
}
