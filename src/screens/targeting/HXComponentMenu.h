#pragma once

#include "widgets/HXMenu.h"

class HXComponentMenuItem;
class ShipClass;
class ShipSubsystem;

// The middle level of the target list: one of a ship's top-level subsystems, with a gauge of its condition. A group of
// two or more opens into its members, and a click on one of those makes it the player's target subsystem.
class HXComponentMenu : public HXMenu {
    RK_CLASS(HXComponentMenu, HXMenu, CT_HX_COMPONENT_MENU, Creatable{}, OwnHandlers{})

    explicit HXComponentMenu(std::int32_t id) : HXMenu(id) {} // for loads
    HXComponentMenu(ShipClass& ship, ShipSubsystem& subsystem);

    ShipClass* GetShip() const; // both are null once the ship is gone
    ShipSubsystem* GetSubsystem() const;
    HXComponentMenuItem* FindItem(const ShipSubsystem* member) const;

    void Rebuild();
    // What a click on the title aims at: the subsystem itself if it can be targeted, and otherwise a random member that
    // is not destroyed, whose row gets the focus.
    ShipSubsystem* PickSubsystem();
    void ShowAim(); // after the player has aimed at another subsystem

    void SetFocus(RKUIObject* child, bool update = true) override;
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

protected:
    void ApplyColorScheme(std::int32_t entry) override;
    void LayoutFrame() override;

private:
    void TargetButtonClicked(RKEvent* event);

    ObjRef<ShipClass> ship;
    ObjRef<ShipSubsystem> subsystem;
};
