#pragma once

#include "framework/streams/RKFileStream.h"

#include <string>
#include <string_view>

// A file stream whose file is held in memory: it is read in one go beforehand, or written in one go afterwards.
//
// Unlike RKBufferStream it grows as it is written and stores every value exactly as a file does, a bool as one byte. It
// never throws. One stream is either read or written.
class RKMemoryFileStream : public RKFileStream {
public:
    RKMemoryFileStream();                              // empty, for writing
    explicit RKMemoryFileStream(std::string contents); // for reading

    // Everything that has been written, or that can be read. The view is valid until the next write.
    std::string_view GetContents() const;

    void Read(void* to, std::int32_t count) override;
    void Write(const void* from, std::int32_t count) override;
    void Seek(std::int32_t offset, std::int32_t origin) override; // sets SEEK_ERROR outside the contents

private:
    void Reserve(std::int32_t size);

    std::string bytes; // while writing, its size is the capacity
};
