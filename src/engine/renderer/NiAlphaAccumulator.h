#pragma once

#include "engine/renderer/NiAccumulator.h"

#include <vector>

// The usual accumulator, which sorts transparent shapes. It draws them back to front when the camera's draw ends, those
// of equal depth in graph order, each with its own properties and lights. Shapes that opt out of sorting are drawn at
// once.
class NiAlphaAccumulator : public NiAccumulator {
    NI_CLASS(NiAlphaAccumulator, NiAccumulator)

    void FinishAccumulating() override;
    bool RegisterObject(NiGeometry& shape, float depth) override;

private:
    struct Place {
        float depth;
        std::uint32_t index; // in `shapes`
    };
    std::vector<NiPointer<NiGeometry>> shapes; // in graph order; empty between draws, but keeps its memory
    std::vector<Place> places;
};
