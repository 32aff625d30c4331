#pragma once

// The GPU resources (texture, buffers) that a renderer keeps for an image or for geometry data, which owns them.
class NiRendererData {
public:
    virtual ~NiRendererData() = default;
};
