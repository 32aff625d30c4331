#pragma once

#include "engine/renderer/NiRenderer.h"
#include "framework/objects/ClassTable.h"
#include "framework/texts/OptionalText.h"

#include <optional>

// A display mode. Each of five has its own icon set and layout module; others use those of the largest that fits into
// them.
class GraphicsModeInfo {
public:
    static constexpr ClassRecord ms_RTTI{{"GraphicsModeInfo", nullptr}};

    enum Resolution : std::int32_t { RES_640x480, RES_800x600, RES_1024x768, RES_1280x1024, RES_1600x1200 };

    // The mode in which the game runs; null before the start.
    static GraphicsModeInfo* GetCurrentMode();
    static void BuildCurrentMode(); // as the renderer is now; imports its layout
    static void DeleteCurrentMode();
    static GraphicsModeInfo Describe(const NiRenderer& renderer);

    std::int32_t GetResolutionIndex() const;
    float GetArtworkScale() const;      // of its icons, compared with those for a screen 1024 pixels wide
    const char* GetVexilString() const; // the layout module, and the group of icons
    const char* GetVexilModule() const; // the module of those icons

    OptionalText device; // the name that the player chose
    std::optional<NiDeviceDescription> description;
    bool windowed = false;
    std::int32_t width = 640, height = 480;
    std::int32_t colorDepth = 16;
    bool highZBuffer = false;
};
