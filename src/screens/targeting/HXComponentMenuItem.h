#pragma once

#include "widgets/HXButton.h"

class ShipSubsystem;

// The innermost row of the target list: one member of a group of subsystems, with a gauge of its condition.
class HXComponentMenuItem : public HXButton {
    RK_CLASS(HXComponentMenuItem, HXButton, CT_HX_COMPONENT_MENU_ITEM, Creatable{})

    explicit HXComponentMenuItem(std::int32_t id) : HXButton(id) {} // for loads
    explicit HXComponentMenuItem(ShipSubsystem& subsystem);

    ShipSubsystem* GetSubsystem() const;

    void SetColorBasedOnFlags() override;
    void Resize(float width, float height, bool update = true) override;
    void Fields(Record& record) override;

private:
    ObjRef<ShipSubsystem> subsystem;
};
