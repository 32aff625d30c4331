// Renders a movie of a lamp that turns in the fog:  lampmovie DESCRIPTION MOVIE
//
// The lamp throws a beam to either side, so half a turn loops: the last frame equals the first. The movie is centred on
// any screen, so it fades to black at its edges.

#include "platform/Format.h"
#include "tools/Description.h"
#include "tools/models/Parallel.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <numbers>
#include <vector>

constexpr int WIDTH = 640, HEIGHT = 480, RATE = 30;
// This goes for BeamLight alone, which takes 24 steps a ray. Paint works out Fog and Silhouette
// for each pixel, and the edges of the latter, a pixel wide, would be lost between coarse samples.
constexpr int COARSE = 4; // the fog is smooth: one sample in so many pixels is enough

namespace {

struct Light {
    float r = 0, g = 0, b = 0;
};

} // namespace

static Light operator*(const Light& a, float f) { return {a.r * f, a.g * f, a.b * f}; }
static Light operator+(const Light& a, const Light& b) { return {a.r + b.r, a.g + b.g, a.b + b.b}; }

namespace {

struct Scene {
    int seconds = 3;
    Light lamp, fog;
};

} // namespace

static bool Read(const std::string& name, Scene& scene)
{
    // A word that the description leaves out keeps its default: three seconds, and black for both
    // lights. False is the answer to an unknown word.
    return ReadDescription(name, [&](const std::string& word, std::istream& numbers) {
        if (word == "seconds")
            numbers >> scene.seconds;
        else if (word == "lamp")
            numbers >> scene.lamp.r >> scene.lamp.g >> scene.lamp.b;
        else if (word == "fog")
            numbers >> scene.fog.r >> scene.fog.g >> scene.fog.b;
        else
            return false;
        return true;
    });
}

// -- Fog --------------------------------------------------------------------------------------------------------------

static float SmoothNoise(float x, float y)
{
    // The lamp is at 0, so coordinates are negative on one side of it. A plain cast would round
    // those toward 0 and make two cells into one; floor puts -0.3 into cell -1, with 0.7 left
    // over.
    const float left = std::floor(x), top = std::floor(y);
    const int i = static_cast<int>(left), k = static_cast<int>(top);
    // The slope is 0 at both ends, so neighbouring cells meet without a crease. A quarter of the
    // way gives 0.16, half gives 0.5.
    const auto ease = [](float t) { return t * t * (3 - 2 * t); };
    const float a = ease(x - left), b = ease(y - top);
    return std::lerp(std::lerp(Noise(i, k), Noise(i + 1, k), a), std::lerp(Noise(i, k + 1), Noise(i + 1, k + 1), a), b);
}

// Its banks go round in circles, so that they come back too.
static float Fog(float x, float y, float turn)
{
    // A full circle while the lamp makes half a turn: at turn 0 and 1 the shift is the same, as
    // the loop needs.
    const float angle = turn * 2 * std::numbers::pi_v<float>;
    const float dx = 0.35f * std::cos(angle), dy = 0.2f * std::sin(angle);
    // Each octave is finer and half as strong. The weights 0.5, 0.25, 0.125 and 0.0625 add up to
    // 0.9375, so the sum stays a little under the largest Noise.
    float sum = 0, weight = 0.5f, size = 2.2f;
    for (int octave = 0; octave < 4; ++octave, weight *= 0.5f, size *= 2.1f)
        sum += weight * SmoothNoise((x + dx) * size + 31 * static_cast<float>(octave), (y - dy) * size);
    return sum;
}

// -- Light ------------------------------------------------------------------------------------------------------------

// The light that the beams scatter toward the viewer along one ray. Positions are in frame heights, with the lamp in
// the middle; the viewer looks down a little.
static float BeamLight(float x, float y, float turn)
{
    constexpr int steps = 24;
    constexpr float depth = 1.5f, tilt = 0.22f;
    // At turn 0 one beam points straight at the viewer, at turn 1 the other one does. Both look
    // the same, which closes the loop.
    const float angle = (turn + 0.5f) * std::numbers::pi_v<float>;
    const float aheadX = std::cos(angle), aheadZ = std::sin(angle);
    float light = 0;
    for (int i = 0; i < steps; ++i) {
        // Samples sit in the middle of their steps: with 24 steps over -1.5 to 1.5 the first is at
        // -1.4375 and the next 0.125 further.
        const float s = depth * (2 * (static_cast<float>(i) + 0.5f) / steps - 1);
        const float up = y * std::cos(tilt) - s * std::sin(tilt), near = y * std::sin(tilt) + s * std::cos(tilt);
        const float along = x * aheadX + near * aheadZ;
        // The squared distance from the lamp. Less the square of the part along the beam, it
        // leaves the squared distance from the beam's axis, which the falloff below uses.
        const float all = x * x + up * up + near * near;
        const float width = 0.028f + 0.15f * std::abs(along);
        // The sign of along tells which of the two beams the sample is in. The result runs from 0,
        // for a beam pointing away, to 1, for one pointing at the viewer; cubing it makes the
        // light flare up only near the latter, from 0.35 to 2.25.
        const float toViewer = 0.5f * (1 + (along > 0 ? aheadZ : -aheadZ));
        const float scattered = 0.35f + 1.9f * toViewer * toViewer * toViewer;
        // The 0.02 keeps the division finite where a ray passes through the lamp itself.
        light += std::exp(-(all - along * along) / (width * width)) * scattered / (0.02f + all);
    }
    // Times the length of a step, so that another number of steps changes the precision but not
    // the brightness.
    return light * 2 * depth / steps;
}

// The lantern before its own light: 0 where it hides it, 1 beside it.
static float Silhouette(float x, float y)
{
    constexpr float edge = 0.0022f; // as wide as a pixel
    // Distances are negative inside a shape. The border itself gives 0.5, and half an edge further
    // in or out gives 0 or 1, which smooths the outline.
    const auto outside = [](float distance) { return std::clamp(distance / edge + 0.5f, 0.0f, 1.0f); };
    const auto box = [&](float left, float bottom, float right, float top) {
        return outside(std::max({left - x, x - right, bottom - y, y - top}));
    };
    // The least value wins, so the parts join into one dark shape. The post reaches down to -2,
    // far below the picture's lower edge.
    float open = std::min({box(-0.016f, -2, 0.016f, -0.1f), box(-0.085f, -0.112f, 0.085f, -0.098f),
                           box(-0.006f, 0.115f, 0.006f, 0.165f)});
    for (const float bar : {-0.06f, -0.022f, 0.022f, 0.06f})
        open = std::min(open, box(bar - 0.0028f, -0.1f, bar + 0.0028f, 0.075f));
    // The roof is a triangle: its half width is 0.082 at height 0.075 and shrinks to 0 at the tip,
    // 0.125.
    const float roof = std::max(std::abs(x) - 0.082f * (0.125f - y) / 0.05f, 0.07f - y);
    return std::min(open, outside(std::max(roof, y - 0.125f)));
}

static std::vector<std::uint8_t> Paint(const Scene& scene, float turn)
{
    // Blending reads the next column and row as well: pixel 639 lies in column 159 and needs 160.
    // The grid therefore has to reach past the picture.
    constexpr int columns = WIDTH / COARSE + 2, rows = HEIGHT / COARSE + 2;
    const auto acrossAt = [](float pixel) { return (pixel - WIDTH / 2.0f) / HEIGHT; };
    const auto upAt = [](float pixel) { return (HEIGHT * 0.46f - pixel) / HEIGHT; };
    std::vector<float> beams(columns * rows);
    for (int k = 0; k < rows; ++k)
        for (int i = 0; i < columns; ++i)
            beams[static_cast<std::size_t>(k * columns + i)] =
                BeamLight(acrossAt(static_cast<float>(i * COARSE)), upAt(static_cast<float>(k * COARSE)), turn);

    std::vector<std::uint8_t> frame;
    frame.reserve(WIDTH * HEIGHT * 3);
    for (int k = 0; k < HEIGHT; ++k)
        for (int i = 0; i < WIDTH; ++i) {
            // The order matters: k / COARSE must be cut to a whole row before it is multiplied.
            // For k = 5 that is row 1, index 162; 5 * 162 / 4 would point into the middle of a
            // row.
            const float* place = &beams[static_cast<std::size_t>(k / COARSE * columns + i / COARSE)];
            const float a = static_cast<float>(i % COARSE) / COARSE, b = static_cast<float>(k % COARSE) / COARSE;
            const float beam =
                std::lerp(std::lerp(place[0], place[1], a), std::lerp(place[columns], place[columns + 1], a), b);
            const float x = acrossAt(static_cast<float>(i)), y = upAt(static_cast<float>(k));
            const float fog = Fog(x, y, turn);
            const float distance = x * x + y * y;
            // A small bright core and a wide halo, which has fallen to half at about 0.11 frame
            // heights from the lamp.
            const float glow = 0.35f * std::exp(-distance / 0.0022f) * 6 + 0.012f / (0.012f + distance);
            const float open = 0.05f + 0.95f * Silhouette(x, y);
            const Light light =
                (scene.lamp * (beam * 0.2f * (0.35f + 1.2f * fog) + glow * (0.5f + fog)) + scene.fog * (2 * fog)) *
                open;

            const float right = 2.0f * static_cast<float>(i) / WIDTH - 1,
                        down = 2.0f * static_cast<float>(k) / HEIGHT - 1;
            // The middle of each side of the frame has a distance of 1 and is black, and the
            // corners lie beyond and are clamped. Halfway out, 0.725 becomes a shade of 0.81.
            const float edge = std::clamp(1.45f * (1 - std::hypot(right, down)), 0.0f, 1.0f);
            const float shade = edge * edge * (3 - 2 * edge);
            for (const float part : {light.r, light.g, light.b}) {
                // The exponential brings light of any strength under 1, so bright places do not
                // clip hard. A part of 1 gives 0.63, which the power lifts to 0.75, about 191.
                const float seen = 255 * std::pow(1 - std::exp(-part), 1 / 1.6f) * shade;
                // The grain hides bands in dark gradients, and the factor (seen > 0) keeps the
                // black rim at exactly 0. It depends on the pixel and not on turn, so it does not
                // disturb the loop.
                frame.push_back(static_cast<std::uint8_t>(std::min(seen + Noise(i, k) * (seen > 0), 255.0f)));
            }
        }
    return frame;
}

static bool Write(const std::vector<std::vector<std::uint8_t>>& frames, const std::string& name)
{
    // The movie gets its real name only when the encoder has succeeded, so a failed run leaves an
    // earlier movie in place.
    constexpr const char* unfinished = "lampmovie.webm";
    // Without -xerror, some releases of ffmpeg exit with 0 though the disk was full.
    std::FILE* encoder =
        popen(Format("ffmpeg -v error -xerror -y -f rawvideo -pix_fmt rgb24 -s %dx%d -r %d -i - -c:v libvpx-vp9 "
                     "-b:v 0 -crf 24 -g 91 -threads 1 -pix_fmt yuv420p -fflags +bitexact -flags:v +bitexact %s",
                     WIDTH, HEIGHT, RATE, unfinished)
                  .c_str(),
              "w");
    if (!encoder)
        return false;
    bool ok = true;
    for (const std::vector<std::uint8_t>& frame : frames)
        ok &= std::fwrite(frame.data(), 1, frame.size(), encoder) == frame.size();
    // pclose has to run even after a failed write, to wait for the encoder and get its exit code;
    // with && it would be skipped.
    ok &= pclose(encoder) == 0;
    std::error_code error;
    if (ok)
        std::filesystem::rename(unfinished, name, error);
    else
        std::filesystem::remove(unfinished, error);
    return ok && !error;
}

int main(int count, char** words)
{
    Scene scene;
    if (count != 3 || !Read(words[1], scene)) {
        std::fprintf(stderr, "lampmovie DESCRIPTION MOVIE\n");
        return 1;
    }
    // The extra frame is the one that equals the first: three seconds make 91 frames, and frame 90
    // has turn 1.
    std::vector<std::vector<std::uint8_t>> frames(static_cast<std::size_t>(scene.seconds * RATE + 1));
    const auto last = static_cast<float>(frames.size() - 1);
    // The vector has its full size beforehand and each call assigns its own element, so the calls
    // need no lock.
    Parallel(static_cast<int>(frames.size()),
             [&](int i) { frames[static_cast<std::size_t>(i)] = Paint(scene, static_cast<float>(i) / last); });
    if (Write(frames, words[2]))
        return 0;
    std::fprintf(stderr, "%s cannot be written\n", words[2]);
    return 1;
}
