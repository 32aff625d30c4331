#pragma once

// What a renderer keeps for an image or for geometry data (its texture, its buffers). It hangs on the thing itself and
// goes with it.
class NiRendererData {
public:
    virtual ~NiRendererData() = default;
};
