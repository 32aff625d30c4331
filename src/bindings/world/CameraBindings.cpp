/*
 * Publishes the world camera, the space camera and the camera mode to scripts, one table each,
 * registered together by AddCameraBindings. Both camera tables include the common lookups from
 * ClassLookups.h, so a script can find a camera by name or ID. A conversion rule at the top
 * teaches the binding layer to accept attribute names as arguments.
 */
#include "bindings/world/ClassLookups.h"
#include "script/binding/Bindings.h"
#include "world/cameras/SpaceCamera.h"
#include "world/objects/ObjectClass.h"

// Lets a bound function take an AttributeName: the script argument is requested as BYTES and the
// name is built from those bytes. The specialization must come before the first binding that would
// instantiate the template for this type, and must sit outside Bindings, in a namespace that
// encloses ScriptCodes.
template <> struct ScriptCodes::Code<AttributeName> {
    static constexpr ScriptType argument{ScriptKind::BYTES};
    static AttributeName Get(const ScriptValue& value) { return AttributeName(value.bytes); }
};

namespace Bindings {

using WorldCamera = CameraObjectClass;
// Popping a mode without an argument passes null, and asking for the current mode without one
// passes true. GetNumClassObjects from CLASS_LOOKUPS returns 0 when the set is None, although the
// other two lookups then search beyond a single set.
constexpr ScriptFunction worldCameraFunctions[] = {
    function<&WorldCamera::Create>("Create"),
    function<&WorldCamera::CreateFromNiCamera>("CreateFromNiCamera"),
    CLASS_LOOKUPS(WorldCamera),
    method<&WorldCamera::SetFrustumValues>("SetFrustumValues"),
    method<&WorldCamera::SetFrustum>("SetFrustum"),
    method<&WorldCamera::SetNiFrustum>("SetNiFrustum"),
    method<&WorldCamera::GetNiFrustum>("GetNiFrustum"),
    method<&WorldCamera::SetNearAndFarDistance>("SetNearAndFarDistance"),
    method<&WorldCamera::PushCameraMode>("PushCameraMode"),
    method<&WorldCamera::PopCameraMode>("PopCameraMode", nullptr),
    method<&WorldCamera::GetCurrentCameraMode>("GetCurrentCameraMode", true),
    method<&WorldCamera::GetNamedCameraMode>("GetNamedCameraMode"),
    method<&WorldCamera::AddNamedCameraMode>("AddNamedCameraMode"),
    method<&WorldCamera::AddModeHierarchy>("AddModeHierarchy"),
    method<&WorldCamera::LookToward>("LookToward"),
    method<&WorldCamera::Zoom>("Zoom"),
    method<&WorldCamera::GetWorldForward>("GetWorldForward"),
    method<&WorldCamera::GetWorldUp>("GetWorldUp"),
    method<&WorldCamera::GetWorldRight>("GetWorldRight"),
};

// The two InGame entries are bound with function and need no camera. The other two space dust
// entries are methods and act on the camera they are called on.
constexpr ScriptFunction spaceCameraFunctions[] = {
    function<&SpaceCamera::Create>("Create"),
    CLASS_LOOKUPS(SpaceCamera),
    function<&SpaceCamera::SetSpaceDustInGame>("SetSpaceDustInGame"),
    function<&SpaceCamera::IsSpaceDustEnabledInGame>("IsSpaceDustEnabledInGame"),
    method<&SpaceCamera::SetSpaceDustForCamera>("SetSpaceDustForCamera"),
    method<&SpaceCamera::IsSpaceDustEnabled>("IsSpaceDustEnabled"),
};

// Scripts see every kind of mode as a CameraMode, also as the result of a cast such as ChaseCameraMode_Cast.
constexpr ScriptFunction cameraModeFunctions[] = {
    function<&CameraMode::Create>("Create"),
    method<&CameraMode::GetName>("GetName"),
    method<&CameraMode::SetAttrFloat>("SetAttrFloat"),
    method<&CameraMode::GetAttrFloat>("GetAttrFloat"),
    method<&CameraMode::SetAttrID>("SetAttrID"),
    method<&CameraMode::GetAttrID>("GetAttrID"),
    method<&CameraMode::SetAttrIDObject>("SetAttrIDObject"),
    method<&CameraMode::GetAttrIDObject>("GetAttrIDObject"),
    method<&CameraMode::SetAttrPoint>("SetAttrPoint"),
    method<&CameraMode::GetAttrPoint>("GetAttrPoint"),
    method<&CameraMode::SnapToIdealPosition>("SnapToIdealPosition"),
    method<&CameraMode::Reset>("Reset"),
    method<&CameraMode::IsValid>("IsValid"),
    method<&CameraMode::Update>("Update"),
};

// Being constexpr, the tables are private to this source file, so the equally named ones in
// CameraScripts.cpp do not clash with them.
void AddCameraBindings()
{
    AddClass(scriptClass<WorldCamera>(worldCameraFunctions));
    AddClass(scriptClass<SpaceCamera>(spaceCameraFunctions));
    AddClass(scriptClass<CameraMode>(cameraModeFunctions));
}

} // namespace Bindings
