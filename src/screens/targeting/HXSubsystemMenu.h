#pragma once

#include "widgets/HXMenu.h"

class ShipClass;
class ShipSubsystem;

// One ship in the target list: its name on a gauge of its hull, between end caps in its affiliation colour. It opens
// into the ship's subsystems. Giving it the focus makes the ship the player's target.
//
// When the targeted subsystem is destroyed, this moves the aim on to a sibling or the hull. The rows of destroyed
// subsystems are only hidden, so that they come back in the same position.
class HXSubsystemMenu : public HXMenu {
    RK_CLASS(HXSubsystemMenu, HXMenu, CT_HX_SUBSYSTEM_MENU, Creatable{}, OwnHandlers{})

    explicit HXSubsystemMenu(std::int32_t id) : HXMenu(id) {} // for loads
    HXSubsystemMenu(ShipClass& ship, RKEvent* event);

    ShipClass* GetShip() const; // null once it is gone
    void ShowRealName();
    void ShowUnknownName(); // "Unknown Ship" or the like, by its genus
    void ShowAffiliation(); // by the colour of the end caps
    void Rebuild();
    void ShowAim(); // after the player has aimed at another target or subsystem

    void GotFocus(bool update) override;
    void LostFocus(bool update) override;
    void SetFocus(RKUIObject* child, bool update = true) override;
    void Close(bool update = true) override; // the player aims at the hull again
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

protected:
    void ApplyColorScheme(std::int32_t entry) override;
    void LayoutFrame() override;

private:
    void ShowTitle(const RKString& title);
    RKPane* FindRow(const ShipSubsystem* subsystem) const;
    void FocusRow(RKUIObject& row);
    void ShowRow(const ShipSubsystem* subsystem, bool on);

    void TargetButtonClicked(RKEvent* event);
    void HandleSubsystemDestroyed(RKEvent* event);
    void HandleSubsystemRebuilt(RKEvent* event);
    void HandleNameChange(RKEvent* event);

    ObjRef<ShipClass> ship;
    bool mayShowAim = true; // whether one of the rows may still bear the mark of the aim
};
