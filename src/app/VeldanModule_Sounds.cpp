#include "app/VeldanModule.h"

#include "platform/files/File.h"
#include "platform/files/Folder.h"
#include "platform/files/Path.h"

#include <cstdio>

namespace episode_sounds {

bool IsSameFolder(const std::string& a, const std::string& b)
{
    const FolderListing first = ListFolder(a), second = ListFolder(b);
    return first.exists && second.exists && first.device == second.device && first.number == second.number;
}

// Copies beside the old sounds and changes them for the new ones only when all have come.
bool Replace(const std::string& source, const std::string& old, const std::string& name)
{
    const std::string fresh = old + " (new)";
    DeleteFolderTree(fresh);
    if (CopyFolderTree(source, fresh + "/" + name) && DeleteFolderTree(old) && RenameFile(fresh, old))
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
    const std::string from = dataPath.value_or(".") + "/sfx/" + *gameName,
                      to = gamePath.value_or(".") + "/sfx/" + *gameName;
    const bool isThere = episode_sounds::IsSameFolder(from, to) || !ListFolder(to + "/" + name).files.empty();
    if (!isThere && !episode_sounds::Replace(from + "/" + name, to, name))
        return false;
    episodeSoundName = name;
    episodeSoundExtra = extra;
    return true;
}
