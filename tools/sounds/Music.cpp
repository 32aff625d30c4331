/*
 * Turns a piece written as text into a sound file. ReadPiece makes parts with notes timed in
 * ticks, Play writes them as MIDI and has fluidsynth render that, and MakeMusic cuts, levels and
 * stores the result. A looping piece is played three times so that CutRound can take the middle
 * round; any other is played once and loses its silent tail in CutSilence.
 */
#include "Music.h"

#include "Marks.h"
#include "Program.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <fstream>
#include <sstream>
#include <stdexcept>

constexpr const char* SOUND_FONT = "/usr/share/sounds/sf3/MuseScore_General_Lite.sf3";

constexpr int TICKS = 480;              // of a beat
constexpr int BEATS = 8;                // of a phrase
// 96 beats a minute, the same tempo as the 625,000 microseconds in MidiTrack::Write. If only one
// changed, CutRound would cut beside the beat.
constexpr int SAMPLES = RATE * 60 / 96; // of a beat

namespace {

struct Note {
    int key;           // 60 = C4
    int start, length; // ticks
    int strength;
};

struct Part {
    int instrument = 0, loudness = 0, side = 0;
    std::vector<Note> notes;
    int phrases = 0;
};

struct Piece {
    bool loops = false;
    std::vector<Part> parts;
};

} // namespace

// The place of a letter in LETTERS is its distance from C in half tones, with blanks for the black
// keys: A4 gives 9 + 12 * 5 = 69. Names run from C0, which is 12, to B8, which is 119.
static int ToKey(const std::string& name)
{
    static const std::string LETTERS = "C D EF G A B";
    const std::size_t letter = name.size() == 2 ? LETTERS.find(name[0]) : std::string::npos;
    if (letter == std::string::npos || name[0] == ' ' || name[1] < '0' || name[1] > '8')
        throw std::runtime_error("\"" + name + "\" is no note");
    return static_cast<int>(letter) + 12 * (name[1] - '0' + 1);
}

// One phrase, perhaps several times: "2 D4+A4:4 -:2 C5:2".
static void ReadPhrase(const std::string& line, Part& part, int& strength)
{
    // In the example D4 and A4 start at tick 0 and last 4 * 480 - 12 = 1908 ticks, the rest only
    // moves beat on, and C5 starts at 2880. The repeat starts 3840 ticks later.
    std::istringstream words(line);
    std::vector<Note> notes;
    int times = 1;
    double beat = 0;
    for (std::string word; words >> word;) {
        if (word == "soft" || word == "plain" || word == "loud") {
            // Holds for later lines of the part too, as strength belongs to the caller.
            strength = word == "soft" ? 52 : word == "plain" ? 76 : 104;
            continue;
        }
        const std::size_t colon = word.find(':');
        if (colon == std::string::npos) {
            times = std::stoi(word);
            continue;
        }
        const double beats = std::stod(word.substr(colon + 1));
        std::istringstream chord(word.substr(0, colon));
        // The 12 ticks taken off release a key before the next note can strike it again.
        for (std::string name; std::getline(chord, name, '+');)
            if (name != "-")
                notes.push_back(
                    {ToKey(name), static_cast<int>(beat * TICKS), static_cast<int>(beats * TICKS) - 12, strength});
        beat += beats;
    }
    if (beat == 0)
        return; // only told how strong the next ones are
    if (std::abs(beat - BEATS) > 1e-6)
        throw std::runtime_error("a phrase has " + std::to_string(BEATS) + " beats, unlike \"" + line + "\"");
    for (; times > 0; --times, ++part.phrases)
        for (Note note : notes) {
            // This is a copy, so every repeat adds its offset to the time within the phrase.
            note.start += part.phrases * BEATS * TICKS;
            part.notes.push_back(note);
        }
}

static Piece ReadPiece(const std::string& file)
{
    std::ifstream in(file);
    if (!in)
        throw std::runtime_error(file + " cannot be read");
    Piece piece;
    int strength = 76;
    for (std::string line; std::getline(in, line);) {
        if (line.empty() || line[0] == '#')
            continue;
        std::istringstream words(line);
        std::string first, name;
        words >> first;
        if (first == "loop" || first == "once") {
            piece.loops = first == "loop";
        } else if (first == "part") {
            Part& part = piece.parts.emplace_back();
            // Otherwise a part would begin with the strength that the one before ended with.
            strength = 76;
            if (!(words >> name >> part.instrument >> part.loudness >> part.side))
                throw std::runtime_error("a part has name, instrument, loudness and side, unlike \"" + line + "\"");
        } else if (piece.parts.empty()) {
            throw std::runtime_error("notes come after a part, not as \"" + line + "\"");
        } else {
            ReadPhrase(line, piece.parts.back(), strength);
        }
    }
    // Play takes the length of a round from the first part, so the others must match it. Without
    // parts this loop does nothing and the next check reports it.
    for (const Part& part : piece.parts)
        if (part.phrases != piece.parts[0].phrases || part.phrases == 0)
            throw std::runtime_error("all parts have the same number of phrases, not " +
                                     std::to_string(piece.parts[0].phrases) + " and " + std::to_string(part.phrases));
    // MIDI has 16 channels, and Play skips the one for drums.
    if (piece.parts.empty() || piece.parts.size() > 15)
        throw std::runtime_error("a piece has 1 to 15 parts");
    return piece;
}

namespace {

// A MIDI file with one track: every event is a time and three bytes.
class MidiTrack {
public:
    void Add(int tick, int status, int first, int second) { events.push_back({tick, status, first, second}); }

    void Write(const std::string& file, int lastTick)
    {
        // Keys are let go before they are struck again.
        std::stable_sort(events.begin(), events.end(), [](const Event& a, const Event& b) {
            // Events that tie keep the order in which they were added, so Play's settings at tick
            // 0 stay ahead of the notes on their channel.
            return a.tick != b.tick ? a.tick<b.tick : (a.status < 0x90)>(b.status < 0x90);
        });
        // The length is given because the text begins with a zero byte.
        std::string track("\x00\xFF\x51\x03\x09\x89\x68", 7); // 625,000 microseconds a beat
        int now = 0;
        for (const Event& event : events) {
            PutTime(track, event.tick - now);
            now = event.tick;
            track += static_cast<char>(event.status);
            track += static_cast<char>(event.first);
            // A change of instrument, 0xC0, carries one byte of data; notes and controls carry
            // two.
            if (event.status < 0xC0)
                track += static_cast<char>(event.second);
        }
        // lastTick must not lie before the last event, since times are stored as differences of 0
        // or more.
        PutTime(track, lastTick - now);
        track.append("\xFF\x2F\x00", 3);
        std::ofstream out(file, std::ios::binary);
        // The header announces format 0 and one track. Numbers go out high byte first, so 480
        // becomes 1 and 224.
        out.write("MThd\0\0\0\6\0\0\0\1", 12)
            << static_cast<char>(TICKS >> 8) << static_cast<char>(TICKS & 255) << "MTrk";
        for (int shift = 24; shift >= 0; shift -= 8)
            out << static_cast<char>(track.size() >> shift & 255);
        out << track;
    }

private:
    struct Event {
        int tick, status, first, second;
    };

    // Writes seven bits a byte, highest first, with the top bit set on all but the last: 480
    // becomes 0x83 0x60.
    static void PutTime(std::string& track, int ticks)
    {
        for (int shift = 21; shift > 0; shift -= 7)
            if (ticks >> shift)
                track += static_cast<char>(0x80 | (ticks >> shift & 0x7F));
        track += static_cast<char>(ticks & 0x7F);
    }

    std::vector<Event> events;
};

} // namespace

static SoundData Play(const Piece& piece, int rounds)
{
    MidiTrack track;
    const int round = piece.parts[0].phrases * BEATS * TICKS;
    int channel = 0;
    for (const Part& part : piece.parts) {
        // Instruments count from 1 in the text and from 0 in MIDI.
        track.Add(0, 0xC0 | channel, part.instrument - 1, 0);
        track.Add(0, 0xB0 | channel, 7, part.loudness);
        track.Add(0, 0xB0 | channel, 10, 64 + part.side);
        track.Add(0, 0xB0 | channel, 91, 50); // reverb
        track.Add(0, 0xB0 | channel, 93, 0);
        for (int r = 0; r < rounds; ++r)
            for (const Note& note : part.notes) {
                track.Add(r * round + note.start, 0x90 | channel, note.key, note.strength);
                track.Add(r * round + note.start + note.length, 0x80 | channel, note.key, 0);
            }
        channel += channel == 8 ? 2 : 1; // the tenth is for drums
    }
    // Must outlive ReadSound below, since its destructor removes the files.
    const WorkFolder folder;
    // Eight more beats let the last notes and the reverb die away.
    const int end = rounds * round + 8 * TICKS;
    track.Write(folder.File("piece.mid"), end);
    RunProgram({"fluidsynth", "-niq",
                "-r",         std::to_string(RATE),
                "-g",         "0.4",
                "-R",         "1",
                "-C",         "0",
                "-o",         "synth.reverb.room-size=0.7",
                "-T",         "wav",
                "-O",         "float",
                "-F",         folder.File("piece.wav"),
                SOUND_FONT,   folder.File("piece.mid")});
    SoundData sound = ReadSound(folder.File("piece.wav"));
    // Fluidsynth exits with 0 when the disk was full.
    if (sound.GetLength() < static_cast<std::size_t>(end / TICKS) * SAMPLES)
        throw std::runtime_error("fluidsynth has written only a part of the piece");
    return sound;
}

// The second of three rounds: its start holds the echo of the end.
static void CutRound(SoundData& sound, int phrases)
{
    constexpr std::size_t BLEND = RATE / 50;
    const auto length = static_cast<std::size_t>(phrases) * BEATS * SAMPLES;
    for (Samples& channel : sound.channels) {
        // Play has made sure of more samples than this, so only the tail goes and reading from 2 *
        // length on stays in range.
        channel.resize(3 * length);
        Samples round(channel.begin() + static_cast<std::ptrdiff_t>(length),
                      channel.begin() + static_cast<std::ptrdiff_t>(2 * length));
        // The first 20 ms fade from what followed the round to the round's own start. At i = 0 the
        // sample is channel[2 * length], the one that came right after the round's last, so the
        // jump back goes unheard.
        for (std::size_t i = 0; i < BLEND; ++i) {
            const float share = static_cast<float>(i) / BLEND;
            round[i] = share * round[i] + (1 - share) * channel[2 * length + i];
        }
        channel = std::move(round);
    }
}

static void CutSilence(SoundData& sound)
{
    // Carried from channel to channel, so it ends behind the last audible sample of them all and
    // the channels stay equally long.
    std::size_t end = 0;
    for (const Samples& channel : sound.channels)
        for (std::size_t i = end; i < channel.size(); ++i)
            if (std::abs(channel[i]) > 0.0005f)
                end = i + 1;
    for (Samples& channel : sound.channels)
        channel.resize(end);
    FadeEnds(sound);
}

void MakeMusic(const std::string& notesFile, const std::string& soundFile)
{
    const Piece piece = ReadPiece(notesFile);
    SoundData sound = Play(piece, piece.loops ? 3 : 1);
    if (piece.loops)
        CutRound(sound, piece.parts[0].phrases);
    // Comes before CutSilence, whose threshold is a fixed height. A loop gets no fade, as that
    // would open its seam.
    SetLoudness(sound, MUSIC_LOUDNESS, true);
    if (!piece.loops)
        CutSilence(sound);
    WriteSound(soundFile, sound);
}

// Reads the whole piece, so a malformed one throws here too.
bool PieceLoops(const std::string& notesFile) { return ReadPiece(notesFile).loops; }
