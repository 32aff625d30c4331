/*
 * Decides when a player is due an update about an object and which motion sections go into it, and
 * on the receiving machine puts the motion together again. The sender compares packed values with
 * the last ones sent, so a change too small to alter the packed form costs nothing. Positions
 * travel as an absolute base and then as deltas from it. The receiver keeps a separate time for
 * each kind of section, so one that comes late cannot overwrite newer data.
 */
#include "world/objects/PeerNetState.h"

#include "world/objects/PhysicsObjectClass.h"

#include <cmath>

constexpr float REFRESH_TIME = 1;    // seconds between full updates, and between absolute positions
constexpr float LONGEST_SILENCE = 5; // seconds without an absolute position, if some of them are lost
constexpr float RECENT = 5;          // seconds

template <class T> static bool Remember(T& last, const T& value) { return std::exchange(last, value) != value; }

static bool AdvanceTime(float& last, float time)
{
    if (time <= last)
        return false;
    last = time;
    return true;
}

bool PeerNetState::TakeTurn(float now, float gap, const UpdateRate& rate)
{
    // The interval must be above zero, as it is a divisor below. With an interval and gap of 0.25,
    // a turn taken at 1.30 is stored as 1.25, so the next is due at 1.50 and not at 1.55.
    if (now - lastDueTime < std::max(gap, rate.interval))
        return false;
    lastDueTime = std::trunc(now / rate.interval) * rate.interval;
    return true;
}

bool PeerNetState::Begin(float now) { return now - lastFullTime > REFRESH_TIME && AdvanceTime(lastFullTime, now); }

void PeerNetState::AddMotion(StateUpdate& update, const NetMotion& motion, bool isFull)
{
    if (update.time - lastPositionTime > REFRESH_TIME) {
        lastPositionTime = update.time;
        update.position = sent.position = motion.position;
        update.Add(StateUpdate::POSITION);
        // The new base stands for a delta of zero, so an object that stays there has no change to
        // send.
        sent.deltaDirection = {};
        sent.deltaLength = 0;
    } else {
        // Counted from the last absolute position and not from the last delta, so a lost delta is
        // made good by the next one.
        update.deltaDirection = PackVector(motion.position - sent.position, update.deltaLength);
        // Kept in a variable because `||` would skip the second Remember and leave an old value in
        // `sent`. For the same reason `isFull` comes last in these conditions.
        const bool hasTurned = Remember(sent.deltaDirection, update.deltaDirection);
        if (Remember(sent.deltaLength, update.deltaLength) || hasTurned || isFull)
            update.Add(StateUpdate::DELTA);
    }

    update.forward = PackDirection(motion.forward);
    update.up = PackDirection(motion.up);
    update.speed = motion.speed;
    if (Remember(sent.forward, update.forward) || isFull)
        update.Add(StateUpdate::FORWARD);
    if (Remember(sent.up, update.up) || isFull)
        update.Add(StateUpdate::UP);
    if (Remember(sent.speed, update.speed) || isFull)
        update.Add(StateUpdate::SPEED);
}

void ReceivedMotion::Apply(const StateUpdate& update, const NiPoint3& velocity, const NiPoint3& acceleration)
{
    const float time = update.time, silence = time - baseTime;
    if (update.Has(StateUpdate::POSITION) && AdvanceTime(baseTime, time)) {
        // Stays set until TakeResumption. The base time starts at 0, so a first position later
        // than 5 seconds sets it too.
        hasResumed |= silence > LONGEST_SILENCE;
        reckoned.position = base = estimate = update.position;
        // Deltas from before this moment count from the old base, and this time makes the check
        // below refuse them.
        estimateTime = time;
        predictionTime = 0;
    }
    // The sender has moved on to a position that was lost: guess where that was.
    if (estimateTime > 0 && time - baseTime > REFRESH_TIME && time - predictionTime > REFRESH_TIME) {
        // With a base from 10.0, an update at 11.2 without a position leads to a guess for 11.2,
        // and the next guess waits until after 12.2.
        base = estimate = PhysicsObjectClass::PredictPosition(estimate, velocity, acceleration, time - estimateTime);
        predictionTime = time;
    }
    if (update.Has(StateUpdate::DELTA) && AdvanceTime(estimateTime, time))
        reckoned.position = estimate = base + UnpackVector(update.deltaDirection, update.deltaLength);

    if (update.Has(StateUpdate::FORWARD) && AdvanceTime(forwardTime, time))
        reckoned.forward = UnpackDirection(update.forward);
    if (update.Has(StateUpdate::UP) && AdvanceTime(upTime, time))
        reckoned.up = UnpackDirection(update.up);
    if (update.Has(StateUpdate::SPEED) && AdvanceTime(speedTime, time)) {
        reckoned.speed = update.speed;
        // Holds a peak: after 40 at time 10, a speed of 15 at time 12 changes nothing, but at 15.5
        // it replaces the 40.
        if (std::abs(update.speed) >= recentSpeed || time - recentSpeedTime > RECENT) {
            recentSpeed = std::abs(update.speed);
            recentSpeedTime = time;
        }
    }
}
