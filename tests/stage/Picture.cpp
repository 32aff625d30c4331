/*
 * Holds an image as one array of four-byte pixels, row after row from the top, and cuts, scales,
 * tiles and compares such images. Methods that take coordinates check them once with RequireInside
 * and then use At, which does not check. Colour searches and comparisons share one test, Differ,
 * and the searches for a bounding area share FindArea. Apart from SetPixel, the operations leave
 * their picture as it is and return a new one or a result.
 */
#include "tests/stage/Picture.h"

#include "engine/images/NiRawImageData.h"
#include "platform/Format.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <stdexcept>

namespace picture_pixels {

// One channel beyond the tolerance is enough; the fourth byte is ignored. Red 200 and 203 differ
// at a tolerance of 2 but not at 3.
static bool Differ(const std::uint8_t* a, const std::uint8_t* b, int tolerance)
{
    return std::abs(a[0] - b[0]) > tolerance || std::abs(a[1] - b[1]) > tolerance || std::abs(a[2] - b[2]) > tolerance;
}

} // namespace picture_pixels

Picture::Picture(int width_, int height_, Color color) : width(width_), height(height_)
{
    pixels.resize(static_cast<std::size_t>(width) * static_cast<std::size_t>(height), ToPixel(color));
}

Picture::Picture(const NiRawImageData& image) : Picture(image.GetWidth(), image.GetHeight())
{
    // The copy takes four bytes per pixel, so the rows of the image must have the same layout as
    // Pixel.
    for (int y = 0; y < height; ++y)
        std::memcpy(&At(0, y), image.GetRow(y), static_cast<std::size_t>(width) * sizeof(Pixel));
}

Picture Picture::Load(const std::string& file)
{
    const auto image = NiRawImageData::Read(file);
    return image ? Picture(*image) : Picture();
}

void Picture::Save(const std::string& file) const
{
    const NiPointer<NiRawImageData> image = new NiRawImageData(NiRawImageData::FORMAT_RGB, width, height);
    for (int y = 0; y < height; ++y)
        std::memcpy(image->GetRow(y), &At(0, y), static_cast<std::size_t>(width) * sizeof(Pixel));
    if (!image->WritePng(file))
        throw std::runtime_error("cannot write " + file);
}

void Picture::RequireInside(Area area) const
{
    // Right and bottom are exclusive and may equal the size. Empty areas pass, reversed ones do
    // not.
    if (area.left < 0 || area.top < 0 || area.right > width || area.bottom > height || area.left > area.right ||
        area.top > area.bottom)
        throw std::runtime_error(Format("%d, %d to %d, %d is not inside a picture of %d x %d", area.left, area.top,
                                        area.right, area.bottom, width, height));
}

Color Picture::GetPixel(int x, int y) const
{
    // A pixel is checked as an area of 1 x 1: in a picture 8 wide, x = 8 gives right = 9 and
    // throws.
    RequireInside({x, y, x + 1, y + 1});
    const Pixel& pixel = At(x, y);
    return {pixel[0], pixel[1], pixel[2]};
}

void Picture::SetPixel(int x, int y, Color color)
{
    RequireInside({x, y, x + 1, y + 1});
    At(x, y) = ToPixel(color);
}

Picture Picture::Cut(Area area) const
{
    RequireInside(area);
    Picture cut(area.right - area.left, area.bottom - area.top);
    for (int y = 0; y < cut.height; ++y)
        std::copy_n(&At(area.left, area.top + y), cut.width, &cut.At(0, y));
    return cut;
}

Color Picture::GetMeanColor(Area area) const
{
    RequireInside(area);
    int sums[3] = {};
    for (int y = area.top; y < area.bottom; ++y)
        for (int x = area.left; x < area.right; ++x)
            for (std::size_t channel = 0; channel < 3; ++channel)
                sums[channel] += At(x, y)[channel];
    // At least 1, so that an empty area gives black instead of a division by zero.
    const int count = std::max((area.right - area.left) * (area.bottom - area.top), 1);
    // Adding half the count rounds to the nearest: a sum of 7 over 2 pixels gives 4, not 3.
    const auto mean = [count](int sum) { return (sum + count / 2) / count; };
    return {mean(sums[0]), mean(sums[1]), mean(sums[2])};
}

Picture Picture::Shrink(int divisor) const
{
    if (divisor < 1)
        throw std::invalid_argument("a picture shrinks by 1 or more");
    // Columns and rows that do not fill a whole block are dropped: a width of 10 shrunk by 4 gives
    // 2, without the last two columns.
    Picture small(width / divisor, height / divisor);
    for (int y = 0; y < small.height; ++y)
        for (int x = 0; x < small.width; ++x)
            small.At(x, y) = ToPixel(GetMeanColor({x * divisor, y * divisor, (x + 1) * divisor, (y + 1) * divisor}));
    return small;
}

Picture Picture::Brighten(float factor) const
{
    // The clamp keeps bright values from wrapping around in the byte: 100 times 3 becomes 255, not
    // 44.
    const auto scale = [factor](std::uint8_t value) { return std::clamp(static_cast<int>(value * factor), 0, 255); };
    Picture bright = *this;
    for (Pixel& pixel : bright.pixels)
        pixel = ToPixel({scale(pixel[0]), scale(pixel[1]), scale(pixel[2])});
    return bright;
}

Picture Picture::Tile(const std::vector<const Picture*>& pictures, int columns)
{
    // The first picture sets the size of all cells; an empty list makes at() throw.
    const Area size = pictures.at(0)->GetArea();
    const int count = static_cast<int>(pictures.size());
    // The number of rows is rounded up: 5 pictures in 3 columns need 2 rows, and the cell left
    // over stays black.
    Picture sheet(size.right * columns, size.bottom * ((count + columns - 1) / columns));
    for (int i = 0; const Picture* picture : pictures) {
        // A smaller picture throws here, while of a larger one only the top left part would be
        // copied.
        picture->RequireInside(size);
        for (int y = 0; y < size.bottom; ++y)
            std::copy_n(&picture->At(0, y), size.right,
                        &sheet.At(i % columns * size.right, i / columns * size.bottom + y));
        ++i;
    }
    return sheet;
}

int Picture::Count(Color color, int tolerance, Area area) const
{
    RequireInside(area);
    const Pixel wanted = ToPixel(color);
    int count = 0;
    for (int y = area.top; y < area.bottom; ++y)
        for (int x = area.left; x < area.right; ++x)
            count += !picture_pixels::Differ(At(x, y).data(), wanted.data(), tolerance);
    return count;
}

template <class Wanted> Area Picture::FindArea(const Wanted& isWanted) const
{
    // Starts inside out, so that the first hit sets all four sides. Rows are visited downwards, so
    // the latest hit always has the lowest bottom. Hits at 2, 1 and 5, 4 give 2, 1, 6, 5. A hit
    // makes bottom at least 1, so 0 means there was none.
    Area found{width, height, 0, 0};
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            if (isWanted(x, y))
                found = {std::min(found.left, x), std::min(found.top, y), std::max(found.right, x + 1), y + 1};
    return found.bottom ? found : Area{0, 0, 0, 0};
}

Area Picture::Find(Color color, int tolerance) const
{
    const Pixel wanted = ToPixel(color);
    return FindArea([&](int x, int y) { return !picture_pixels::Differ(At(x, y).data(), wanted.data(), tolerance); });
}

// Both pictures must have the same size, because the pixels of the other are read at this one's
// coordinates without a check.
Area Picture::FindDifferences(const Picture& other, int tolerance) const
{
    return FindArea(
        [&](int x, int y) { return picture_pixels::Differ(At(x, y).data(), other.At(x, y).data(), tolerance); });
}

int Picture::CountDifferences(const Picture& other, int tolerance) const
{
    // The larger number of pixels is taken, so that a comparison with an empty picture does not
    // give 0.
    if (width != other.width || height != other.height)
        return static_cast<int>(std::max(pixels.size(), other.pixels.size()));
    int count = 0;
    for (std::size_t i = 0; i < pixels.size(); ++i)
        count += picture_pixels::Differ(pixels[i].data(), other.pixels[i].data(), tolerance);
    return count;
}

Picture Picture::ShowDifferences(const Picture& other, int tolerance) const
{
    Picture shown = *this;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            Pixel& pixel = shown.At(x, y);
            // The size is tested first, so that At is not called outside the other picture; what
            // lies there counts as different.
            if (x >= other.width || y >= other.height ||
                picture_pixels::Differ(pixel.data(), other.At(x, y).data(), tolerance)) {
                pixel = {255, 0, 0, 255};
                continue;
            }
            // Maps 0 to 255 onto 192 to 255, so a faded pixel cannot be mistaken for the red of a
            // difference.
            for (int i = 0; i < 3; ++i)
                pixel[i] = static_cast<std::uint8_t>(192 + pixel[i] / 4);
        }
    }
    return shown;
}
