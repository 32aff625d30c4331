/*
 * Describes three object classes to scripts: the base object, the world object built for collision
 * and targeting, and the light. Each function table is folded into a constant ScriptClass with
 * external linkage, so code elsewhere can refer to it, and this code registers nothing itself.
 * Lambdas adapt the calls whose C++ form does not suit a script, for instance by copying a result
 * into an RKString or by unpacking a structure. Display names take a longer path, since a script
 * may supply either of two string types.
 */
#include <Python.h>

#include "bindings/world/ClassLookups.h"
#include "models/animation/RKAnimNode.h"
#include "script/ScriptFunction.h"
#include "script/ScriptObject.h"
#include "world/objects/LightObjectClass.h"
#include "world/objects/ObjectClass.h"

namespace Bindings {

// A name for the player's eyes comes from a database or from the script itself.
static void SetDisplayName(BaseObjectClass& object, _object* text)
{
    // Filled by ToPointer when the script value really wraps an RKString. The cast from void*
    // below is valid only because that same type was asked for.
    void* wide = nullptr;
    // None skips the wide string test and goes on to the ordinary text conversion, which decides
    // what becomes of it.
    if (text != Py_None && ScriptObject::ToPointer(text, &RKString::ms_RTTI, wide))
        return object.SetDisplayName(*static_cast<const RKString*>(wide));
    ScriptValue narrow;
    // Declared at function level so that whatever it holds lives until SetDisplayName at the end
    // has returned. In a narrower scope it would be gone before narrow.text is used.
    ScriptConvert::Keeper keeper;
    // A value that is neither an RKString nor convertible to text leaves by exception, before the
    // object is touched, so the old name stays.
    if (!ScriptConvert::FromScript(text, {ScriptKind::TEXT}, narrow, keeper))
        throw ScriptCodes::ScriptErrorSet();
    object.SetDisplayName(narrow.text);
}

using Base = BaseObjectClass;
// Backward, down and left have no getters of their own. They are the negated forward, up and right
// vectors, so a forward of (0, 1, 0) gives a backward of (0, -1, 0). GetAnimNode uses an unchecked
// static_cast, which relies on the node being an RKAnimNode.
static constexpr ScriptFunction baseObjectFunctions[] = {
    function<+[](NiAVObject* model) { return new Base(model); }>("Create"),
    CLASS_LOOKUPS(Base),
    method<&Base::Update>("Update"),
    method<&Base::UpdateNodeOnly>("UpdateNodeOnly"),
    method<&Base::GetNode>("GetNode"),
    method<&Base::GetNiObject>("GetNiObject"),
    method<+[](const Base& object) { return static_cast<RKAnimNode*>(object.GetAnimNode()); }>("GetAnimNode"),
    method<&Base::AttachObject>("AttachObject"),
    method<&Base::DetachObject>("DetachObject"),
    method<&Base::GetContainingSet>("GetContainingSet"),
    method<&Base::SetDeleteMe>("SetDeleteMe"),
    method<&Base::SetHidden>("SetHidden"),
    method<&Base::IsHidden>("IsHidden"),
    method<&Base::SetName>("SetName"),
    method<&Base::GetName>("GetName"),
    method<&SetDisplayName>("SetDisplayName"),
    method<+[](const Base& object) { return RKString(object.GetDisplayName()); }>("GetDisplayName"),
    method<&Base::Rotate>("Rotate"),
    method<&Base::SetTranslateXYZ>("SetTranslateXYZ"),
    method<&Base::SetTranslate>("SetTranslate"),
    method<&Base::SetAngleAxisRotation>("SetAngleAxisRotation"),
    method<&Base::SetMatrixRotation>("SetMatrixRotation"),
    method<&Base::SetScale>("SetScale"),
    method<&Base::GetScale>("GetScale"),
    method<&Base::AlignToVectors>("AlignToVectors"),
    method<&Base::GetWorldLocation>("GetWorldLocation"),
    method<&Base::GetTranslate>("GetTranslate"),
    method<&Base::GetRotation>("GetRotation"),
    method<&Base::GetWorldRotation>("GetWorldRotation"),
    method<&Base::GetWorldForward>("GetWorldForwardRK"),
    method<+[](const Base& object) { return RKPoint3(-object.GetWorldForward()); }>("GetWorldBackwardRK"),
    method<&Base::GetWorldUp>("GetWorldUpRK"),
    method<+[](const Base& object) { return RKPoint3(-object.GetWorldUp()); }>("GetWorldDownRK"),
    method<&Base::GetWorldRight>("GetWorldRightRK"),
    method<+[](const Base& object) { return RKPoint3(-object.GetWorldRight()); }>("GetWorldLeftRK"),
};
// A const at namespace scope is private to its file unless extern is written. constinit makes the
// compiler reject any initialiser that would have to run at startup, so the description is ready
// before dynamic initialisation of other globals begins.
extern constinit const ScriptClass baseObjectScript = scriptClass<Base>(baseObjectFunctions);

// The two light limit entries use function and not method: they are called without an object, so
// the limit is not set for one object. ReplaceTexture defaults its last argument to true.
static constexpr ScriptFunction worldObjectFunctions[] = {
    function<+[](NiAVObject* model) { return new ObjectClass(model); }>("Create"),
    CLASS_LOOKUPS(ObjectClass),
    method<&ObjectClass::GetRadius>("GetRadius"),
    method<&ObjectClass::PlaceObjectByName>("PlaceObjectByName"),
    method<&ObjectClass::RandomOrientation>("RandomOrientation"),
    method<&ObjectClass::AlignToObject>("AlignToObject"),
    method<&ObjectClass::IsTargetable>("IsTargetable"),
    method<&ObjectClass::CanTargetObject>("CanTargetObject"),
    method<&ObjectClass::SetHailable>("SetHailable"),
    method<&ObjectClass::IsHailable>("IsHailable"),
    method<&ObjectClass::SetScannable>("SetScannable"),
    method<&ObjectClass::IsScannable>("IsScannable"),
    function<&ObjectClass::SetMaximumNumberOfLights>("SetMaximumNumberOfLights"),
    function<&ObjectClass::GetMaximumNumberOfLights>("GetMaximumNumberOfLights"),
    method<&ObjectClass::GetRandomPointOnModel>("GetRandomPointOnModel"),
    method<+[](const ObjectClass& object, NiPoint3& point, NiPoint3& normal) {
        // The script passes in two points and both are overwritten. Nothing is returned, so the
        // caller reads the results from its own objects.
        const ObjectClass::ModelPoint found = object.GetLocalRandomPointAndNormalOnModel();
        point = found.point, normal = found.normal;
    }>("GetLocalRandomPointAndNormalOnModel"),
    method<&ObjectClass::SetCollisionFlags>("SetCollisionFlags"),
    method<&ObjectClass::GetCollisionFlags>("GetCollisionFlags"),
    method<&ObjectClass::LineCollides>("LineCollides"),
    method<&ObjectClass::ReplaceTexture>("ReplaceTexture", true),
    method<&ObjectClass::RefreshReplacedTextures>("RefreshReplacedTextures"),
    method<+[](const ObjectClass& object, const NiPoint3& point) {
        // The structure is unpacked into a tuple, and scripts depend on its order: offset,
        // distance, direction, angle. Reordering these would break callers without a compile error
        // here.
        const ObjectClass::RelativePosition info = object.GetRelativePositionInfo(point);
        return std::tuple(info.offset, info.distance, info.direction, info.angle);
    }>("GetRelativePositionInfo"),
    {"CFB_NO_COLLISIONS", ObjectClass::CFB_NO_COLLISIONS},
    {"CFB_IN_PROXIMITY_MANAGER", ObjectClass::CFB_IN_PROXIMITY_MANAGER},
    {"CFB_MEMBER_GROUP_1", ObjectClass::CFB_MEMBER_GROUP_1},
    {"CFB_COLLIDES_WITH_GROUP_1", ObjectClass::CFB_COLLIDES_WITH_GROUP_1},
    {"CFB_MEMBER_GROUP_2", ObjectClass::CFB_MEMBER_GROUP_2},
    {"CFB_COLLIDES_WITH_GROUP_2", ObjectClass::CFB_COLLIDES_WITH_GROUP_2},
    {"CFB_MEMBER_GROUP_3", ObjectClass::CFB_MEMBER_GROUP_3},
    {"CFB_COLLIDES_WITH_GROUP_3", ObjectClass::CFB_COLLIDES_WITH_GROUP_3},
    {"CFB_MEMBER_MASK", ObjectClass::CFB_MEMBER_MASK},
    {"CFB_COLLISION_MASK", ObjectClass::CFB_COLLISION_MASK},
    {"CFB_DEFAULTS", ObjectClass::CFB_DEFAULTS},
};
extern constinit const ScriptClass worldObjectScript = scriptClass<ObjectClass>(worldObjectFunctions);

using Light = LightObjectClass;
// Has no Create entry, so scripts get lights from elsewhere, such as the light functions of a set.
static constexpr ScriptFunction lightFunctions[] = {
    CLASS_LOOKUPS(Light),
    method<&Light::SetIntensity>("SetIntensity"),
    method<&Light::GetIntensity>("GetIntensity"),
    method<&Light::AddIlluminatedObject>("AddIlluminatedObject"),
    method<&Light::RemoveIlluminatedObject>("RemoveIlluminatedObject"),
    method<&Light::IlluminateEntireSet>("IlluminateEntireSet"),
    method<&Light::UnilluminateEntireSet>("UnilluminateEntireSet"),
};
extern constinit const ScriptClass lightScript = scriptClass<Light>(lightFunctions);

} // namespace Bindings
