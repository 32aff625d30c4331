/*
 * Describes base objects, world objects and lights to scripts and registers them together with the
 * radar colours. A member function that already fits is bound by its address. A lambda adapts the
 * rest: constructors, a downcast, negated vectors, output arguments and a tuple. The tables are
 * compile-time constants, and nothing reaches the script side until AddWorldObjectBindings runs.
 */
#include "bindings/widgets/WidgetArguments.h"
#include "bindings/world/ClassLookups.h"
#include "models/animation/RKAnimNode.h"
#include "script/binding/Bindings.h"
#include "world/objects/LightObjectClass.h"
#include "world/objects/ObjectClass.h"
#include "world/objects/RadarColors.h"

namespace Bindings {

// A display name comes from a text database or from the script itself.
static void SetDisplayName(BaseObjectClass& object, _object* text) { object.SetDisplayName(ToCaption(text)); }

using WorldBase = BaseObjectClass;
// The unary plus turns a lambda without captures into a plain function pointer, which can be a
// template argument just like the address of a member. Backward, down and left are the negated
// forward, up and right, so a forward of (0, 1, 0) gives a backward of (0, -1, 0). The string is
// the name that scripts use and may differ from the C++ name: GetWorldForward is published as
// GetWorldForwardRK.
constexpr ScriptFunction baseObjectFunctions[] = {
    function<+[](NiAVObject* model) { return new WorldBase(model); }>("Create"),
    CLASS_LOOKUPS(WorldBase),
    method<&WorldBase::Update>("Update"),
    method<&WorldBase::UpdateNodeOnly>("UpdateNodeOnly"),
    method<&WorldBase::GetNode>("GetNode"),
    method<&WorldBase::GetNiObject>("GetNiObject"),
    method<+[](const WorldBase& object) { return static_cast<RKAnimNode*>(object.GetAnimNode()); }>("GetAnimNode"),
    method<&WorldBase::AttachObject>("AttachObject"),
    method<&WorldBase::DetachObject>("DetachObject"),
    method<&WorldBase::GetContainingSet>("GetContainingSet"),
    method<&WorldBase::SetDeleteMe>("SetDeleteMe"),
    method<&WorldBase::SetHidden>("SetHidden"),
    method<&WorldBase::IsHidden>("IsHidden"),
    method<&WorldBase::SetName>("SetName"),
    method<&WorldBase::GetName>("GetName"),
    method<&SetDisplayName>("SetDisplayName"),
    method<+[](const WorldBase& object) { return RKString(object.GetDisplayName()); }>("GetDisplayName"),
    method<&WorldBase::Rotate>("Rotate"),
    method<&WorldBase::SetTranslateXYZ>("SetTranslateXYZ"),
    method<&WorldBase::SetTranslate>("SetTranslate"),
    method<&WorldBase::SetAngleAxisRotation>("SetAngleAxisRotation"),
    method<&WorldBase::SetMatrixRotation>("SetMatrixRotation"),
    method<&WorldBase::SetScale>("SetScale"),
    method<&WorldBase::GetScale>("GetScale"),
    method<&WorldBase::AlignToVectors>("AlignToVectors"),
    method<&WorldBase::GetWorldLocation>("GetWorldLocation"),
    method<&WorldBase::GetTranslate>("GetTranslate"),
    method<&WorldBase::GetRotation>("GetRotation"),
    method<&WorldBase::GetWorldRotation>("GetWorldRotation"),
    method<&WorldBase::GetWorldForward>("GetWorldForwardRK"),
    method<+[](const WorldBase& object) { return RKPoint3(-object.GetWorldForward()); }>("GetWorldBackwardRK"),
    method<&WorldBase::GetWorldUp>("GetWorldUpRK"),
    method<+[](const WorldBase& object) { return RKPoint3(-object.GetWorldUp()); }>("GetWorldDownRK"),
    method<&WorldBase::GetWorldRight>("GetWorldRightRK"),
    method<+[](const WorldBase& object) { return RKPoint3(-object.GetWorldRight()); }>("GetWorldLeftRK"),
};

// The two calls for the maximum number of lights are bound as functions, not methods: they take no
// object, so the limit does not belong to a single one. The braced entries at the end are named
// constants instead of calls. Their values come from ObjectClass itself, so a change there reaches
// scripts without an edit here.
constexpr ScriptFunction worldObjectFunctions[] = {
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
        const ObjectClass::ModelPoint found = object.GetLocalRandomPointAndNormalOnModel();
        // Both arguments are references to the caller's points and are overwritten whatever they
        // held, so a script has to pass two existing points and read them afterwards.
        point = found.point, normal = found.normal;
    }>("GetLocalRandomPointAndNormalOnModel"),
    method<&ObjectClass::SetCollisionFlags>("SetCollisionFlags"),
    method<&ObjectClass::GetCollisionFlags>("GetCollisionFlags"),
    method<&ObjectClass::LineCollides>("LineCollides"),
    method<&ObjectClass::ReplaceTexture>("ReplaceTexture", true),
    method<&ObjectClass::RefreshReplacedTextures>("RefreshReplacedTextures"),
    method<+[](const ObjectClass& object, const NiPoint3& point) {
        const ObjectClass::RelativePosition info = object.GetRelativePositionInfo(point);
        // Scripts unpack the result by position: offset, distance, direction, angle. Another order
        // would hand them the wrong values under the old names. The tuple deduces value types and
        // so holds copies, which stay valid when the local info is gone.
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

using WorldLight = LightObjectClass;
// Unlike the two tables above, this one has no Create, so a script cannot construct a light
// through it and works with lights that exist already.
constexpr ScriptFunction lightFunctions[] = {
    CLASS_LOOKUPS(WorldLight),
    method<&WorldLight::SetIntensity>("SetIntensity"),
    method<&WorldLight::GetIntensity>("GetIntensity"),
    method<&WorldLight::AddIlluminatedObject>("AddIlluminatedObject"),
    method<&WorldLight::RemoveIlluminatedObject>("RemoveIlluminatedObject"),
    method<&WorldLight::IlluminateEntireSet>("IlluminateEntireSet"),
    method<&WorldLight::UnilluminateEntireSet>("UnilluminateEntireSet"),
};

// Until this has run, none of the three tables has any effect; a new table in this file needs its
// own AddClass line here.
void AddWorldObjectBindings()
{
    AddClass(scriptClass<WorldBase>(baseObjectFunctions));
    AddClass(scriptClass<ObjectClass>(worldObjectFunctions));
    AddClass(scriptClass<WorldLight>(lightFunctions));
    // The strings are the script names of the colours. Renaming a C++ variable leaves them as they
    // are, so existing scripts go on working.
    AddLinkedGlobals({
        linked(g_kRadarFriendlyColor, "g_kRadarFriendlyColor"),
        linked(g_kRadarEnemyColor, "g_kRadarEnemyColor"),
        linked(g_kRadarNeutralColor, "g_kRadarNeutralColor"),
        linked(g_kRadarUnknownColor, "g_kRadarUnknownColor"),
    });
}

} // namespace Bindings
