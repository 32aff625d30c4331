/*
 * Collects the scopes of a turn in one pre-order list and writes it only if it differs from the
 * last list with the same top text. Begin appends a scope, End fills in its timing, and the end of
 * the outermost scope hands the list to Commit. A repetition only adds its timings to the stored
 * tree; these are written when another tree replaces it or when Open is called again.
 */
#include "ai/AITreeLog.h"

#include "framework/GameClock.h"
#include "platform/files/File.h"
#include "script/PyEmbed.h"
#include "script/PyEmbed_Import.h"

#include <algorithm>
#include <map>
#include <tuple>
#include <vector>

constexpr std::string_view OVERWRITABLE_FILE = "AITree.txt";
constexpr char HOOK_MODULE[] = "AILogging";

namespace {

struct Scope {
    std::int32_t depth;
    std::string text;
    std::string timings; // "frame:milliseconds " for every repetition
};
using Tree = std::vector<Scope>; // in pre-order

struct OpenScope {
    // An index and not a pointer, because the vector can move its elements as nested scopes are
    // added.
    std::size_t index; // in the current tree
    double start;      // seconds since the start of the frame
};

struct Log {
    File file;
    bool withTimings = false;
    bool hasHook = false;
    Tree current;
    std::vector<OpenScope> openScopes;
    std::map<std::string, Tree> previousTrees; // by the text of the top scope, which names the object
};

} // namespace

static Log treeLog;
// Starts at 1, because AILogScope uses 0 for a scope that was never begun.
static std::int32_t currentSession = 1;

static void Write(const Tree& tree, bool withTimings)
{
    for (const Scope& scope : tree) {
        const std::string indent(2 * static_cast<std::size_t>(scope.depth), ' ');
        treeLog.file.Write(indent + scope.text + "\n");
        if (withTimings)
            treeLog.file.Write(indent + scope.timings + "\n");
    }
    treeLog.file.Write("\n\n");
}

static void WriteTimings(const Tree& tree)
{
    if (treeLog.withTimings && !tree.empty())
        Write(tree, true);
}

static bool HaveSameShape(const Tree& a, const Tree& b)
{
    return std::ranges::equal(a, b,
                              [](const Scope& x, const Scope& y) { return x.depth == y.depth && x.text == y.text; });
}

static void CallHook(const Tree& tree)
{
    std::vector<std::tuple<std::int32_t, std::string>> lines;
    for (const Scope& scope : tree)
        lines.emplace_back(scope.depth, scope.text);
    PyEmbed_CallFunction(HOOK_MODULE, "Log", PyEmbed_MakeList(lines));
}

static void Commit(Tree tree)
{
    // A text seen for the first time gets an empty tree here. That never equals the new one, which
    // has at least its top scope, and WriteTimings skips it.
    Tree& previous = treeLog.previousTrees[tree.front().text];
    if (HaveSameShape(previous, tree)) {
        for (std::size_t i = 0; i < tree.size(); ++i)
            previous[i].timings += tree[i].timings;
        return;
    }
    // The old tree's timings must be written before it is overwritten. The new tree goes out
    // without timings, because its repetitions are still to come.
    WriteTimings(previous);
    previous = std::move(tree);
    Write(previous, false);
    if (treeLog.hasHook)
        CallHook(previous); // last, because the script may close the log
}

bool AITreeLog::Open(const char* fileName, bool withTimings)
{
    for (const auto& [text, tree] : treeLog.previousTrees)
        WriteTimings(tree);
    if (isOpen)
        treeLog.file.Close();
    treeLog = {};
    isOpen = false;
    // Scopes that are open now will still call End later. The new number makes End ignore them, as
    // their entries in `openScopes` are gone.
    ++currentSession;

    if (!fileName || (fileName != OVERWRITABLE_FILE && FileExists(fileName)))
        return false;
    // The file is written in place, so that it is still there after a crash.
    isOpen = ReplaceFile(fileName, "") && treeLog.file.Open(fileName, File::Mode::APPEND);
    treeLog.withTimings = withTimings;
    treeLog.hasHook = isOpen && PyEmbed_HasModule(HOOK_MODULE) && PyEmbed_ImportModule(HOOK_MODULE);
    return isOpen;
}

std::int32_t AITreeLog::Begin(std::string text)
{
    const auto depth = static_cast<std::int32_t>(treeLog.openScopes.size());
    treeLog.openScopes.push_back({treeLog.current.size(), gameClock.GetTimeSinceFrameStart()});
    treeLog.current.push_back({depth, std::move(text), {}});
    return currentSession;
}

void AITreeLog::End(std::int32_t session)
{
    if (session != currentSession)
        return;
    const OpenScope scope = treeLog.openScopes.back();
    treeLog.openScopes.pop_back();
    // A scope that took a quarter of a millisecond in frame 120 gets "120:0.250000 ".
    if (treeLog.withTimings)
        treeLog.current[scope.index].timings =
            Format("%d:%f ", gameClock.frame, (gameClock.GetTimeSinceFrameStart() - scope.start) * 1000);
    // `current` is emptied before Commit, so that a hook script which causes new scopes starts a
    // fresh tree.
    if (treeLog.openScopes.empty())
        Commit(std::exchange(treeLog.current, {}));
}
