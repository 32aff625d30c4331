#pragma once

#include <string_view>

class NiAVObject;
class NiImage;
class NiNode;

// Gives what is below the model's first child its highlights and its motion blur.
void AttachPassNodes(NiNode& model);

// The meshes whose texture's file name contains the text get a halo from this image.
void MarkGlowingShapes(NiNode& model, std::string_view text, NiImage& glowImage);

// Takes those halos away again. The meshes still hide the glow behind them.
void UnmarkGlowingShapes(NiAVObject* model);
