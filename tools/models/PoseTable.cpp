/*
 * Reads keyed channels from a text file and samples them at a given time. ReadLine fills the
 * tracks, the step times and the links to other tables, which are read recursively. GetPose then
 * adds the interpolated tracks to the pose of the base, and Step replaces the foot channels with
 * feet that stay planted on the ground. A reversed table hands the whole question to the other
 * table.
 */
#include "tools/models/PoseTable.h"

#include "game/source/models/Joints.h"
#include "platform/files/File.h"
#include "tools/models/Shape.h"

#include <iterator>
#include <numbers>
#include <sstream>
#include <stdexcept>

namespace pose_table {

using Values = PoseTable::Values;
constexpr float PI = std::numbers::pi_v<float>;
// Places of the values in a "foot" channel. "move" and "turn" channels use the same slots
// differently: the root's way to the right is at 0, its way forward at 1, its yaw at 2.
enum FootValue { FORWARD, UP, PITCH, RIGHT, YAW };

static void Add(Values& sum, const Values& values, float weight)
{
    for (std::size_t i = 0; i < sum.size(); ++i)
        sum[i] += weight * values[i];
}

static bool IsPairedBone(const std::string& bone)
{
    return bone == "Clavicle" || bone == "UpperArm" || bone == "Forearm" || bone == "Hand";
}

} // namespace pose_table

// -- Reading ----------------------------------------------------------------------------------------------------------

PoseTable::PoseTable(const std::string& file, int depth)
{
    // Each nested table is read one level deeper, so files that name each other in a circle end in
    // this exception instead of endless recursion.
    constexpr int deepest = 8;
    const std::optional<std::string> text = ReadTextFile(file);
    if (!text || depth > deepest)
        throw std::runtime_error(file + " cannot be read, or is its own base.");
    std::istringstream lines(*text);
    for (std::string line; std::getline(lines, line);)
        if (!ReadLine(line.substr(0, line.find('#')), file.substr(0, file.rfind('/') + 1), depth))
            throw std::runtime_error(file + ": \"" + line + "\" is no pose in the order of time.");
    // A heading without keys leaves an empty track, which Interpolate cannot take because it reads
    // the first key at once.
    std::erase_if(tracks, [](const auto& track) { return track.second.empty(); });
    // Written this way round, the test also refuses NaN. GetBasePose divides by the length.
    if (!(length > 0))
        throw std::runtime_error(file + ": the length is missing.");
}

// A heading selects the track that the following lines of numbers add to. False means that the
// line is malformed or out of order.
bool PoseTable::ReadLine(const std::string& line, const std::string& folder, int depth)
{
    std::istringstream words(line);
    std::string first, name;
    if (!(words >> first))
        return true;
    const auto readTable = [&] {
        words >> name;
        return std::make_unique<PoseTable>(folder + name + ".txt", depth + 1);
    };
    if (first == "length") {
        words >> length;
    } else if (first == "over") {
        base = readTable();
    } else if (first == "into") {
        nextBase = readTable();
        return words >> fadeStart >> fadeEnd && fadeStart < fadeEnd;
    } else if (first == "reverse") {
        reversed = readTable();
        length = reversed->length;
    } else if (first == "steps") {
        // The feet take turns: "steps L 0 0.5 1" swings the left foot from 0 to 0.5 and the right
        // from 0.5 to 1. Three times are the least that give each foot a step, and they must rise
        // strictly because Step divides by their differences.
        words >> firstFoot;
        stepTimes.assign(std::istream_iterator<float>(words), {});
        return stepTimes.size() > 2 && std::ranges::adjacent_find(stepTimes, std::greater_equal()) == stepTimes.end();
    } else if (first == "turn" || first == "move" || first == "foot" || first == "hand") {
        while (words >> name)
            first += " " + name;
        // A heading that comes again starts its channel afresh.
        current = &(tracks[first] = {});
    } else {
        std::istringstream numbers(line);
        Key key;
        // Numbers need a heading before them, and times must rise strictly because Interpolate
        // divides by their differences.
        if (!current || !(numbers >> key.time) || (!current->empty() && key.time <= current->back().time))
            return false;
        for (float& value : key.values)
            numbers >> value;
        current->push_back(key);
        // A line may hold fewer values than a key has, but a surplus number makes it fail.
        return numbers.eof() || (numbers >> std::ws).eof();
    }
    return true;
}

// -- Sampling ---------------------------------------------------------------------------------------------------------

// Monotone cubic interpolation, which never overshoots a key.
PoseTable::Values PoseTable::Interpolate(const Track& track, float time)
{
    // These two cases also answer for a track with a single key, and they guarantee that the
    // search below finds a later key.
    if (time <= track.front().time)
        return track.front().values;
    if (time >= track.back().time)
        return track.back().values;
    std::size_t i = 0;
    while (time > track[i + 1].time)
        ++i;
    const float width = track[i + 1].time - track[i].time, t = (time - track[i].time) / width, t2 = t * t, t3 = t2 * t;
    Values values;
    for (std::size_t v = 0; v < values.size(); ++v) {
        const auto slope = [&](std::size_t k) {
            return (track[k + 1].values[v] - track[k].values[v]) / (track[k + 1].time - track[k].time);
        };
        const auto tangent = [&](std::size_t k) {
            if (k == 0 || k + 1 == track.size())
                return 0.0f;
            // The harmonic mean leans towards the gentler slope: 1 and 3 give 1.5. Where the
            // slopes differ in sign or one is 0, the curve runs level, which also avoids a
            // division by zero.
            const float a = slope(k - 1), b = slope(k);
            return a * b <= 0 ? 0.0f : 2 * a * b / (a + b);
        };
        // Tangents are per unit of time while t runs from 0 to 1, hence the factor `width`.
        values[v] = (2 * t3 - 3 * t2 + 1) * track[i].values[v] + (t3 - 2 * t2 + t) * width * tangent(i) +
                    (3 * t2 - 2 * t3) * track[i + 1].values[v] + (t3 - t2) * width * tangent(i + 1);
    }
    return values;
}

// A base begins and ends with this animation, so the two join without a jump. One that is much longer holds its first
// pose.
PoseTable::Pose PoseTable::GetBasePose(const PoseTable& table, float time) const
{
    // The base is stretched to a whole number of rounds. With lengths 2.9 and 1 there are 3; at
    // time 1.45 that makes 1.5 rounds, so the base is asked for 0.5. A ratio below 0.5 rounds to 0
    // and holds time 0.
    const float rounds = std::round(length / table.length) * time / length;
    return table.GetPose((rounds - std::floor(rounds)) * table.length);
}

PoseTable::Pose PoseTable::GetKeyedPose(float time) const
{
    using namespace pose_table;
    Pose pose;
    // The two weights add up to 1; without a second base, the first has full weight.
    const float fade = nextBase ? shape::Step(fadeStart, fadeEnd, time) : 0;
    for (const auto& [table, weight] : {std::pair(base.get(), 1 - fade), std::pair(nextBase.get(), fade)})
        if (table)
            for (const auto& [channel, values] : GetBasePose(*table, time))
                Add(pose[channel], values, weight);

    for (const auto& [channel, track] : tracks) {
        const Values values = Interpolate(track, time);
        // The kind of channel and its space take five characters, so "turn UpperArm" gives
        // "UpperArm". A paired bone is keyed once for both sides: {30, 10, 5} goes to the right as
        // it is and to the left as {30, -10, -5}.
        if (const std::string bone = channel.substr(5); IsPairedBone(bone)) {
            Add(pose["turn R " + bone], values, 1);
            Add(pose["turn L " + bone], {values[0], -values[1], -values[2]}, 1);
        } else {
            Add(pose[channel], values, 1);
        }
    }
    return pose;
}

PoseTable::Pose PoseTable::GetPose(float time) const
{
    if (reversed)
        return reversed->GetPose(length - time);
    Pose pose = GetKeyedPose(time);
    if (!stepTimes.empty())
        for (const char side : {'L', 'R'})
            Step(pose, side, time);
    return pose;
}

// -- Steps ------------------------------------------------------------------------------------------------------------

// Where the foot would stand if the root carried it along.
PoseTable::Values PoseTable::GetFootprint(char side, float time) const
{
    using namespace pose_table;
    // Takes the keyed pose and not GetPose, which would come back here through Step.
    Pose pose = GetKeyedPose(time);
    Values foot = pose[std::string("foot ") + side];
    const Values root = pose["move Bip01"];
    const float yaw = pose["turn Bip01"][2], restX = side == 'L' ? -joints::ANKLE.x : joints::ANKLE.x;
    const NiPoint2 turned = shape::Turn(restX + foot[RIGHT], foot[FORWARD], yaw * PI / 180);
    // Taking restX off again gives an offset from the foot's place at rest, as in the channel
    // itself. An unturned root 10 ahead adds 10 to FORWARD and nothing to RIGHT.
    foot[RIGHT] = root[0] + turned.x - restX;
    foot[FORWARD] = root[1] + turned.y;
    foot[YAW] += yaw;
    return foot;
}

// A foot lands where the root will be while it bears the weight, and its last step ends under the root's final
// position.
void PoseTable::Step(Pose& pose, char side, float time) const
{
    using namespace pose_table;
    // Starts from the stand at time 0 and adds every step begun so far, so the result depends on
    // the time alone and not on earlier calls.
    Values foot = GetFootprint(side, 0);
    for (std::size_t i = side == firstFoot ? 0 : 1; i + 1 < stepTimes.size() && stepTimes[i] < time; i += 2) {
        const bool isLast = i + 3 >= stepTimes.size();
        // Between landing and lifting again the foot stands still, so it aims for its footprint
        // halfway through. With times 0, 0.5, 1 and 1.5, a foot that lands at 0.5 and lifts at 1
        // aims for 0.75. The last step has no next lift to read.
        Values stride = GetFootprint(side, isLast ? length : (stepTimes[i + 1] + stepTimes[i + 2]) / 2);
        Add(stride, foot, -1);
        // A finished step stays at 1: its whole stride counts, and the sines for lift and pitch
        // come to practically 0.
        const float swing = std::min((time - stepTimes[i]) / (stepTimes[i + 1] - stepTimes[i]), 1.0f);
        const float distance = shape::Length(stride[FORWARD], stride[RIGHT]);
        Add(foot, stride, shape::Step(0.08f, 0.92f, swing));
        // Long strides lift higher: one of 30 rises by 1.2 + 1.2 = 2.4 at mid-swing.
        foot[UP] += (1.2f + 0.04f * distance) * std::sin(PI * swing);
        // Heel off first, heel down first.
        foot[PITCH] -= 0.4f * distance * std::sin(2 * PI * swing) * (1 - 0.6f * swing);
    }
    // Replaces the keyed channel instead of adding to it, since GetFootprint has already taken it
    // in.
    pose[std::string("foot ") + side] = foot;

    // An arm swings against the leg on its side.
    const Values under = GetFootprint(side, time);
    const float yaw = pose["turn Bip01"][2] * PI / 180;
    // How far the foot is ahead of where the root would carry it, turned back by the yaw so that
    // it is measured along the root's own direction.
    const float ahead = shape::Turn(foot[RIGHT] - under[RIGHT], foot[FORWARD] - under[FORWARD], -yaw).y;
    // Looks the channel up with find, so that a pose without a hand channel does not gain one.
    if (const auto hand = pose.find(std::string("hand ") + side); hand != pose.end())
        hand->second[1] -= 0.45f * ahead;
}
