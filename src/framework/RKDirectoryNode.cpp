/*
 * Lists a folder, and on request the tree below it, into nested nodes. ReadFolder tidies the path
 * and Scan does the work, calling itself for each subfolder with a chain of the folders above,
 * which stops it at links that lead back.
 */
#include "framework/RKDirectoryNode.h"

#include "platform/files/Folder.h"
#include "platform/files/Path.h"

#include <algorithm>

// The folders that led here.
struct RKDirectoryNode::Way {
    const FolderListing& folder;
    const Way* above;

    bool Leads(const FolderListing& from) const
    {
        // Compared by device and number, not by path, since a link gives the same folder another
        // name.
        return (folder.device == from.device && folder.number == from.number) || (above && above->Leads(from));
    }
};

bool RKDirectoryNode::ReadFolder(std::string_view folder, std::string_view pattern, bool recurse)
{
    path = folder;
    std::replace(path.begin(), path.end(), '\\', '/');
    // The line break goes first, or it would hide the slash: "data/\n" becomes "data/", then
    // "data".
    if (path.ends_with('\n') || path.ends_with('\r'))
        path.pop_back();
    if (path.ends_with('/'))
        path.pop_back();
    name = path;
    return Scan(pattern, recurse, nullptr);
}

bool RKDirectoryNode::Scan(std::string_view pattern, bool recurse, const Way* above)
{
    files.clear();
    folders.clear();
    const FolderListing all = ListFolder(path);
    // A folder already on the way stays empty, and true keeps it from spoiling the result of those
    // above.
    if (above && above->Leads(all))
        return true;
    const auto fits = [pattern](const std::string& one) { return MatchesPattern(one, pattern); };
    std::copy_if(all.files.begin(), all.files.end(), std::back_inserter(files), fits);
    // An empty folder holds itself, "."; so everything but a narrower pattern is found there.
    bool isFound =
        !files.empty() || std::any_of(all.folders.begin(), all.folders.end(), fits) || (all.exists && fits("."));
    if (!recurse)
        return isFound;
    const Way way{all, above};
    for (const std::string& one : all.folders) {
        RKDirectoryNode& node = folders.emplace_back();
        node.name = one;
        node.path = path + "/" + one;
        // The scan comes first in effect: &= evaluates it even when isFound is already false, so
        // later folders are still filled.
        isFound &= node.Scan(pattern, recurse, &way);
    }
    return isFound;
}

bool RKDirectoryNode::FileExists(std::string_view pattern)
{
    const FolderListing found = ListFolder(FolderOf(pattern), FileNameOf(pattern));
    return !found.files.empty() || !found.folders.empty();
}
