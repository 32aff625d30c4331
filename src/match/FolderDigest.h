#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class RKDirectoryNode;
class RKFileStream;

// The checksums of the files in a folder tree, by which a host compares a joining player's scripts with its own. Names
// travel as hashes, so only a digest of local files knows paths.
struct FolderDigest {
    struct File {
        std::uint32_t nameHash = 0, checksum = 0;
        std::string path = {};
    };

    static FolderDigest Of(const RKDirectoryNode& folder);
    // Leaves out bytes 4 to 7, in which a compiled script says whether it came from a host.
    static std::uint32_t Checksum(std::string_view contents);

    // The tree below this folder, without its own name. `Read` leaves an error in the stream if that is malformed.
    void Write(RKFileStream& stream) const;
    void Read(RKFileStream& stream, int depth = 0);

    // Appends the paths of this tree's files that differ in the other one and, if asked, of those that it lacks.
    void FindDifferences(const FolderDigest& other, bool withMissing, std::vector<std::string>& paths) const;

    std::uint32_t nameHash = 0;
    std::vector<File> files = {};
    std::vector<FolderDigest> folders = {};
};
