#pragma once

#include "world/objects/NetPeer.h"
#include "world/objects/StateUpdate.h"

#include <array>
#include <limits>
#include <utility>
#include <vector>

// What one player was last sent about one object. It is reset when that player leaves.
class PeerNetState {
public:
    // True if `gap` seconds have passed since it last returned true. Times are rounded down to the rate's interval, so
    // that frames of any length give the same rate.
    bool TakeTurn(float now, float gap, const UpdateRate& rate);

    // Begins an update. Returns whether it has to be a full one, which repeats what a lost message may have carried.
    bool Begin(float now);
    // Adds the sections in which the motion differs from what the player has, and remembers them as sent.
    void AddMotion(StateUpdate& update, const NetMotion& motion, bool isFull);

    // For ships. The cursors are indexes of top-level subsystems: the next section begins there.
    static constexpr std::int16_t NOT_SENT = -1;
    bool wasCloakOn = false;
    std::size_t conditionCursor = 0, powerCursor = 0;
    std::vector<std::int16_t> powerBytes; // by the same index

private:
    static constexpr float NEVER = -std::numeric_limits<float>::infinity();

    float lastDueTime = 0, lastFullTime = NEVER, lastPositionTime = NEVER;
    StateUpdate sent; // the last value of each section
};

// The receiver's side: puts state updates together, which may come late or not at all.
class ReceivedMotion {
public:
    void Start(const NiPoint3& position) { base = estimate = position; }
    // Takes each section that is newer than the last of its kind. Velocity and acceleration are those of the local
    // copy.
    void Apply(const StateUpdate& update, const NiPoint3& velocity, const NiPoint3& acceleration);
    // True once when positions come again after a silence, as when the player was in another region. The copy has flown
    // on without guidance and must be placed anew.
    bool TakeResumption() { return std::exchange(hasResumed, false); }

    // The highest speed of the last seconds, for a collision that is reported late.
    float GetRecentSpeed() const { return recentSpeed; }

    NetMotion reckoned; // a NetworkAI advances it between the updates, and pulls the object toward it

private:
    NiPoint3 base;     // what deltas count from
    NiPoint3 estimate; // the last position known
    float baseTime = 0, predictionTime = 0, estimateTime = 0, forwardTime = 0, upTime = 0, speedTime = 0;
    float recentSpeed = 0, recentSpeedTime = 0;
    bool hasResumed = false;
};

// All that an object of a multiplayer game keeps about the other machines.
struct ObjectNetState {
    std::array<PeerNetState, NetPeer::MAX_COUNT> peers;
    ReceivedMotion received;
    std::optional<NetMotion> snapshot; // sent once in place of the present motion
};
