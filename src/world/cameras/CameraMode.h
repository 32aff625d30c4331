#pragma once

#include "framework/events/RKEventHandlerObject.h"
#include "framework/math/RKPoint3.h"
#include "framework/texts/OptionalText.h"
#include "world/cameras/AttributeTable.h"
#include "world/cameras/MotionHistory.h"

#include <optional>
#include <variant>

class BezierCurve;
class CameraObjectClass;
class ObjectClass;

// A way of steering a camera. The camera keeps a stack of modes, and in each frame the topmost valid one moves it. This
// base class moves nothing.
//
// Scripts configure a mode through named attributes: floats, points, and objects by their IDs. The mode keeps a short
// motion history of every object that an attribute names, so that it can follow it with a lag. When such an object
// turns into a wreck, the attribute passes on to the wreck. All lagging modes read three optional attributes:
//
//   "LagPos", "LagRot"   seconds; 0 means no lag. Without them the lag grows with the object's radius.
//   "MaxLagDist"         the lagged position stays within this distance of the object
//
// A mode lives as long as a CameraModeRef holds it: the camera's stack, or its table of named modes.
class CameraMode : public RKEventHandlerObject {
    RK_CLASS(CameraMode, RKEventHandlerObject, CT_CAMERA_MODE, Creatable{}, OwnHandlers{})

    explicit CameraMode(std::int32_t id = 0);
    explicit CameraMode(CameraObjectClass* camera);
    // By a type name such as "Chase". Returns null for an unknown name.
    static CameraMode* Create(const char* typeName, CameraObjectClass* camera);

    CameraObjectClass* GetCamera() const; // null when it has been deleted
    const char* GetName() const { return ownName.Get(); }
    void SetName(const char* newName) { ownName = newName; }

    // -- Attributes ---------------------------------------------------------------------------------------------------
    // The setters ignore values that are not finite.
    static constexpr float NOT_SET = -1;
    static constexpr std::int32_t NO_OBJECT = 0;

    float GetAttrFloat(AttributeName attribute) const { return floats.Get(attribute, NOT_SET); }
    virtual void SetAttrFloat(AttributeName attribute, float value);

    std::int32_t GetAttrID(AttributeName attribute) const { return ids.Get(attribute, NO_OBJECT); }
    virtual void SetAttrID(AttributeName attribute, std::int32_t id);
    // Null unless the object is a member or a placement of the camera's set. So a mode that has an object has a camera.
    ObjectClass* GetAttrIDObject(AttributeName attribute) const;
    void SetAttrIDObject(AttributeName attribute, const ObjectClass* object);

    RKPoint3 GetAttrPoint(AttributeName attribute) const { return points.Get(attribute); } // zero when it is not set
    virtual void SetAttrPoint(AttributeName attribute, const NiPoint3& value);

    // -- Behaviour ----------------------------------------------------------------------------------------------------
    virtual bool IsValid() const { return true; } // if not, the camera uses the mode's fallback
    virtual void Update() {}                      // in each frame while the mode is current and valid
    virtual void SnapToIdealPosition() {}
    virtual void Reset() {}
    virtual void Zoom(float /*amount*/) {}          // positive moves in
    virtual void Rotate(const NiMatrix3& rotation); // about the world's axes

    bool IsActive() const { return active; }
    virtual void Activate() { active = true; }
    virtual void Deactivate() { active = false; }

    // While the camera follows a path or a rotation sweep, the mode may change where these end.
    virtual void UpdateTransitionPath(BezierCurve& /*path*/) {}
    virtual void GetDesiredOrientation(NiPoint3& /*forward*/, NiPoint3& /*up*/) {}
    // What the camera flies round on its way to the mode's view; null if it flies straight.
    virtual const ObjectClass* GetPivot() const { return nullptr; }
    // Where the mode would put the camera to look at this point; nothing if the camera may look from where it is.
    virtual std::optional<NiPoint3> GetPlaceToLookAt(const NiPoint3& /*point*/) const { return {}; }

    static float EaseInOut(float t); // half a cosine wave from 0 to 1

    // -- Lag ----------------------------------------------------------------------------------------------------------
    void RecordTrackedObjects(); // adds a sample to each history; the camera calls it before `Update`
    // Where an object that an attribute names was a moment ago.
    NiPoint3 GetLaggedPosition(const ObjectClass& object) const;
    NiMatrix3 GetLaggedRotation(const ObjectClass& object) const;

    void Fields(Record& record) override;
    static ClassHandlers Handlers();

protected:
    struct Default {
        AttributeName attribute;
        std::variant<float, std::int32_t, NiPoint3> value;
    };
    void SetDefaults(std::initializer_list<Default> defaults); // for constructors

    // Moves a camera position along its line of sight: back until the near plane does not cut `object`, then forward
    // until `behind` is behind the camera.
    NiPoint3 KeepClear(NiPoint3 position, const NiPoint3& lookPoint, const ObjectClass& object,
                       const ObjectClass* behind = nullptr) const;
    // Turns the camera to look along a direction, as upright as that allows. A zero direction changes nothing.
    void AimCamera(const NiPoint3& direction, const NiPoint3& up) const;

    static float ClampZoomDistance(float distance, float minimum, float maximum, float amount);

private:
    friend class CameraModeRef;

    struct TrackedObject {
        ObjRef<ObjectClass> object;
        MotionHistory history;
    };

    void Track(ObjectClass& object);
    const MotionHistory* FindHistory(const ObjectClass& object) const;
    void ObjectChangedToHulk(RKEvent* event);

    ObjRef<CameraObjectClass> steeredCamera;
    std::int32_t refCount = 0;
    bool active = false;
    OptionalText ownName;
    AttributeTable<float> floats;
    AttributeTable<std::int32_t> ids;
    AttributeTable<NiPoint3> points;
    std::vector<TrackedObject> tracked;
};

// A counted reference to a mode; empty if the mode was destroyed anyway.
class CameraModeRef {
public:
    CameraModeRef() = default;
    CameraModeRef(CameraMode* mode) : ref(mode) { Hold(); }
    CameraModeRef(const CameraModeRef& other) : ref(other.ref) { Hold(); }
    CameraModeRef(CameraModeRef&& other) noexcept : ref(other.ref) { other.ref = nullptr; }
    CameraModeRef& operator=(CameraModeRef other) noexcept
    {
        std::swap(ref, other.ref);
        return *this;
    }
    ~CameraModeRef() { Release(); }

    CameraMode* Get() const { return ref.Get(); }
    operator CameraMode*() const { return Get(); }
    CameraMode* operator->() const { return Get(); }

    void Fields(Record& record); // its ID; a mode that is missing fails the record's check

private:
    void Hold()
    {
        if (CameraMode* mode = Get())
            ++mode->refCount;
    }
    void Release()
    {
        if (CameraMode* mode = Get(); mode && --mode->refCount <= 0)
            delete mode;
    }

    ObjRef<CameraMode> ref;
};
