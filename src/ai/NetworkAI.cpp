#include "ai/NetworkAI.h"

#include "framework/math/Turn.h"
#include "ships/ShipClass.h"
#include "world/objects/PeerNetState.h"

NetworkAI::NetworkAI(PhysicsObjectClass& object, const char* name_)
    : ArtificialIntelligence(&object, name_), lastStepTime(gameClock.gameTime)
{
    NetMotion& motion = object.GetNetState().received.reckoned;
    motion = object.GetNetMotion();
    if (object.IsTypeOf(CT_TORPEDO)) { // its model does not point the way
        motion.forward = object.GetVelocity().Unitized();
        motion.up = motion.forward.Perpendicular();
    }
}

// A ship at warp speed may have hit the copy, on this machine alone. Its engines would take minutes to stop it.
static bool IsFlung(const ShipClass& ship, const NetMotion& motion)
{
    constexpr float excess = 50; // units a second

    return !ship.IsWarping() && ship.GetVelocity().Length() > std::abs(motion.speed) + excess;
}

ArtificialIntelligence::UpdateStatus NetworkAI::Update(double)
{
    PhysicsObjectClass* const object = GetObject();
    if (!object)
        return US_DONE;
    const float dt = gameClock.gameTime - std::exchange(lastStepTime, gameClock.gameTime);
    if (dt <= 0)
        return US_ACTIVE;

    ReceivedMotion& received = object->GetNetState().received;
    NetMotion& motion = received.reckoned;
    motion.position += motion.forward * (motion.speed * dt);
    ShipClass* const ship = GetShip();
    if (ship)
        ship->SetSpeed(std::abs(motion.speed), RKPoint3::GetModelForward() * (motion.speed < 0 ? -1.0f : 1.0f),
                       Spin::MODEL_SPACE);
    if (!ship || IsFlung(*ship, motion))
        object->SetVelocity(motion.forward * motion.speed);

    const float share = received.TakeResumption() ? 1 : std::min(dt, 1.0f); // a gap closes at a rate of once a second
    MoveToward(*object, motion, share);
    FaceToward(*object, motion, share);
    return US_ACTIVE;
}

void NetworkAI::MoveToward(PhysicsObjectClass& object, const NetMotion& motion, float share)
{
    constexpr float closeEnough = 0.5f;

    const NiPoint3 location = object.GetWorldLocation(), gap = motion.position - location;
    if (gap.Length() >= closeEnough)
        object.SetTranslate(location + gap * share);
    else if (motion.speed == 0)
        object.SetTranslate(motion.position);
}

// Forward and up may come from different updates, so they need not be perpendicular.
void NetworkAI::FaceToward(PhysicsObjectClass& object, const NetMotion& motion, float share)
{
    constexpr float slow = 0.5f;   // units a second
    constexpr float lookAhead = 5; // seconds

    const auto uprightFor = [&](const NiPoint3& forward) {
        return (motion.up - forward * motion.up.Dot(forward)).Unitized();
    };
    const NiPoint3 up = uprightFor(motion.forward);
    if (motion.forward == NiPoint3::ZERO || up == NiPoint3::ZERO)
        return;
    if (motion.speed <= slow) {
        object.AlignToVectors(motion.forward, up);
        object.SetAngularVelocity(NiPoint3::ZERO, Spin::WORLD_SPACE);
        object.SetAngularAcceleration(NiPoint3::ZERO);
        return;
    }

    // The engines alone cannot catch up with an original that turns as fast as they allow.
    const NiPoint3 missing = Turn::Between(object.GetWorldForward(), object.GetWorldUp(), motion.forward, up);
    object.Rotate(Turn::ToMatrix(missing * share));
    const NiPoint3 aim = motion.position + motion.forward * (lookAhead * motion.speed);
    const NiPoint3 course = (aim - object.GetWorldLocation()).Unitized();
    object.TurnTowardOrientation(course, uprightFor(course));
}
