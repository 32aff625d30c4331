/*
 * Builds the folder a program runs in: scripts are copied, large built files are hard links where
 * possible, and a scenario's own files can then replace some of them.
 */
#include "tests/stage/GameFolder.h"

namespace fs = std::filesystem;

namespace game_folder {

// What the program and its scripts write among the scripts and the built files.
static bool IsLeftByRun(const fs::path& file)
{
    // Judged by the bare name at any depth. A folder that matches is skipped with all it contains.
    const std::string name = file.filename().string();
    return file.extension() == ".pyc" || name == "__pycache__" || name == "KeyboardBinding.py" || name == "Custom" ||
           name == "MissionTemp" || name.starts_with("LipsRandom");
}

static void Copy(const fs::path& from, const fs::path& to, bool share)
{
    fs::create_directories(to);
    for (const fs::directory_entry& entry : fs::directory_iterator(from)) {
        const fs::path target = to / entry.path().filename();
        std::error_code notShared;
        if (IsLeftByRun(entry.path()))
            continue;
        if (entry.is_directory()) {
            Copy(entry, target, share);
            continue;
        }
        // A hard link fails across file systems, for example. The error code keeps that from
        // throwing, and the file is copied instead.
        if (share)
            fs::create_hard_link(entry, target, notShared);
        if (!share || notShared)
            fs::copy_file(entry, target);
    }
}

} // namespace game_folder

void MakeGameFolder(const fs::path& game, const fs::path& to)
{
    game_folder::Copy(game / "Scripts", to / "Scripts", false);
    for (const char* built : {"data", "sfx"}) {
        if (fs::exists(game / built))
            game_folder::Copy(game / built, to / built, true);
    }
    // Copy leaves every `Custom` out, so the program gets empty ones here.
    for (const char* empty : {"Custom", "Scripts/Custom", "Saves"})
        fs::create_directories(to / empty);
}

void LayOver(const fs::path& files, const fs::path& folder)
{
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(files)) {
        if (entry.is_directory())
            continue;
        const fs::path target = folder / entry.path().lexically_relative(files);
        fs::create_directories(target.parent_path());
        // Removing drops only this folder's link. Overwriting in place would change the
        // repository's file too, and copy_file throws when the target exists.
        fs::remove(target); // it may be shared
        fs::copy_file(entry, target);
    }
}
