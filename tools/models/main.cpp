// Makes the game's models, and pictures to judge them by. Run in game/.
//
//   modelmaker SOURCE MODEL                     a model file from its description source/models/*.cpp
//   modelmaker TABLE ANIMATION                  an animation file from a table of poses source/animations/*.txt
//   modelmaker sheet PICTURE MODEL ...          draws model files from all sides, into a PNG picture
//   modelmaker view PICTURE MODEL X Y Z X Y Z   draws one from a place towards another

#include "tools/models/AnimationBuild.h"
#include "tools/models/FigureBuild.h"
#include "tools/models/HullBuild.h"
#include "tools/models/PropSource.h"
#include "tools/models/RoomBuild.h"
#include "tools/models/Sheet.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <string_view>
#include <variant>

namespace {

// The type of the pointer that an entry holds decides which builder runs. There is no separate
// field for the kind, so the two cannot disagree.
struct Entry {
    std::string_view name;
    std::variant<const HullSource*, const RoomSource*, const FigureSource*, const ScreenSource*, const LightsSource*>
        source;
};

} // namespace

// Build compares these names with the output file's name, letter for letter and case included:
// "asteroid1" is found, "Asteroid1" is not. The first match ends the search, so a name repeated
// further down would have no effect.
constexpr Entry models[] = {
    {"Beacon", &beacon},
    {"Box", &box},
    {"Chain", &chain},
    {"Chandler", &chandler},
    {"ColdWick", &coldWick},
    {"DarkGreatLight", &darkGreatLight},
    {"DriftingLight", &driftingLight},
    {"GreatLight", &greatLight},
    {"HarbourOffice", &harbourOffice},
    {"Lampwright", &lampwright},
    {"Lighthall", &lighthall},
    {"Probe", &probe},
    {"RaiderCabin", &raiderCabin},
    {"Sedge", &sedge},
    {"Snuffer", &snuffer},
    {"Taper", &taper},
    {"Wheelhouse", &wheelhouse},
    {"Austerby", &austerby},
    {"AusterbyBody", &austerbyBody},
    {"Desmayne", &desmayne},
    {"DesmayneBody", &desmayneBody},
    {"Kessimar", &kessimar},
    {"KessimarBody", &kessimarBody},
    {"Pellanwise", &pellanwise},
    {"PellanwiseBody", &pellanwiseBody},
    {"Quorlen", &quorlen},
    {"QuorlenBody", &quorlenBody},
    {"Thurlwick", &thurlwick},
    {"ThurlwickBody", &thurlwickBody},
    {"Tolliveck", &tolliveck},
    {"TolliveckBody", &tolliveckBody},
    {"Varrowby", &varrowby},
    {"VarrowbyBody", &varrowbyBody},
    {"Viewscreen", &viewscreen},
    {"asteroid", &asteroids[0]},
    {"asteroid1", &asteroids[1]},
    {"asteroid2", &asteroids[2]},
    {"asteroid3", &asteroids[3]},
    {"character_lighting", &characterLighting},
};
// There is one overload for each pointer type in Entry's variant. std::visit compiles its lambda
// for all of them, so a type added there without a Make of its own stops the build instead of
// failing at run time.
static bool Make(const HullSource* source, const std::string& file) { return BuildHull(*source, file); }
static bool Make(const FigureSource* source, const std::string& file) { return BuildFigure(*source, file); }
static bool Make(const LightsSource* source, const std::string& file) { return BuildLights(*source, file); }
static bool Make(const ScreenSource* source, const std::string& file) { return BuildScreen(*source, file); }
static bool Make(const RoomSource* source, const std::string& file) { return BuildRoom(*source, file); }

static bool Build(std::string_view source, const std::string& file)
{
    // Only the ending of the source is looked at. The descriptions of models are already linked
    // into the program, so for them the output file's name does the choosing and the source path
    // is not used further.
    if (source.ends_with(".txt"))
        return BuildAnimation(std::string(source), file);
    std::string_view name = file;
    // Without a slash rfind gives npos, and npos + 1 wraps round to 0, so nothing is cut off.
    name.remove_prefix(name.rfind('/') + 1);
    // "Box.x" has its dot at 3 of 5 characters, so two go and "Box" remains. Without a dot
    // std::min turns npos into the full size and nothing goes; npos itself would wrap round to one
    // character more than there are.
    name.remove_suffix(name.size() - std::min(name.rfind('.'), name.size()));
    for (const Entry& entry : models)
        if (name == entry.name)
            return std::visit([&](const auto* what) { return Make(what, file); }, entry.source);
    std::fprintf(stderr, "modelmaker: %s is not in the list of main.cpp.\n", file.c_str());
    return false;
}

int main(int argc, char** argv)
{
    if (argc > 3 && std::string_view(argv[1]) == "sheet")
        return DrawSheet(argv[2], {argv + 3, argv + argc}) ? 0 : 1;
    if (argc == 10 && std::string_view(argv[1]) == "view") {
        // Text that is no number counts as 0, since strtof is given no place to report where it
        // stopped.
        const auto number = [&](int i) { return std::strtof(argv[i], nullptr); };
        return DrawView(argv[2], argv[3], {number(4), number(5), number(6)}, {number(7), number(8), number(9)}) ? 0 : 1;
    }
    if (argc == 3)
        return Build(argv[1], argv[2]) ? 0 : 1;
    // Reached when none of the forms above fits. The exit code 2 stands for a wrong call, 1 for a
    // result that could not be made.
    std::fprintf(
        stderr,
        "modelmaker SOURCE MODEL, modelmaker sheet PICTURE MODEL ..., or modelmaker view PICTURE MODEL X Y Z X Y Z\n");
    return 2;
}
