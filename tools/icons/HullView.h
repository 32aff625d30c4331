#pragma once

#include "engine/math/NiPoint2.h"

#include <string>
#include <vector>

class NiAVObject;
struct NiPoint3;

// A model as a shaded orthographic drawing, for silhouettes. It is rasterised in software, so the result is the same on
// every machine.
class HullView {
public:
    enum Direction { FROM_ABOVE, FROM_ASTERN }; // bow up, or top up

    // A square of `span` model units around the model's origin. Throws if the file holds no model.
    HullView(const std::string& file, float span, Direction direction);

    // Points are fractions of the square, y downward.
    bool Covers(NiPoint2 point) const { return At(point).depth != NOTHING; }
    float GetLight(NiPoint2 point) const { return At(point).light; } // 0 to 1; 0 beside the model

private:
    static constexpr int SIZE = 1024;
    static constexpr float NOTHING = 1e30f;
    struct Sample {
        float depth = NOTHING, light = 0;
    };

    Sample At(NiPoint2 point) const;
    NiPoint3 ToView(const NiPoint3& point) const;
    void DrawTree(const NiAVObject& object);
    void DrawTriangle(const NiPoint3& a, const NiPoint3& b, const NiPoint3& c);

    float span;
    Direction direction;
    std::vector<Sample> samples{SIZE * SIZE};
};
