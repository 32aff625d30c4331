#pragma once

#include "engine/NiAccumulator.h"

// The usual accumulator: keeps the shapes that blend and draws them when the camera's draw ends, far to near, those of
// equal depth in graph order, each with its own properties and lights. Shapes that want no sorting are drawn at once.
class NiAlphaAccumulator : public NiAccumulator {
    NI_CLASS(NiAlphaAccumulator, NiAccumulator)

    void FinishAccumulating() override;
    bool RegisterObject(NiGeometry& shape, float depth) override;

private:
    struct Entry {
        NiPointer<NiGeometry> shape;
        float depth;
    };
    std::vector<Entry> entries; // empty between draws, but keeps its memory
};
