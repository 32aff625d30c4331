#pragma once

#include "bridge/ViewScreenDisplayNode.h"
#include "world/objects/ObjectClass.h"

class CameraObjectClass;
class HXTopLevelMenu;

// The main screen of the bridge. It shows what a camera in another set sees: the player's camera, or a remote one for
// hails and cut-aways. It can also be off, show static, and open a menu, for which the captain zooms in on it.
//
// Saved games keep neither the off texture nor the static; scripts set them again after a load.
class ViewScreenObject : public ObjectClass {
    RK_CLASS(ViewScreenObject, ObjectClass, CT_VIEWSCREEN, Creatable{}, OwnHandlers{}, ClassFlags{KEPT_IN_CLASS_LISTS})

    explicit ViewScreenObject(std::int32_t id = 0);
    ~ViewScreenObject() override;
    static ViewScreenObject* Create(const char* fileName);

    void SetModel(const char* fileName); // the file carries the screen's place in the room
    ViewScreenDisplayNode& GetDisplay() const { return static_cast<ViewScreenDisplayNode&>(*GetNode()); }
    bool IsOn() const { return GetDisplay().IsOn(); }
    void SetIsOn(bool on) { GetDisplay().SetIsOn(on); }

    // -- The camera that it shows -------------------------------------------------------------------------------------
    CameraObjectClass* GetRemoteCam() const;      // the remote camera if that is in use, else the player's; may be null
    void SetRemoteCam(CameraObjectClass* camera); // null switches the screen off, and so does the camera's deletion
    bool RenderingRemoteCam() const { return usesRemoteCamera; }
    void ToggleRemoteCam(bool on) { usesRemoteCamera = on; }
    void LookTowardsSpace(); // switches it on, with the player's camera

    // -- Drawing ------------------------------------------------------------------------------------------------------
    // A camera at the shown one's place whose viewport is the screen as the eye sees it. Null when the screen shows
    // nothing.
    NiPointer<NiCamera> BuildScreenCamera(NiCamera& eye) const;
    // Draws what the screen shows, with its reticles. Nothing else on the render target changes.
    void RenderScreen(NiCamera& eye);

    // -- Menu ---------------------------------------------------------------------------------------------------------
    HXTopLevelMenu* GetMenu() const;
    void SetMenu(HXTopLevelMenu* newMenu);
    void ClearMenu() { SetMenu(nullptr); }
    void MenuUp() { PostMenuEvent(true); }
    void MenuDown() { PostMenuEvent(false); } // also forgets the menu, and shows space again
    bool IsMenuUp() const;

    void Fields(Record& record) override;
    static ClassHandlers Handlers();

private:
    // What goes on the screen in this frame.
    struct View {
        SetClass* set;
        NiPointer<NiCamera> camera; // not yet fitted to the screen
        ScreenProjection projection;

        void FitCamera() const;
    };
    std::optional<View> PrepareView(NiCamera& eye) const;

    void PostMenuEvent(bool up);
    void OpenMenu();
    void CloseMenu();
    void MenuEventHandler(RKEvent* event);
    void CameraDeletedHandler(RKEvent* event);

    ObjRef<CameraObjectClass> remoteCamera;
    bool usesRemoteCamera = true;
    OptionalText modelFile;
    ObjRef<HXTopLevelMenu> menu;
};
