/*
 * Binds the physics object class to scripts: its creation, mass, motion, network and AI control.
 * Most entries point straight at member functions, and small adapters step in where the result
 * needs another type. A collision display function is registered beside the class and needs no
 * object. AddMotionBindings hands both tables to the script layer.
 */
#include "bindings/ai/AINodeClass.h"
#include "bindings/world/ClassLookups.h"
#include "script/binding/Bindings.h"
#include "world/collision/CollisionParticipant.h"
#include "world/objects/DamageableObject.h"

namespace Bindings {

using Moving = PhysicsObjectClass;

// Calls the getter named by the template argument and lets the return type convert the result to
// NiPoint3. The getter is fixed at compile time, so each use is a separate plain function that the
// table can point to.
template <auto GET> static NiPoint3 AsEnginePoint(const Moving& object) { return (object.*GET)(); }
// The same getters with an RKPoint3 result. One C++ getter thus backs two script names:
// GetVelocity gives an NiPoint3 and GetVelocityRK an RKPoint3 of the same value.
template <auto GET> static RKPoint3 AsPoint(const Moving& object) { return (object.*GET)(); }

// The suffix RK marks entries that return the RK types, which is why the predicted rotation is
// wrapped in an RKMatrix3. Defaults belong to the last parameters: SetAI fills its final two with
// true, and ClearAI uses true and null. GetAI passes the AI through ScriptObjectOf, so a script
// receives a script object and not the C++ pointer.
constexpr ScriptFunction physicsObjectFunctions[] = {
    function<+[](NiAVObject* model) { return new Moving(model); }>("Create"),
    CLASS_LOOKUPS(Moving),
    function<+[](RKObject* object) { return Cast<Moving>(object); }>("ConstCast"),
    method<&Moving::SetStatic>("SetStatic"),
    method<&Moving::IsStatic>("IsStatic"),
    method<&Moving::SetupModel>("SetupModel"),
    method<&Moving::ApplyForce>("ApplyForce"),
    method<&Moving::GetMass>("GetMass"),
    method<&Moving::SetMass>("SetMass"),
    method<&Moving::GetRotationalInertia>("GetRotationalInertia"),
    method<&Moving::SetRotationalInertia>("SetRotationalInertia"),
    // motion
    method<&Moving::SetVelocity>("SetVelocity"),
    method<&Moving::SetAcceleration>("SetAcceleration"),
    method<&Moving::SetAngularVelocity>("SetAngularVelocity"),
    method<&Moving::SetAngularAcceleration>("SetAngularAcceleration"),
    method<&Moving::SetAngularAccelerationLinear>("SetAngularAccelerationLinear"),
    method<&Moving::SetAngularDirectionType>("SetAngularDirectionType"),
    method<&Moving::GetAngularDirectionType>("GetAngularDirectionType"),
    method<&Moving::TurnTowardOrientation>("TurnTowardOrientation"),
    method<&AsEnginePoint<&Moving::GetVelocity>>("GetVelocity"),
    method<&AsEnginePoint<&Moving::GetAcceleration>>("GetAcceleration"),
    method<&AsEnginePoint<&Moving::GetAngularVelocity>>("GetAngularVelocity"),
    method<&AsEnginePoint<&Moving::GetAngularAcceleration>>("GetAngularAcceleration"),
    method<&AsPoint<&Moving::GetVelocity>>("GetVelocityRK"),
    method<&AsPoint<&Moving::GetAcceleration>>("GetAccelerationRK"),
    method<&AsPoint<&Moving::GetAngularVelocity>>("GetAngularVelocityRK"),
    method<&AsPoint<&Moving::GetAngularAcceleration>>("GetAngularAccelerationRK"),
    method<&Moving::GetPredictedPosition>("GetPredictedPosition"),
    method<+[](const Moving& object, float time) { return RKMatrix3(object.GetPredictedRotation(time)); }>(
        "GetPredictedRotationRK"),
    {"DIRECTION_MODEL_SPACE", Spin::MODEL_SPACE},
    {"DIRECTION_WORLD_SPACE", Spin::WORLD_SPACE},
    // matches
    method<&Moving::SetNetType>("SetNetType"),
    method<&Moving::GetNetType>("GetNetType"),
    method<&Moving::SetDoNetUpdate>("SetDoNetUpdate"),
    method<&Moving::IsDoingNetUpdate>("IsDoingNetUpdate"),
    method<&Moving::SetUsePhysics>("SetUsePhysics"),
    method<&Moving::IsUsingPhysics>("IsUsingPhysics"),
    // who flies it
    method<&Moving::SetAI>("SetAI", true, true),
    method<&Moving::ClearAI>("ClearAI", true, nullptr),
    method<+[](const Moving& object) { return ScriptObjectOf(object.GetAI()); }>("GetAI"),
    method<&Moving::HasBuildingAIs>("HasBuildingAIs"),
};

// Kept out of the class table because DisplayCollisionTests belongs to CollisionParticipant and is
// called without a physics object.
constexpr ScriptFunction collisionFunctions[] = {
    function<&CollisionParticipant::DisplayCollisionTests>("DisplayCollisionTests"),
};

void AddMotionBindings()
{
    // The class carries its table with it, while the loose function goes in through AddFunctions.
    AddClass(scriptClass<Moving>(physicsObjectFunctions));
    AddFunctions(collisionFunctions);
}

} // namespace Bindings
