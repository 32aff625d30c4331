/*
 * Turns the names that content uses, with backslashes, drive letters, any capitals and Latin-1
 * letters, into paths that exist on the disk. A name is first brought into a normal form by text
 * alone; ResolvePath then tries it as it is, and otherwise goes down part by part, looking for
 * another spelling in the sorted names of the folder. Those names are cached per folder. The
 * remaining functions judge or split names without touching the disk, apart from the one that asks
 * the system for the program's own path.
 */
#include "platform/files/Path.h"

#include "platform/Utf8.h"

#include <algorithm>
#include <cstdint>
#include <ctime>
#include <dirent.h>
#include <map>
#include <sys/stat.h>
#include <unistd.h>
#include <vector>

namespace path_search {

static bool Exists(const std::string& diskPath)
{
    struct stat status;
    // lstat does not follow links, so a link that leads nowhere counts as present.
    return lstat(diskPath.c_str(), &status) == 0;
}

struct KnownFolder {
    // 0 makes the next call read the folder again.
    std::int64_t changed = 0; // nanoseconds since 1970
    std::vector<std::string> names;
};

static std::int64_t Nanoseconds(const timespec& time) { return time.tv_sec * 1000000000 + time.tv_nsec; }

// The names in a folder, sorted. They are kept as long as the folder says that nothing has changed: content spells
// thousands of names in its own way, and reading a large folder for each would take most of the loading time.
static const std::vector<std::string>& NamesIn(const std::string& diskFolder)
{
    // The key is the folder's identity, so that different paths to it share one entry. Nothing
    // locks the map: two threads must not resolve names at the same time.
    static std::map<std::pair<dev_t, ino_t>, KnownFolder> knownFolders;
    static const std::vector<std::string> none;

    struct stat status;
    DIR* folder = opendir(diskFolder.empty() ? "." : diskFolder.c_str());
    if (!folder || fstat(dirfd(folder), &status) != 0)
        return none;
    KnownFolder& known = knownFolders[{status.st_dev, status.st_ino}];
    // Taken before the names are read: a change during the reading gives the folder a later time,
    // and the next call notices.
    const std::int64_t changed = Nanoseconds(status.st_ctim);
    if (known.changed != changed) {
        known.names.clear();
        while (const dirent* entry = readdir(folder))
            known.names.emplace_back(entry->d_name);
        std::sort(known.names.begin(), known.names.end());
        // The next change may still fall into the same tick of the system's clock and leave no trace.
        timespec now;
        clock_gettime(CLOCK_REALTIME, &now);
        // A list counts as lasting only if the folder had been unchanged for over 100 ms when it
        // was read; a younger one is stored with 0.
        known.changed = Nanoseconds(now) - changed > 100000000 ? changed : 0;
    }
    closedir(folder);
    return known.names;
}

// The first name in byte order that differs from `part` in case only; "" when the folder has none.
static std::string FindInAnyCase(const std::string& diskFolder, std::string_view part)
{
    const std::size_t length = ToUtf8(part).size(); // the same in every case
    for (const std::string& diskName : NamesIn(diskFolder)) {
        // Comparing the sizes first saves decoding most of the names.
        const auto name = diskName.size() == length ? FromUtf8(diskName) : std::nullopt;
        if (name && SameFileName(*name, part))
            return diskName;
    }
    return "";
}

} // namespace path_search

bool SameFileName(std::string_view a, std::string_view b)
{
    const auto lower = [](char character) {
        const auto code = static_cast<unsigned char>(character);
        // In Latin-1 the accented capitals also lie 32 below their small letters: 0xC9 becomes
        // 0xE9. 0xD7 is the multiplication sign, which has no small form.
        const bool capital = (code >= 'A' && code <= 'Z') || (code >= 0xC0 && code <= 0xDE && code != 0xD7);
        return capital ? code + 32 : code;
    };
    if (a.size() != b.size())
        return false;
    for (std::size_t i = 0; i < a.size(); ++i)
        if (lower(a[i]) != lower(b[i]))
            return false;
    return true;
}

std::string NormalPath(std::string_view name)
{
    // System calls end a path at the NUL as well, so the checks see the same name as they do.
    name = name.substr(0, name.find('\0'));
    const bool drive = name.size() > 1 && name[1] == ':';
    if (drive)
        name.remove_prefix(2);
    // A drive always leads to the root: "C:\Saves\a.sav" becomes "/Saves/a.sav", and "C:a" becomes
    // "/a".
    const bool absolute = drive || (!name.empty() && (name[0] == '/' || name[0] == '\\'));

    std::string path = absolute ? "/" : "";
    const std::size_t root = path.size();
    while (!name.empty()) {
        const std::size_t length = std::min(name.find_first_of("/\\"), name.size());
        const std::string_view part = name.substr(0, length);
        name.remove_prefix(std::min(length + 1, name.size()));
        if (part.empty() || part == ".")
            continue;
        // Removes the part before it: "a/b/../c" becomes "a/c". In "../.." there is nothing to
        // remove, so both stay; above the root of an absolute path ".." is ignored. Links are not
        // looked at.
        if (part == ".." && FileNameOf(path) != ".." && path.size() > root) {
            path.resize(std::max(root, FolderOf(path).size()));
            continue;
        }
        if (part == ".." && absolute)
            continue;
        if (path.size() > root)
            path += '/';
        path += part;
    }
    return path.empty() ? "." : path;
}

std::string ResolvePath(std::string_view name)
{
    const std::string wanted = NormalPath(name);
    std::string path = ToUtf8(wanted);
    // The usual case, a name spelled as on the disk, needs no folder to be read.
    if (access(path.c_str(), F_OK) == 0)
        return path;

    std::string_view rest = wanted;
    path.clear();
    // NormalPath never returns an empty text, so there is a first character.
    if (rest[0] == '/') {
        path = "/";
        rest.remove_prefix(1);
    }
    while (!rest.empty()) {
        const std::size_t length = std::min(rest.find('/'), rest.size());
        const std::string_view part = rest.substr(0, length);
        const std::string before = path.empty() || path == "/" ? path : path + "/";
        std::string next = before + ToUtf8(part);
        if (!path_search::Exists(next)) {
            std::string found = path_search::FindInAnyCase(path, part);
            // The disk may also hold the name in the bytes of the content itself, not in UTF-8.
            if (found.empty() && path_search::Exists(before + std::string(part)))
                found = part;
            // Below a missing part nothing can be found, so the rest keeps its spelling. With a
            // folder "Saves", "SAVES/New.sav" gives "Saves/New.sav", and a new file lands in the
            // folder that is there.
            if (found.empty())
                return before + ToUtf8(rest);
            next = before + found;
        }
        path = std::move(next);
        rest.remove_prefix(std::min(length + 1, rest.size()));
    }
    return path;
}

bool IsPythonFileName(std::string_view name)
{
    const std::string path = NormalPath(name);
    // Without a dot, rfind gives npos and the extension is empty. The normal form matters: "a.py/"
    // and "a.py" are the same name to it.
    const std::string_view extension = std::string_view(path).substr(std::min(path.rfind('.'), path.size()));
    return SameFileName(extension, ".py") || SameFileName(extension, ".pyc");
}

bool IsWritableByScripts(std::string_view name) { return IsInsideGameFolder(name) && !IsPythonFileName(name); }

bool IsInsideGameFolder(std::string_view name)
{
    // A NUL is refused because NormalPath cuts the name there, and the file opened would not be
    // the one checked here.
    if (name.empty() || name[0] == '/' || name[0] == '\\' || name.find('\0') != name.npos)
        return false;
    if (name.size() > 1 && name[1] == ':')
        return false;
    while (!name.empty()) {
        const std::size_t length = std::min(name.find_first_of("/\\"), name.size());
        // Refuses ".." and hidden names such as ".git" in any place; a single "." passes.
        if (length > 1 && name[0] == '.')
            return false;
        name.remove_prefix(std::min(length + 1, name.size()));
    }
    return true;
}

bool IsSinglePathPart(std::string_view name)
{
    using namespace std::string_view_literals;
    // The suffix sv keeps the NUL in the set; a plain literal would end before it.
    return !name.empty() && name != "." && name != ".." && name.find_first_of("/\\:\0"sv) == name.npos;
}

// Without a slash, npos + 1 wraps to 0 and the whole name is returned.
std::string_view FileNameOf(std::string_view name) { return name.substr(name.find_last_of("/\\") + 1); }

std::string_view FolderOf(std::string_view name)
{
    const std::size_t slash = name.find_last_of("/\\");
    // The root keeps its slash: "/a" gives "/", "a/b" gives "a", and "a" gives "".
    return slash == name.npos ? std::string_view() : name.substr(0, slash == 0 ? 1 : slash);
}

std::string ExecutablePath()
{
    char path[4096];
    const ssize_t length = readlink("/proc/self/exe", path, sizeof path);
    // readlink writes no NUL at the end, so the length is needed; a failure gives an empty path.
    return std::string(path, length > 0 ? static_cast<std::size_t>(length) : 0);
}
