#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

// A square texture being painted: colour with glow as alpha, and gloss. Rows run downward, as in texture coordinates.
struct Canvas {
    struct Texel {
        std::uint8_t r = 0, g = 0, b = 0, glow = 0, gloss = 0;

        friend bool operator==(const Texel&, const Texel&) = default;
    };
    int size = 0;
    std::vector<Texel> texels;

    explicit Canvas(int size_) : size(size_), texels(static_cast<std::size_t>(size_) * static_cast<std::size_t>(size_))
    {}
    Texel& At(int x, int y)
    {
        return texels[static_cast<std::size_t>(y) * static_cast<std::size_t>(size) + static_cast<std::size_t>(x)];
    }
    const Texel& At(int x, int y) const { return const_cast<Canvas*>(this)->At(x, y); }

    // Dilates the charts: texels beside painted ones take the mean of their neighbours, ring by ring, so that filtering
    // and mip-maps find no foreign colour at a chart's rim.
    void FillBorders(std::vector<char> painted);
};
