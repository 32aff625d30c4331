#pragma once

#include "tools/models/ModelSource.h"

// A bone turns round its joint and carries what lies along the way to its tip. At rest no bone is turned.
struct BoneSource {
    const char* name;
    int parent; // its number in the list; -1 for the first
    NiPoint3 joint, tip;
};

// A figure, 72 high, a unit being 2.5 cm. It stands on the origin and looks along +Y.
struct FigureSource {
    HullSource skin; // its first level
    const char* texture;
    // How well a place on the skin goes with a bone: 0 not at all. Bones take a place by this and by their nearness.
    float (*hold)(int part, const NiPoint3& place, int bone);
    float frontScale = 1; // how much larger the texture shows what looks forward
};

extern const std::vector<BoneSource> skeleton;
extern const FigureSource crewman, pellanwise, tolliveck;
