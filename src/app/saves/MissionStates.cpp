/*
 * Stores the state of one script module in a file of its own, as the contents followed by a seal,
 * and reads it back only if the seal fits. Save and Load serve a single module and use a fixed
 * folder. DeleteAll and the two stream functions handle all state files in the folder that the
 * scripts name. Inside a saved game the contents travel without their seals, and loading writes
 * each file with a new one.
 */
#include "app/saves/MissionStates.h"

#include "framework/objects/Record.h"
#include "framework/streams/RKMemoryFileStream.h"
#include "platform/files/File.h"
#include "platform/files/Folder.h"
#include "platform/files/Path.h"
#include "platform/files/Seal.h"
#include "script/PyEmbed_State.h"

#include <map>

namespace MissionStates {
constexpr const char* STATE_FOLDER = "Data/MissionTemp/";
constexpr const char* STATE_FILES = "*.msv";

// The name becomes part of a path, so it must not lead into another folder. An open script pass is
// refused because Save and Load both end by dropping the pass, which would break off the one in
// progress.
static bool CanUseStateOf(const char* module) { return module && IsSinglePathPart(module) && !PyEmbed_IsPassOpen(); }

static std::string FileOf(const char* module) { return STATE_FOLDER + std::string(module) + ".msv"; }

// The scripts name the folder whose files count as the game's. The result ends with a slash.
static std::optional<std::string> GetFolderOfGame()
{
    // The dot makes the path relative to the game folder: "/Data/States/" becomes
    // "./Data/States/".
    const auto named = PyEmbed_GetModuleValue<std::string>("MissionLib", "TEMP_MISSION_SAVE_FOLDER");
    if (!named || !IsInsideGameFolder("." + *named)) // it begins with a slash too
        return std::nullopt;
    return "." + *named;
}

// The files end with a seal: like a saved game, a stranger's could run his code. Empty if the seal does not fit.
static std::optional<std::string> ReadState(const std::string& file)
{
    std::optional<std::string> bytes = ReadFile(file);
    // Without the test of the size, the unsigned subtraction below would wrap around for a short
    // file. One of exactly SEAL_SIZE bytes is allowed and has empty contents.
    if (!bytes || bytes->size() < SEAL_SIZE)
        return std::nullopt;
    const std::string seal = bytes->substr(bytes->size() - SEAL_SIZE);
    bytes->resize(bytes->size() - SEAL_SIZE);
    return IsSealOf(*bytes, seal) ? bytes : std::nullopt;
}

static bool WriteState(const std::string& file, std::string_view contents)
{
    return ReplaceFile(file, std::string(contents) + MakeSeal(contents));
}

bool Save(const char* module)
{
    if (!CanUseStateOf(module))
        return false;
    RKMemoryFileStream stream;
    const bool ok =
        PyEmbed_StartSave(stream) && PyEmbed_SerializeModule(module, stream, true) && PyEmbed_FinishSave(stream);
    // Needed after a failure too: the chain above stops at the first call that fails, and a pass
    // left open would make CanUseStateOf refuse every later call.
    PyEmbed_DropPass();
    // Without a key for seals it could not be read again.
    return ok && CreateFolders(STATE_FOLDER) && WriteState(FileOf(module), stream.GetContents()) &&
           ReadState(FileOf(module));
}

bool Load(const char* module)
{
    std::optional<std::string> bytes = CanUseStateOf(module) ? ReadState(FileOf(module)) : std::nullopt;
    if (!bytes)
        return false;
    RKMemoryFileStream stream(std::move(*bytes));
    const bool ok =
        PyEmbed_StartLoad(stream) && PyEmbed_UnserializeModule(module, stream) && PyEmbed_FinishLoad(stream);
    PyEmbed_DropPass();
    RKObject::FixupAll(); // lists and dictionaries may hold program objects; those that have died stay null
    return ok;
}

void DeleteAll()
{
    if (const auto folder = GetFolderOfGame())
        for (const std::string& name : ListFolder(*folder, STATE_FILES).files)
            DeleteFile(*folder + name);
}

bool SaveToStream(RKFileStream& stream)
{
    const auto folder = GetFolderOfGame();
    std::map<std::string, std::string> states;
    // The states are gathered before anything is written, because their number comes first in the
    // stream. A file whose seal does not fit is left out and not counted.
    for (const std::string& name : folder ? ListFolder(*folder, STATE_FILES).files : std::vector<std::string>())
        if (std::optional<std::string> bytes = ReadState(*folder + name))
            states[name] = std::move(*bytes);
    Record record(stream, Record::Task::SAVE);
    stream.WriteInt(static_cast<std::int32_t>(states.size()));
    for (auto& [name, bytes] : states) {
        stream.WriteSizedString(name.c_str());
        record.Text(bytes);
    }
    return record.IsOk();
}

bool LoadFromStream(RKFileStream& stream)
{
    const auto folder = GetFolderOfGame();
    Record record(stream, Record::Task::LOAD);
    // Every entry holds at least two lengths of 4 bytes, one for the name and one for the
    // contents, hence 8 bytes as its least size.
    for (std::int32_t left = stream.ReadCount(2 * sizeof(std::int32_t)); left > 0; --left) {
        const std::string stored = stream.ReadSizedString().value_or("");
        std::string bytes;
        // The contents are read before the name is judged, so that skipping an entry leaves the
        // stream at the start of the next one.
        record.Text(bytes);
        if (!record.IsOk())
            return false;
        // Only the last part of the stored name counts: "other/M1.msv" is written as "M1.msv" into
        // the scripts' folder. An entry with an unsuitable name is skipped, whereas a file that
        // cannot be written fails the whole load.
        const std::string name(FileNameOf(stored));
        if (!folder || !IsSinglePathPart(name) || !MatchesPattern(name, STATE_FILES))
            continue;
        if (!CreateFolders(*folder) || !WriteState(*folder + name, bytes))
            return false;
    }
    return record.IsOk();
}

} // namespace MissionStates
