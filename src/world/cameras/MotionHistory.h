#pragma once

#include "engine/math/NiQuaternion.h"

#include <span>
#include <vector>

class Record;

// The positions and rotations that an object had during the last second, so that a camera can follow it with a lag.
// Times are seconds of game time. Once the buffer has grown, adding samples does not allocate.
class MotionHistory {
public:
    // Replaces any samples that are not older than this one.
    void AddSample(float time, const NiPoint3& position, const NiMatrix3& rotation);

    // Interpolated between two samples. Outside the recorded span, the motion of the two oldest samples is continued.
    NiPoint3 GetPosition(float time) const;
    // Interpolated between two samples. Outside the recorded span, it is the oldest rotation.
    NiMatrix3 GetRotation(float time) const;

    void Fields(Record& record);

private:
    struct Sample {
        float time = 0;
        NiPoint3 position;
        NiQuaternion rotation;
    };

    std::span<const Sample> GetSamples() const { return std::span(buffer).subspan(expired); }
    // The first of the two neighbouring samples between which the time lies, or null.
    const Sample* FindPair(float time) const;
    static float GetFraction(const Sample* pair, float time);
    void DropExpired();

    float horizon = 1;          // how far back samples are kept
    std::vector<Sample> buffer; // by rising time
    std::size_t expired = 0;    // samples at the front that are no longer used; they are erased in batches
};
