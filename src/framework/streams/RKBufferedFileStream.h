#pragma once

#include "framework/streams/RKFileStream.h"

// A file stream with a large buffer: a whole game is thousands of small values, and one call for each would be felt.
class RKBufferedFileStream : public RKFileStream {
public:
    static constexpr std::int32_t SAVED_GAME_BUFFER = 0x100000;

    explicit RKBufferedFileStream(std::int32_t bufferSize_ = SAVED_GAME_BUFFER) : RKFileStream(bufferSize_) {}

    std::int32_t GetBufferSize() const { return bufferSize; }
    void SetBufferSize(std::int32_t size) { bufferSize = size; } // holds from the next Open on
};
