/*
 * Serves the typed stream from one block of memory that is the whole window, so the position is
 * also the place in the buffer, and reading and writing share it. Values that fit are copied by
 * the base class; the others reach ReadAtEdge and WriteAtEdge, which set the error and decide
 * where the position goes. SetBuffer resets the position and the bools, and a further buffer is
 * taken only after Close.
 */
#include "framework/streams/RKBufferStream.h"

#include <algorithm>

void RKBufferStream::SetBuffer(void* buffer, std::int32_t size)
{
    if (window) {
        error = ALREADY_OPEN;
        return;
    }
    ForgetRecurring();
    window = static_cast<char*>(buffer);
    length = readEnd = writeEnd = window ? std::max(size, 0) : 0;
    position = boolMask = error = 0;
}

void RKBufferStream::OpenBuffer(std::int32_t size)
{
    // Asked before memory is replaced, since window may point into the old block.
    if (window) {
        error = ALREADY_OPEN;
        return;
    }
    memory = std::make_unique<char[]>(static_cast<std::size_t>(std::max(size, 0)));
    SetBuffer(memory.get(), size);
}

bool RKBufferStream::Open(const char*, const char*)
{
    error = NOT_OPEN;
    return false;
}

void RKBufferStream::Close()
{
    if (!window)
        error = NOT_OPEN;
    window = nullptr;
    memory.reset();
    length = readEnd = writeEnd = position = boolMask = 0;
}

void RKBufferStream::Read(void* to, std::int32_t count)
{
    // With 3 bytes left, a count of 8 copies three and sets READ_ERROR; a negative count does
    // nothing.
    const std::int32_t there = std::clamp(count, 0, BytesLeft());
    if (there < count)
        error = READ_ERROR;
    if (there == 0)
        return;
    std::memcpy(to, window + position, static_cast<std::size_t>(there));
    position += there;
}

void RKBufferStream::Write(const void* from, std::int32_t count)
{
    const std::int32_t room = std::clamp(count, 0, BytesLeft());
    if (room < count)
        error = WRITE_ERROR;
    if (room == 0)
        return;
    std::memcpy(window + position, from, static_cast<std::size_t>(room));
    position += room;
}

// A single byte that is not there moves nothing; a wider value counts as read.
void RKBufferStream::ReadAtEdge(void*, std::int32_t width)
{
    error = READ_ERROR;
    // The position may pass the end here, which leaves BytesLeft at 0; the minimum keeps the sum
    // from overflowing.
    if (width > 1)
        position = std::min(position, INT32_MAX - width) + width;
}

void RKBufferStream::WriteAtEdge(const void*, std::int32_t width)
{
    error = WRITE_ERROR;
    if (width > 1)
        position = length;
}

bool RKBufferStream::ReadBool()
{
    if (boolMask == 0) {
        if (Eof()) {
            error = READ_ERROR;
            return false;
        }
        boolByte = position++;
        boolMask = 1;
    }
    const int packed = static_cast<std::uint8_t>(window[boolByte]);
    const bool value = boolMask & packed & 0x1F;
    boolMask *= 2;
    // The top three bits tell how many bools the byte holds: after 3 of 3 the mask is 8, which is
    // 1 << 3, so the next read opens a byte.
    if (boolMask >= 1 << (packed >> 5))
        boolMask = 0;
    return value;
}

void RKBufferStream::WriteBool(bool value)
{
    if (boolMask == 0) {
        if (Eof()) {
            error = WRITE_ERROR;
            position = length;
            return;
        }
        boolByte = position++;
        boolMask = 1;
        // Cleared because the count below is taken from the byte itself.
        window[boolByte] = 0;
    }
    const int packed = static_cast<std::uint8_t>(window[boolByte]);
    const int count = (packed >> 5) + 1;
    // True, false, true turn the byte into 0x21, 0x41 and 0x65.
    window[boolByte] = static_cast<char>((packed & 0x1F) | (value ? boolMask : 0) | count << 5);
    boolMask = count < 5 ? boolMask * 2 : 0;
}

void RKBufferStream::WriteCLine(const char* text)
{
    const auto size = text ? static_cast<std::int32_t>(std::strlen(text)) : 0;
    // The line feed needs room too: four characters take five bytes, or nothing is written.
    if (size >= BytesLeft()) {
        error = WRITE_ERROR;
        position = length;
        return;
    }
    Write(text, size);
    Write("\n", 1);
}

void RKBufferStream::WriteCWLine(const char16_t* text)
{
    RKFileStream::WriteCWLine(text);
    WriteWChar(0);
}

void RKBufferStream::Seek(std::int32_t offset, std::int32_t origin)
{
    const bool fromEnd = origin != FROM_START && origin != FROM_CURRENT;
    const std::int64_t origins[] = {0, position, length};
    // With 10 bytes, 3 from the end is position 7.
    const std::int64_t target = fromEnd ? origins[FROM_END] - offset : origins[origin] + offset;
    // The end itself can be reached from the current position only, and the start not from the end.
    const std::int64_t first = fromEnd ? 1 : 0, last = origin == FROM_START ? length - 1 : length;
    if (target >= first && target <= last) {
        position = static_cast<std::int32_t>(target);
        return;
    }
    error = SEEK_ERROR;
    if (fromEnd)
        position = 0;
}
