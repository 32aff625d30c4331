#pragma once

#include "screens/ShipSubscriptions.h"
#include "ui/RKPane.h"

class DamageIcon;
class ShipClass;

// The part of a ShipDisplay that lies over the silhouette. Its children are one DamageIcon for each subsystem of the
// ship, parents before their children.
class DamageDisplay : public RKPane {
    RK_CLASS(DamageDisplay, RKPane, CT_DAMAGE_DISPLAY, Creatable{}, OwnHandlers{})

    explicit DamageDisplay(std::int32_t id = 0) : RKPane(id) {}
    DamageDisplay(float width, float height);

    ShipClass* GetShip() const; // that of the ShipDisplay around it
    void UpdateForNewShip();    // hides the display when there is no ship
    void RemoveEvents() { subscriptions.Clear(); }

    void ResizeUI();
    void RepositionUI();

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    void AddSubsystemIcon(ShipSubsystem& subsystem);
    template <class Visit> void ForEachIcon(Visit visit) const;

    void HandleSubsystemEvents(RKEvent* event);
    void HandleDamageDisplayRefresh(RKEvent* event);

    ShipSubscriptions subscriptions{*this};
};
