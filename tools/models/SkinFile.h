#pragma once

#include "tools/models/Canvas.h"

#include <string>

enum class Channels {
    COLOR,
    COLOR_AND_GLOW, // glow as alpha
    GLOSS,          // grey
    LIGHTS          // glow alone, in the colour of lamps on black
};

// Writes a texture as run-length Targa at full, half and quarter size: "a/b.tga" becomes "a/High/b.tga",
// "a/Medium/b.tga" and "a/Low/b.tga". The program takes the one that the player's texture detail asks for.
bool SaveSkin(const Canvas& canvas, Channels channels, const std::string& file);

// One run-length Targa, whatever the texture detail.
bool SaveTarga(const Canvas& canvas, Channels channels, const std::string& file);
