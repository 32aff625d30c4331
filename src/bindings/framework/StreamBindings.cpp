/*
 * Exposes the in-memory stream to scripts, with typed reads and writes bound directly and the raw
 * memory functions wrapped in lambdas. The wrappers cut the sizes a script passes to what its
 * memory or the stream really holds, because the stream itself sees only a pointer and a count.
 * Characters are cast between the stream's types and those that scripts use.
 */
#include "framework/streams/RKBufferStream.h"
#include "framework/texts/RKString.h"
#include "script/binding/Bindings.h"

#include <algorithm>
#include <stdexcept>

namespace Bindings {

// What a script gives to be filled is its own memory: no more goes there than it holds.
static std::int32_t Room(std::span<std::uint8_t> memory, std::int32_t wanted)
{
    // With 16 bytes of memory, a wish for 100 gives 16 and a wish for -5 gives 0.
    return std::clamp(wanted, 0, static_cast<std::int32_t>(memory.size()));
}

static void OpenBuffer(RKBufferStream& stream, std::int32_t size)
{
    // 64 << 20 is 67108864 bytes, or 64 MiB. Exactly that size is still accepted.
    constexpr std::int32_t maxSize = 64 << 20; // bytes
    // Checked before the stream is touched, so a refused size leaves the stream as it was.
    if (size > maxSize)
        throw std::invalid_argument("the buffer is too large");
    stream.OpenBuffer(size);
}

constexpr ScriptFunction bufferStreamFunctions[] = {
    create<RKBufferStream>(),
    method<&RKBufferStream::Close>("Close"),
    method<&RKBufferStream::SetWriteMode>("SetWriteMode"),
    method<&RKBufferStream::GetWriteMode>("GetWriteMode"),
    method<+[](RKBufferStream& s, std::span<std::uint8_t> to, std::int32_t count) {
        s.Read(to.data(), Room(to, count));
    }>("Read"),
    method<+[](RKBufferStream& s, std::string_view data, std::int32_t count) {
        // The count may be shorter than the data but not longer: 10 with three bytes of data
        // writes 3, and a negative count writes none.
        s.Write(data.data(), std::clamp(count, 0, static_cast<std::int32_t>(data.size())));
    }>("Write"),
    method<+[](RKBufferStream& s, std::span<std::uint8_t> to, std::int32_t size, char end) {
        // The memory arrives as unsigned bytes while the line functions work on char, hence the
        // cast. Room limits the size here just as it does for Read.
        s.ReadCLine(reinterpret_cast<char*>(to.data()), Room(to, size), end);
    }>("ReadCLine", '\n'),
    method<&RKBufferStream::WriteCLine>("WriteCLine"),
    method<+[](RKBufferStream& s, std::span<std::uint8_t> to, std::int32_t size) {
        s.ReadCString(reinterpret_cast<char*>(to.data()), Room(to, size));
    }>("ReadCString"),
    method<&RKBufferStream::WriteCString>("WriteCString"),
    method<+[](RKBufferStream& s, RKString& to, std::int32_t size, std::int16_t end) {
        // The script's size alone must not decide how much is allocated. Two bytes make one
        // character, so with 10 bytes left a size of 1000 is cut to 6: the five characters that
        // can remain and one more.
        std::u16string line(static_cast<std::size_t>(std::clamp(size, 0, s.BytesLeft() / 2 + 1)), u'\0');
        s.ReadCWLine(line.data(), static_cast<std::int32_t>(line.size()), static_cast<char16_t>(end));
        // Passing c_str() instead of the whole string hands over a zero-terminated text, so the
        // unused zeros at the end of the line do not count as characters.
        to.SetStringW(line.c_str());
    }>("ReadCWLine", '\n'),
    method<+[](RKBufferStream& s, const RKString& line) { s.WriteCWLine(line.GetText().c_str()); }>("WriteCWLine"),
    method<+[](RKBufferStream& s) { return static_cast<std::int16_t>(s.ReadWChar()); }>("ReadWChar"),
    method<+[](RKBufferStream& s, std::int16_t character) { s.WriteWChar(static_cast<char16_t>(character)); }>(
        "WriteWChar"),
    method<&RKBufferStream::ReadBool>("ReadBool"),
    method<&RKBufferStream::WriteBool>("WriteBool"),
    method<+[](RKBufferStream& s) { return static_cast<char>(s.ReadChar()); }>("ReadChar"),
    method<+[](RKBufferStream& s, char character) { s.WriteChar(static_cast<std::int8_t>(character)); }>("WriteChar"),
    method<&RKBufferStream::ReadShort>("ReadShort"),
    method<&RKBufferStream::WriteShort>("WriteShort"),
    method<&RKBufferStream::ReadInt>("ReadInt"),
    method<&RKBufferStream::WriteInt>("WriteInt"),
    method<&RKBufferStream::ReadLong>("ReadLong"),
    method<&RKBufferStream::WriteLong>("WriteLong"),
    method<&RKBufferStream::ReadFloat>("ReadFloat"),
    method<&RKBufferStream::WriteFloat>("WriteFloat"),
    method<&RKBufferStream::ReadDouble>("ReadDouble"),
    method<&RKBufferStream::WriteDouble>("WriteDouble"),
    method<&RKBufferStream::ReadID>("ReadID"),
    method<&RKBufferStream::WriteID>("WriteID"),
    method<+[](RKBufferStream& s) -> std::optional<std::string> { // up to its first zero
        // A stream without a buffer gives an empty optional, which keeps it apart from a buffer
        // whose text is empty.
        if (!s.GetBuffer())
            return std::nullopt;
        // The view is bounded by the stream's length, so the search for a zero cannot run past the
        // end even if the buffer holds none.
        const std::string_view all(s.GetBuffer(), static_cast<std::size_t>(s.GetLength()));
        // Bytes "ab", zero, "cd" give "ab". If no zero is found, find returns npos and substr
        // keeps everything. The copy stays valid after the buffer is closed.
        return std::string(all.substr(0, all.find('\0')));
    }>("GetBuffer"),
    method<&OpenBuffer>("OpenBuffer"),
    method<&RKBufferStream::CloseBuffer>("CloseBuffer"),
    method<&RKBufferStream::GetPos>("GetPos"),
    method<&RKBufferStream::GetLength>("GetLength"),
    method<&RKBufferStream::Eof>("Eof"),
};

void AddStreamBindings() { AddClass(scriptClass<RKBufferStream>(bufferStreamFunctions, DIES_WITH_SHADOW)); }

} // namespace Bindings
