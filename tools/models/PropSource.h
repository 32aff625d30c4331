#pragma once

#include "engine/math/NiColor.h"
#include "engine/math/NiPoint3.h"

#include <string>
#include <vector>

// A flat rectangle that shows whatever texture the program gives it.
struct ScreenSource {
    NiPoint3 lowerLeft, right, up; // seen from before it
};

// Lights that go with something: from one direction, or from everywhere when it has none.
struct LightSource {
    NiPoint3 from;
    NiColor color;
};
using LightsSource = std::vector<LightSource>;

extern const ScreenSource viewscreen;
extern const LightsSource characterLighting;

// Prints an error and returns false if the file cannot be written.
bool BuildScreen(const ScreenSource& source, const std::string& file);
bool BuildLights(const LightsSource& source, const std::string& file);
