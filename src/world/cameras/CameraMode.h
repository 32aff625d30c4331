#pragma once

#include "framework/containers/HashMap.h"
#include "framework/events/RKEventHandlerObject.h"
#include "framework/math/RKPoint3.h"
#include "framework/texts/OptionalText.h"

#include <optional>
#include <string>

class BezierCurve;
class CameraObjectClass;
class ObjectClass;
struct NiMatrix3;

// A way of steering a camera: it follows a ship, looks from a place, stands still. The camera keeps a stack of modes,
// and in each frame the topmost valid one moves it. This base moves nothing by itself.
//
// Scripts set a mode up by named attributes: numbers, points, and objects by their IDs. When an object becomes a wreck,
// the attributes that name it go on to the wreck.
//
// A mode lives as long as somebody holds it by a CameraModeRef: the stack, or the camera's table of names.
class CameraMode : public RKEventHandlerObject {
    RK_CLASS(CameraMode, RKEventHandlerObject, CT_CAMERA_MODE, Creatable{}, OwnHandlers{})

    explicit CameraMode(std::int32_t id = 0);
    explicit CameraMode(CameraObjectClass* camera);

    CameraObjectClass* GetCamera() const; // null when it has died
    const char* GetName() const { return ownName.Get(); }
    void SetName(const char* newName) { ownName = newName; }

    // -- Attributes ---------------------------------------------------------------------------------------------------
    std::optional<float> FindAttrFloat(std::string_view attribute) const;
    float GetAttrFloat(std::string_view attribute) const { return FindAttrFloat(attribute).value_or(-1.0f); }
    virtual void SetAttrFloat(std::string_view attribute, float value);

    std::int32_t GetAttrID(std::string_view attribute) const; // 0 when there is none
    virtual void SetAttrID(std::string_view attribute, std::int32_t id);
    ObjectClass* GetAttrIDObject(std::string_view attribute) const; // null unless it is in the camera's set

    RKPoint3 GetAttrPoint(std::string_view attribute) const; // zero when there is none
    virtual void SetAttrPoint(std::string_view attribute, const NiPoint3& value);

    // -- What modes do ------------------------------------------------------------------------------------------------
    virtual bool IsValid() const { return true; } // false: the camera takes the one that stands in for it
    virtual void Update() {}                      // in each frame while it is current and valid
    virtual void SnapToIdealPosition() {}
    virtual void Reset() {}
    virtual void Zoom(float /*amount*/) {}
    // Turns the camera about the world's axes.
    virtual void Rotate(const NiMatrix3& rotation);

    bool IsActive() const { return active; }
    virtual void Activate() { active = true; }
    virtual void Deactivate() { active = false; }

    // While the camera is on its way: may bend the path, and change where it will look.
    virtual void UpdateTransitionPath(BezierCurve& /*path*/) {}
    virtual void GetDesiredOrientation(NiPoint3& /*forward*/, NiPoint3& /*up*/) {}
    // Where the mode would put the camera to look at this point; nothing when the camera may look from where it is.
    virtual std::optional<NiPoint3> GetPlaceToLookAt(const NiPoint3& /*point*/) const { return {}; }

    void Fields(Record& record) override;
    static ClassHandlers Handlers();

private:
    friend class CameraModeRef;
    void ObjectChangedToHulk(RKEvent* event);

    ObjRef<CameraObjectClass> steeredCamera;
    std::int32_t refCount = 0;
    bool active = false;
    OptionalText ownName;
    HashMap<std::string, float> floats;
    HashMap<std::string, std::int32_t> ids;
    HashMap<std::string, RKPoint3> points;
};

// Keeps a mode alive; empty when the mode was destroyed all the same.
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
