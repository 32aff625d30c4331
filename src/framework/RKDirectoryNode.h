#pragma once

#include <string>
#include <string_view>
#include <vector>

// A directory listing, optionally recursive: for file dialogs, mission lists and the comparison of scripts between
// players. Names are in ascending byte order, capitals first.
class RKDirectoryNode {
public:
    // Reads the folder again. The pattern ("*.py") is for files; folders below are entered whatever their names, but
    // none twice on one path. False when this folder, or one below, holds nothing that fits the pattern, or does not
    // exist; what was found elsewhere is there all the same.
    bool ReadFolder(std::string_view folder, std::string_view pattern = "", bool recurse = false);
    // Whether any file matches the last component of this path.
    static bool FileExists(std::string_view pattern);

    const std::string& GetName() const { return name; } // of the first folder its whole path
    const std::string& GetPath() const { return path; }
    const std::vector<std::string>& GetFiles() const { return files; }
    const std::vector<RKDirectoryNode>& GetFolders() const { return folders; }

private:
    struct Way;
    bool Scan(std::string_view pattern, bool recurse, const Way* above);

    std::string name, path;
    std::vector<std::string> files;
    std::vector<RKDirectoryNode> folders;
};
