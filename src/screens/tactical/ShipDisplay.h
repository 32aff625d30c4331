#pragma once

#include "screens/ShipSubscriptions.h"
#include "widgets/HXStylizedWindow.h"

class DamageDisplay;
class HXFillGauge;
class ShieldsDisplay;
class ShipClass;

// The tactical panel that shows one ship, the player's own or his target: its shields, its damaged subsystems and its
// hull. `Tactical.Interface.ShipDisplay` creates these three parts and points them at each new ship. The panel lets go
// of a ship that is destroyed or leaves the player's set.
class ShipDisplay : public HXStylizedWindow {
    RK_CLASS(ShipDisplay, HXStylizedWindow, CT_SHIP_DISPLAY, Creatable{})

    explicit ShipDisplay(std::int32_t id) : HXStylizedWindow(id) {} // for loads
    ShipDisplay();

    // For its parts: the ship of the panel that is the part's conceptual parent. Null if either is missing.
    static ShipClass* GetShipAround(const RKUIObject& part);

    std::int32_t GetShipID() const { return shipID; } // 0 for none
    void SetShipID(std::int32_t id);
    void SetShipIDVar(std::int32_t id) { shipID = id; } // only stores it: for the script's `SetShipID`
    void AddTargetChangeEvent(); // from now on it shows the target of the ship that the player has now

    void ResizeUI();
    void RepositionUI();

    ObjRef<ShieldsDisplay> shieldsDisplay;
    ObjRef<DamageDisplay> damageDisplay;
    ObjRef<HXFillGauge> healthGauge;

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    void HandleShipDestroyed(RKEvent*) { SetShipID(0); }
    void HandleShipExitedSet(RKEvent* event);
    void HandleChangeTarget(RKEvent* event);

    std::int32_t shipID = 0;
    ShipSubscriptions atShownShip{*this}, atPlayer{*this};
};
