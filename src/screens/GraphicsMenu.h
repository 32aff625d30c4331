#pragma once

#include "ui/RKPane.h"

class HXMenu;
class HXToggle;

// Supplies the display settings of the options screen and acts on them. Scripts place the menus and toggles that it
// makes; their events come back here. The shared state is in GraphicsMenuInfo.
//
// A change of resolution is confirmed in steps, each an event to the top window with an index into the selectable
// modes:
//
//   CHANGE -> "OK" -> STAGE2 tries it -> STAGE4 "Keep" or "Revert"  -> REVERT goes back
//                                     -> STAGE3 it failed, "OK"     -> REVERT
class GraphicsMenu : public RKPane {
    RK_CLASS(GraphicsMenu, RKPane, CT_GRAPHICS_MENU_MANAGER, Creatable{}, OwnHandlers{})

    explicit GraphicsMenu(std::int32_t id) : RKPane(id) {} // for loading
    GraphicsMenu();
    ~GraphicsMenu() override;

    static GraphicsMenu* GetGraphicsMenu(); // the newest one, or null

    // Each call makes a new widget. The menus are null without a renderer.
    HXMenu* GetDevicesMenu();
    HXMenu* GetResolutionMenu();
    HXToggle* GetColorDepthToggle();
    HXToggle* GetSizeToggle();
    static void ResetToggles(); // makes them show the current mode

    // Makes a new renderer for the current mode and lays the interface out for it. If that fails it tries full screen,
    // and then goes back to the last mode that worked; either way it returns false, and the current mode describes what
    // runs.
    static bool ChangeDisplayMode();

    // The steps of a change of resolution, for the top window's handlers.
    static void ChangeResolution(std::int32_t modeIndex, bool isTrial);
    static void AskToKeepResolution(std::int32_t oldModeIndex, bool hasChanged);

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    void Register();
    HXToggle* NewToggle(const char* captionKey, std::int32_t button, bool isOn, const char* offKey, const char* onKey);

    void HandleButtons(RKEvent* event);
    void DeviceChangeHandler(RKEvent* event);
    void ResolutionChangePreHandler(RKEvent* event);

    ObjRef<RKObject> savedSizeToggle, savedDepthToggle; // only while the menu is saved or loaded
};
