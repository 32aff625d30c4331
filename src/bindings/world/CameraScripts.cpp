/*
 * Describes the camera and the camera mode to scripts as two constant ScriptClass objects, each
 * built from the table above it. Unlike CameraBindings.cpp, it makes no registration call; other
 * code reaches the two objects by name.
 */
#include "bindings/world/ClassLookups.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/objects/ObjectClass.h"

namespace Bindings {

using Camera = CameraObjectClass;
// Defaults belong to the last parameters: PopCameraMode falls back to null and
// GetCurrentCameraMode to true.
static constexpr ScriptFunction worldCameraFunctions[] = {
    function<&Camera::Create>("Create"),
    function<&Camera::CreateFromNiCamera>("CreateFromNiCamera"),
    CLASS_LOOKUPS(Camera),
    method<&Camera::SetFrustumValues>("SetFrustumValues"),
    method<&Camera::SetFrustum>("SetFrustum"),
    method<&Camera::SetNiFrustum>("SetNiFrustum"),
    method<&Camera::GetNiFrustum>("GetNiFrustum"),
    method<&Camera::SetNearAndFarDistance>("SetNearAndFarDistance"),
    method<&Camera::PushCameraMode>("PushCameraMode"),
    method<&Camera::PopCameraMode>("PopCameraMode", nullptr),
    method<&Camera::GetCurrentCameraMode>("GetCurrentCameraMode", true),
    method<&Camera::GetNamedCameraMode>("GetNamedCameraMode"),
    method<&Camera::AddNamedCameraMode>("AddNamedCameraMode"),
    method<&Camera::AddModeHierarchy>("AddModeHierarchy"),
    method<&Camera::LookToward>("LookToward"),
    method<&Camera::Zoom>("Zoom"),
    method<&Camera::GetWorldForward>("GetWorldForward"),
    method<&Camera::GetWorldUp>("GetWorldUp"),
    method<&Camera::GetWorldRight>("GetWorldRight"),
};
// A const object at namespace scope is normally private to its file, so extern is what lets others
// link to it. With constinit the build fails unless the object is initialized at compile time, so
// code that runs during static initialization can already read it.
extern constinit const ScriptClass worldCameraScript = scriptClass<Camera>(worldCameraFunctions);

using Mode = CameraMode;
// This table has no Create entry, so it offers scripts no way to make a mode themselves.
static constexpr ScriptFunction cameraModeFunctions[] = {
    method<&Mode::GetName>("GetName"),
    method<&Mode::SetAttrFloat>("SetAttrFloat"),
    method<&Mode::GetAttrFloat>("GetAttrFloat"),
    method<&Mode::SetAttrID>("SetAttrID"),
    method<&Mode::GetAttrID>("GetAttrID"),
    method<+[](Mode& mode, std::string_view name, const ObjectClass* object) {
        // A null object is stored as ID 0, so passing None overwrites the attribute instead of
        // failing or leaving the earlier ID in place.
        mode.SetAttrID(name, object ? object->GetObjID() : 0);
    }>("SetAttrIDObject"),
    method<&Mode::GetAttrIDObject>("GetAttrIDObject"),
    method<&Mode::SetAttrPoint>("SetAttrPoint"),
    method<&Mode::GetAttrPoint>("GetAttrPoint"),
    method<&Mode::SnapToIdealPosition>("SnapToIdealPosition"),
    method<&Mode::Reset>("Reset"),
    method<&Mode::IsValid>("IsValid"),
    method<&Mode::Update>("Update"),
};
extern constinit const ScriptClass cameraModeScript = scriptClass<Mode>(cameraModeFunctions);

} // namespace Bindings
