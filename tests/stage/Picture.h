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

// A rectangle of pixels. Rows count from the top; `right` and `bottom` are the first column and row outside.
struct Area {
    int left, top, right, bottom;

    friend bool operator==(const Area&, const Area&) = default;
};

// A screenshot, to be compared with others and with reference images. The tolerance is the most by which red, green or
// blue may differ, because drivers round differently. Coordinates outside it throw.
class Picture {
public:
    Picture() = default;
    Picture(int width, int height, Color color = {0, 0, 0});
    explicit Picture(const NiRawImageData& image); // not a palettized one

    static Picture Load(const std::string& file); // empty if there is no such file
    void Save(const std::string& file) const;     // as PNG; throws when it cannot

    int GetWidth() const { return width; }
    int GetHeight() const { return height; }
    Area GetArea() const { return {0, 0, width, height}; }
    Color GetPixel(int x, int y) const;
    void SetPixel(int x, int y, Color color);
    Picture Cut(Area area) const;
    Color GetMeanColor(Area area) const;

    // For contact sheets.
    Picture Shrink(int divisor) const;    // each pixel is the mean of so many squared
    Picture Brighten(float factor) const; // shows faint edges
    static Picture Tile(const std::vector<const Picture*>& pictures, int columns); // of one size, row by row

    // Pixels of that colour.
    int Count(Color color, int tolerance, Area area) const;
    int Count(Color color, int tolerance = 2) const { return Count(color, tolerance, GetArea()); }
    // The smallest area that holds all pixels of that colour; 0, 0, 0, 0 without any.
    Area Find(Color color, int tolerance = 2) const;

    // The same for pixels that differ; the pictures are of one size.
    Area FindDifferences(const Picture& other, int tolerance = 2) const;
    // Pixels that differ; all of them when the sizes do.
    int CountDifferences(const Picture& other, int tolerance = 2) const;
    // A difference image: this one, faded, with the differing pixels in red.
    Picture ShowDifferences(const Picture& other, int tolerance = 2) const;

private:
    using Pixel = std::array<std::uint8_t, 4>; // red, green, blue, 255

    static Pixel ToPixel(Color color)
    {
        return {static_cast<std::uint8_t>(color.red), static_cast<std::uint8_t>(color.green),
                static_cast<std::uint8_t>(color.blue), 255};
    }
    void RequireInside(Area area) const;
    template <class Wanted> Area FindArea(const Wanted& isWanted) const;
    const Pixel& At(int x, int y) const { return pixels[static_cast<std::size_t>(y * width + x)]; }
    Pixel& At(int x, int y) { return pixels[static_cast<std::size_t>(y * width + x)]; }

    int width = 0, height = 0;
    std::vector<Pixel> pixels;
};
