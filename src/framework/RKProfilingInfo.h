#pragma once

#include "framework/objects/ClassTable.h"

#include <cstdint>
#include <string>

// A profiler for named sections of code. It keeps every measurement, with the number of the frame in which it began,
// until they are written to a file:
//
//   const RKProfilingInfo timing("Physics");     // until the end of the block
//
// While profiling is off nothing is kept, and it costs next to nothing.
class RKProfilingInfo {
public:
    static constexpr ClassRecord ms_RTTI{{"RKProfilingInfo", nullptr}};

    explicit RKProfilingInfo(const char* name) : timing(StartTiming(name)) {}
    ~RKProfilingInfo() { StopTiming(timing); }
    RKProfilingInfo(const RKProfilingInfo&) = delete;
    RKProfilingInfo& operator=(const RKProfilingInfo&) = delete;

    static void EnableProfiling();
    static void DisableProfiling();
    static void Terminate(); // off, and all measurements are forgotten

    static std::int32_t StartTiming(const char* name) { return isEnabled ? Start(name) : 0; }
    static void StopTiming(std::int32_t handle)
    {
        if (isEnabled && handle)
            Stop(handle);
    }
    static void SetTimingData(const char* name, float value); // a value of one's own, usually milliseconds

    // A line for each section: "Physics - 12:1.250000 13:0.980000 ", frame and milliseconds. Of the files that exist
    // only those named "RawTiming....txt" are written over.
    static bool SaveRawData(const char* fileName);
    // A line for each section: how often it was measured, its mean and its longest time. What took most comes last,
    // where a console shows it.
    static std::string GetSummary();

private:
    static std::int32_t Start(const char* name);
    static void Stop(std::int32_t handle);

    static inline bool isEnabled = false;

    std::int32_t timing;
};
