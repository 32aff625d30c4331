#pragma once

#include "tools/models/Dress.h"

// Stand-in pictures until the renderer draws them.
struct SketchView {
    NiPoint3 eye, target;
    float slope = 0.4f; // half height at distance 1
    NiPoint3 sun{-0.5f, 0.55f, 0.7f};
    float sunlight = 1, ambient = 0.16f;
    bool glow = true;
    NiPoint3 up{0, 0, 1};
};
struct SketchThing {
    const DressedMesh* mesh;
    const Canvas* skin;  // may be null
    NiPoint3 offset;
};
struct SketchPicture {
    int width, height;
    std::vector<float> pixels; // rgb
    SketchPicture(int w, int h) : width(w), height(h), pixels(static_cast<std::size_t>(w * h * 3)) {}
    void Paste(const SketchPicture& from, int x, int y);
    void Save(const char* file) const;
};
SketchPicture Sketch(const std::vector<SketchThing>& things, const SketchView& view, int width, int height);
