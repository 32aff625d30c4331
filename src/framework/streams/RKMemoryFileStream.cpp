/*
 * Runs the base class's stream interface over a string, with window pointing at its bytes and
 * position marking the next one. A stream built from contents sets readEnd and is read; one built
 * empty gets room from Reserve, which Write calls again to grow it. Failures are left in error.
 */
#include "framework/streams/RKMemoryFileStream.h"

#include <algorithm>
#include <limits>
#include <utility>

constexpr std::int32_t LARGEST_MEMORY_FILE = std::numeric_limits<std::int32_t>::max();

RKMemoryFileStream::RKMemoryFileStream() : RKFileStream(0)
{
    constexpr std::int32_t firstCapacity = 0x10000;
    Reserve(firstCapacity);
}

RKMemoryFileStream::RKMemoryFileStream(std::string contents) : RKFileStream(0), bytes(std::move(contents))
{
    window = bytes.data();
    length = readEnd = static_cast<std::int32_t>(std::min<std::size_t>(bytes.size(), LARGEST_MEMORY_FILE));
}

std::string_view RKMemoryFileStream::GetContents() const
{
    // Small values are written inline, which moves the position only.
    return {window, static_cast<std::size_t>(std::max(length, position))};
}

void RKMemoryFileStream::Reserve(std::int32_t size)
{
    if (size <= writeEnd)
        return;
    // Doubling keeps many small writes cheap: a request for 65537 bytes takes the capacity from
    // 65536 to 131072. Near the limit doubling would overflow, so it jumps there.
    writeEnd = std::max(size, writeEnd < LARGEST_MEMORY_FILE / 2 ? writeEnd * 2 : LARGEST_MEMORY_FILE);
    bytes.resize(static_cast<std::size_t>(writeEnd));
    window = bytes.data();
}

void RKMemoryFileStream::Read(void* to, std::int32_t count)
{
    const std::int32_t available = std::min(count, readEnd - position);
    if (available > 0) {
        std::memcpy(to, window + position, static_cast<std::size_t>(available));
        position += available;
    }
    if (count > 0 && available < count)
        error = READ_ERROR;
}

void RKMemoryFileStream::Write(const void* from, std::int32_t count)
{
    if (count <= 0)
        return;
    // Compared by subtraction, so that position + count below cannot overflow.
    if (writeEnd == 0 || count > LARGEST_MEMORY_FILE - position) {
        error = WRITE_ERROR;
        return;
    }
    Reserve(position + count);
    std::memcpy(window + position, from, static_cast<std::size_t>(count));
    position += count;
}

void RKMemoryFileStream::Seek(std::int32_t offset, std::int32_t origin)
{
    // Writing moves position only, so the end must be noted before going back, or GetContents
    // would lose what lies behind it.
    length = std::max(length, position);
    const std::int32_t from = origin == FROM_START ? 0 : origin == FROM_CURRENT ? position : length;
    if (const std::int64_t target = std::int64_t{from} + offset; target >= 0 && target <= length)
        position = static_cast<std::int32_t>(target);
    else
        error = SEEK_ERROR;
}
