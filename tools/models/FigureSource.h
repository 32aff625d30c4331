#pragma once

#include "tools/models/Atlas.h"
#include "tools/models/ModelSource.h"

#include <string>

// A bone turns round its joint and carries what lies along the way to its tip. At rest no bone is turned.
struct BoneSource {
    const char* name;
    int parent; // its number in the list; -1 for the first
    NiPoint3 joint, tip;
};

// A texture for a character.
struct FigurePaint {
    std::string file;
    std::function<Paint(const Surface&)> paint;
};

// A character, 72 units high, a unit being 2.5 cm. It stands on the origin and looks along +Y.
struct FigureSource {
    HullSource skin;                 // its first level; painted as below
    std::vector<FigurePaint> paints; // the model wears the first; the program puts on the others
    // How well a point of the skin suits a bone, 0 for not at all. Weights come from this and from the bone's distance.
    std::function<float(int part, const NiPoint3& place, int bone)> hold;
    Favoured face = {}; // gets more texels
};

extern const std::vector<BoneSource> skeleton;
extern const FigureSource austerby, desmayne, kessimar, pellanwise, quorlen, thurlwick, tolliveck, varrowby; // heads
extern const FigureSource austerbyBody, desmayneBody, kessimarBody, pellanwiseBody, quorlenBody, thurlwickBody,
    tolliveckBody, varrowbyBody;
