/*
 * Builds a saved game in memory and passes it to the disk only when it is complete, and checks
 * such a file before anything uses its sections. `Write` lets the sections write themselves, then
 * appends highest ID, checksum and seal in that order, because the last two cover all bytes before
 * them. `Read` tests header and version, then the checksum, then the range of the ID. It changes
 * nothing in the game, but returns the stream for the caller to load from.
 */
#include "app/saves/SavedGameFile.h"

#include "app/saves/SaveSections.h"
#include "framework/objects/RKObject.h"
#include "platform/files/File.h"
#include "platform/files/Folder.h"
#include "platform/files/Path.h"
#include "platform/files/Seal.h"
#include "script/PyEmbed_State.h"

#include <cstdio>
#include <cstring>
#include <zlib.h>

namespace SavedGameFile {
constexpr char HEADER[] = "VeldanSV";
// `sizeof` counts the closing zero, so the header takes 4 bytes of length and 9 of text, 13 in
// all.
constexpr std::int32_t HEADER_SIZE = 4 + sizeof HEADER, VERSION_SIZE = 4;
constexpr float VERSION = 1.0051f;
constexpr std::int32_t CHECKSUM_SIZE = 4, TRAILER_SIZE = 4 + CHECKSUM_SIZE;

static std::int32_t Checksum(std::string_view bytes)
{
    return static_cast<std::int32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

// A program that was killed while it wrote has left them.
static void DeleteUnfinishedSaves(std::string_view besideFile)
{
    // Only the file name is cut off and the separator stays: "saves/a.sav" gives "saves/", to
    // which a name can be appended directly.
    const std::string folder(besideFile.substr(0, besideFile.size() - FileNameOf(besideFile).size()));
    for (const std::string& name : ListFolder(folder, "*.sav.new?").files)
        DeleteFile(folder + name);
}

// Null when the game cannot be saved.
static std::unique_ptr<RKMemoryFileStream> WriteSections()
{
    auto stream = std::make_unique<RKMemoryFileStream>();
    stream->WriteSizedString(HEADER);
    stream->WriteFloat(VERSION);
    return SaveSections::Save(*stream) ? std::move(stream) : nullptr;
}

Outcome Write(std::string_view fileName)
{
    auto stream = WriteSections();
    // The second try begins with a new stream, since the failed one has been dropped with whatever
    // it held. There is no third.
    if (!stream && PyEmbed_LeaveOutRemains()) {
        std::fputs("Trying again without what ended missions have left with other scripts.\n", stderr);
        stream = WriteSections();
    }
    if (!stream)
        return Outcome::UNSAVABLE;
    stream->WriteID(RKObject::GetHighestID());
    stream->WriteInt(Checksum(stream->GetContents()));
    const std::string seal = MakeSeal(stream->GetContents());
    stream->Write(seal.data(), static_cast<std::int32_t>(seal.size()));

    CreateFolders(FolderOf(fileName));
    DeleteUnfinishedSaves(fileName);
    if (ReplaceFile(fileName, stream->GetContents()))
        return Outcome::SAVED;
    std::fprintf(stderr, "The game cannot be saved: %s cannot be written.\n", std::string(fileName).c_str());
    return Outcome::UNWRITABLE;
}

// Whether the last four bytes are the checksum of the others.
static bool IsWhole(std::string_view bytes)
{
    // The shortest file has 13 + 4 + 8 = 25 bytes. This also keeps the subtraction below from
    // wrapping around.
    if (bytes.size() < HEADER_SIZE + VERSION_SIZE + TRAILER_SIZE)
        return false;
    std::int32_t stored;
    const std::string_view checked = bytes.substr(0, bytes.size() - sizeof stored);
    // `checked` is a view into `bytes`, so the stored sum begins right at its end. It is copied
    // because that address need not be aligned.
    std::memcpy(&stored, checked.data() + checked.size(), sizeof stored);
    return stored == Checksum(checked);
}

Contents Read(std::string_view fileName)
{
    std::optional<std::string> bytes = ReadFile(fileName);
    if (!bytes)
        return {Status::UNREADABLE};
    auto stream = std::make_unique<RKMemoryFileStream>(std::move(*bytes));
    const bool hasHeader = stream->ReadSizedString(sizeof HEADER) == HEADER && stream->GetPos() == HEADER_SIZE;
    const float version = stream->ReadFloat();
    if (!hasHeader || stream->GetError())
        return {Status::INVALID};
    if (version != VERSION) // before the checksum, which another version may keep elsewhere
        return {Status::OTHER_VERSION};

    const std::string_view whole = stream->GetContents();
    // Without `min`, a file shorter than a seal would make the unsigned size wrap around. It now
    // gives an empty view, which `IsWhole` rejects.
    const std::string_view sealed = whole.substr(0, whole.size() - std::min(whole.size(), SEAL_SIZE));
    // Nothing in the file marks a seal. It counts as present when the checksum fits after
    // SEAL_SIZE bytes are taken off the end; otherwise the file must fit as a whole.
    const bool hasSeal = IsWhole(sealed);
    if (!hasSeal && !IsWhole(whole))
        return {Status::INVALID};

    const std::int32_t firstSection = stream->GetPos();
    // The ID is the first half of the 8-byte trailer, ahead of the checksum. The position is put
    // back to the first section afterwards.
    stream->Seek(static_cast<std::int32_t>((hasSeal ? sealed : whole).size()) - TRAILER_SIZE, RKFileStream::FROM_START);
    const std::int32_t highestID = stream->ReadID();
    if (highestID < 0 || highestID >= RKObject::FIRST_PLAYER_ID)
        return {Status::INVALID};
    stream->Seek(firstSection, RKFileStream::FROM_START);
    const bool isOwn = hasSeal && IsSealOf(sealed, whole.substr(sealed.size()));
    return {Status::OK, std::move(stream), highestID, isOwn};
}

} // namespace SavedGameFile
