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
// A turn follows the right hand: about the right axis it swings limbs forward and leans the trunk back. Between the
// times the movement runs smoothly. False, after a sentence, when a line cannot be understood or the file not be
// written.
bool BuildAnimation(const std::string& table, const std::string& file);
