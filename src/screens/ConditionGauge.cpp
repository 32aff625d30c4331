/*
 * Builds fill gauges that show the combined condition of a subsystem, and gives them their colour
 * back after a menu or button has tinted them.
 */
#include "screens/ConditionGauge.h"

#include "ships/subsystems/ShipSubsystem.h"
#include "widgets/HXFillGauge.h"
#include "widgets/Palette.h"

HXFillGauge* ConditionGauge::CreateForHull(ShipSubsystem* hull)
{
    auto* gauge = new HXFillGauge(WidgetIcons::PLATE, nullptr);
    gauge->SetObject(hull);
    gauge->SetGetters(HXFillGauge::COMBINED_CONDITION_PERCENTAGE);
    gauge->SetFillColor(g_kSubsystemFillColor);
    gauge->SetEmptyColor(g_kSubsystemEmptyColor);
    return gauge;
}

HXFillGauge* ConditionGauge::Create(ShipSubsystem* subsystem)
{
    HXFillGauge* gauge = CreateForHull(subsystem);
    // Replaces the getters set by CreateForHull: the condition stays, and IS_DISABLED now decides
    // when the alternate colour is shown.
    gauge->SetGetters(HXFillGauge::COMBINED_CONDITION_PERCENTAGE, HXFillGauge::NO_GETTER, HXFillGauge::IS_DISABLED);
    gauge->SetAlternateColor(g_kSubsystemDisabledColor);
    return gauge;
}

// A body of another kind is left as it is.
void ConditionGauge::RestoreColor(RKUIObject* body)
{
    if (auto* gauge = Cast<HXFillGauge>(body)) {
        gauge->SetFillColor(g_kSubsystemFillColor);
        gauge->UpdateGauge(); // It may have to show its alternate colour.
    }
}
