#pragma once

#include "framework/objects/ClassTable.h"
#include "framework/streams/RKFileStream.h"

#include <algorithm>

// The typed stream over a block of memory: messages, ship states, what scripts pack. It never throws; what does not fit
// sets WRITE_ERROR, and the position afterwards is defined in each case.
//
// Bools are packed five to a byte. The first one reserves a byte at its position and the next four go into that byte,
// whatever was written in between. So reader and writer must visit all values in the same order.
class RKBufferStream : public RKFileStream {
public:
    static constexpr ClassRecord ms_RTTI{{"RKBufferStream", &RKFileStream::ms_RTTI}};

    RKBufferStream() : RKFileStream(0) {}
    RKBufferStream(void* buffer, std::int32_t size) : RKBufferStream() { SetBuffer(buffer, size); }

    // Works on the caller's memory, which must stay until `Close`. ALREADY_OPEN keeps the buffer that is there.
    void SetBuffer(void* buffer, std::int32_t size);
    // The same with memory of the stream's own, zeroed, which `CloseBuffer` or `Close` frees.
    void OpenBuffer(std::int32_t size);
    void CloseBuffer() { Close(); }
    char* GetBuffer() const { return window; }
    std::int32_t GetBufferSize() const { return window ? std::max(readEnd, writeEnd) : 0; }

    bool Open(const char*, const char*) override; // a buffer has no name: false and NOT_OPEN
    void Close() override;
    void Read(void* to, std::int32_t count) override;
    void Write(const void* from, std::int32_t count) override;
    bool ReadBool() override;
    void WriteBool(bool value) override;
    void WriteCLine(const char* text) override;
    void WriteCWLine(const char16_t* text) override;
    // From the end, offsets count backwards: 3 is the third byte before it. From the start the end itself is refused.
    void Seek(std::int32_t offset, std::int32_t origin) override;

private:
    void ReadAtEdge(void* value, std::int32_t width) override;
    void WriteAtEdge(const void* value, std::int32_t width) override;

    std::int32_t boolByte = 0; // position of the byte that takes the next bool
    std::int32_t boolMask = 0; // its bit there; 0 when the next one opens a byte
};
