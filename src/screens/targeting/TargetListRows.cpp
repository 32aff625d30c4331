#include "screens/targeting/TargetListRows.h"

#include "ships/subsystems/ShipSubsystem.h"
#include "widgets/HXButton.h"
#include "widgets/HXMenu.h"

void TargetListRows::Choose(HXMenu& menu, RKUIObject* row)
{
    if (row && row == menu.GetSubPane())
        return;
    for (std::int32_t i = 0; i < menu.GetNumChildren(); ++i) {
        RKUIObject* child = menu.GetNthChild(i);
        if (auto* submenu = Cast<HXMenu>(child))
            submenu->SetChosen(child == row, false);
        else if (auto* button = Cast<HXButton>(child))
            button->SetChosen(child == row, false);
    }
}

bool TargetListRows::IsListed(const ShipSubsystem& subsystem)
{
    return (subsystem.IsTargetable() || subsystem.HasTargetableChildSubsystem()) &&
           subsystem.GetCombinedConditionPercentage() > 0;
}
