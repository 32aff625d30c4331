// iconsheet [SCREEN] SOURCE FILE   draws icons from their description
//
// The file's ending says what is wanted: the sheet of icons (.png), or where each of them stands on it (.py).
//
// A description is read line by line. "#" begins a comment. Places are pixels from the upper left corner, "x,y", with
// "r" or "b" before the number from the right or lower edge: 0.5,b0.5 lies in the middle of the lower left pixel.
//
//   color NAME RRGGBBAA          names a colour; from here on it means this one
//   icon NUMBER WIDTH HEIGHT     begins an icon
//   frame NUMBER WIDTH HEIGHT CORNER [TOP]   begins a frame: nine icons, corners of so many pixels (the upper ones TOP
//                                high), edges and centre between them
//   area COLOR PLACE...          fills an outline; COLOR/COLOR runs from the icon's top to its bottom
//   line COLOR WIDTH PLACE...    draws from place to place
//   outline COLOR WIDTH PLACE... the same, and back to the first
//   disc COLOR RADIUS PLACE...   fills a circle round each place
//   arc COLOR WIDTH RADIUS FROM TO PLACE   a part of a ring round that place; degrees, clockwise from the top
//   hull EDGE DARK/LIGHT above|astern SPAN MODEL   a shaded silhouette with an outline; SPAN model units fill the icon
//   shape NAME                   the drawing lines that follow, up to the next other one, are kept under this name
//   draw NAME [PLACE]            draws them, moved to that place
//   measure NAME N N N N N       names a number that differs for the five screen sizes; SCREEN, 0 to 4, picks one
//   scale FACTOR                 multiplies all later sizes, positions and line widths
//
// Any number may be a sum of products of numbers and measures, without blanks: "ROW/2-0.5". Measures have capital
// names. The build draws a description that has measures once for each screen width, as NAME_640 and so on.

#include "engine/math/NiColor.h"
#include "engine/math/NiPoint2.h"
#include "platform/files/File.h"
#include "tools/icons/HullView.h"
#include "tools/icons/SheetFile.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <map>
#include <numbers>
#include <sstream>
#include <stdexcept>

constexpr int SHEET_WIDTH = 512;

namespace {

using Points = std::vector<NiPoint2>;

// One icon, painted back to front. Each pixel is supersampled, so edges come out smooth. That takes long, so it stays
// clear where only its size is wanted.
class Drawing {
public:
    Drawing(int width_, int height_, bool isPainted_)
        : width(width_), height(height_), isPainted(isPainted_),
          pixels(static_cast<std::size_t>(width * height), {0, 0, 0, 0})
    {}

    // `coverage` gives 0 to 1 for each point, or whether it is inside.
    void Paint(const NiColorA& top, const NiColorA& bottom, const std::function<float(NiPoint2)>& coverage)
    {
        if (!isPainted)
            return;
        constexpr int FINE = 8;
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                float hits = 0;
                for (int i = 0; i < FINE * FINE; ++i)
                    hits += coverage({static_cast<float>(x) + (static_cast<float>(i % FINE) + 0.5f) / FINE,
                                      static_cast<float>(y) + (static_cast<float>(i / FINE) + 0.5f) / FINE});
                const float down = (static_cast<float>(y) + 0.5f) / static_cast<float>(height);
                const auto mix = [down](float a, float b) { return a + (b - a) * down; };
                const NiColorA color{mix(top.r, bottom.r), mix(top.g, bottom.g), mix(top.b, bottom.b),
                                     mix(top.a, bottom.a)};
                const float alpha = color.a * hits / (FINE * FINE);
                Cover(pixels[static_cast<std::size_t>(y * width + x)], color, alpha);
            }
    }

    NiPointer<NiRawImageData> Cut(int left, int top, int cutWidth, int cutHeight) const
    {
        NiPointer<NiRawImageData> picture = new NiRawImageData(NiRawImageData::FORMAT_RGBA, cutWidth, cutHeight);
        for (int y = 0; y < cutHeight; ++y)
            for (int x = 0; x < cutWidth; ++x) {
                const NiColorA& color = pixels[static_cast<std::size_t>((top + y) * width + left + x)];
                std::uint8_t* to = picture->GetRow(y) + x * 4;
                for (const float part : {color.r, color.g, color.b, color.a})
                    *to++ = static_cast<std::uint8_t>(std::lround(part * 255));
            }
        return picture;
    }

    const int width, height;

private:
    // What is still clear takes on the colour alone, so that its edge has no dark rim when the icon is stretched.
    static void Cover(NiColorA& under, const NiColorA& color, float alpha)
    {
        const float all = alpha + under.a * (1 - alpha), share = all > 0 ? alpha / all : under == NiColorA{0, 0, 0, 0};
        const auto mix = [share](float a, float b) { return a + (b - a) * share; };
        under = {mix(under.r, color.r), mix(under.g, color.g), mix(under.b, color.b), all};
    }

    const bool isPainted;
    std::vector<NiColorA> pixels;
};

} // namespace

static bool IsInArea(const Points& outline, NiPoint2 p)
{
    bool inside = false;
    for (std::size_t i = 0; i < outline.size(); ++i) {
        const NiPoint2 a = outline[i], b = outline[(i + 1) % outline.size()];
        if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + (b.x - a.x) * (p.y - a.y) / (b.y - a.y))
            inside = !inside;
    }
    return inside;
}

static bool IsOnLine(const Points& path, float halfWidth, NiPoint2 p)
{
    for (std::size_t i = 0; i + 1 < path.size(); ++i) {
        const NiPoint2 way = path[i + 1] - path[i], from = p - path[i];
        const float length = way.x * way.x + way.y * way.y;
        const float along = length > 0 ? std::clamp((from.x * way.x + from.y * way.y) / length, 0.0f, 1.0f) : 0;
        const NiPoint2 off = from - way * along;
        if (off.x * off.x + off.y * off.y <= halfWidth * halfWidth)
            return true;
    }
    return false;
}

namespace {

struct Arc {
    NiPoint2 center;
    float radius, halfWidth, from, to; // the angles in degrees

    bool Contains(NiPoint2 p) const
    {
        const NiPoint2 way = p - center;
        if (std::abs(std::sqrt(way.x * way.x + way.y * way.y) - radius) > halfWidth)
            return false;
        const float degrees = std::atan2(way.x, -way.y) * 180 / std::numbers::pi_v<float>;
        return std::fmod(degrees - from + 720, 360.0f) <= to - from;
    }
};

} // namespace

static float ToNumber(std::string_view text)
{
    float number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size())
        throw std::runtime_error("\"" + std::string(text) + "\" is no number");
    return number;
}

namespace {

class Reader {
public:
    Reader(SheetFile& sheet_, std::size_t screen_, bool isPainted_)
        : sheet(sheet_), screen(screen_), isPainted(isPainted_)
    {}

    void Read(const std::string& line)
    {
        std::istringstream stream(line.substr(0, line.find('#')));
        std::vector<std::string> words;
        for (std::string word; stream >> word;)
            words.push_back(word);
        if (words.empty())
            return;

        const bool draws = words[0] == "area" || words[0] == "line" || words[0] == "outline" || words[0] == "disc" ||
                           words[0] == "arc";
        if (draws && shape)
            shape->push_back(words);
        else if (draws)
            Draw(words);
        else
            Command(words);
    }

    void Finish()
    {
        if (drawing) {
            const int width = drawing->width, height = drawing->height;
            const int x[] = {0, corner, width - corner, width}, y[] = {0, upperCorner, height - corner, height};
            if (corner == 0)
                sheet.Add(number, drawing->Cut(0, 0, width, height));
            for (int i = 0; corner > 0 && i < 9; ++i) {
                const int column = i % 3, row = i / 3;
                sheet.Add(number + i, drawing->Cut(x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]));
            }
        }
        drawing.reset();
    }

private:
    using Words = std::vector<std::string>;

    void Command(const Words& words)
    {
        shape = nullptr;
        const std::string& command = words[0];
        if (command == "color" && words.size() == 3) {
            colors[words[1]] = ToColor(words[2]);
        } else if (command == "measure" && words.size() > 2 + screen) {
            measures[words[1]] = Evaluate(words[2 + screen]);
        } else if (command == "scale" && words.size() == 2) {
            scale = Evaluate(words[1]);
        } else if (command == "shape" && words.size() == 2) {
            shape = &shapes[words[1]];
            shape->clear();
        } else if (command == "draw" && (words.size() == 2 || words.size() == 3) && shapes.contains(words[1])) {
            const NiPoint2 place = words.size() == 3 ? ToPlace(words[2]) : NiPoint2::ZERO;
            for (const Words& line : shapes[words[1]])
                Draw(line, place);
        } else if (command == "icon" ? words.size() == 4
                                     : command == "frame" && (words.size() == 5 || words.size() == 6)) {
            Finish();
            number = static_cast<int>(ToNumber(words[1]));
            corner = command == "frame" ? ToPixels(words[4]) : 0;
            upperCorner = words.size() == 6 ? ToPixels(words[5]) : corner;
            const int width = ToPixels(words[2]), height = ToPixels(words[3]);
            if (width <= 2 * corner || height <= upperCorner + corner || std::max(width, height) > SHEET_WIDTH - 8)
                throw std::runtime_error("it is too small or too large");
            drawing = std::make_unique<Drawing>(width, height, isPainted);
        } else if (command == "hull" && words.size() == 6 && drawing) {
            DrawHull(words);
        } else {
            throw std::runtime_error("what it wants is not clear");
        }
    }

    void Draw(const Words& words, NiPoint2 offset = NiPoint2::ZERO)
    {
        const bool isArea = words[0] == "area";
        if (words.size() < (isArea ? 5 : 4))
            throw std::runtime_error("it lacks places");
        const std::size_t slash = words[1].find('/');
        const NiColorA top = GetColor(words[1].substr(0, slash));
        const NiColorA bottom = slash == std::string::npos ? top : GetColor(words[1].substr(slash + 1));
        if (words[0] == "arc" && words.size() == 7) {
            const Arc arc{ToPlace(words[6]) + offset, ToLength(words[3]), ToLength(words[2]) / 2, Evaluate(words[4]),
                          Evaluate(words[5])};
            drawing->Paint(top, bottom, [&](NiPoint2 p) { return arc.Contains(p); });
            return;
        }
        Points places;
        for (std::size_t i = isArea ? 2 : 3; i < words.size(); ++i)
            places.push_back(ToPlace(words[i]) + offset);

        if (isArea) {
            drawing->Paint(top, bottom, [&](NiPoint2 p) { return IsInArea(places, p); });
            return;
        }
        const float size = ToLength(words[2]);
        if (words[0] == "disc") {
            for (const NiPoint2& middle : places)
                drawing->Paint(top, bottom, [&](NiPoint2 p) { return IsOnLine({middle, middle}, size, p); });
            return;
        }
        if (words[0] == "outline")
            places.push_back(places.front());
        drawing->Paint(top, bottom, [&](NiPoint2 p) { return IsOnLine(places, size / 2, p); });
    }

    void DrawHull(const Words& words)
    {
        const HullView view(words[5], Evaluate(words[4]),
                            words[3] == "above" ? HullView::FROM_ABOVE : HullView::FROM_ASTERN);
        const std::size_t slash = words[2].find('/');
        const NiColorA edge = GetColor(words[1]), dark = GetColor(words[2].substr(0, slash));
        const NiColorA light = GetColor(words[2].substr(slash + 1));
        const float pixel = 1 / static_cast<float>(drawing->width), rim = std::max(1.1f * pixel, 1 / 130.0f);
        const auto isInsideRim = [&](NiPoint2 p) {
            static constexpr NiPoint2 around[] = {{0, 0},       {1, 0},        {-1, 0},       {0, 1},        {0, -1},
                                                  {0.7f, 0.7f}, {-0.7f, 0.7f}, {0.7f, -0.7f}, {-0.7f, -0.7f}};
            return std::ranges::any_of(around, [&](NiPoint2 step) { return view.Covers(p * pixel + step * rim); });
        };
        drawing->Paint(edge, edge, isInsideRim);
        drawing->Paint(dark, dark, [&](NiPoint2 p) { return view.Covers(p * pixel); });
        drawing->Paint(light, light, [&](NiPoint2 p) { return view.GetLight(p * pixel); });
    }

    float Evaluate(std::string_view text) const
    {
        // Splitting at the last operator of the lowest rank evaluates from left to right.
        for (const char* operators : {"+-", "*/"}) {
            const std::size_t at = text.find_last_of(operators);
            if (at == text.npos || at == 0)
                continue;
            const float left = Evaluate(text.substr(0, at)), right = Evaluate(text.substr(at + 1));
            return text[at] == '+'   ? left + right
                   : text[at] == '-' ? left - right
                   : text[at] == '*' ? left * right
                                     : left / right;
        }
        const auto measure = measures.find(std::string(text));
        return measure != measures.end() ? measure->second : ToNumber(text);
    }

    float ToLength(std::string_view text) const { return scale * Evaluate(text); }
    int ToPixels(std::string_view text) const { return static_cast<int>(std::lround(ToLength(text))); }

    NiPoint2 ToPlace(std::string_view word) const
    {
        if (!drawing)
            throw std::runtime_error("no icon has begun");
        const std::size_t comma = word.find(',');
        if (comma == word.npos)
            throw std::runtime_error("\"" + std::string(word) + "\" is no place");
        const auto measure = [this](std::string_view text, char fromEnd, int length) {
            return text.starts_with(fromEnd) ? static_cast<float>(length) - ToLength(text.substr(1)) : ToLength(text);
        };
        return {measure(word.substr(0, comma), 'r', drawing->width),
                measure(word.substr(comma + 1), 'b', drawing->height)};
    }

    static NiColorA ToColor(std::string_view text)
    {
        std::uint32_t bits = 0;
        if (text.size() != 8 || std::from_chars(text.data(), text.data() + 8, bits, 16).ptr != text.data() + 8)
            throw std::runtime_error("a colour has eight digits: red, green, blue, opacity");
        const auto part = [bits](int shift) { return static_cast<float>(bits >> shift & 255) / 255; };
        return {part(24), part(16), part(8), part(0)};
    }

    NiColorA GetColor(const std::string& name) const
    {
        const auto found = colors.find(name);
        if (found == colors.end())
            throw std::runtime_error("there is no colour \"" + name + "\"");
        return found->second;
    }

    SheetFile& sheet;
    std::size_t screen;
    bool isPainted;
    std::map<std::string, float> measures;
    float scale = 1;
    std::map<std::string, NiColorA> colors;
    std::map<std::string, std::vector<Words>> shapes;
    std::vector<Words>* shape = nullptr; // being described
    std::unique_ptr<Drawing> drawing;
    int number = 0, corner = 0, upperCorner = 0;
};

} // namespace

int main(int count, char** words)
{
    File source;
    if (count < 3 || count > 4 || !source.Open(words[count - 2], File::Mode::READ)) {
        std::fprintf(stderr, "usage: iconsheet [SCREEN] SOURCE FILE, with a source that can be read\n");
        return 2;
    }
    SheetFile sheet(SHEET_WIDTH, SheetFile::OWN_EDGE);
    const bool wantsPicture = std::string_view(words[count - 1]).ends_with(".png");
    Reader reader(sheet, count == 4 ? std::strtoul(words[1], nullptr, 10) : 0, wantsPicture);
    int row = 0;
    try {
        for (std::string line; source.ReadLine(line);) {
            ++row;
            reader.Read(line);
        }
        reader.Finish();
    } catch (const std::runtime_error& error) {
        std::fprintf(stderr, "%s, line %d: %s.\n", words[count - 2], row, error.what());
        return 1;
    }
    if (sheet.Save(words[count - 1]))
        return 0;
    std::fprintf(stderr, "%s cannot be written.\n", words[count - 1]);
    return 1;
}
