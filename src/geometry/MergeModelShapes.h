#pragma once

#include "engine/scene/NiNode.h"

// Flattens a model before its collision trees are built. Returns a new node "Scene Root" with one shape per texture (or
// several, where one would have too many vertices), all with the same plain material and an identity transform.
// Untextured shapes are left out. The given node stays where it is; the caller replaces it with the result.
NiPointer<NiNode> MergeModelShapes(NiAVObject& model);
