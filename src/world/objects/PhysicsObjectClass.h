#pragma once

#include "framework/containers/HashMap.h"
#include "world/objects/AppliedForce.h"
#include "world/objects/MotionState.h"
#include "world/objects/ObjectClass.h"

#include <cmath>
#include <functional>

class ArtificialIntelligence;
struct NetMotion;
struct NetPeer;
struct ObjectNetState;
class PeerNetState;
class RKMessage;

// A rigid body. Its `Update` integrates velocities and accelerations (see MotionState); the first update lasts a
// thousandth of a second.
//
// Angular velocities and accelerations are turn vectors: see Turn.h for which way they turn. What is not finite is
// refused.
class PhysicsObjectClass : public ObjectClass {
    RK_CLASS(PhysicsObjectClass, ObjectClass, CT_PHYSICS_OBJECT, Creatable{}, OwnHandlers{},
             ClassFlags{KEPT_IN_CLASS_LISTS})

    // Its creation is announced by queued events, so a script can still give it a name and a net type.
    explicit PhysicsObjectClass(std::int32_t id = 0);
    explicit PhysicsObjectClass(NiAVObject* model);
    ~PhysicsObjectClass() override;

    void Update(float time) override;

    // -- Motion -------------------------------------------------------------------------------------------------------
    const NiPoint3& GetVelocity() const { return GetNode()->GetVelocity(); } // units a second
    void SetVelocity(const NiPoint3& velocity);
    const NiPoint3& GetAcceleration() const { return acceleration; }
    virtual void SetAcceleration(const NiPoint3& newAcceleration);

    using DirectionType = Spin::DirectionType;
    NiPoint3 GetAngularVelocity() const { return spin.GetVelocity(); } // radians a second
    void SetAngularVelocity(const NiPoint3& velocity, DirectionType type);
    // Says in whose frame angular velocity and accelerations are given, and converts the velocity that there is.
    void SetAngularDirectionType(DirectionType type);
    DirectionType GetAngularDirectionType() const { return spin.directionType; }
    const NiPoint3& GetAngularAcceleration() const { return spin.acceleration; }
    void SetAngularAcceleration(const NiPoint3& newAcceleration); // for a single update
    // Goes evenly from one value to the other within so many seconds, then to nothing.
    void SetAngularAccelerationLinear(const NiPoint3& start, const NiPoint3& target, float time);

    float GetMass() const { return mass; }
    void SetMass(float newMass) { mass = std::isfinite(newMass) ? newMass : mass; }
    // The moment of inertia, one value for all axes. For a long hull about 2 x mass x (half length)^2.
    float GetRotationalInertia() const { return rotationalInertia; }
    void SetRotationalInertia(float inertia)
    {
        rotationalInertia = std::isfinite(inertia) ? inertia : rotationalInertia;
    }
    void ApplyForce(const AppliedForce& blow); // takes effect at once

    bool IsStatic() const { return isStatic; } // never moves, whatever is set
    void SetStatic(bool on) { isStatic = on; }
    bool IsUsingPhysics() const { return usePhysics; }
    void SetUsePhysics(bool on) { usePhysics = on; }

    // How much of a turn toward that orientation is left to do, in seconds; only what steers itself turns.
    virtual float TurnTowardOrientation(const NiPoint3& /*forward*/, const NiPoint3& /*up*/) { return 0; }

    // -- Looking ahead ------------------------------------------------------------------------------------------------
    MotionState GetMotionState() const;
    static void IntegrateMotion(MotionState& state, float dt) { state.Step(dt); }
    static NiPoint3 PredictPosition(const NiPoint3& position, const NiPoint3& velocity, const NiPoint3& acceleration,
                                    float time)
    {
        return position + velocity * time + acceleration * (time * time * 0.5f);
    }
    NiPoint3 GetPredictedPosition(float time) const;
    NiMatrix3 GetPredictedRotation(float time) const;

    virtual void SetupModel(const char* modelFile); // keeps what it has when there is no such model

    // -- Who flies it -------------------------------------------------------------------------------------------------
    ArtificialIntelligence* GetAI() const;
    bool HasBuildingAIs() const;
    // Takes ownership of the tree and returns the ID of its root, which may have been replaced by an optimized one.
    // With `keepOld` the present tree flies on until this object's own handler sees ET_AI_FINISHED_BUILDING for the new
    // one.
    virtual std::int32_t SetAI(ArtificialIntelligence* ai, bool keepOld = true, bool notify = true);
    virtual void ClearAI(bool deleteIt = true, ArtificialIntelligence* ai = nullptr); // none given: all

    // For projectiles, the object that fired it and the one that it is aimed at; otherwise 0.
    virtual std::int32_t GetParentID() const { return 0; }
    virtual std::int32_t GetTargetID() const { return 0; }

    // -- Matches (_Net) -----------------------------------------------------------------------------------------------
    std::int32_t GetNetType() const { return netType; } // 0: not sent to others
    void SetNetType(std::int32_t type) { netType = type; }
    bool IsDoingNetUpdate() const { return doNetUpdate; }
    void SetDoNetUpdate(bool on) { doNetUpdate = on; }

    // The whole object, from which another machine creates its copy under the same ID. Creation fails, and leaves
    // nothing behind, if the ID is taken, the data is malformed, or the scripts refuse the net type or `check` the
    // names. `check` may also change them.
    struct NetNames {
        OptionalText object, set;
    };
    using NameCheck = std::function<bool(NetNames&)>;
    void WriteNetState(RKFileStream& stream);
    static PhysicsObjectClass* CreateFromNetState(RKFileStream& stream, const NameCheck& check = nullptr);

    // A state update with what has changed for that peer; null if none is due. The nearer the object is to the peer's
    // ship, the more often one is.
    virtual std::unique_ptr<RKMessage> BuildNetUpdateForPeer(const NetPeer& peer);
    enum class NetUpdateResult { APPLIED, MALFORMED, SHIP_DATA_DIFFERS };
    virtual NetUpdateResult ApplyNetUpdate(const RKMessage& message);
    void ForgetPeer(std::int32_t number);
    virtual NetMotion GetNetMotion() const;
    ObjectNetState& GetNetState();

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

protected:
    // _Net
    virtual void WriteNetBody(RKFileStream& stream);
    virtual bool ReadNetHeader(RKFileStream& stream);
    virtual bool ReadNetBody(RKFileStream& stream, NetNames& names);
    bool InitFromNetType(const char* module); // has the module's `InitObject` build it
    bool NeedsNetUpdateForPeer(const NetPeer& peer);
    PeerNetState& GetPeerState(std::int32_t number);

private:
    void AnnounceCreation(std::int32_t givenID);
    void EnterSetUnder(const NetNames& names);

    // _AI
    void PlanHandover(std::int32_t newID, std::int32_t oldID);
    void AIFinishedBuilding(RKEvent* event);
    void DeleteMeStage1(RKEvent* event);
    void ObjectDestroyedHandler(RKEvent* event);

    NiPoint3 acceleration;
    Spin spin;
    float mass = 1, rotationalInertia = 1;
    std::int32_t netType = 0;
    std::unique_ptr<ObjectNetState> netState; // made when first needed
    bool isStatic = false, usePhysics = true, doNetUpdate = true;
    HashMap<std::int32_t, std::int32_t> replacedAIs; // by the AI that is still being built
};
