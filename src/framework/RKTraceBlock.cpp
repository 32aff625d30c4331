/*
 * Writes trace messages to the debugger output or a log file, as flags and a channel mask allow.
 * The first block reads the options, which all blocks then share. The constructor filters and
 * formats; it either writes at once or stores the text and the start time for the destructor. A
 * start of -1 is what keeps the destructor silent.
 */
#include "framework/RKTraceBlock.h"

#include "platform/Clock.h"
#include "platform/Format.h"
#include "platform/debug/DebugOutput.h"
#include "platform/files/File.h"

#include <cstdarg>
#include <cstdio>
#include <optional>

namespace trace_block {

struct Options {
    std::uint32_t flags = RKTraceBlock::ENABLED | RKTraceBlock::TO_DEBUGGER;
    std::uint32_t channels = ~0u;
    std::string logName = "app.log";
    File log;

    // True if at least one of the wanted bits is set, not only when all are.
    bool Has(std::uint32_t wanted) const { return flags & wanted; }
    bool IsOn() const { return Has(RKTraceBlock::ENABLED) && (Has(RKTraceBlock::TO_DEBUGGER) || log.IsOpen()); }
    void Write(const std::string& message)
    {
        if (Has(RKTraceBlock::TO_DEBUGGER | RKTraceBlock::TO_BOTH))
            DebugOutput(message);
        if (log.IsOpen())
            log.Write(message);
    }
};

static std::optional<Options> options;

static std::uint32_t ReadBits(File& file)
{
    std::uint32_t bits = 0;
    std::string line;
    for (int i = 0; i < 32; ++i)
        if (file.ReadLine(line) && line.starts_with('1'))
            bits |= 1u << i;
    return bits;
}

} // namespace trace_block

void RKTraceBlock::ReadOptions()
{
    constexpr const char* fileName = "trace.opt";
    // Begins again from the defaults, so nothing from an earlier reading remains.
    trace_block::Options& options = trace_block::options.emplace();
    if (File file(fileName, File::Mode::READ); file.IsOpen()) {
        options.flags = trace_block::ReadBits(file);
        options.channels = trace_block::ReadBits(file);
        file.ReadLine(options.logName);
    } else {
        DebugOutput(Format("No RKTRACE options file (%s) found, I'd suggest you get one.\n", fileName));
    }
    const bool wantsLog = options.Has(ENABLED) && !options.Has(TO_DEBUGGER) && options.Has(TO_LOG | TO_BOTH);
    // The log is emptied at each reading of the options, then opened for appending.
    if (wantsLog && !options.logName.empty() && ReplaceFile(options.logName, ""))
        options.log.Open(options.logName, File::Mode::APPEND);
}

RKTraceBlock::RKTraceBlock(std::uint32_t channel, const char* format, ...)
{
    if (!trace_block::options)
        ReadOptions();
    trace_block::Options& options = *trace_block::options;
    // One common bit is enough: channel 0x28 passes a mask of 8. Returning here leaves start at
    // -1.
    if (!options.IsOn() || !format || (channel && !(channel & options.channels)))
        return;
    char text[2048];
    va_list arguments;
    va_start(arguments, format);
    // Longer messages are cut to 2047 characters and the closing zero.
    std::vsnprintf(text, sizeof text, format, arguments);
    va_end(arguments);
    message = options.Has(RAW) ? format : text;
    if (options.Has(TIMING))
        start = Clock::Seconds();
    else
        options.Write(message);
}

RKTraceBlock::~RKTraceBlock()
{
    // The options are looked up again, so a ReadOptions inside the block decides where the message
    // goes. The time is cut to whole milliseconds: 15.7 is written as 15.
    if (start >= 0)
        trace_block::options->Write(message + Format("...%d\n", static_cast<int>((Clock::Seconds() - start) * 1000)));
}
