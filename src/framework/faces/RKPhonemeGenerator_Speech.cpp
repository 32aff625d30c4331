/*
 * Builds lip-sync files from marker files, and mouth sequences from lip-sync files or at random.
 * ConvertMarkerFile turns end frames into starts and lengths, and names into table indices.
 * GenerateSequence reads such records back, maps them to keys through the table and joins equal
 * neighbours. GenerateRandomSequence draws keys itself and can write them in the same record
 * format. Both put their entries into a new RKPhonemeSequence inside a new RKSequence.
 */
#include "framework/faces/RKPhonemeGenerator.h"

#include "framework/actions/RKSequence.h"
#include "framework/faces/RKPhonemeSequence.h"
#include "framework/streams/RKFileStream.h"
#include "platform/Format.h"
#include "platform/Random.h"
#include "platform/debug/DebugOutput.h"

#include <cmath>
#include <optional>

// How lip-sync files are made and read.

namespace {

// A record of a ".LIP" file: 12 bytes.
struct SpokenSign {
    std::int32_t sign; // index in the phoneme table, or a key
    float start;       // seconds from the start of the line
    float length;

    // Braces evaluate the three reads from left to right, in the order of the record; function
    // arguments would not guarantee that.
    static SpokenSign Read(RKFileStream& stream) { return {stream.ReadID(), stream.ReadFloat(), stream.ReadFloat()}; }
    void Write(RKFileStream& stream) const
    {
        stream.WriteID(sign);
        stream.WriteFloat(start);
        stream.WriteFloat(length);
    }
};

} // namespace

static std::vector<SpokenSign> ReadSigns(const char* file)
{
    constexpr std::int32_t recordSize = 12;
    std::vector<SpokenSign> signs;
    if (RKFileStream lips; lips.Open(file, "rb"))
        while (lips.BytesLeft() >= recordSize)
            signs.push_back(SpokenSign::Read(lips));
    return signs;
}

// A file that cannot be written is only lost.
static void WriteSigns(const char* file, const std::vector<SpokenSign>& signs)
{
    try {
        RKFileStream lips;
        if (!lips.Open(file, "wb"))
            return;
        for (const SpokenSign& sign : signs)
            sign.Write(lips);
        lips.Close();
    } catch (const RKStreamException&) {
    }
}

template <class... T> static void Tell(const char* format, T... values)
{
    if (RKPhonemeGenerator::showDebugging)
        DebugOutput(Format(format, values...));
}

// -- Marker files -----------------------------------------------------------------------------------------------------

static bool FindMark(RKFileStream& stream)
{
    constexpr std::string_view mark = "PMRK";
    for (std::size_t found = 0; !stream.Eof();) {
        const std::int8_t next = stream.ReadChar();
        // After a mismatch the character may itself begin the mark: in "PPMRK" the second P sets
        // the count to 1, not 0, so the mark is still found.
        found = next == mark[found] ? found + 1 : next == mark[0] ? 1 : 0;
        if (found == mark.size())
            return true;
    }
    return false;
}

namespace {

// A phoneme that the lip-sync tool recognised, and the frame at which it ended.
struct Mark {
    std::uint16_t frame;
    std::string name;
};

} // namespace

static std::optional<Mark> ReadMark(RKFileStream& stream)
{
    std::uint8_t head[20];
    if (stream.BytesLeft() < static_cast<std::int32_t>(sizeof head))
        return {};
    stream.Read(head, sizeof head);
    // The frame has its low byte first: 0x2C, 0x01 is 300. Byte 16 is the length of the name that
    // follows.
    Mark mark{static_cast<std::uint16_t>(head[8] | head[9] << 8), std::string(head[16], '\0')};
    if (stream.BytesLeft() < head[16])
        return {};
    stream.Read(mark.name.data(), head[16]);
    // Cuts the name at a plus sign: "A+B" becomes "A". Without one, find gives npos and the name
    // stays whole.
    mark.name.resize(std::min(mark.name.find('+'), mark.name.size()));
    return mark;
}

// An unknown name counts as the table's first sign, so its time is still filled.
static std::int32_t FindSign(std::span<const PhonemeSign> table, std::string_view name)
{
    for (std::size_t i = 0; i < table.size(); ++i)
        if (table[i].name == name)
            return static_cast<std::int32_t>(i);
    return 0;
}

bool RKPhonemeGenerator::ConvertMarkerFile(const char* from, const char* to, std::span<const PhonemeSign> table,
                                           bool append)
{
    constexpr std::int32_t rateAt = 24, headerLength = 256;
    // Read before `to` is opened for writing, since "wb" empties it.
    const std::vector<SpokenSign> earlier = append ? ReadSigns(to) : std::vector<SpokenSign>();
    RKFileStream marks, lips;
    if (!marks.Open(from, "rb") || marks.GetLength() < headerLength)
        return false;
    marks.Seek(rateAt, RKFileStream::FROM_START);
    const auto framesPerSecond = static_cast<std::uint32_t>(marks.ReadInt());
    marks.Seek(headerLength, RKFileStream::FROM_START);
    // The output is opened last, so a marker file that fails one of the checks leaves an existing
    // lip-sync file as it was.
    if (framesPerSecond == 0 || !FindMark(marks) || marks.Eof() || !lips.Open(to, "wb"))
        return false;

    for (const SpokenSign& sign : earlier)
        sign.Write(lips);
    std::uint16_t frame = 0;
    float time = earlier.empty() ? 0 : earlier.back().start + earlier.back().length;
    while (const std::optional<Mark> mark = ReadMark(marks)) {
        // From frame 65530 to 4 the difference, cut to 16 bits, is 10 frames: 0.4 seconds at 25
        // per second.
        const auto frames = static_cast<std::uint16_t>(mark->frame - frame); // the count of frames wraps
        const float length = static_cast<float>(frames) / static_cast<float>(framesPerSecond);
        SpokenSign{FindSign(table, mark->name), time, length}.Write(lips);
        time += length;
        frame = mark->frame;
    }
    lips.Close();
    return true;
}

// -- Mouths -----------------------------------------------------------------------------------------------------------

RKSequence* RKPhonemeGenerator::GenerateSequence(RKFileStream& stream, std::span<const PhonemeSign> table,
                                                 std::int32_t length)
{
    auto* mouth = new RKPhonemeSequence(this);
    const std::int32_t end = length > 0 ? length : stream.GetLength();
    SpokenSign current{-1, 0, 0}; // one shape, for as many signs as have it
    int count = 1;
    const auto add = [&] {
        Tell("Adding %d, %f for %f\n", current.sign, current.start, current.length);
        mouth->AddEntry(current.sign, current.start, current.length);
    };
    Tell("\n\n");
    while (stream.GetPos() < end && !stream.Eof()) {
        SpokenSign sign = SpokenSign::Read(stream);
        // An incomplete or non-finite record ends the reading; the signs before it are kept.
        if (stream.GetError() || !std::isfinite(sign.start) || !std::isfinite(sign.length))
            break;
        const std::int32_t place = sign.sign;
        // A negative index becomes huge as size_t, so one comparison sends both it and an index
        // past the end to the table's first sign.
        if (!table.empty())
            sign.sign =
                table[static_cast<std::size_t>(place) < table.size() ? static_cast<std::size_t>(place) : 0].mouth;
        Tell("%d -> %d, %f for %f\n", place, sign.sign, sign.start, sign.length);
        if (current.sign == -1) {
            current.sign = sign.sign;
        } else if (sign.sign != current.sign) {
            // Signs 3, 3, 5 of 0.1, 0.2 and 0.1 seconds become 3 for 0.3 and 5 for 0.1. The full
            // length is known when the shape changes.
            add();
            ++count;
            current = {sign.sign, sign.start, 0};
        }
        current.length += sign.length;
    }
    // The last shape has no successor that would add it. If no sign was read, this adds key -1,
    // for which Play finds no phoneme, so the sequence completes at once.
    add();
    Tell("%d phonemes generated to sequence\n", count);

    auto* sequence = new RKSequence;
    sequence->AppendAction(mouth);
    return sequence;
}

// Phonemes without a duration are left out: they would not advance the time in
// GenerateRandomSequence, whose loop could then run forever.
std::vector<std::int32_t> RKPhonemeGenerator::FindUsableKeys(std::int32_t lowest, std::int32_t highest) const
{
    std::vector<std::int32_t> keys;
    for (const auto& [key, phoneme] : entries)
        if (key >= lowest && key <= highest && phoneme.duration > 0)
            keys.push_back(key);
    return keys;
}

RKSequence* RKPhonemeGenerator::GenerateRandomSequence(float length, const char* file, std::int32_t lowest,
                                                       std::int32_t highest)
{
    if (!(length > 0))
        return nullptr;
    const std::vector<std::int32_t> keys = FindUsableKeys(lowest ? lowest : 1, highest ? highest : nextKey - 1);
    std::vector<SpokenSign> signs;
    for (float time = 0; !keys.empty() && time < length;) {
        const std::int32_t key = keys[static_cast<std::size_t>(Random::Below(static_cast<std::uint32_t>(keys.size())))];
        // Draws again rather than show the same mouth twice in a row. With a single key that would
        // loop forever, hence the check of the size.
        if (keys.size() > 1 && !signs.empty() && signs.back().sign == key)
            continue;
        signs.push_back({key, time, GetEntry(key)->duration});
        time += signs.back().length;
    }
    // These signs are keys, so the file must be read back by GenerateSequence with an empty table.
    if (file)
        WriteSigns(file, signs);

    auto* mouth = new RKPhonemeSequence(this);
    mouth->SetDuration(length);
    for (const SpokenSign& sign : signs)
        mouth->AddEntry(sign.sign, sign.start, sign.length);

    auto* sequence = new RKSequence;
    sequence->AddAction(mouth);
    return sequence;
}
