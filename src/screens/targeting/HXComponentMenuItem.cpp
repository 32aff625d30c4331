/*
 * Shows one member's name over a gauge of its condition, and marks the row while the player aims
 * at that member. Each override lets the base class work first and then corrects the gauge's
 * colour or the mark.
 */
#include "screens/targeting/HXComponentMenuItem.h"

#include "framework/objects/Record.h"
#include "screens/ConditionGauge.h"
#include "screens/targeting/TargetListRows.h"
#include "ships/subsystems/ShipSubsystem.h"
#include "widgets/HXFillGauge.h"

HXComponentMenuItem::HXComponentMenuItem(ShipSubsystem& subsystem_)
    : HXButton(subsystem_.GetDisplayName()), subsystem(&subsystem_)
{
    ReplaceBody(ConditionGauge::Create(&subsystem_));
}

ShipSubsystem* HXComponentMenuItem::GetSubsystem() const { return subsystem; }

void HXComponentMenuItem::SetColorBasedOnFlags()
{
    HXButton::SetColorBasedOnFlags();
    ConditionGauge::RestoreColor(GetTrueNthChild(BODY));
}

void HXComponentMenuItem::Resize(float width, float height, bool update)
{
    // The layout waits until the aim mark is set, hence no update here.
    HXButton::Resize(width, height, false);
    TargetListRows::ShowAim(GetText(), GetTrueNthChild(BODY), TargetListRows::IsAimedAt(subsystem, true));
    if (update)
        Layout();
}

void HXComponentMenuItem::Fields(Record& record)
{
    HXButton::Fields(record);
    record.Ref(subsystem);
}
