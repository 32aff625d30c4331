#pragma once

#include "engine/scene/NiNode.h"
#include "screens/MainWindow.h"
#include "screens/map/DropLines.h"

class ObjectClass;
class RKTimer;

// The map view: the player's set from afar, through the camera's map mode. The window adds a named reticle to each ship
// that the sensors see and to each nav point, the OrientationFigure and the DropLines. At a nebula, noise covers it
// all. Mouse and keys go to `MapModeInterfaceHandlers`.
class MapWindow : public MainWindow {
    RK_CLASS(MapWindow, MainWindow, CT_MAP_MODE_WINDOW, Creatable{}, OwnHandlers{})

    explicit MapWindow(std::int32_t id) : MainWindow(id) {} // for loads
    MapWindow();
    ~MapWindow() override;

    void UpdatePlayerOrientationGraphics();
    void RemovePlayerOrientationGraphics();
    const DropLines& GetDropLines() const { return dropLines; }

    void Initialize() override;
    void Update(float time) override;
    void GotFocus(bool update) override;
    void LostFocus(bool update) override;
    void LayoutChanged() override { PlaceInterferenceText(); }
    void Fields(Record& record) override;

    static ClassHandlers Handlers();

private:
    enum InterferenceChild { TEXT, TEXT_BACKING, NOISE, VEIL };

    RKPane* GetInterference() const { return GetOwnChild<RKPane>(0); }
    void ShowSensorInterference(bool on);
    void PlaceInterferenceText() const;
    void AnimateNoise(float time);

    static void AddReticle(const ObjectClass& object);
    static void UpdateReticles();

    void PeriodicUpdateHandler(RKEvent* event);
    void GroupChangeHandler(RKEvent* event);
    void AddShipHandler(RKEvent* event);
    void NavPointChanged(RKEvent* event);
    void TargetChangedHandler(RKEvent* event);

    float lastUpdateTime = 0, interferenceTime = 0; // seconds of game time; the latter since the noise last changed
    NiPointer<NiNode> figure;
    DropLines dropLines;
    ObjRef<RKTimer> periodicTimer; // while the window has the focus
};
