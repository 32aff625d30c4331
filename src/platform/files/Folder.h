#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Folders by the names that content uses (see Path.h).

// What one folder holds. Names are Latin-1 and in ascending byte order (capitals first); "." and "..", and names that
// Latin-1 cannot spell, are left out. A link counts as what it points to.
struct FolderListing {
    bool exists = false;
    std::vector<std::string> files;
    std::vector<std::string> folders;
    // Identifies the folder however it was reached, so that a recursive walk can detect cycles.
    std::uint64_t device = 0;
    std::uint64_t number = 0;
};

// Patterns support "*" and "?" and ignore case; "*.*" and "" match every name.
FolderListing ListFolder(std::string_view folder, std::string_view pattern = "");
bool MatchesPattern(std::string_view name, std::string_view pattern);

// The files of a folder and its sub-folders, as "sub/name", in byte order. The pattern applies to the file name.
std::vector<std::string> ListFilesBelow(std::string_view folder, std::string_view pattern = "");

bool FolderExists(std::string_view folder);
// With the folders above it; true when it exists afterwards.
bool CreateFolders(std::string_view folder);
// Everything below too, write-protected files included. Links are removed, never followed. True when it is gone.
bool DeleteFolderTree(std::string_view folder);
// Copies all files below `from` to the same places below `to`; those that are there already stay as they are. The
// copies can be written to. False when something could not be copied.
bool CopyFolderTree(std::string_view from, std::string_view to);

// "." when Latin-1 cannot spell it.
std::string WorkingFolder();
