#pragma once

#include "world/cameras/SpaceCamera.h"

// The captain's eye on the bridge: a camera that zooms smoothly between two fields of view, and shakes when the ship is
// hit. A zoom value is the width of the frustum at distance 1, so the minimum is the closer view.
//
// The shake moves the object's node. The camera's own position, which is that of the engine's camera, stays as it is.
class ZoomCameraObjectClass : public CameraObjectClass {
    RK_CLASS(ZoomCameraObjectClass, CameraObjectClass, CT_ZOOM_CAMERA_OBJECT, Creatable{},
             OwnHandlersUnder<SpaceCamera>{}, ClassFlags{KEPT_IN_CLASS_LISTS})

    explicit ZoomCameraObjectClass(std::int32_t id) : CameraObjectClass(id) {} // for loading
    // Turned from +x to the direction (dx, dy, dz) by the shortest way, then rolled about it; the roll is in radians.
    static ZoomCameraObjectClass* Create(float x, float y, float z, float roll, float dx, float dy, float dz,
                                         const char* name);
    static ZoomCameraObjectClass* FindMainCamera(); // "maincamera" of the set "bridge"; null when there is none

    void Update(float time) override;

    // -- Zoom ---------------------------------------------------------------------------------------------------------
    void ToggleZoom(float time); // at this game time; a running zoom is reversed from where it is
    void ZoomIn(float width);    // to a new minimum, also when it is zoomed in already
    void ZoomOut();
    bool IsZoomed() const { return zoomed; } // or on its way in
    float GetMinZoom() const { return minZoom; }
    void SetMinZoom(float width);
    float GetMaxZoom() const { return maxZoom; }
    void SetMaxZoom(float width);
    float GetZoomTime() const { return zoomTime; }
    void SetZoomTime(float seconds) { zoomTime = seconds; }
    void UpdateViewFrustum() { SetWidth(zoomed ? minZoom : maxZoom); }

    // -- Shake and direction ------------------------------------------------------------------------------------------
    void SetShake(float amplitude, float seconds); // an amplitude of 0 ends it
    float GetShake() const { return shakeAmplitude; }
    void LookForward() { LookToward(homeView.forward, homeView.up, 1); }

    void Fields(Record& record) override;

protected:
    void SetRenderer(NiRenderer* renderer) override;

private:
    ZoomCameraObjectClass() = default;

    void SetWidth(float width) { SetFrustumValues(width / 2, 1, 600); }
    void UpdateZoom(float time);
    void UpdateShake(float dt);

    View homeView{{0, -1, 0}, {0, 0, 1}};
    float minZoom = 0.7f, maxZoom = 1;
    float zoomTime = 1, zoomStart = -1;                          // seconds of game time
    float shakeAmplitude = 0, shakeTimeLeft = 0, shakeTimer = 0; // the timer runs down to the next jolt
    bool zoomed = false, zooming = false;
};
