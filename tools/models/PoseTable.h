#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

// The source of an animation: a text file of channels, each a list of key poses that are interpolated smoothly.
//
//     length 3                  seconds
//     turn Spine1               degrees about the axes right, forward and up; the bone is "Bip01 Spine1"
//         0     0 0 0           the time, then the values; those that are left out are 0
//         1.4  -1.8
//     turn Forearm              without a side: the right one, and the left one mirrored
//     move Pelvis               units right, forward and up from the position at rest
//     foot L                    on the ground, from its position at rest: forward, up, pitch, right, yaw
//     hand R                    the wrist's position in the figure: outward, forward, up; then in degrees the twist of
//                               the palm from inward to down, the lift of the fingers, the lift of the elbow
//
// Legs and arms follow their feet and hands by inverse kinematics. Rotations are right-handed: about the right axis
// they swing limbs forward and lean the trunk back, about the up axis they turn to the left.
//
//     over Guns                 the channels are added to those of Guns.txt, which repeats a whole number of times
//     into Attend 0.1 0.9       between these times Attend.txt takes the place of that base
//     steps L 0.1 0.5 0.9       the feet follow "Bip01" by themselves, one step from each time to the next
//     reverse GunsTurn          that animation, backwards
class PoseTable {
public:
    using Values = std::array<float, 6>;
    using Pose = std::map<std::string, Values>; // by channel: "turn L Clavicle", "hand R"

    // Throws std::runtime_error with a sentence that names the file.
    explicit PoseTable(const std::string& file, int depth = 0);

    float GetLength() const { return length; }
    Pose GetPose(float time) const;

private:
    struct Key {
        float time = 0;
        Values values{};
    };
    using Track = std::vector<Key>;

    bool ReadLine(const std::string& line, const std::string& folder, int depth);
    static Values Interpolate(const Track& track, float time);
    Pose GetBasePose(const PoseTable& table, float time) const;
    Pose GetKeyedPose(float time) const;
    Values GetFootprint(char side, float time) const;
    void Step(Pose& pose, char side, float time) const;

    float length = 0;
    std::map<std::string, Track> tracks;
    Track* current = nullptr; // while reading

    std::unique_ptr<PoseTable> base, nextBase, reversed;
    float fadeStart = 0, fadeEnd = 0;
    char firstFoot = 'L';
    std::vector<float> stepTimes;
};
