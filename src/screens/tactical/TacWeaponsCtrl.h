#pragma once

#include "screens/ShipSubscriptions.h"
#include "widgets/HXStylizedWindow.h"

class HXToggle;
class ShipClass;

// The tactical panel with the settings of the player's weapons: torpedo type and spread, phaser intensity, tractor beam
// and cloak. A click on a toggle sets the ship's system, and the toggles follow what the ship does by itself.
//
// It builds its contents itself (see TacWeaponsCtrl_Build.cpp), anew for each ship that the player takes.
class TacWeaponsCtrl : public HXStylizedWindow {
    RK_CLASS(TacWeaponsCtrl, HXStylizedWindow, CT_TAC_WEAPONS_CTRL, Creatable{}, OwnHandlers{})

    explicit TacWeaponsCtrl(std::int32_t id = 0) : HXStylizedWindow(id) {}
    TacWeaponsCtrl(float width, float height);

    static TacWeaponsCtrl* GetTacWeaponsCtrl() { return current; } // the one that was made or loaded last

    void Init(); // builds the contents for the player's ship as it is now

    // Null for a system that the ship lacks, except for the tractor beam's, which is hidden then.
    HXToggle* GetTorpTypeToggle() const { return FindToggle(TORPEDO_PANE, TYPE_TOGGLE); }
    HXToggle* GetTorpSpreadToggle() const { return FindToggle(TORPEDO_PANE, SPREAD_TOGGLE); }
    HXToggle* GetPhaserIntensityToggle() const { return FindToggle(PHASER_PANE, INTENSITY_TOGGLE); }
    HXToggle* GetBeamToggle() const { return FindToggle(OTHER_PANE, TRACTOR_TOGGLE); }
    HXToggle* GetCloakToggle() const { return FindToggle(OTHER_PANE, CLOAK_TOGGLE); }

    // These set the toggles from the ship.
    void RefreshTorpedoSettings();
    void RefreshPhaserSettings();
    void RefreshTractorToggle();
    void RefreshCloakToggle();

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    // Positions among the children: of the window, and of its three panes.
    enum Child : std::int32_t { TORPEDO_PANE, PHASER_PANE, SEPARATOR, OTHER_PANE };
    enum : std::int32_t { HEADER, TORPEDO_COUNT, TYPE_TOGGLE, SPREAD_TOGGLE };
    enum : std::int32_t { INTENSITY_TOGGLE = 1 };
    enum : std::int32_t { TRACTOR_TOGGLE, CLOAK_TOGGLE };
    // The states of the toggles.
    enum : std::int32_t { LOW, FULL };
    enum : std::int32_t { ON, OFF };

    // _Build
    RKPane* BuildTorpedoPane(const ShipClass* ship);
    RKPane* BuildPhaserPane(const ShipClass* ship);
    RKPane* BuildOtherPane(const ShipClass* ship);
    void BuildContents(const ShipClass* ship);
    static RKString LocalizeName(const char* name);

    HXToggle* FindToggle(Child pane, std::int32_t position) const;
    void RefreshTorpedoCount() const;
    void RefreshEnabledToggles();

    void TorpedoTypeToggle(RKEvent* event);
    void TorpedoSpreadToggle(RKEvent* event);
    void PhaserSettingChange(RKEvent* event);
    void OtherBeamToggle(RKEvent* event);
    void HandleCloakToggle(RKEvent* event);
    void HandleCloakToggleRefresh(RKEvent* event);
    void HandleSelectOption(RKEvent*) {} // the key acts on a toggle, never on the panel
    void HandlePlayerChanged(RKEvent*) { Init(); }
    void HandleTargetChanged(RKEvent*) { RefreshTractorToggle(); }
    void HandleTractorBeamFiring(RKEvent*) { RefreshTractorToggle(); }
    void HandleTorpedoCountChanged(RKEvent*) { RefreshTorpedoCount(); }
    void HandleSubsystemDisabled(RKEvent*) { RefreshEnabledToggles(); }
    void HandleSubsystemOperational(RKEvent*) { RefreshEnabledToggles(); }
    static void KeyboardHandler(RKPane* pane, RKEvent* event);

    static ObjRef<TacWeaponsCtrl> current;

    ShipSubscriptions atPlayer{*this};
};
