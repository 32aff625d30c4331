/*
 * Builds a tree of name hashes and checksums from a folder, passes it through a stream and
 * compares two such trees. A tree that was read has no paths, so the comparison must be called on
 * the local tree, with the received one as its argument.
 */
#include "match/FolderDigest.h"

#include "framework/RKDirectoryNode.h"
#include "framework/streams/RKFileStream.h"
#include "framework/texts/StringHash32.h"
#include "platform/files/File.h"

#include <algorithm>
#include <bit>
#include <cstring>

FolderDigest FolderDigest::Of(const RKDirectoryNode& folder)
{
    FolderDigest digest{StringHash32(folder.GetName())};
    for (const std::string& name : folder.GetFiles()) {
        const std::string path = folder.GetPath() + "/" + name;
        // A file that cannot be read counts as empty, which gives checksum 0.
        digest.files.push_back({StringHash32(name), Checksum(ReadFile(path).value_or("")), path});
    }
    for (const RKDirectoryNode& below : folder.GetFolders())
        digest.folders.push_back(Of(below));
    return digest;
}

// Of an incomplete last word only the first byte counts, once for each byte that is left.
std::uint32_t FolderDigest::Checksum(std::string_view contents)
{
    constexpr std::size_t wordSize = sizeof(std::uint32_t), skippedWord = 1;

    std::uint32_t sum = 0;
    const std::size_t words = contents.size() / wordSize;
    for (std::size_t i = 0; i < words; ++i) {
        std::uint32_t word;
        std::memcpy(&word, &contents[i * wordSize], wordSize);
        // The skipped word causes no rotation either, so 8 bytes give the same sum as their first
        // 4.
        if (i != skippedWord)
            sum = std::rotl(sum ^ word, 1);
    }
    // The byte is sign-extended: after four zero bytes, a fifth of 0x80 becomes 0xFFFFFF80, and
    // the sum 0xFFFFFF01.
    for (std::size_t left = contents.size() % wordSize; left > 0; --left)
        sum = std::rotl(sum ^ static_cast<std::uint32_t>(static_cast<std::int8_t>(contents[words * wordSize])), 1);
    return sum;
}

void FolderDigest::Write(RKFileStream& stream) const
{
    stream.WriteShort(static_cast<std::int16_t>(files.size()));
    for (const File& file : files) {
        stream.WriteInt(static_cast<std::int32_t>(file.nameHash));
        stream.WriteInt(static_cast<std::int32_t>(file.checksum));
    }
    stream.WriteByte(static_cast<std::uint8_t>(folders.size()));
    for (const FolderDigest& folder : folders)
        stream.WriteInt(static_cast<std::int32_t>(folder.nameHash));
    // The contents follow only after the hashes of all folders on this level. Reading depends on
    // that order.
    for (const FolderDigest& folder : folders)
        folder.Write(stream);
}

void FolderDigest::Read(RKFileStream& stream, int depth)
{
    constexpr int deepest = 64;

    const auto readHash = [&stream] { return static_cast<std::uint32_t>(stream.ReadInt()); };
    if (depth > deepest)
        return stream.Refuse();
    // The cast undoes the sign: 40000 files are read as -25536 and become 40000 again. Braces
    // evaluate from left to right, so the name's hash is read first, as it was written.
    for (int left = static_cast<std::uint16_t>(stream.ReadShort()); left > 0 && !stream.GetError(); --left)
        files.push_back({readHash(), readHash()});
    for (int left = stream.ReadByte(); left > 0 && !stream.GetError(); --left)
        folders.push_back({readHash()});
    for (FolderDigest& folder : folders)
        folder.Read(stream, depth + 1);
}

void FolderDigest::FindDifferences(const FolderDigest& other, bool withMissing, std::vector<std::string>& paths) const
{
    for (const File& file : files) {
        const auto theirs = std::ranges::find(other.files, file.nameHash, &File::nameHash);
        if (theirs != other.files.end() ? theirs->checksum != file.checksum : withMissing)
            paths.push_back(file.path);
    }
    // Stands for a folder that the other tree lacks: all files below it are then missing there,
    // and are listed only if asked for.
    static const FolderDigest missing;
    for (const FolderDigest& folder : folders) {
        const auto theirs = std::ranges::find(other.folders, folder.nameHash, &FolderDigest::nameHash);
        folder.FindDifferences(theirs != other.folders.end() ? *theirs : missing, withMissing, paths);
    }
}
