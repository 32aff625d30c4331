/*
 * Turns a line of text into a finished sound file and the mouth shapes that go with it. MakeSpeech
 * looks up the line and its speaker, lets Festival or Flite speak, and sends the samples through
 * Resample, SetPitch, CutFirstPause, Brighten and AtPlace before it levels, fades and writes them.
 * The phones travel beside the samples with their times in seconds: a step that stretches the
 * sound or cuts its start must do the same to them, or the lips run out of step. From Resample on,
 * the samples are at RATE.
 */
#include "Speech.h"

#include "Marks.h"
#include "Program.h"
#include "Table.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <numbers>
#include <sstream>
#include <stdexcept>

constexpr double SPEECH_LOUDNESS = -18;

namespace {

// What is spoken at one time, up to its end in seconds. "pau" is silence.
struct Phone {
    std::string name;
    // A phone begins where the one before it ends, and the first at 0, so one amount taken from
    // all ends keeps the row whole.
    double end;
};

struct Spoken {
    SoundData sound;
    std::vector<Phone> phones;
};

} // namespace

// The women's voice.
static Spoken AskFestival(const std::string& words, double pace)
{
    const WorkFolder folder;
    // The stream is a temporary and closes at the end of this statement, before Festival reads the
    // script. The words stand inside a Scheme string, which is why MakeSpeech refuses quotation
    // marks and backslashes first.
    std::ofstream(folder.File("line.scm"))
        << "(voice_cmu_us_slt_arctic_hts)\n"
        << "(set! hts_engine_params (append hts_engine_params (list '(\"-r\" " << pace << "))))\n"
        << "(set! line (utt.synth (Utterance Text \"" << words << "\")))\n"
        << "(utt.save.wave line \"" << folder.File("line.wav") << "\")\n"
        << "(utt.save.segs line \"" << folder.File("line.segs") << "\")\n";
    RunProgram({"festival", "-b", folder.File("line.scm")});
    Spoken spoken{ReadSound(folder.File("line.wav")), {}};
    std::ifstream phones(folder.File("line.segs"));
    std::string name;
    std::getline(phones, name); // "#"
    // A line holds the end, a number that is not used, and the name. Reading stops at the first
    // line of another form.
    for (double end, color; phones >> end >> color >> name;)
        spoken.phones.push_back({name, end});
    return spoken;
}

// The men's voices.
static Spoken AskFlite(const std::string& voice, const std::string& words, double pace)
{
    const WorkFolder folder;
    const std::string file = folder.File("line.wav");
    // Flite prints the phones as name:end. It wants a length where the table has a speed, hence
    // the inverse: a pace of 1.25 becomes a stretch of 0.8.
    std::istringstream phones(
        RunProgram({"flite", "-voice", voice, "--setf", "duration_stretch=" + std::to_string(1 / pace), "-psdur", "-t",
                    words, "-o", file}));
    Spoken spoken{ReadSound(file), {}};
    for (std::string phone; phones >> phone;) {
        const std::size_t colon = phone.find(':');
        spoken.phones.push_back({phone.substr(0, colon), std::stod(phone.substr(colon + 1))});
    }
    return spoken;
}

// The engines begin with a pause, and an answer that comes late sounds slow-witted.
static void CutFirstPause(Samples& voice, std::vector<Phone>& phones)
{
    constexpr double KEPT = 0.02; // seconds; some consonants begin early
    if (phones.empty() || phones.front().name != "pau" || phones.front().end <= KEPT)
        return;
    // A pause of 0.22 s loses 0.2 s, or 9600 samples, and the phones move forward by as much. The
    // pause itself stays in the list and now ends at 0.02.
    const double cut = phones.front().end - KEPT;
    voice.erase(voice.begin(), voice.begin() + std::min(std::lround(cut * RATE), std::ssize(voice)));
    for (Phone& phone : phones)
        phone.end -= cut;
}

// The same at 48,000 samples a second and `longer` times as long: a longer throat, a lower voice.
static Samples Resample(const Samples& in, int rate, double longer)
{
    constexpr int REACH = 24;
    // `step` is how far the input moves for one output sample: from 16,000 a second and 1.1 times
    // as long, 16000 / 52800 = 0.303. Above 1 the sound loses samples, and `cut` lowers the
    // filter's edge so that high tones do not fold back as false ones.
    const double step = rate / (longer * RATE), cut = std::min(1.0, 1 / step);
    Samples out(static_cast<std::size_t>(static_cast<double>(in.size()) / step));
    for (std::size_t i = 0; i < out.size(); ++i) {
        const double at = static_cast<double>(i) * step;
        const auto middle = static_cast<std::ptrdiff_t>(at);
        double sum = 0;
        // A sinc under a Hann window, over up to 48 input samples around `at`. The window reaches
        // 0 at a distance of REACH, so samples enter and leave without a step; beyond either end
        // of the input nothing is added.
        for (std::ptrdiff_t k = std::max<std::ptrdiff_t>(middle - REACH + 1, 0);
             k <= middle + REACH && k < std::ssize(in); ++k) {
            const double x = std::numbers::pi * (at - static_cast<double>(k));
            const double shape = 0.5 + 0.5 * std::cos(x / REACH);
            sum += in[static_cast<std::size_t>(k)] * shape * (std::abs(x) < 1e-9 ? cut : std::sin(x * cut) / x);
        }
        out[i] = static_cast<float>(sum);
    }
    return out;
}

// The pitch period of the voice around a position, in samples; 0 where it is unvoiced.
static double FindPeriod(const Samples& voice, std::size_t at)
{
    // Lags of 120 to 738 samples, that is pitches from 400 down to 65 Hz. Comparing every fourth
    // sample is enough for that and saves time.
    constexpr std::size_t SHORTEST = RATE / 400, LONGEST = RATE / 65, STEP = 4;
    // The comparison reads up to two of the longest periods ahead. The last 31 ms therefore count
    // as unvoiced.
    if (at + 2 * LONGEST + 4 >= voice.size())
        return 0;
    const auto likeness = [&](std::size_t lag) {
        // The tiny start values keep silence from dividing 0 by 0; its likeness is then 0.
        double same = 0, first = 1e-9, second = 1e-9;
        for (std::size_t i = at; i < at + LONGEST; i += STEP) {
            same += voice[i] * voice[i + lag];
            first += voice[i] * voice[i];
            second += voice[i + lag] * voice[i + lag];
        }
        return same / std::sqrt(first * second);
    };
    double best = 0.6, period = 0;
    for (std::size_t lag = SHORTEST; lag <= LONGEST; lag += 2)
        // Two waves are as like as one: a longer lag must be clearly better.
        if (const double like = likeness(lag); like > best + (period > 0 ? 0.04 : 0))
            best = like, period = static_cast<double>(lag);
    return period;
}

// Shifts a voice's mean pitch and keeps its formants, by overlap-adding single periods closer or wider (PSOLA).
static Samples SetPitch(const Samples& voice, double pitch)
{
    constexpr std::size_t HOP = RATE / 100;
    std::vector<double> periods, voiced;
    for (std::size_t at = 0; at < voice.size(); at += HOP) {
        periods.push_back(FindPeriod(voice, at));
        if (periods.back() > 0)
            voiced.push_back(periods.back());
    }
    // Also the way out for an empty voice, so that `marks` below has at least one entry.
    if (voiced.empty())
        return voice;
    // The median, because a few periods found at double or half their length would pull a mean
    // away.
    std::nth_element(voiced.begin(), voiced.begin() + std::ssize(voiced) / 2, voiced.end());
    // A median period of 400 samples is 120 Hz; for a wanted pitch of 150 the periods must come
    // 1.25 times as close.
    const double closer = pitch * voiced[voiced.size() / 2] / RATE;

    // Where each wave has its peak; in noise, a mark every 5 ms.
    std::vector<std::size_t> marks;
    std::vector<bool> swings;
    for (std::size_t at = 0; at < voice.size();) {
        const double period = periods[std::min(at / HOP, periods.size() - 1)];
        const std::size_t step = period > 0 ? static_cast<std::size_t>(period) : RATE / 200;
        std::size_t mark = at;
        if (period > 0) {
            // The next peak is sought a fifth of a period around the place where it is due, but
            // never nearer to the last mark than half a period. So the marks always rise, and
            // their differences below cannot wrap around.
            const std::size_t from =
                marks.empty() ? at : std::max(at - std::min(at, step / 5), marks.back() + step / 2);
            // At the start and after noise no peak is due anywhere yet, so a whole period is
            // searched.
            const std::size_t to = std::min(at + (marks.empty() || !swings.back() ? step : step / 5), voice.size() - 1);
            mark = from;
            for (std::size_t i = from; i <= to; ++i)
                if (voice[i] > voice[mark])
                    mark = i;
        }
        marks.push_back(mark);
        swings.push_back(period > 0);
        at = mark + step;
    }

    // As long as the input: periods are used twice or left out to fill the time, and the phones'
    // ends stay true.
    Samples out(voice.size(), 0);
    std::size_t nearest = 0;
    for (double at = static_cast<double>(marks[0]); at < static_cast<double>(voice.size());) {
        while (nearest + 1 < marks.size() && std::abs(static_cast<double>(marks[nearest + 1]) - at) <
                                                 std::abs(static_cast<double>(marks[nearest]) - at))
            ++nearest;
        const std::size_t next = std::min(nearest + 1, marks.size() - 1);
        // Two marks that lie close, or a single one, would give a step near 0; 60 samples is the
        // least.
        const double period = std::max(static_cast<double>(marks[next] - marks[next - (next > 0)]), 60.0);
        const double step = swings[nearest] ? period / closer : period;
        const auto reach = static_cast<std::ptrdiff_t>(period);
        for (std::ptrdiff_t i = -reach; i < reach; ++i) {
            const std::ptrdiff_t from = static_cast<std::ptrdiff_t>(marks[nearest]) + i, to = std::lround(at) + i;
            if (from < 0 || from >= std::ssize(voice) || to < 0 || to >= std::ssize(out))
                continue;
            // Two periods wide and 1 in the middle. Windows one period apart add up to 1, so
            // noise, whose spacing is kept, holds its level.
            const double shape = 0.5 + 0.5 * std::cos(std::numbers::pi * static_cast<double>(i) / period);
            out[static_cast<std::size_t>(to)] += static_cast<float>(shape * voice[static_cast<std::size_t>(from)]);
        }
        at += step;
    }
    return out;
}

// Faces know 149 signs of the phonetic alphabet by their place in this row: nothing, "_", A to Z, a to z, U+00F0, then
// U+0250 and up. Each phone of the engines gets the sign whose mouth fits. The signs d and n would shut the lips, so
// these phones get t.
static std::int32_t ToSign(const std::string& phone)
{
    static constexpr struct {
        const char* phones;
        char32_t sign;
    } SIGNS[] = {
        {"pau", U'_'},      {"aa", U'\u0251'},
        {"ae ay aw", U'a'}, {"ah", U'\u0250'},
        {"ao", U'\u0254'},  {"ax", U'\u0259'},
        {"eh ey", U'e'},    {"er", U'\u025A'},
        {"ih iy", U'i'},    {"ow oy", U'o'},
        {"uh uw", U'u'},    {"b", U'b'},
        {"p", U'p'},        {"m", U'm'},
        {"f", U'f'},        {"v", U'v'},
        {"t d n", U't'},    {"k", U'k'},
        {"g ng", U'g'},     {"s th", U's'},
        {"z", U'z'},        {"sh zh ch jh", U'\u0283'},
        {"dh", U'\u00F0'},  {"hh", U'h'},
        {"l", U'l'},        {"r", U'r'},
        {"w", U'w'},        {"y", U'j'},
    };
    // A phone that is not in the table keeps the sign of silence. The spaces around the names
    // below prevent "s" from being found in "sh".
    char32_t sign = U'_';
    for (const auto& entry : SIGNS)
        if ((" " + std::string(entry.phones) + " ").find(" " + phone + " ") != std::string::npos)
            sign = entry.sign;
    // "_" lies between Z and a in ASCII and would be counted as a capital below, so it leaves
    // here.
    if (sign == U'_')
        return 1;
    if (sign < 0x80)
        return static_cast<std::int32_t>(sign < U'a' ? sign - U'A' + 2 : sign - U'a' + 28);
    // "t" has given 19 + 28 = 47 above; here U+025A gives 10 + 55 = 65.
    return static_cast<std::int32_t>(sign == 0xF0 ? 54 : sign - 0x250 + 55);
}

// Records of three times four bytes: sign, start and length in seconds.
static void WriteLips(const std::string& file, const std::vector<Phone>& phones)
{
    std::ofstream out(file, std::ios::binary);
    double start = 0;
    for (const Phone& phone : phones) {
        const std::int32_t sign = ToSign(phone.name);
        const float times[] = {static_cast<float>(start), static_cast<float>(phone.end - start)};
        out.write(reinterpret_cast<const char*>(&sign), sizeof sign);
        out.write(reinterpret_cast<const char*>(times), sizeof times);
        start = phone.end;
    }
    // A stream remembers its failures, so this one test covers opening, writing and flushing.
    if (!out.flush())
        throw std::runtime_error(file + " cannot be written");
}

// The women's voice is dull: consonants need help.
static Samples Brighten(Samples voice, double more)
{
    Filter filter;
    for (float& sample : voice) {
        filter.Run(sample, 1700, 1.4);
        sample += static_cast<float>(more * filter.high);
    }
    return voice;
}

static Samples AtPlace(Samples voice, const std::string& place)
{
    // Saturate makes new overtones outside the band, so the band is cut a second time. Any other
    // place is a small room, whose tail of 0.22 s follows the last phone.
    if (place == "radio")
        return Cut(Saturate(Cut(std::move(voice), 300, 5000), 2.5), 300, 5000);
    return InRoom(Cut(std::move(voice), 90, 9000), 0.22, 2500, 0.07);
}

void MakeSpeech(const std::string& voicesFile, const std::string& linesFile, const std::string& soundFile)
{
    const std::filesystem::path path(soundFile);
    const Row line = FindRow(ReadTable(linesFile, 3), path.stem().string());
    const Row person = FindRow(ReadTable(voicesFile, 6), line[1]);
    // The engine speaks faster by `throat` because Resample makes the sound longer by it. With a
    // throat of 1.1, two seconds shrink to 1.82 and grow back to 2, and only the table's pace is
    // heard.
    const double pitch = std::stod(person[2]), throat = std::stod(person[3]), pace = std::stod(person[4]) * throat;
    if (line[2].find_first_of("\"\\") != std::string::npos)
        throw std::runtime_error("the speech engine cannot read quotation marks or backslashes: " + line[2]);

    Spoken spoken = person[1] == "slt" ? AskFestival(line[2], pace) : AskFlite(person[1], line[2], pace);
    // Flite exits with 0 when the disk was full.
    const double end = spoken.phones.empty() ? 0 : spoken.phones.back().end;
    // Both times are still the engine's own here. Once the phones are stretched below, the
    // comparison would fail for any throat far from 1.
    if (std::abs(spoken.sound.GetSeconds() - end) > 0.05)
        throw std::runtime_error("the speech engine has written only a part of the line");
    for (Phone& phone : spoken.phones)
        phone.end *= throat;
    SoundData sound;
    // Resample lowers the pitch along with the throat. SetPitch measures afterwards, so the voice
    // still lands on the pitch of the table, and it needs samples at RATE.
    Samples voice = SetPitch(Resample(spoken.sound.channels.at(0), spoken.sound.rate, throat), pitch);
    CutFirstPause(voice, spoken.phones);
    sound.channels = {AtPlace(Brighten(std::move(voice), person[1] == "slt" ? 1.2 : 0), person[5])};
    SetLoudness(sound, SPEECH_LOUDNESS, true);
    FadeEnds(sound);
    WriteSound(soundFile, sound);
    WriteLips(std::filesystem::path(path).replace_extension(".LIP").string(), spoken.phones);
}
