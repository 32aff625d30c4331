#pragma once

#include "widgets/HXButton.h"

class ShipSubsystem;

// An entry of the repair pane: a subsystem's name on a gauge of its condition. An icon on the right shows its kind and,
// by its colour, whether it is damaged, disabled or destroyed.
class HXRepairButton : public HXButton {
    RK_CLASS(HXRepairButton, HXButton, CT_HX_REPAIR_BUTTON, Creatable{})

    static constexpr std::int32_t DAMAGE_ICON = RIGHT_CAP + 1; // its position among the children

    explicit HXRepairButton(std::int32_t id) : HXButton(id) {} // for loads
    HXRepairButton(ShipSubsystem& subsystem, RKEvent* event);

    void Resize(float width, float height, bool update = true) override;
    NiPoint2 GetDesiredSize() override;
    void SetColorBasedOnFlags() override;
    void IconGroupsSwitched() override;
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

protected:
    float GetReservedWidth() const override;

private:
    void UpdateState();
    void HandleSubsystemStateChanged(RKEvent* event);

    ObjRef<ShipSubsystem> subsystem;
    float indent = 0; // between the button and its icon
};
