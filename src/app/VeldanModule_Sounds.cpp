#include "app/VeldanModule.h"

#include "app/settings/InstallPaths.h"
#include "platform/files/File.h"
#include "platform/files/Folder.h"
#include "platform/files/Path.h"

#include <cstdio>

namespace episode_sounds {

static bool IsSameFolder(const std::string& a, const std::string& b)
{
    const FolderListing first = ListFolder(a), second = ListFolder(b);
    return first.exists && second.exists && first.device == second.device && first.number == second.number;
}

// Scripts and saved games can set both paths. They must stay what the installation says, or inside the game folder.
static bool IsOwnFolder(const std::string& folder, const std::string& installed)
{
    return IsInsideGameFolder(folder) || IsSameFolder(folder, installed);
}

// The old folder is put back when the new one cannot take its place.
static bool Swap(const std::string& fresh, const std::string& old)
{
    const std::string aside = old + " (old)";
    const bool hasOld = FolderExists(old);
    if (hasOld && !(DeleteFolderTree(aside) && RenameFile(old, aside)))
        return false;
    const bool isSwapped = RenameFile(fresh, old);
    if (hasOld)
        isSwapped ? DeleteFolderTree(aside) : RenameFile(aside, old);
    return isSwapped;
}

// Copies beside the old sounds and changes them for the new ones only when all have come.
static bool Replace(const std::string& source, const std::string& old, const std::string& name)
{
    const std::string fresh = old + " (new)";
    DeleteFolderTree(fresh);
    if (CopyFolderTree(source, fresh + "/" + name) && Swap(fresh, old))
        return true;
    DeleteFolderTree(fresh);
    std::fprintf(stderr, "The sounds in %s cannot be copied.\n", source.c_str());
    return false;
}

} // namespace episode_sounds

bool VeldanModule::LoadEpisodeSounds(const char* name, const char* extra)
{
    if (!name || !gameName || !IsSinglePathPart(name) || !IsSinglePathPart(*gameName))
        return false;
    const std::string installed = FindGamePath();
    if (!episode_sounds::IsOwnFolder(gamePath.value_or("."), installed) ||
        !episode_sounds::IsOwnFolder(dataPath.value_or("."), FindDataPath(installed)))
        return false;

    const std::string from = dataPath.value_or(".") + "/sfx/" + *gameName,
                      to = gamePath.value_or(".") + "/sfx/" + *gameName;
    const bool isThere = episode_sounds::IsSameFolder(from, to) || !ListFolder(to + "/" + name).files.empty();
    if (!isThere && !episode_sounds::Replace(from + "/" + name, to, name))
        return false;
    episodeSoundName = name;
    episodeSoundExtra = extra;
    return true;
}
