#pragma once

#include <string>

// Makes an animation file from a table of poses:
//
//     length 3                  seconds
//     turn Spine1               degrees about the axes right, forward and up, each at its time; the bone is "Bip01 Spine1"
//         0     0 0 0
//         1.4  -1.8 0 0
//     turn Forearm              the same for the right one and mirrored for the left
//     move Pelvis               units right, forward and up from the place at rest
//     foot L                    forward, height and pitch in degrees of a foot on the ground: the leg follows
//
// Rotations are right-handed: about the right axis they swing limbs forward and lean the trunk back. The motion is
// interpolated smoothly. Prints an error and returns false if a line cannot be parsed or the file cannot be written.
bool BuildAnimation(const std::string& table, const std::string& file);
