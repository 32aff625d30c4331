#pragma once

#include "screens/ShipSubscriptions.h"
#include "ui/RKPane.h"

#include <vector>

class HXNumericBar;
class PoweredSubsystem;
class ShipClass;

// The sliders with which the player shares out the ship's power: one each for weapons, engines, sensors and shields,
// from off to 125 %. A slider sets all subsystems of its group, and follows them once a second. There is one control at
// a time.
//
// Each slider lies in a pane of its own. Those rows are the first children, and the scale's lines lie behind them.
class EngPowerCtrl : public RKPane {
    RK_CLASS(EngPowerCtrl, RKPane, CT_ENG_POWER_CTRL, Creatable{}, OwnHandlers{})

    explicit EngPowerCtrl(std::int32_t id) : RKPane(id) {} // for loads
    explicit EngPowerCtrl(float width);

    static EngPowerCtrl* GetPowerCtrl() { return current; }

    void BuildBars(const ShipClass& ship);
    void Refresh();
    HXNumericBar* GetBarForSubsystem(ShipSubsystem* subsystem) const; // the bar of its group

    void LostTrueFocusPath(bool update) override;
    void LayoutChanged() override { Arrange(); }
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    struct Row {
        ObjRef<HXNumericBar> bar;
        ObjRef<PoweredSubsystem> subsystem; // the first of its group
    };

    void CreateBar(PoweredSubsystem& subsystem, const RKString& caption, const NiColorA& color);
    void Arrange();
    void PlaceScale(const HXNumericBar& first, const HXNumericBar& last);

    void HandleSetPlayer(RKEvent* event);
    void HandlePowerChange(RKEvent* event);
    void HandlePeriodicRefresh(RKEvent*) { Refresh(); }
    void HandleKeyboard(RKEvent* event);
    void HandleSelectOption(RKEvent* event);

    static ObjRef<EngPowerCtrl> current;

    std::vector<Row> rows;
    ShipSubscriptions subscriptions{*this};
};
