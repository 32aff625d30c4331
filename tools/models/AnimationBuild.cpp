#include "tools/models/AnimationBuild.h"

#include "engine/animation/NiKeyframeController.h"
#include "engine/objects/NiStream.h"
#include "platform/files/File.h"
#include "tools/models/FigureSource.h"
#include "tools/models/Shape.h"
#include "tools/models/Skeleton.h"

#include <cstdio>
#include <map>
#include <sstream>

namespace animation_build {

using std::size_t;

constexpr float KEYS_A_SECOND = 15, DEGREE = 0.01745329252f;

struct Pose {
    float time;
    NiPoint3 value;
};
using Track = std::vector<Pose>;

// Monotone cubic interpolation through the poses, without overshoot.
NiPoint3 ValueAt(const Track& track, float time)
{
    if (time <= track.front().time)
        return track.front().value;
    if (time >= track.back().time)
        return track.back().value;
    size_t i = 0;
    while (time > track[i + 1].time)
        ++i;
    const float width = track[i + 1].time - track[i].time, t = (time - track[i].time) / width, t2 = t * t, t3 = t2 * t;
    NiPoint3 value;
    for (int axis = 0; axis < 3; ++axis) {
        const auto slope = [&](size_t k) {
            return (track[k + 1].value[axis] - track[k].value[axis]) / (track[k + 1].time - track[k].time);
        };
        const auto tangent = [&](size_t k) {
            if (k == 0 || k + 1 == track.size())
                return 0.0f;
            const float a = slope(k - 1), b = slope(k);
            return a * b <= 0 ? 0.0f : 2 * a * b / (a + b);
        };
        value[axis] = (2 * t3 - 3 * t2 + 1) * track[i].value[axis] + (t3 - 2 * t2 + t) * width * tangent(i) +
                      (3 * t2 - 2 * t3) * track[i + 1].value[axis] + (t3 - t2) * width * tangent(i + 1);
    }
    return value;
}

NiQuaternion Turn(const NiPoint3& degrees)
{
    return NiQuaternion::FromAngleAxis(degrees.z * DEGREE, NiPoint3::UNIT_Z) *
           NiQuaternion::FromAngleAxis(degrees.y * DEGREE, NiPoint3::UNIT_Y) *
           NiQuaternion::FromAngleAxis(degrees.x * DEGREE, NiPoint3::UNIT_X);
}

struct Leg {
    float thigh, calf; // turns about the right axis, in degrees
};
// Two-bone inverse kinematics: bends hip and knee so that the ankle reaches a position relative to the hip, forward and
// up.
Leg Bend(const NiPoint3& hip, const NiPoint3& knee, const NiPoint3& ankle, float forward, float up)
{
    const NiPoint2 upper{knee.y - hip.y, knee.z - hip.z}, lower{ankle.y - knee.y, ankle.z - knee.z};
    const float a = shape::Length(upper.x, upper.y), b = shape::Length(lower.x, lower.y);
    const float far = std::clamp(shape::Length(forward, up), std::abs(a - b) + 0.1f, (a + b) * 0.9998f);
    const auto angle = [](NiPoint2 v) { return std::atan2(v.y, v.x); };
    const float bend = std::acos(std::clamp((far * far - a * a - b * b) / (2 * a * b), -1.0f, 1.0f));
    const float calf = -bend - (angle(lower) - angle(upper));
    const NiPoint2 turned = shape::Turn(lower.x, lower.y, calf);
    const float thigh = angle({forward, up}) - angle(upper + turned);
    return {thigh / DEGREE, calf / DEGREE};
}

class Table {
public:
    bool Read(const std::string& text, std::string& fault)
    {
        std::istringstream lines(text);
        for (std::string line; std::getline(lines, line);) {
            line.resize(std::min(line.find('#'), line.size()));
            std::istringstream words(line);
            std::string first;
            if (!(words >> first))
                continue;
            if (first == "length" && words >> length)
                continue;
            if (first == "turn" || first == "move" || first == "foot") {
                std::string bone, more;
                words >> bone;
                if (words >> more)
                    bone += " " + more;
                current = &(first == "turn" ? turns : first == "move" ? moves : feet)[bone];
                current->clear();
                continue;
            }
            std::istringstream pose(line);
            Pose made{};
            if (!current || !(pose >> made.time >> made.value.x >> made.value.y >> made.value.z) ||
                (!current->empty() && made.time <= current->back().time)) {
                fault = line;
                return false;
            }
            current->push_back(made);
        }
        return length > 0;
    }

    // What the table says of a bone at a time; a name without its side goes for both.
    const Track* FindTurn(const std::string& bone, bool& mirrored) const
    {
        mirrored = false;
        if (const auto it = turns.find(bone); it != turns.end())
            return &it->second;
        const auto it = bone.size() > 2 && bone[1] == ' ' ? turns.find(bone.substr(2)) : turns.end();
        mirrored = it != turns.end() && bone[0] == 'L';
        return it == turns.end() ? nullptr : &it->second;
    }
    const Track* FindMove(const std::string& bone) const
    {
        const auto it = moves.find(bone);
        return it == moves.end() ? nullptr : &it->second;
    }

    float length = 0;
    std::map<std::string, Track> turns, moves, feet;

private:
    Track* current = nullptr;
};

NiPoint3 MovedBy(const Table& table, const char* bone, float time)
{
    const Track* const track = table.FindMove(bone);
    return track ? ValueAt(*track, time) : NiPoint3();
}

// The turns of thigh, calf and foot that keep a foot where the table has it.
void AddLeg(const Table& table, const std::string& side, const Track& foot,
            std::map<std::string, std::vector<NiRotKey>>& rotations, float time)
{
    const auto joint = [&](const char* name) {
        for (const BoneSource& bone : skeleton)
            if (bone.name == "Bip01 " + side + " " + name)
                return bone.joint;
        return NiPoint3();
    };
    const NiPoint3 hip = joint("Thigh"), knee = joint("Calf"), ankle = joint("Foot");
    const NiPoint3 wanted = ValueAt(foot, time), moved = MovedBy(table, "Bip01", time) + MovedBy(table, "Pelvis", time);
    // The foot rolls over its ball, or over its heel when the toes are up.
    const float pitch = wanted.z * DEGREE, pivot = pitch < 0 ? 4.5f : -3.0f;
    const NiPoint2 above = shape::Turn(ankle.y - pivot, ankle.z, pitch);
    const Leg leg =
        Bend(hip, knee, ankle, wanted.x + pivot + above.x - moved.y - hip.y, wanted.y + above.y - moved.z - hip.z);
    rotations["Bip01 " + side + " Thigh"].push_back({time, Turn({leg.thigh, 0, 0})});
    rotations["Bip01 " + side + " Calf"].push_back({time, Turn({leg.calf, 0, 0})});
    rotations["Bip01 " + side + " Foot"].push_back({time, Turn({wanted.z - leg.thigh - leg.calf, 0, 0})});
}

} // namespace animation_build

bool BuildAnimation(const std::string& source, const std::string& file)
{
    using namespace animation_build;
    Table table;
    std::string fault;
    if (!table.Read(ReadTextFile(source).value_or(""), fault)) {
        std::fprintf(stderr, "%s: \"%s\" is no pose in the order of time, or the length is missing.\n", source.c_str(),
                     fault.c_str());
        return false;
    }
    const std::vector<NiPointer<NiBone>> bones = MakeSkeleton();
    std::map<std::string, std::vector<NiRotKey>> rotations;
    std::map<std::string, std::vector<NiPosKey>> positions;
    const int keys = static_cast<int>(std::ceil(table.length * KEYS_A_SECOND));
    for (int i = 0; i <= keys; ++i) {
        const float time = table.length * static_cast<float>(i) / static_cast<float>(keys);
        for (size_t b = 0; b < skeleton.size(); ++b) {
            const std::string name = skeleton[b].name, part = name == "Bip01" ? name : name.substr(6);
            bool mirrored = false;
            if (const Track* const track = table.FindTurn(part, mirrored)) {
                const NiPoint3 turn = ValueAt(*track, time);
                rotations[name].push_back({time, Turn(mirrored ? NiPoint3(turn.x, -turn.y, -turn.z) : turn)});
            }
            if (const Track* const track = table.FindMove(part))
                positions[name].push_back({time, bones[b]->GetTranslation() + ValueAt(*track, time)});
        }
        for (const auto& [side, foot] : table.feet)
            AddLeg(table, side, foot, rotations, time);
    }
    for (const NiPointer<NiBone>& bone : bones) {
        const NiPointer<NiKeyframeData> data(new NiKeyframeData);
        data->rotations = rotations[bone->GetName()];
        data->positions = positions[bone->GetName()];
        auto* const controller = bone->FindController<NiKeyframeController>();
        if (data->rotations.empty() && data->positions.empty())
            controller->SetTarget(nullptr);
        else
            controller->SetData(data);
    }
    NiStream stream;
    stream.AddObject(bones[0]);
    if (stream.Save(file))
        return true;
    std::fprintf(stderr, "%s\n", stream.GetError().c_str());
    return false;
}
