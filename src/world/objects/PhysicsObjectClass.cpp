/*
 * Creates rigid bodies, moves them with each update, and saves and loads their physical state.
 * Velocity is kept in the scene node, while acceleration and spin are kept in the object;
 * GetMotionState gathers them into one value. Update integrates that value and writes the result
 * back, whereas GetPredictedRotation integrates a copy and discards the rest. Forces act by
 * changing the velocities directly, so the next update starts from the changed ones.
 */
#include "world/objects/PhysicsObjectClass.h"

#include "framework/EventTypes.h"
#include "framework/LocalMachine.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/Record.h"
#include "models/RKModelManager.h"
#include "world/objects/PeerNetState.h"

#include <algorithm>
#include <cmath>

PhysicsObjectClass::PhysicsObjectClass(std::int32_t id) : ObjectClass(id) { AnnounceCreation(id); }
PhysicsObjectClass::PhysicsObjectClass(NiAVObject* model) : ObjectClass(model) { AnnounceCreation(0); }
PhysicsObjectClass::~PhysicsObjectClass() = default;

// In a match each machine numbers its objects from a block of its own.
void PhysicsObjectClass::AnnounceCreation(std::int32_t givenID)
{
    const bool isMultiplayer = localMachine.IsMultiplayer();
    if (!isMultiplayer || givenID) {
        localMachine.SetUnusedClientID(givenID);
        localMachine.IncrementClientID();
    } else if (!localMachine.IsIgnoreClientIDForObjectCreation()) {
        // An ID of 0 from the counter is not used, and the object keeps the one it has.
        if (const std::int32_t id = localMachine.TakeClientID())
            SetObjID(id);
    }

    if (!givenID) // one with an ID comes from a saved game or from another machine, and is not new
        g_kEventManager.AddEvent(NewEvent(ET_OBJECT_CREATED, nullptr, this));
    // Unlike the event above, this one is also queued for objects that came with an ID.
    if (isMultiplayer)
        g_kEventManager.AddEvent(NewEvent(ET_OBJECT_CREATED_NOTIFY, nullptr, this));
}

// -- Motion -----------------------------------------------------------------------------------------------------------

void PhysicsObjectClass::Update(float time)
{
    constexpr float shortestStep = 0.001f, longestStep = 1;

    // Cleared in each update, so what was set in between does not build up and break loose when
    // the object stops being static. The spin is left in world space.
    if (isStatic) {
        SetVelocity({});
        SetAcceleration({});
        SetAngularVelocity({}, Spin::WORLD_SPACE);
        SetAngularAcceleration({});
        return ObjectClass::Update(time);
    }
    const float last = GetLastUpdateTime();
    MotionState motion = GetMotionState();
    // A gap of 3 seconds moves the object by 1 second only, and a repeated time still moves it by
    // 0.001. A negative last time stands for no update so far.
    IntegrateMotion(motion, last < 0 ? shortestStep : std::clamp(time - last, shortestStep, longestStep));
    spin = motion.spin;
    GetNode()->SetVelocity(motion.velocity);
    GetNode()->SetLocal({motion.rotation, motion.translation, GetNode()->GetScale()});
    ObjectClass::Update(time);
}

void PhysicsObjectClass::SetVelocity(const NiPoint3& velocity)
{
    if (velocity.IsFinite())
        GetNode()->SetVelocity(velocity);
}

void PhysicsObjectClass::SetAcceleration(const NiPoint3& newAcceleration)
{
    if (newAcceleration.IsFinite())
        acceleration = newAcceleration;
}

void PhysicsObjectClass::SetAngularVelocity(const NiPoint3& velocity, DirectionType type)
{
    if (!velocity.IsFinite())
        return;
    // Comes first, so that the new velocity is stored as a vector of the frame it was given in.
    SetAngularDirectionType(type);
    spin.SetVelocity(velocity);
}

void PhysicsObjectClass::SetAngularDirectionType(DirectionType type)
{
    if (type == spin.directionType)
        return;
    const NiMatrix3& world = GetNode()->GetWorld().rotation;
    // Speed is the same in both frames, so only the axis is converted. If the object's rotation
    // takes local X to world Y, the axis (1,0,0) becomes (0,1,0) in world space, and the transpose
    // takes it back. The accelerations keep their numbers and are read in the new frame from here
    // on.
    spin.axis = type == Spin::WORLD_SPACE ? world * spin.axis : world.TransposeTimes(spin.axis);
    spin.directionType = type;
}

void PhysicsObjectClass::SetAngularAcceleration(const NiPoint3& newAcceleration)
{
    SetAngularAccelerationLinear(newAcceleration, newAcceleration, 0);
}

void PhysicsObjectClass::SetAngularAccelerationLinear(const NiPoint3& start, const NiPoint3& target, float time)
{
    // One bad argument refuses the whole call, so a ramp is never half replaced.
    if (!start.IsFinite() || !target.IsFinite() || !std::isfinite(time))
        return;
    spin.acceleration = start;
    spin.target = target;
    spin.rampTime = time;
}

void PhysicsObjectClass::ApplyForce(const AppliedForce& blow)
{
    // A copy, so the caller's blow keeps its own point of attack. Moved to the object's location,
    // an off-center push leaves its turning effect in the torque.
    AppliedForce atCenter = blow;
    atCenter.MovePoint(GetWorldLocation());
    // A mass of 0 means that forces do not push the object. Otherwise a force of 50 on a mass of
    // 10 adds 5 units a second at once, whatever the frame length.
    if (mass != 0)
        SetVelocity(GetVelocity() + atCenter.force / mass);
    // The torque is in world axes, so the present angular velocity must be too before the two are
    // combined.
    SetAngularDirectionType(Spin::WORLD_SPACE);
    if (rotationalInertia != 0)
        SetAngularVelocity(GetAngularVelocity() - atCenter.torque / rotationalInertia, Spin::WORLD_SPACE);
}

// -- Looking ahead ----------------------------------------------------------------------------------------------------

MotionState PhysicsObjectClass::GetMotionState() const
{
    const NiNode& node = *GetNode();
    const NiNode* parent = node.GetParent();
    // Rotation and translation are relative to the parent, which lets Update write them back as
    // they are. Without a parent, the identity makes local and world axes the same.
    return {node.GetRotation(),
            node.GetTranslation(),
            node.GetVelocity(),
            acceleration,
            spin,
            parent ? parent->GetWorld().rotation : NiMatrix3::Identity()};
}

NiPoint3 PhysicsObjectClass::GetPredictedPosition(float time) const
{
    // Uses the world position and takes the acceleration as constant: velocity 10 and acceleration
    // 2 give 30 + 9 = 39 units after 3 seconds.
    return PredictPosition(GetWorldLocation(), GetVelocity(), acceleration, time);
}

NiMatrix3 PhysicsObjectClass::GetPredictedRotation(float time) const
{
    MotionState motion = GetMotionState();
    // One step of the full length, without the limits that Update sets. The result is relative to
    // the parent.
    IntegrateMotion(motion, time);
    return motion.rotation;
}

void PhysicsObjectClass::SetupModel(const char* modelFile)
{
    if (const NiPointer<RKAnimNode> model = modelFile ? g_kModelManager.CloneModel(modelFile) : nullptr)
        SetNiObject(model);
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void PhysicsObjectClass::Fields(Record& record)
{
    ObjectClass::Fields(record);
    // The velocity belongs to the node, so it passes through a local variable and is put back on
    // loading.
    NiPoint3 velocity = GetVelocity();
    record.Values(isStatic, velocity);
    if (record.IsLoading())
        SetVelocity(velocity);
    record.Values(acceleration, spin.acceleration, spin.target, spin.axis, mass, rotationalInertia, spin.speed,
                  spin.rampTime, spin.directionType);

    // The map is recorded as a list of pairs. On saving, the loop at the end writes back the
    // entries that are there already; on loading, it fills the emptied map.
    std::vector<std::pair<std::int32_t, std::int32_t>> replaced;
    for (const auto& [building, old] : replacedAIs)
        replaced.emplace_back(building, old);
    record.List(replaced, [&record](auto& pair) { record.Values(pair.first, pair.second); }, 8);
    if (record.IsLoading())
        replacedAIs.Clear();
    for (const auto& [building, old] : replaced)
        replacedAIs[building] = old;
}
