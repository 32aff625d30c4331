#pragma once

#include "engine/scene/NiNode.h"

// Flattens a model before it gets its collision trees: a new node "Scene Root" with one shape for each texture image
// (or several, where one would have too many vertices), all with the same plain material and none with a transform of
// its own. Shapes without a texture are left out. The node that is given keeps its place; whoever calls puts the result
// there.
NiPointer<NiNode> MergeModelShapes(NiAVObject& model);
