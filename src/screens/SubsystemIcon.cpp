/*
 * Derives the icon number and the colour from the subsystem's class, property and condition at
 * each call, and stores nothing.
 */
#include "screens/SubsystemIcon.h"

#include "ships/properties/EngineProperty.h"
#include "ships/subsystems/ShipSubsystem.h"
#include "widgets/Palette.h"

std::int32_t SubsystemIcon::GetNumber(const ShipSubsystem& subsystem)
{
    // These values are the icon numbers returned, so reordering the names changes which icons
    // appear.
    enum { HULL, IMPULSE_ENGINE, PHASER_BANK, POWER, SENSORS, SHIELDS, OTHER, TORPEDO_TUBE, WARP_ENGINE, PULSE_WEAPON };
    static constexpr std::pair<std::int32_t, std::int32_t> byClass[] = {
        {CT_HULL_SUBSYSTEM, HULL},       {CT_PHASER_BANK, PHASER_BANK},  {CT_POWER_SUBSYSTEM, POWER},
        {CT_SENSOR_SUBSYSTEM, SENSORS},  {CT_SHIELD_SUBSYSTEM, SHIELDS}, {CT_TORPEDO_TUBE, TORPEDO_TUBE},
        {CT_PULSE_WEAPON, PULSE_WEAPON},
    };
    for (const auto& [classType, number] : byClass)
        if (subsystem.IsTypeOf(classType))
            return number;
    // Engines are told apart by their property, not their class. Whatever is not an impulse engine
    // gets the warp icon.
    if (const auto* engine = Cast<EngineProperty>(subsystem.GetProperty()))
        return engine->engineType == EngineProperty::EP_IMPULSE ? IMPULSE_ENGINE : WARP_ENGINE;
    return OTHER;
}

const RKColorA& SubsystemIcon::GetColor(const ShipSubsystem& subsystem)
{
    // This test comes first, so a subsystem that is both destroyed and disabled gets the destroyed
    // colour.
    if (subsystem.GetCondition() <= 0)
        return g_kDamageDisplayDestroyedColor;
    return subsystem.IsDisabled() ? g_kDamageDisplayDisabledColor : g_kDamageDisplayDamagedColor;
}
