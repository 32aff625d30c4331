/*
 * Records timed positions and rotations and answers what they were at a given moment. Samples
 * enter at the back in rising time, while an index at the front marks those that have aged out,
 * and lookups see only the part after it. A lookup finds the neighbouring pair around the time and
 * blends the two.
 */
#include "world/cameras/MotionHistory.h"

#include "framework/objects/Record.h"

#include <algorithm>

void MotionHistory::AddSample(float time, const NiPoint3& position, const NiMatrix3& rotation)
{
    // Stopping at the expired count keeps that index within the buffer. With samples at 1.0, 1.1
    // and 1.2, a new one at 1.1 removes the last two.
    while (buffer.size() > expired && buffer.back().time >= time)
        buffer.pop_back();
    buffer.push_back({time, position, NiQuaternion::FromMatrix(rotation)});

    // The newest sample beyond the horizon stays, so that the whole span can be interpolated.
    while (expired + 1 < buffer.size() && buffer[expired + 1].time < time - horizon)
        ++expired;
    // Erasing only when more than half is expired moves fewer samples than it removes, such as 2
    // moved for 3 removed.
    if (expired > buffer.size() / 2)
        DropExpired();
}

void MotionHistory::DropExpired()
{
    buffer.erase(buffer.begin(), buffer.begin() + static_cast<std::ptrdiff_t>(expired));
    expired = 0;
}

const MotionHistory::Sample* MotionHistory::FindPair(float time) const
{
    const std::span<const Sample> samples = GetSamples();
    if (samples.size() < 2 || time < samples.front().time || time > samples.back().time)
        return nullptr;
    // The search skips the first sample, so stepping back by one always lands on a valid sample.
    // The range check above ensures that a match exists.
    return &*std::ranges::lower_bound(samples.subspan(1), time, {}, &Sample::time) - 1;
}

float MotionHistory::GetFraction(const Sample* pair, float time)
{
    return (time - pair[0].time) / (pair[1].time - pair[0].time);
}

NiPoint3 MotionHistory::GetPosition(float time) const
{
    const std::span<const Sample> samples = GetSamples();
    if (samples.size() < 2)
        return samples.empty() ? NiPoint3() : samples.front().position;
    const Sample* pair = FindPair(time);
    if (!pair)
        pair = samples.data();
    // The fraction may lie outside 0 to 1: from samples at 1.0 and 1.5, time 2.0 gives 2.
    return pair[0].position + (pair[1].position - pair[0].position) * GetFraction(pair, time);
}

NiMatrix3 MotionHistory::GetRotation(float time) const
{
    if (const Sample* pair = FindPair(time))
        return NiQuaternion::Slerp(GetFraction(pair, time), pair[0].rotation, pair[1].rotation).ToMatrix();
    return GetSamples().empty() ? NiMatrix3::Identity() : GetSamples().front().rotation.ToMatrix();
}

void MotionHistory::Fields(Record& record)
{
    // The index is not recorded, so it must be 0 before the buffer is written or replaced.
    DropExpired();
    record.Values(horizon);
    const auto sampleFields = [&record](Sample& sample) {
        NiQuaternion& q = sample.rotation;
        record.Values(sample.time, sample.position, q.w, q.x, q.y, q.z);
    };
    record.List(buffer, sampleFields, sizeof(Sample));
    // Equal times would make GetFraction divide by zero, and falling times would break the binary
    // search.
    if (std::ranges::adjacent_find(buffer, std::ranges::greater_equal(), &Sample::time) != buffer.end())
        record.Fail();
}
