#pragma once

#include "engine/scene/NiCamera.h"
#include "framework/containers/HashMap.h"
#include "framework/math/BezierCurve.h"
#include "world/cameras/CameraMode.h"
#include "world/objects/BaseObjectClass.h"

#include <set>
#include <span>
#include <string>
#include <vector>

class NiRenderer;

// A camera in a set. The engine's camera is a child of the object's node: position and rotation are those of the
// engine's camera, while `AttachObject` moves the node. So a camera that is attached to a ship keeps its own offset.
//
// It is steered by the topmost valid mode of a stack, and moves by itself along a path and by a sweep from one view to
// another; modes, editors and scripts start these. On the way between two views of one object it flies round that.
class CameraObjectClass : public BaseObjectClass {
    RK_CLASS(CameraObjectClass, BaseObjectClass, CT_CAMERA_OBJECT, Creatable{}, OwnHandlers{},
             ClassFlags{KEPT_IN_CLASS_LISTS})

    explicit CameraObjectClass(std::int32_t id); // for loads: without a mode
    CameraObjectClass();
    ~CameraObjectClass() override;

    // Looks along +x, turned by the yaw about the up vector; the angle is in radians.
    static CameraObjectClass* Create(float x, float y, float z, float yaw, float upX, float upY, float upZ,
                                     const char* name);
    static CameraObjectClass* CreateFromNiCamera(NiCamera* camera, const char* name);

    NiCamera* GetNiCamera() const { return niCamera; } // null before it was set up: then nothing below has an effect
    bool IsActive() const { return active; }           // whether its set is seen through it

    void Update(float time) override;
    void UpdateNodeOnly() override;

    // -- Position: that of the engine's camera ------------------------------------------------------------------------
    void Rotate(const NiMatrix3& rotation) override;                           // as the current mode likes it
    void AlignToVectors(const NiPoint3& forward, const NiPoint3& up) override; // by `Rotate`
    RKPoint3 GetWorldForward() const override;
    RKPoint3 GetWorldUp() const override;
    RKPoint3 GetWorldRight() const override;

    // -- Frustum ------------------------------------------------------------------------------------------------------
    // The near plane is raised to at least 0.1 and far / 10,000. Widths are slopes: values at distance 1. Heights
    // follow the screen's shape when that changes.
    void SetFrustumValues(float halfWidth, float nearPlane, float farPlane); // as high as the screen's shape says
    void SetFrustum(float left, float right, float top, float bottom, float nearPlane, float farPlane);
    void SetNiFrustum(const NiFrustum& frustum);
    void SetNearAndFarDistance(float nearPlane, float farPlane);
    NiFrustum GetNiFrustum() const; // all zero without an engine camera
    static NiFrustum WithPlanes(NiFrustum frustum, float nearPlane, float farPlane);

    // -- Modes --------------------------------------------------------------------------------------------------------
    void PushCameraMode(CameraMode* mode);
    virtual void PopCameraMode(const char* modeName = nullptr); // the topmost of that name, or the top one
    // The top mode or, while that is not valid, its fallback. `resolve` makes it the current one.
    CameraMode* GetCurrentCameraMode(bool resolve = true);
    // The function of that name in the script module CameraModes makes a mode that has no entry yet. Null if it gives
    // none.
    CameraMode* GetNamedCameraMode(const char* modeName);
    void AddNamedCameraMode(const char* modeName, CameraMode* mode);
    void AddModeHierarchy(const char* modeName, const char* fallbackName);
    CameraMode* GetPreviousCameraMode() const { return previousMode; } // the one that was current before
    void ForgetPreviousCameraMode() { previousMode = nullptr; }
    void Zoom(float amount);

    // -- Motion -------------------------------------------------------------------------------------------------------
    // Both vectors must be unit length and perpendicular, or nothing happens. The time is in seconds; 0 = at once.
    void LookToward(const NiPoint3& forward, const NiPoint3& up, float time);
    void LookAlong(const NiPoint3& direction, float time); // upright
    void TurnToPoint(const NiPoint3& point); // within a second, as seen from where the current mode will then put it
    void MoveTo(const NiPoint3& location, float time);

    // The source is what the start of the path moves along with: the mode that was left, or the object that the camera
    // flies round. It may be null.
    void StartPath(std::span<const NiPoint3> controlPoints, float duration, bool loops, const RKObject* source);
    void StopPath() { path.reset(); }
    bool HasPath() const { return path.has_value(); }
    RKObject* GetPathSource() const { return path ? path->source.Get() : nullptr; }

    // From one view to another; a sweep that runs is aimed anew by giving its old start and time.
    struct View {
        RKPoint3 forward, up;
        friend bool operator==(const View&, const View&) = default;
        NiMatrix3 ToRotation() const { return {forward, up, forward.Cross(up)}; } // that of a camera with this view
    };
    View GetView() const { return {GetWorldForward(), GetWorldUp()}; }
    void StartRotationSweep(const View& from, const View& to, float elapsed, float duration);
    void StopRotationSweep();
    bool IsPlayingAnimation() const; // then it is not turned by hand

    // -- All cameras --------------------------------------------------------------------------------------------------
    // Called whenever the renderer was recreated, and after a load.
    static void SetRendererForAllCameras(NiRenderer* renderer);

    void Fields(Record& record) override;
    static ClassHandlers Handlers();

protected:
    NiAVObject* GetPlacedObject() const override;
    virtual void SetRenderer(NiRenderer* renderer);
    virtual void UpdateTransitionPath(BezierCurve& curve);
    virtual void GetDesiredOrientation(NiPoint3& forward, NiPoint3& up);
    void SetupCamera(const NiPoint3& location, float yaw, const NiPoint3& up, const char* cameraName);
    void TakeCamera(NiCamera* newCamera, const char* cameraName);

private:
    friend class SetClass;

    struct Path {
        BezierCurve curve;
        float elapsed = 0, duration = 0; // seconds
        bool loops = false;
        ObjRef<RKObject> source;
    };
    struct Sweep {
        View from, to;
        RKPoint3 axis; // in the space of the camera's parent, like the start
        RKMatrix3 startRotation = NiMatrix3::Identity();
        float angle = 0, roll = 0;       // about the axis; about the way the camera looks
        float elapsed = 0, duration = 0; // seconds
        std::int32_t count = 0;
        bool active = false;
    };

    void MakeCurrent(CameraMode* mode);
    void AdvancePath(float dt);
    void StepRotationSweep(float dt);
    void FlyAround(const ObjectClass& pivot);
    void FinishRotationSweep();
    void AnimationDoneHandler(RKEvent* event);
    void CameraFields(Record& record);
    static float GetScreenShape();

    // A point that the camera keeps looking at. Only a saved game sets one.
    struct LookAt {
        RKPoint3 point, up;
        bool active = false;
    };

    NiPointer<NiCamera> niCamera;
    float screenShape = 0; // height / width of the screen for which the frustum was set
    bool active = false;
    std::optional<Path> path;
    Sweep sweep;
    LookAt lookAt;
    std::vector<CameraModeRef> modeStack; // the top one last
    ObjRef<CameraMode> currentMode, previousMode;
    HashMap<std::string, CameraModeRef> namedModes;
    std::set<std::string> failedModes;               // not asked for in each frame as fallbacks
    HashMap<std::string, std::string> modeHierarchy; // the fallback of each mode
};
