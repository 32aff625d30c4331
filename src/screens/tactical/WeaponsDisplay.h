#pragma once

#include "screens/ShipSubscriptions.h"
#include "widgets/HXStylizedWindow.h"

#include <optional>

class ShipClass;

// The tactical panel that shows the weapons of the player's ship: the charge of each phaser bank and pulse weapon,
// whether it bears on the target, and whether each torpedo tube is loaded. Its title is the ship's speed.
//
// `Tactical.Interface.WeaponsDisplay` creates the indicators, anew for each ship. Each kind has a pane inside the
// display pane, in which the icons stand in the order of the weapons in their system.
class WeaponsDisplay : public HXStylizedWindow {
    RK_CLASS(WeaponsDisplay, HXStylizedWindow, CT_WEAPONS_DISPLAY, Creatable{}, OwnHandlers{})

    // Positions among the children: of the window, and of its display pane. An "indicator" marks a weapon's arc.
    enum Child : std::int32_t { DISPLAY_PANE, ICON_PANE };
    enum Layer : std::int32_t {
        TORPEDO_PANE,
        UPPER_PHASER_PANE,
        UPPER_PHASER_INDICATOR_PANE,
        UPPER_DISRUPTOR_PANE,
        UPPER_DISRUPTOR_INDICATOR_PANE,
        SHIP_ICON,
        LOWER_PHASER_INDICATOR_PANE,
        LOWER_PHASER_PANE,
        LOWER_DISRUPTOR_INDICATOR_PANE,
        LOWER_DISRUPTOR_PANE,
        SPEED_INDICATOR_PANE
    };

    explicit WeaponsDisplay(std::int32_t id = 0) : HXStylizedWindow(id) {}
    WeaponsDisplay(float width, float height);

    std::int32_t GetShipID() const { return shipID; } // 0 for none
    void SetShipID(std::int32_t id);
    void UpdateSpeed(const ShipClass& ship); // cheap while the numbers stay the same

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    struct SpeedReading {
        std::int32_t kph = 0, impulse = 0; // the latter in ninths
        bool isWarping = false, isInReverse = false, isMovingBack = false;

        bool operator==(const SpeedReading&) const = default;
        RKString ToText() const;
    };

    void Create(float width, float height);
    void AddEvents(ShipClass& ship);
    RKUIObject* FindIndicator(Layer layer, std::int32_t position) const;
    template <class Visit> void ForEachEnergyWeapon(const ShipClass& ship, Visit visit) const;
    void UpdateCharges(const ShipClass& ship) const;
    void UpdateTorpedoTubes(const ShipClass& ship) const;
    void UpdateFiringArcs(ShipClass& ship);

    void Update(RKEvent* event);
    void HandleTargetChanged(RKEvent* event);
    void PeriodicUpdate(RKEvent* event) { HandleTargetChanged(event); }

    std::int32_t shipID = 0;
    ShipSubscriptions subscriptions{*this};
    std::optional<SpeedReading> shownSpeed;
    ObjRef<RKParagraph> title; // asking the style for it would run a script in every frame
};
