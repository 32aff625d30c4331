#pragma once

struct ScreenSize {
    int width, height; // pixels
};

// The resolutions for which the interface has a layout, from the smallest to the largest.
inline constexpr ScreenSize SCREEN_SIZES[] = {{640, 480}, {800, 600}, {1024, 768}, {1280, 1024}, {1600, 1200}};
