#pragma once

#include <cstdint>
#include <string>

// A scoped trace message. It is written when the block begins or, in timing mode, when it ends, with the elapsed
// milliseconds.
//
//   const RKTraceBlock trace(0x20, "layout of %s", name);
//
// The first one reads the file trace.opt. Of its 65 lines the first 32 begin with "1" for each flag that is set, the
// next 32 for each channel that is on; the last one names the log file. Without the file all channels are on and go to
// the debugger output; only a file can switch them off.
class RKTraceBlock {
public:
    enum Flags : std::uint32_t {
        ENABLED = 1,
        TIMING = 2,
        TO_DEBUGGER = 4, // and to no file
        TO_LOG = 8,
        TO_BOTH = 16,
        RAW = 32, // the format as it stands
    };

    enum Channel : std::uint32_t { MODELS = 8, INTERFACE = 0x20 };

    // Channel 0 is always on; others are bits.
    [[gnu::format(printf, 3, 4)]] RKTraceBlock(std::uint32_t channel, const char* format, ...);
    ~RKTraceBlock();
    RKTraceBlock(const RKTraceBlock&) = delete;
    RKTraceBlock& operator=(const RKTraceBlock&) = delete;

    static void ReadOptions(); // again

private:
    std::string message; // while it waits for the end
    double start = -1;   // seconds; -1: there is nothing to say then
};
