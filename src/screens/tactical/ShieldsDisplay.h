#pragma once

#include "screens/ShipSubscriptions.h"
#include "ui/RKPane.h"

// The part of a ShipDisplay that shows the silhouette amid the six shield facings. `Tactical.Interface.ShieldsDisplay`
// creates the artwork; this class colours the facings by their strength.
class ShieldsDisplay : public RKPane {
    RK_CLASS(ShieldsDisplay, RKPane, CT_SHIELDS_DISPLAY, Creatable{})

    // Positions among the children: of the display, of its display pane, and of the top and the bottom pane.
    enum Child : std::int32_t { DISPLAY_PANE };
    enum Layer : std::int32_t { TOP_PANE, SHIP_ICON, BOTTOM_PANE, NO_TARGET, UNKNOWN_OBJECT };
    enum UpperFacing : std::int32_t { TOP_SHIELDS, FRONT_SHIELDS, REAR_SHIELDS, LEFT_SHIELDS, RIGHT_SHIELDS };
    enum LowerFacing : std::int32_t { BOTTOM_SHIELDS };

    explicit ShieldsDisplay(std::int32_t id = 0) : RKPane(id) {}
    ShieldsDisplay(float width, float height); // the script decides the size, so both are ignored

    void UpdateForNewShip();
    void RemoveEvents() { subscriptions.Clear(); }

    void ResizeUI() { CallScript("ResizeUI"); }
    void RepositionUI() { CallScript("RepositionUI"); }

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    void CallScript(const char* function);
    void AddEvents();
    void ColorFacings(const ShieldClass& shields) const;

    void Update(RKEvent* event);
    void ShipIdentified(RKEvent*) { CallScript("SetShipIcon"); }

    ShipSubscriptions subscriptions{*this};
};
