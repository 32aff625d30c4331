#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

class NiRawImageData;

// Red, green, blue, 0 to 255.
struct Color {
    int red, green, blue;
};

// A rectangle of pixels; rows count from the top, `right` and `bottom` are the first column and row outside.
struct Area {
    int left, top, right, bottom;
};

// What a person would see, to be compared with other pictures and with what must come out. Where a colour is compared,
// the tolerance is the most by which red, green or blue may differ: drivers round differently.
class Picture {
public:
    Picture() = default;
    Picture(int width, int height, Color color = {0, 0, 0});
    explicit Picture(const NiRawImageData& image);

    // An empty picture when the file is missing or no PNG.
    static Picture Load(const std::string& file);
    void Save(const std::string& file) const; // throws when it cannot

    int GetWidth() const { return width; }
    int GetHeight() const { return height; }
    Color GetPixel(int x, int y) const; // throws outside the picture
    void SetPixel(int x, int y, Color color);
    Area GetArea() const { return {0, 0, width, height}; }
    Picture Cut(Area area) const;

    int Count(Color color, int tolerance, Area area) const; // pixels of that colour
    int Count(Color color, int tolerance = 2) const { return Count(color, tolerance, GetArea()); }
    // The smallest area that holds all pixels of that colour; empty (0, 0, 0, 0) without any.
    Area Find(Color color, int tolerance = 2) const;

    // Pixels that differ by more than the tolerance; all of them when the sizes differ.
    int CountDifferences(const Picture& other, int tolerance = 2) const;
    // This picture, faint, with the pixels that differ in red.
    Picture ShowDifferences(const Picture& other, int tolerance = 2) const;

private:
    using Pixel = std::array<std::uint8_t, 4>; // with an opaque alpha
    const Pixel& At(int x, int y) const { return pixels[static_cast<std::size_t>(y * width + x)]; }

    int width = 0, height = 0;
    std::vector<Pixel> pixels;
};

bool AreAlike(Color a, Color b, int tolerance);
