/*
 * Lists, creates, copies and deletes folders, translating between the Latin-1 names of the callers
 * and the UTF-8 names on the disk. ListFolder reads one folder; the recursive walk is built on it
 * and uses the device and inode numbers that it returns to stop at cycles. Copying a tree walks
 * the source and then creates folders and copies files one by one. Success of creating is judged
 * by looking at the disk afterwards.
 */
#include "platform/files/Folder.h"

#include "platform/Utf8.h"
#include "platform/files/File.h"
#include "platform/files/Path.h"

#include <algorithm>
#include <cstdlib>
#include <dirent.h>
#include <fcntl.h>
#include <filesystem>
#include <sys/stat.h>
#include <unistd.h>

namespace folder_walk {

struct Place {
    std::uint64_t device, number;
    bool operator==(const Place&) const = default;
};

// `above` are the folders that led here: a link may lead back to one of them.
static void CollectFiles(const std::string& folder, const std::string& prefix, std::string_view pattern,
                         std::vector<Place>& above, std::vector<std::string>& files)
{
    // No pattern is passed on, since ListFolder would apply it to the sub-folders too and "*.sav"
    // would hide most of the tree.
    const FolderListing listing = ListFolder(folder);
    const Place here{listing.device, listing.number};
    // Only the folders above are compared, not all that were visited: two links side by side to
    // the same folder are both followed, while a link back up ends here.
    if (!listing.exists || std::find(above.begin(), above.end(), here) != above.end())
        return;
    for (const std::string& name : listing.files)
        if (MatchesPattern(name, pattern))
            files.push_back(prefix + name);
    above.push_back(here);
    for (const std::string& name : listing.folders)
        CollectFiles(folder + "/" + name, prefix + name + "/", pattern, above, files);
    // Taken off again so that the folders beside this one do not count it as above them.
    above.pop_back();
}

} // namespace folder_walk

bool MatchesPattern(std::string_view name, std::string_view pattern)
{
    if (pattern.empty() || pattern == "*.*")
        return true;
    // After a mismatch the last star takes one more character.
    std::size_t n = 0, p = 0, star = pattern.npos, starTook = 0;
    // Stepping back to the last star is enough, as earlier ones never need to take more. For "a*c"
    // and "abcc" the star first takes nothing, then "b"; the first "c" fits, but the name goes on,
    // so the star takes "bc" and the second "c" ends the match.
    while (n < name.size()) {
        if (p < pattern.size() && pattern[p] == '*') {
            star = p++;
            starTook = n;
        } else if (p < pattern.size() && (pattern[p] == '?' || SameFileName(pattern.substr(p, 1), name.substr(n, 1)))) {
            ++p;
            ++n;
        } else if (star != pattern.npos) {
            p = star + 1;
            n = ++starTook;
        } else {
            return false;
        }
    }
    // The name is used up, so only stars may be left: "ab*" matches "ab", "ab?" does not.
    return pattern.find_first_not_of('*', p) == pattern.npos;
}

FolderListing ListFolder(std::string_view folder, std::string_view pattern)
{
    FolderListing listing;
    DIR* open = opendir(ResolvePath(folder).c_str());
    if (!open)
        return listing;
    struct stat status;
    listing.exists = fstat(dirfd(open), &status) == 0;
    listing.device = status.st_dev;
    listing.number = status.st_ino;
    while (const dirent* entry = readdir(open)) {
        const std::string_view diskName = entry->d_name;
        auto name = FromUtf8(diskName);
        if (diskName == "." || diskName == ".." || !name || !MatchesPattern(*name, pattern))
            continue;
        unsigned char kind = entry->d_type;
        // Links, and file systems that do not tell the kind, need a look at the entry itself. The
        // flags of 0 follow a link; one that leads nowhere ends up in neither list.
        if (kind != DT_REG && kind != DT_DIR && fstatat(dirfd(open), entry->d_name, &status, 0) == 0)
            kind = S_ISREG(status.st_mode) ? DT_REG : S_ISDIR(status.st_mode) ? DT_DIR : DT_UNKNOWN;
        if (kind == DT_REG)
            listing.files.push_back(std::move(*name));
        if (kind == DT_DIR)
            listing.folders.push_back(std::move(*name));
    }
    closedir(open);
    std::sort(listing.files.begin(), listing.files.end());
    std::sort(listing.folders.begin(), listing.folders.end());
    return listing;
}

std::vector<std::string> ListFilesBelow(std::string_view folder, std::string_view pattern)
{
    std::vector<folder_walk::Place> above;
    std::vector<std::string> files;
    folder_walk::CollectFiles(folder.empty() ? "." : std::string(folder), "", pattern, above, files);
    // The walk puts the files of a folder before those of its sub-folders, "z" before "a/b", so
    // the whole list needs sorting.
    std::sort(files.begin(), files.end());
    return files;
}

bool FolderExists(std::string_view folder)
{
    struct stat status;
    return stat(ResolvePath(folder).c_str(), &status) == 0 && S_ISDIR(status.st_mode);
}

bool CreateFolders(std::string_view folder)
{
    std::error_code error;
    std::filesystem::create_directories(ResolvePath(folder), error);
    // create_directories also returns false when the folder was there already, so its result says
    // too little.
    return FolderExists(folder);
}

bool DeleteFolderTree(std::string_view folder)
{
    // A name that came out empty must not delete the game folder or the home folder.
    const std::string path = NormalPath(folder);
    // The normal form makes this check reliable: "", "./" and "saves/.." all become ".", and
    // "../.." still ends in "..".
    if (path == "." || path == "/" || FileNameOf(path) == "..")
        return false;
    if (AreFilesKeptUnchanged())
        return true;
    std::error_code error;
    std::filesystem::remove_all(ResolvePath(folder), error);
    return !error;
}

bool CopyFolderTree(std::string_view from, std::string_view to)
{
    const std::string source(from), target(to);
    if (!FolderExists(from) || !CreateFolders(to))
        return false;
    bool isComplete = true;
    // The list is complete before the first copy, so a target inside the source does not copy its
    // own new files again. Folders without files are not created.
    for (const std::string& name : ListFilesBelow(from)) {
        const std::string copy = target + "/" + name;
        if (FileExists(copy))
            continue;
        // A failure is remembered, but the remaining files are still copied.
        isComplete &= CreateFolders(FolderOf(copy)) && CopyFile(source + "/" + name, copy);
    }
    return isComplete;
}

std::string WorkingFolder()
{
    // Given null and 0, getcwd allocates a buffer of the right size, which has to be freed here.
    char* path = getcwd(nullptr, 0);
    const auto name = FromUtf8(path ? path : ".");
    std::free(path);
    return name.value_or(".");
}
