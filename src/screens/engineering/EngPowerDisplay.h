#pragma once

#include "ui/RKPane.h"

class HXFillGauge;

// The pane for the gauges of the player's batteries and power plant. The script `Bridge.PowerDisplay` chooses and
// places them. There is one at a time.
class EngPowerDisplay : public RKPane {
    RK_CLASS(EngPowerDisplay, RKPane, CT_ENG_POWER_DISPLAY, Creatable{})

    enum GaugeKind : std::int32_t { MAIN, BACKUP, WARP_CORE };

    explicit EngPowerDisplay(std::int32_t id) : RKPane(id) {}  // for loads
    static EngPowerDisplay* Create(float width, float height); // null if its script has deleted it

    static EngPowerDisplay* GetPowerDisplay() { return current; }

    // A gauge without a parent that fills from the bottom. Null while the player has no ship with a power plant.
    HXFillGauge* CreateBatteryGauge(std::int32_t kind) const;

    void Fields(Record& record) override;

private:
    EngPowerDisplay(float width, float height) : RKPane(width, height) {}

    static ObjRef<EngPowerDisplay> current;
};
