/*
 * Moves typed values between the caller and a file through a window of memory, in one direction
 * for each Open. Values that fit are copied inline by the header; the rest pass through ReadAtEdge
 * or WriteAtEdge to Read and Write, which call Fill or Flush when the window is used up. The end
 * that does not apply is 0, so a call in the wrong direction lands there as well and throws. The
 * place in the file is windowStart plus position, and whatever moves one must adjust the other.
 * Texts, names and vectors are built on these calls and so work for derived streams too.
 */
#include "framework/streams/RKFileStream.h"

#include "framework/streams/StreamPacking.h"
#include "platform/files/File.h"

#include <algorithm>
#include <bit>
#include <unordered_map>
#include <unordered_set>
#include <vector>

static_assert(std::endian::native == std::endian::little, "stored values are copied as they lie in memory");

RKFileStream::RKFileStream(std::int32_t bufferSize_) : bufferSize(bufferSize_) {}
RKFileStream::~RKFileStream() = default;

void RKFileStream::Throw(Error what)
{
    error = what;
    throw RKStreamException(what);
}

bool RKFileStream::Open(const char* name, const char* mode)
{
    if (file)
        Throw(ALREADY_OPEN);
    const auto asks = [mode](char letter) { return std::strchr(mode, letter) != nullptr; };
    const File::Mode fileMode = asks('w') ? File::Mode::REPLACE : asks('a') ? File::Mode::APPEND : File::Mode::READ;
    // Only reading knows text: "w" and "a" write bytes as they come, with or without "b".
    const bool writing = fileMode != File::Mode::READ, text = !writing && !asks('b');
    // Set ahead of the attempt, so the early return reports it; the other members are still
    // untouched then. Sizes above INT32_MAX are refused because positions have 32 bits.
    error = OPEN_FAILED;
    auto opened = std::make_unique<File>(name, fileMode);
    const std::int64_t size = opened->IsOpen() ? opened->Length() : -1;
    if (size < 0 || size > INT32_MAX)
        return false;

    error = 0;
    ForgetRecurring();
    file = std::move(opened);
    length = static_cast<std::int32_t>(size);
    // Text loses its "\r", so its positions count what is left: it is read as a whole.
    capacity = std::max(text ? length : bufferSize, 16);
    // The minimum capacity keeps Read and Write moving forward even with a buffer size of 0.
    memory = std::make_unique_for_overwrite<char[]>(static_cast<std::size_t>(capacity));
    window = memory.get();
    windowStart = writing ? length : 0; // what is appended follows what is there
    // With readEnd at 0 the first read calls Fill, which starts at windowStart.
    position = readEnd = 0;
    writeEnd = writing ? capacity : 0;
    // The six bytes "a\r\nb\r\n" become "a\nb\n", and length drops to 4. An empty file skips this,
    // as Fill returns false.
    if (text && Fill())
        length = readEnd = static_cast<std::int32_t>(std::remove(window, window + readEnd, '\r') - window);
    return true;
}

void RKFileStream::Close()
{
    if (!file)
        return;
    // Taken before the members are reset, because the throw at the end needs it. Throwing last
    // leaves the stream closed and its memory freed even when the disk fails.
    const bool writing = writeEnd > 0;
    const bool written = !writing || position == 0 || file->Write(window, static_cast<std::size_t>(position));
    const bool closed = file->Close();
    file.reset();
    memory.reset();
    window = nullptr;
    windowStart = position = readEnd = writeEnd = length = 0;
    if (writing && !(written && closed))
        Throw(WRITE_ERROR);
}

// Brings the next part of the file into the window; false at its end.
bool RKFileStream::Fill()
{
    if (!file)
        Throw(NOT_OPEN);
    if (writeEnd > 0)
        Throw(READ_ERROR);
    const std::int32_t next = windowStart + readEnd;
    if (next >= length)
        return false;
    const std::int32_t wanted = std::min(capacity, length - next);
    windowStart = next;
    position = 0;
    readEnd = static_cast<std::int32_t>(file->Read(window, static_cast<std::size_t>(wanted)));
    // The length promised these bytes, so a short read is a broken file and not its end.
    if (readEnd < wanted)
        Throw(READ_ERROR);
    return true;
}

void RKFileStream::Flush()
{
    if (!file)
        Throw(NOT_OPEN);
    // A writeEnd of 0 means that the file was opened for reading.
    if (writeEnd == 0 || !file->Write(window, static_cast<std::size_t>(position)))
        Throw(WRITE_ERROR);
    windowStart += position;
    position = 0;
    // Grows only when the write went past the old end; after a Seek back it stays.
    length = std::max(length, windowStart);
}

void RKFileStream::Read(void* to, std::int32_t count)
{
    for (char* next = static_cast<char*>(to); count > 0;) {
        // At the end of the file the part already copied stays in the caller's buffer, and only
        // the error tells that the rest is missing.
        if (position >= readEnd && !Fill()) {
            error = READ_ERROR;
            return;
        }
        // With 6 bytes left in the window, a count of 10 takes 6, fills the window and takes 4
        // more.
        const std::int32_t part = std::min(count, readEnd - position);
        std::memcpy(next, window + position, static_cast<std::size_t>(part));
        position += part, next += part, count -= part;
    }
}

void RKFileStream::Write(const void* from, std::int32_t count)
{
    for (const char* next = static_cast<const char*>(from); count > 0;) {
        if (position >= writeEnd)
            Flush();
        const std::int32_t part = std::min(count, writeEnd - position);
        std::memcpy(window + position, next, static_cast<std::size_t>(part));
        position += part, next += part, count -= part;
    }
}

void RKFileStream::ReadAtEdge(void* value, std::int32_t width)
{
    if (BytesLeft() >= width) {
        Read(value, width);
        return;
    }
    // Too few bytes are left: they are used up but kept from the value. ReadInt with 2 bytes left
    // gives 0 and stands at the end.
    char dropped[8];
    Read(dropped, width);
}

// Write splits the value where the window ends, with a Flush in between.
void RKFileStream::WriteAtEdge(const void* value, std::int32_t width) { Write(value, width); }

std::int32_t RKFileStream::ReadCount(std::int32_t bytesEach)
{
    const std::int32_t count = ReadInt();
    // Dividing avoids an overflow. With 40 bytes left and 4 for each item, 10 passes and 11 is
    // refused.
    if (count >= 0 && count <= BytesLeft() / std::max(bytesEach, 1))
        return count;
    Refuse();
    return 0;
}

std::optional<std::string> RKFileStream::ReadSizedString(std::int32_t limit)
{
    const std::int32_t size = ReadInt();
    // A text over the limit sets no error, so the caller has to skip its bytes or stop.
    return limit > 0 && size > limit ? std::nullopt : ReadSizedBytes(size);
}

std::optional<std::string> RKFileStream::ReadSizedBytes(std::int32_t size)
{
    if (size < 1)
        return {};
    // Checked before the allocation, so a broken size cannot ask for a huge block.
    if (size > BytesLeft()) {
        Refuse();
        return {};
    }
    std::string text(static_cast<std::size_t>(size), '\0');
    Read(text.data(), size);
    // Drops the stored zero and whatever follows the first one.
    text.resize(std::strlen(text.c_str()));
    return text;
}

void RKFileStream::WriteSizedString(const char* text)
{
    // The zero is counted: "ab" has size 3, an empty text 1 and null 0.
    const std::int32_t size = text ? static_cast<std::int32_t>(std::strlen(text)) + 1 : 0;
    WriteInt(size);
    Write(text, size);
}

struct RKFileStream::Recurring {
    std::unordered_map<std::string, std::int32_t> numbers; // of the names written, from 1 up
    std::vector<std::string> names;                        // read; the first has number 1
    std::unordered_set<std::int32_t> recordedIDs;
};

RKFileStream::Recurring& RKFileStream::GetRecurring()
{
    if (!recurring)
        recurring = std::make_unique<Recurring>();
    return *recurring;
}

void RKFileStream::ForgetRecurring() { recurring.reset(); }

std::optional<std::string> RKFileStream::ReadName()
{
    std::vector<std::string>& names = GetRecurring().names;
    const std::int32_t start = ReadInt();
    if (start >= 0) {
        std::optional<std::string> name = ReadSizedBytes(start);
        // No text gets no number, just as in WriteName; otherwise the numbers of the two sides
        // would drift apart.
        if (name)
            names.push_back(*name);
        return name;
    }
    // -1 is the first name, index 0. Adding 1 before the sign changes keeps the lowest integer
    // from overflowing.
    const auto index = static_cast<std::size_t>(-(start + 1));
    if (index < names.size())
        return names[index];
    Refuse();
    return {};
}

void RKFileStream::WriteName(const std::optional<std::string>& name)
{
    if (!name)
        return WriteInt(0);
    auto& numbers = GetRecurring().numbers;
    // The size is taken before the insertion, so the first name gets 1. Writing "hull", "hull",
    // "wing" gives the text, -1, and the text that becomes number 2.
    const auto [entry, isNew] = numbers.try_emplace(*name, static_cast<std::int32_t>(numbers.size()) + 1);
    if (isNew)
        WriteSizedString(name);
    else
        WriteInt(-entry->second);
}

bool RKFileStream::IsFirstRecord(std::int32_t id) { return GetRecurring().recordedIDs.insert(id).second; }

void RKFileStream::ReadCString(char* to, std::int32_t maximum)
{
    const std::int32_t size = std::clamp(ReadInt(), 0, std::max(maximum - 1, 0));
    // Must come before Read, which moves the position. When the data ends early, the zero then
    // follows the last byte that came.
    const std::int32_t there = std::min(size, BytesLeft());
    Read(to, size);
    if (maximum > 0)
        to[there] = '\0';
}

void RKFileStream::WriteCString(const char* text)
{
    // The zero is not counted here, unlike in the sized form, so null and an empty text look the
    // same.
    const std::int32_t size = text ? static_cast<std::int32_t>(std::strlen(text)) : 0;
    WriteInt(size);
    Write(text, size);
}

void RKFileStream::ReadCLine(char* to, std::int32_t maximum, char delimiter)
{
    if (maximum < 1)
        return;
    // Any value other than the delimiter will do, so that the loop can start.
    char last = static_cast<char>(~delimiter);
    // With a maximum of 4, "abcdef\n" comes as "abc", "def" and "\n" in three calls.
    for (; maximum > 1 && last != delimiter && !Eof(); --maximum)
        *to++ = last = ReadValue<char>();
    *to = '\0';
}

void RKFileStream::WriteCLine(const char* text)
{
    if (text)
        Write(text, static_cast<std::int32_t>(std::strlen(text)));
}

void RKFileStream::ReadCWLine(char16_t* to, std::int32_t maximum, char16_t delimiter)
{
    if (maximum < 1)
        return;
    char16_t last = static_cast<char16_t>(~delimiter);
    // Stops after a zero as well, which ends lines in memory streams. A single byte left over
    // stays unread.
    for (; maximum > 1 && last != delimiter && last != 0 && BytesLeft() >= 2; --maximum)
        *to++ = last = ReadWChar();
    *to = 0;
}

void RKFileStream::WriteCWLine(const char16_t* text)
{
    for (; text && *text; ++text)
        WriteWChar(*text);
}

static PackedDirection ReadDirection(RKFileStream& stream)
{
    // Braces evaluate from left to right, so the bytes are read as x, y, z, the order in which
    // WriteDirection puts them.
    return {stream.ReadChar(), stream.ReadChar(), stream.ReadChar()};
}

static void WriteDirection(RKFileStream& stream, PackedDirection direction)
{
    for (const std::int8_t part : {direction.x, direction.y, direction.z})
        stream.WriteChar(part);
}

NiPoint3 RKFileStream::ReadUnitVector() { return UnpackDirection(ReadDirection(*this)); }

NiPoint3 RKFileStream::ReadVector(bool shortForm)
{
    // Read in a statement of its own, since the order in which arguments are evaluated is not
    // fixed. The stream does not record the form, so the reader must pass the same shortForm as
    // the writer.
    const PackedDirection direction = ReadDirection(*this);
    if (shortForm)
        return UnpackVector(direction, ReadValue<std::uint16_t>());
    return UnpackVectorFloatLength(direction, ReadFloat());
}

NiPoint3 RKFileStream::ReadVectorByteLength(float maximumLength)
{
    const PackedDirection direction = ReadDirection(*this);
    // The maximum is not stored either; it has to be the one given to WriteVectorByteLength.
    return UnpackVectorByteLength(direction, ReadByte(), maximumLength);
}

void RKFileStream::WriteUnitVector(const NiPoint3& direction) { WriteDirection(*this, PackDirection(direction)); }

void RKFileStream::WriteVector(const NiPoint3& vector, bool shortForm)
{
    std::uint16_t code = 0;
    float size = 0;
    // The packing call fills code or size before the direction is written, so the length can
    // follow it.
    WriteDirection(*this, shortForm ? PackVector(vector, code) : PackVectorFloatLength(vector, size));
    if (shortForm)
        WriteValue(code);
    else
        WriteFloat(size);
}

void RKFileStream::WriteVectorByteLength(const NiPoint3& vector, float maximumLength)
{
    std::uint8_t size = 0;
    WriteDirection(*this, PackVectorByteLength(vector, maximumLength, size));
    WriteByte(size);
}

std::int32_t RKFileStream::GetLength()
{
    // Bytes still in the window count: after 100 bytes written to a new file, length is 0 and
    // GetPos is 100. In memory a failed read may pass the end, so length alone holds there.
    if (window)
        return file ? std::max(length, GetPos()) : length;
    error = NOT_OPEN;
    return -1;
}

void RKFileStream::Seek(std::int32_t offset, std::int32_t origin)
{
    if (!file)
        Throw(NOT_OPEN);
    const bool writing = writeEnd > 0;
    // Puts the pending bytes at their old place and brings length up to date before the target is
    // checked.
    if (writing)
        Flush();
    const std::int32_t from = origin == FROM_START ? 0 : origin == FROM_CURRENT ? GetPos() : length;
    const std::int64_t target = std::int64_t{from} + offset;
    if (target < 0 || target > length)
        Throw(SEEK_ERROR);
    const auto place = static_cast<std::int32_t>(target);
    // Text takes this way for every valid target, as its window holds the whole file; its
    // positions would not match those on disk.
    if (!writing && place >= windowStart && place <= windowStart + readEnd) {
        position = place - windowStart;
        return;
    }
    if (!file->Seek(target, File::From::START))
        Throw(SEEK_ERROR);
    windowStart = place;
    // Marks the window as empty, so the next read fills it from the new place.
    position = readEnd = 0;
}
