#pragma once

#include "engine/scene/NiCamera.h"
#include "framework/texts/RKString.h"
#include "ui/RKPane.h"

#include <bitset>

class HXButton;
class HXTargetMenu;
class HXTopLevelMenu;
class ObjectClass;
class RadarDisplay;
class SetClass;
class ShipClass;
class ShipDisplay;
class TacWeaponsCtrl;
class WeaponsDisplay;

// A set that shows another one on a screen, as the bridge does, implements this so that the player can aim there.
class AimingView {
public:
    // A camera whose rays through points of the whole window match what the screen shows of `set`. Null while the
    // screen is off or shows another set.
    virtual NiPointer<NiCamera> GetAimingCamera(const SetClass& set) const = 0;

protected:
    ~AimingView() = default;
};

// The full-screen pane that holds the tactical panels and the menus of the crew's stations. There is one in a game.
// Scripts build and arrange its contents (`Tactical.Interface.TacticalControlWindow`) and tell it which is which.
//
// It belongs to the view that has taken it in last. Until one has, the game saves and deletes it. Its first child is
// the target list, whose place a station's menu takes while it is open.
class TacticalControlWindow : public RKPane {
    RK_CLASS(TacticalControlWindow, RKPane, CT_TACTICAL_CONTROL_WINDOW, Creatable{}, OwnHandlers{})

    explicit TacticalControlWindow(std::int32_t id) : RKPane(id) {} // for loads
    TacticalControlWindow();
    ~TacticalControlWindow() override;

    static TacticalControlWindow* GetTacticalControlWindow() { return current; } // null outside a game
    static void Refresh(); // has the script show, hide and place the contents

    void Update();                        // once per frame while it is visible
    void ShowPlayer(std::int32_t shipID); // points the panels at the ship that the player has just taken

    // -- Contents, which scripts set. Any of them may be missing ------------------------------------------------------
    struct Parts {
        ObjRef<ShipDisplay> shipDisplay, enemyShipDisplay;
        ObjRef<WeaponsDisplay> weaponsDisplay;
        ObjRef<TacWeaponsCtrl> weaponsControl;
        ObjRef<HXTargetMenu> targetMenu;
        ObjRef<RadarDisplay> radarDisplay;
        ObjRef<HXButton> radarToggle;
        ObjRef<HXTopLevelMenu> tacticalMenu;
    } parts;

    // -- Station menus ------------------------------------------------------------------------------------------------
    void AddMenuToList(HXTopLevelMenu* menu);
    HXTopLevelMenu* FindMenu(const RKString& name) const;  // in any letter case
    RKPane* GetMenuParentPane(const RKString& name) const; // the child of this window that holds that menu
    HXTopLevelMenu* GetOpenMenu() const;                   // never the target menu
    // A top-level menu calls these, so that the pane around it comes and goes with it.
    void MenuShown(const RKString& name);
    void MenuClosed(const RKString& name);

    // -- Mouse-pick fire: the weapons aim at the point of the target that lies under the cursor -----------------------
    bool GetMousePickFire() const { return HasFlag(MOUSE_PICK_FIRE); }
    void SetMousePickFire(bool on);
    bool IgnoreNextMouseKeyEvent() const { return ignoreNextMouseKeyEvent; } // only stored, for scripts
    void SetIgnoreNextMouseKeyEvent(bool on) { ignoreNextMouseKeyEvent = on; }

    // The weapons display fills these sets. The cursor changes while a weapon is in both.
    enum WeaponKind { PHASER_BANKS, PULSE_WEAPONS, WEAPON_KINDS };
    static constexpr std::size_t WEAPONS_OF_A_KIND = 8;
    using WeaponSet = std::bitset<WEAPON_KINDS * WEAPONS_OF_A_KIND>;
    void SetWeaponsInArc(WeaponSet weapons) { weaponsInArc = weapons; }
    void SetWeaponsReady(WeaponSet weapons) { weaponsReady = weapons; }

    void GotFocus(bool update) override;
    void SetVisible(bool update = true) override;
    void SetNotVisible(bool update = true) override;
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    static constexpr std::uint32_t MOUSE_PICK_FIRE = 0x80000000;

    void VisibilityChanged();
    void ShowTargetCursor(bool on);
    static void AimAtCursor(ShipClass& player, ObjectClass& target);

    void HandleRadarToggle(RKEvent* event);

    static ObjRef<TacticalControlWindow> current;

    std::vector<ObjRef<HXTopLevelMenu>> menus;
    WeaponSet weaponsInArc, weaponsReady;
    bool isTargetCursorShown = false, ignoreNextMouseKeyEvent = false;
};
