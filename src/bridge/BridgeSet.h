#pragma once

#include "screens/tactical/TacticalControlWindow.h"
#include "world/sets/SetClass.h"

class ViewScreenObject;

// The set that holds the bridge: its model, the crew, the view screen and the camera. The program finds it by the name
// "bridge".
//
// It is drawn in three steps: first what lies outside the windows, then the view screen's image, and then the room over
// both with only the depth buffer cleared. They show through the openings that the model leaves, so this set must have
// no backdrop.
class BridgeSet : public SetClass, public AimingView {
    RK_CLASS(BridgeSet, SetClass, CT_BRIDGE_SET, Creatable{}, OwnHandlersAlone{})

    explicit BridgeSet(std::int32_t id = 0);

    static BridgeSet* FindBridge(); // null when the game has none

    // The name of the layout that is loaded, by which scripts tell whether they have to build another.
    const char* GetConfig() const { return config.Get(); }
    void SetConfig(const char* configName) { config = configName; }
    bool IsSameConfig(const char* configName) const { return configName && config && *config == configName; }

    ViewScreenObject* GetViewScreen() const;
    void SetViewScreen(ViewScreenObject* screen, const char* screenName); // also adds it to the set

    CameraObjectClass* GetShownCamera() const override;
    NiPointer<NiCamera> GetAimingCamera(const SetClass& set) const override;
    void Render() override;
    void Fields(Record& record) override;

private:
    void RenderWindows(NiCamera& eye) const;

    ObjRef<ViewScreenObject> viewScreen;
    OptionalText config;
};
