// Makes the game's sounds from the sources in game/source. Run in game/.
//
//   sounds effect LIST FILE            the effect that the file is named after; the list says how loud it is
//   sounds speech VOICES LINES FILE    the spoken line that the file is named after, and its ".LIP" file
//   sounds music NOTES FILE            a piece
//   sounds marks                       measures all of them; what a sound lacks stands behind it, and the exit code is 1
//   sounds draw FOLDER                 a spectrogram of each

#include "Effects.h"
#include "Marks.h"
#include "Music.h"
#include "Speech.h"
#include "Table.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <stdexcept>

constexpr const char* EFFECTS = "source/sounds/Effects.txt";

// The row holds the name, the kind and the word "loop"; anything else in the third place means
// that the sound plays once. A kind that is not in KINDS throws.
static Wanted ReadWanted(const Row& effect)
{
    // Nearer to 0 is louder: engines at -18 stand out most, ticking at -40 least.
    static constexpr struct {
        const char* kind;
        double loudness;
    } KINDS[] = {{"blast", -19}, {"weapon", -22}, {"engine", -18}, {"interface", -32}, {"ticking", -40}};
    for (const auto& [kind, loudness] : KINDS)
        if (effect[1] == kind)
            return {loudness, false, effect[2] == "loop", false};
    throw std::runtime_error("\"" + effect[1] + "\" is no kind of effect");
}

static void MakeEffect(const std::string& list, const std::string& file)
{
    const std::string name = std::filesystem::path(file).stem().string();
    // The row is read before anything is made, so an unknown kind ends the run without touching
    // the output file.
    const Wanted wanted = ReadWanted(FindRow(ReadTable(list, 3), name));
    // A new list of effects has to be added here too, or its names end in the error below. The
    // first effect with the name is taken.
    for (const EffectList& effects :
         {INTERFACE_EFFECTS, TRIMMER_EFFECTS, SNUFFER_EFFECTS, SPACE_EFFECTS, ENGINE_EFFECTS})
        for (const Effect& effect : effects)
            if (effect.name == name) {
                SoundData sound;
                sound.channels = {effect.make()};
                SetLoudness(sound, wanted.loudness, false);
                // A loop must not fade, or each round would have a dip at the seam.
                if (!wanted.loops)
                    FadeEnds(sound);
                WriteSound(file, sound);
                return;
            }
    throw std::runtime_error("no function makes the effect \"" + name + "\"");
}

namespace {

struct Made {
    std::string file;
    Wanted wanted;
};

} // namespace

static std::vector<std::filesystem::path> Sources(const char* folder)
{
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        files.push_back(entry.path());
    // A directory is listed in no particular order; sorting gives the table of marks the same
    // order on each run.
    std::sort(files.begin(), files.end());
    return files;
}

// Effects and music are derived from their sources, so a sound that was never made still has its
// entry. Speech is found by looking for finished files, and the ending keeps other files in those
// folders out.
static std::vector<Made> AllSounds()
{
    std::vector<Made> sounds;
    for (const Row& effect : ReadTable(EFFECTS, 3))
        sounds.push_back({"data/Sounds/" + effect[0] + ".wav", ReadWanted(effect)});
    for (const auto& notes : Sources("source/music"))
        sounds.push_back({"data/Sounds/Music/" + notes.stem().string() + ".flac",
                          {MUSIC_LOUDNESS, true, PieceLoops(notes.string()), true}});
    for (const auto& entry : std::filesystem::recursive_directory_iterator("sfx"))
        if (entry.path().extension() == ".wav")
            sounds.push_back({entry.path().string(), {-18, true, false, true}});
    return sounds;
}

static int ShowMarks()
{
    std::printf("%-50s %6s %7s %7s %6s %5s %5s %5s\n", "", "length", "moment", "whole", "peak", "beep", "hiss", "seam");
    int faulty = 0;
    for (const auto& [file, wanted] : AllSounds()) {
        const SoundData sound = ReadSound(file);
        const Marks marks = Measure(sound);
        std::printf("%-50s %4.1f s %7.1f %7.1f %6.1f %5.2f %3.0f %%", file.c_str(), sound.GetSeconds(),
                    marks.loudestMoment, marks.whole, marks.peak, marks.beep, marks.hiss * 100);
        // Both formats are six characters wide, so the columns stay aligned. For a sound that does
        // not loop the seam is passed but not printed; printf ignores arguments beyond its format.
        std::printf(wanted.loops ? " %5.1f" : "      ", marks.seam);
        const auto faults = FindFaults(marks, wanted);
        for (const std::string& fault : faults)
            std::printf(" - %s", fault.c_str());
        std::printf("\n");
        // A bool adds 0 or 1, so this counts sounds and not faults: one sound with three faults
        // adds 1.
        faulty += !faults.empty();
    }
    if (faulty)
        std::printf("%d of them are not as they should be.\n", faulty);
    return faulty ? 1 : 0;
}

static void DrawAll(const std::filesystem::path& folder)
{
    std::filesystem::create_directories(folder);
    // Pictures are named by the stem alone: "data/Sounds/UIBeep.wav" becomes "UIBeep.png" in the
    // folder.
    for (const auto& [file, wanted] : AllSounds())
        DrawSpectrogram(ReadSound(file), (folder / std::filesystem::path(file).stem()).string() + ".png");
}

// Each command is taken only with its exact number of words; otherwise the usage is shown and the
// code is 2. The commands that make something report failure by throwing, which main turns into 1,
// while marks returns its own code.
static int Run(const std::vector<std::string>& words)
{
    const std::string command = words.empty() ? "" : words[0];
    if (command == "effect" && words.size() == 3)
        MakeEffect(words[1], words[2]);
    else if (command == "speech" && words.size() == 4)
        MakeSpeech(words[1], words[2], words[3]);
    else if (command == "music" && words.size() == 3)
        MakeMusic(words[1], words[2]);
    else if (command == "draw" && words.size() == 2)
        DrawAll(words[1]);
    else if (command == "marks" && words.size() == 1)
        return ShowMarks();
    else {
        std::fprintf(
            stderr,
            "usage: sounds effect LIST FILE | speech VOICES LINES FILE | music NOTES FILE | marks | draw FOLDER\n");
        return 2;
    }
    return 0;
}

int main(int count, char** words)
{
    try {
        // The program's own name is left out, so words[0] in Run is the command.
        return Run({words + 1, words + count});
    } catch (const std::exception& error) {
        // The last word is the output file for effect, speech and music, so the message begins
        // with the sound that could not be made.
        std::fprintf(stderr, "%s: %s.\n", words[count - 1], error.what());
        return 1;
    }
}
