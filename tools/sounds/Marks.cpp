/*
 * Measures the loudness, tones, edges and loop seam of a sound, sets its loudness, puts its faults
 * into words and draws its spectrum. Loudness rests on Moments, which filters the channels and
 * gives sliding powers; tones and picture rest on Spectra, which runs Transform over overlapping
 * windows. Measure hands a zeroed Marks to MeasureTones and MeasureSeam, which raise its maxima,
 * and FindFaults compares the finished Marks with a Wanted. Measuring needs at least one channel
 * with at least one sample.
 */
#include "Marks.h"

#include <png.h>

#include <algorithm>
#include <cmath>
#include <complex>
#include <cstdio>
#include <numbers>
#include <stdexcept>

// Must be a power of two for Transform. At 48,000 Hz a bin is 48000 / 2048 = 23.4 Hz wide.
constexpr std::size_t WINDOW = 2048;
constexpr std::size_t STEP = 480; // 10 ms

// Takes a power, so a height is squared first: 0.5 gives 0.25, about -6 dB. The lower bound keeps
// the logarithm finite and turns silence into -120 dB.
static double ToDecibels(double power) { return 10 * std::log10(std::max(power, 1e-12)); }

// The two filters of the loudness standard (ITU-R BS.1770) at 48,000 Hz.
static std::vector<double> Weighted(const Samples& samples)
{
    const double stages[2][5] = {
        {1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585},
        {1, -2, 1, -1.99004745483398, 0.99007225036621}};
    std::vector<double> out(samples.begin(), samples.end());
    // The second stage filters what the first has left in out. Each starts from zeros, as if
    // silence came before the sound.
    for (const auto& [b0, b1, b2, a1, a2] : stages) {
        double x1 = 0, x2 = 0, y1 = 0, y2 = 0;
        for (double& sample : out) {
            const double x = sample;
            sample = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
            x2 = x1, x1 = x;
            y2 = y1, y1 = sample;
        }
    }
    return out;
}

// Power of each stretch of 0.4 s, a new one every 10 ms; a shorter sound counts as followed by silence.
static std::vector<double> Moments(const SoundData& sound)
{
    const auto length = static_cast<std::size_t>(sound.rate * 2 / 5), step = length / 40;
    // sums[i] becomes the energy of all samples before i, over all channels, so the power of a
    // stretch takes one subtraction. The extra entries repeat the final sum, which stands for the
    // silence after a short sound.
    std::vector<double> sums(sound.GetLength() + length + 1, 0);
    for (const Samples& channel : sound.channels) {
        const std::vector<double> weighted = Weighted(channel);
        double sum = 0;
        for (std::size_t i = 0; i + 1 < sums.size(); ++i) {
            sum += i < weighted.size() ? weighted[i] * weighted[i] : 0;
            sums[i + 1] += sum;
        }
    }
    std::vector<double> moments;
    // The maximum keeps the unsigned difference from wrapping. At 48,000 Hz, 48,000 samples give
    // starts from 0 to 28,800, which is 61 stretches; 19,200 samples or fewer give one.
    for (std::size_t i = 0; i < std::max(sound.GetLength(), length) - length + 1; i += step)
        moments.push_back((sums[i + length] - sums[i]) / static_cast<double>(length));
    return moments;
}

static double ToLoudness(double power) { return ToDecibels(power) - 0.691; }

// Fourier transform in place, with no scaling of the result. The number of values must be a power
// of two.
static void Transform(std::vector<std::complex<double>>& values)
{
    const std::size_t count = values.size();
    // Sorts the values by the reversed bits of their index. With 8 values j runs 4, 2, 6, 1 while
    // i runs 1, 2, 3, 4.
    for (std::size_t i = 1, j = 0; i < count; ++i) {
        std::size_t bit = count / 2;
        for (; j & bit; bit /= 2)
            j ^= bit;
        j ^= bit;
        // Each pair comes up twice, and a second swap would undo the first.
        if (i < j)
            std::swap(values[i], values[j]);
    }
    // Joins neighbouring transforms of half values into one of twice the length, until a single
    // one spans everything.
    for (std::size_t half = 1; half < count; half *= 2) {
        const auto turn = std::polar(1.0, -std::numbers::pi / static_cast<double>(half));
        for (std::size_t start = 0; start < count; start += half * 2) {
            std::complex<double> factor = 1;
            for (std::size_t i = start; i < start + half; ++i, factor *= turn) {
                const auto other = values[i + half] * factor;
                values[i + half] = values[i] - other;
                values[i] += other;
            }
        }
    }
}

// Powers by pitch for each 10 ms, all channels together.
static std::vector<std::vector<double>> Spectra(const SoundData& sound)
{
    std::vector<std::vector<double>> spectra;
    // The window has its middle at this sample and reaches 1,024 back and 1,023 ahead; what lies
    // outside the sound stays zero.
    for (std::size_t at = 0; at < sound.GetLength(); at += STEP) {
        std::vector<double> powers(WINDOW / 2, 0);
        for (const Samples& channel : sound.channels) {
            std::vector<std::complex<double>> values(WINDOW);
            for (std::size_t i = 0; i < WINDOW; ++i) {
                const std::size_t from = at + i;
                const double shape =
                    0.5 - 0.5 * std::cos(2 * std::numbers::pi * (static_cast<double>(i) + 0.5) / WINDOW);
                if (from >= WINDOW / 2 && from - WINDOW / 2 < channel.size())
                    values[i] = channel[from - WINDOW / 2] * shape;
            }
            Transform(values);
            // Real input mirrors the upper half of the bins, so the lower half is enough. The
            // divisor makes a full-scale sine that falls on a bin read 1, because window and
            // transform together give it a height of 2048 / 4.
            for (std::size_t i = 0; i < powers.size(); ++i)
                powers[i] += std::norm(values[i]) / (WINDOW * WINDOW / 16.0);
        }
        spectra.push_back(std::move(powers));
    }
    return spectra;
}

static double PitchOf(std::size_t bin, int rate) { return static_cast<double>(bin) * rate / WINDOW; }

// How strongly the ear takes a pitch (A-weighting), for powers.
static double Heard(double pitch)
{
    // This is the pitch squared. The ratio a is one of heights, so it is squared for powers, and
    // 1.585 adds the 2 dB that bring 1,000 Hz to about 1.
    const double f = pitch * pitch;
    const double a = 12194.0 * 12194 * f * f /
                     ((f + 20.6 * 20.6) * std::sqrt((f + 107.7 * 107.7) * (f + 737.9 * 737.9)) * (f + 12194.0 * 12194));
    return 1.585 * a * a;
}

// Weighs the spectra for the ear in place, then seeks the longest unbroken run of loud steps in
// which one narrow peak holds more than half the power.
static void MeasureTones(const SoundData& sound, Marks& marks)
{
    auto spectra = Spectra(sound);
    std::vector<double> levels;
    double all = 0, hiss = 0;
    for (auto& powers : spectra) {
        double level = 0;
        for (std::size_t i = 0; i < powers.size(); ++i) {
            const double pitch = PitchOf(i, sound.rate);
            powers[i] *= Heard(pitch);
            level += powers[i];
            if (pitch >= 2000 && pitch <= 5500)
                hiss += powers[i];
        }
        levels.push_back(level);
        all += level;
    }
    marks.hiss = hiss / std::max(all, 1e-12);

    // A quarter of the power: a step more than about 6 dB below the loudest ends a run.
    const double loud = *std::max_element(levels.begin(), levels.end()) / 4;
    double run = 0;
    for (std::size_t k = 0; k < spectra.size(); ++k) {
        const auto& powers = spectra[k];
        // At 48,000 Hz this is 6.4, so the search starts at bin 6.
        const auto lowest = static_cast<std::size_t>(150.0 * WINDOW / sound.rate);
        const auto peak = static_cast<std::size_t>(
            std::max_element(powers.begin() + static_cast<std::ptrdiff_t>(lowest), powers.end()) - powers.begin());
        double partial = 0;
        // The window spreads a pure tone over its neighbours, so up to five bins count as one
        // partial. Raising peak to 2 first keeps the unsigned subtraction from wrapping.
        for (std::size_t i = std::max(peak, std::size_t{2}) - 2; i < std::min(peak + 3, powers.size()); ++i)
            partial += powers[i];
        // The peak may move between steps without ending the run, so a gliding tone counts too.
        run = levels[k] >= loud && partial > levels[k] / 2 ? run + static_cast<double>(STEP) / sound.rate : 0;
        // Updated while the run grows, so beepPitch ends up as the pitch of the last step of the
        // longest run.
        if (run > marks.beep) {
            marks.beep = run;
            marks.beepPitch = PitchOf(peak, sound.rate);
        }
    }
}

// Levels of 50 ms each; the seam lies between the last and the first.
static void MeasureSeam(const SoundData& sound, Marks& marks)
{
    const auto length = static_cast<std::size_t>(sound.rate / 20);
    std::vector<double> levels;
    // A remainder shorter than 50 ms is left out, so the last level is that of the last full
    // stretch.
    for (std::size_t at = 0; at + length <= sound.GetLength(); at += length) {
        double power = 0;
        for (const Samples& channel : sound.channels)
            for (std::size_t i = at; i < at + length; ++i)
                power += channel[i] * channel[i];
        levels.push_back(ToDecibels(power / static_cast<double>(length)));
    }
    for (std::size_t i = 1; i < levels.size(); ++i)
        marks.elsewhere = std::max(marks.elsewhere, std::abs(levels[i] - levels[i - 1]));
    if (!levels.empty())
        marks.seam = std::abs(levels.front() - levels.back());
}

double LoudestMoment(const SoundData& sound)
{
    const auto moments = Moments(sound);
    return ToLoudness(*std::max_element(moments.begin(), moments.end()));
}

double LoudnessAsAWhole(const SoundData& sound)
{
    // Silence does not count, nor what is 10 below the rest.
    double floor = -70;
    // The first pass averages the powers above -70, the second those above that average less 10.
    // Moments at -20 and -40 average about -23, so the second pass drops the -40 and returns -20.
    for (const bool last : {false, true}) {
        double sum = 0, count = 0;
        for (const double moment : Moments(sound))
            if (ToLoudness(moment) > floor)
                sum += moment, ++count;
        // When nothing lies above the floor, the divisor of 1 avoids dividing by zero and the
        // result is about -120.7.
        const double loudness = ToLoudness(sum / std::max(count, 1.0));
        if (last)
            return loudness;
        floor = loudness - 10;
    }
    return floor;
}

double Peak(const SoundData& sound)
{
    float peak = 0;
    for (const Samples& channel : sound.channels)
        for (const float sample : channel)
            peak = std::max(peak, std::abs(sample));
    return ToDecibels(peak * peak);
}

void SetLoudness(SoundData& sound, double loudness, bool asAWhole)
{
    constexpr double BEND = 0.6, TOP = 0.84; // -1.5 dB
    // Bending the peaks takes some loudness away, so each round measures and scales again. It ends
    // once scaling alone leaves the peak below -1.5 dB, or after eight rounds with the peaks bent.
    for (int round = 0; round < 8; ++round) {
        const double now = asAWhole ? LoudnessAsAWhole(sound) : LoudestMoment(sound);
        sound.Scale(std::pow(10, (loudness - now) / 20));
        if (Peak(sound) < -1.5)
            return;
        // Heights up to 0.6 stay, and those above approach 0.84 without a kink: 1.0 becomes 0.6 +
        // 0.24 * tanh(0.4 / 0.24), about 0.82.
        for (Samples& channel : sound.channels)
            for (float& sample : channel)
                if (const double height = std::abs(sample); height > BEND)
                    sample = static_cast<float>(
                        std::copysign(BEND + (TOP - BEND) * std::tanh((height - BEND) / (TOP - BEND)), sample));
    }
}

Marks Measure(const SoundData& sound)
{
    Marks marks = {};
    marks.loudestMoment = LoudestMoment(sound);
    marks.whole = LoudnessAsAWhole(sound);
    marks.peak = Peak(sound);
    MeasureTones(sound, marks);
    MeasureSeam(sound, marks);
    const std::size_t length = std::min(static_cast<std::size_t>(sound.rate / 500), sound.GetLength());
    float end = 0;
    // Of the beginning two samples count, of the end a full 2 ms, 96 samples at 48,000 Hz.
    for (const Samples& channel : sound.channels)
        for (std::size_t i = 0; i < length; ++i)
            end = std::max({end, i < 2 ? std::abs(channel[i]) : 0, std::abs(channel[channel.size() - 1 - i])});
    marks.ends = ToDecibels(end * end);
    for (const Samples& channel : sound.channels)
        marks.start = std::max(marks.start, std::abs(static_cast<double>(channel[0])));
    marks.start = ToDecibels(marks.start * marks.start);
    return marks;
}

std::vector<std::string> FindFaults(const Marks& marks, const Wanted& wanted)
{
    std::vector<std::string> faults;
    // Each format must take exactly one double. The text is made in any case and kept only when
    // the condition fails.
    const auto expect = [&](bool holds, const char* format, double value) {
        char text[100];
        std::snprintf(text, sizeof text, format, value);
        if (!holds)
            faults.push_back(text);
    };
    const double loudness = wanted.asAWhole ? marks.whole : marks.loudestMoment;
    expect(std::abs(loudness - wanted.loudness) < 1, "it is at %.1f LUFS", loudness);
    expect(marks.peak < -1, "it peaks at %.1f dB", marks.peak);
    expect(marks.beep <= 0.1 || wanted.mayRing, "it beeps at %.0f Hz", marks.beepPitch);
    expect(marks.hiss <= 0.4, "%.0f %% of it is hiss", marks.hiss * 100);
    // A loop may jump at its seam as much as it does anywhere inside.
    expect(!wanted.loops || marks.seam <= marks.elsewhere, "its seam jumps by %.1f dB", marks.seam);
    expect(wanted.asAWhole || marks.start < -40, "it begins with a click of %.0f dB", marks.start);
    expect(wanted.loops || marks.ends < -50, "it begins or ends at %.0f dB", marks.ends);
    return faults;
}

void DrawSpectrogram(const SoundData& sound, const std::string& pngFile)
{
    constexpr std::size_t HEIGHT = 256;
    const auto spectra = Spectra(sound);
    double loudest = 1e-12;
    for (const auto& powers : spectra)
        loudest = std::max(loudest, *std::max_element(powers.begin(), powers.end()));
    const std::size_t width = spectra.size();
    std::vector<png_byte> pixels(width * HEIGHT * 3);
    for (std::size_t x = 0; x < width; ++x)
        for (std::size_t y = 0; y < HEIGHT; ++y) {
            // Rows rise by equal ratios: at 48,000 Hz row 0 starts at bin 2.56 and the last row
            // ends at 682.7.
            const auto binOf = [&](double row) {
                return 60 * std::pow(16000.0 / 60, row / HEIGHT) * WINDOW / sound.rate;
            };
            const auto from = static_cast<std::size_t>(binOf(static_cast<double>(y)));
            // Low rows are narrower than a bin, so each takes at least one, and neighbours may
            // show the same bin.
            const auto to = std::max(from + 1, static_cast<std::size_t>(binOf(static_cast<double>(y + 1))));
            const double power = *std::max_element(&spectra[x][from], &spectra[x][std::min(to, WINDOW / 2)]);
            // 40 dB below the loudest gives 0.5; 80 dB or more below gives 0.
            const double level = std::clamp(1 + ToDecibels(power / loudest) / 80, 0.0, 1.0);
            // The picture stores its top row first, while y counts from the bottom.
            png_byte* pixel = &pixels[((HEIGHT - 1 - y) * width + x) * 3];
            pixel[0] = static_cast<png_byte>(255 * std::clamp(level * 2 - 0.4, 0.0, 1.0));
            pixel[1] = static_cast<png_byte>(255 * std::clamp(level * 2 - 1, 0.0, 1.0));
            pixel[2] = static_cast<png_byte>(
                255 * std::clamp(level < 0.5 ? level * 1.4 : level * 2 - 1 + (1 - level) * 0.8, 0.0, 1.0));
        }
    png_image image = {};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(width);
    image.height = HEIGHT;
    image.format = PNG_FORMAT_RGB;
    // A row stride of 0 means rows without gaps, as pixels has them. The call returns 0 when it
    // fails.
    if (!png_image_write_to_file(&image, pngFile.c_str(), 0, pixels.data(), 0, nullptr))
        throw std::runtime_error(pngFile + " cannot be written");
}
