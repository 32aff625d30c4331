#pragma once

class NiAVObject;

// The highlights of directional lights on the meshes that have a gloss map. The shader computes them for each vertex,
// from the NiHighlightProperty that the meshes inherit.
namespace SpecularPass {

void Attach(NiAVObject& source, float ks);
void SetKsInTree(NiAVObject& tree, float ks); // the strength of the highlights

} // namespace SpecularPass
