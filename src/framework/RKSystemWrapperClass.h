#pragma once

#include "framework/objects/ClassTable.h"

#include <cstdint>

// What the program and its scripts take from the system besides devices.
class RKSystemWrapperClass {
public:
    static constexpr ClassRecord ms_RTTI{{"RKSystemWrapperClass", nullptr}};

    // --- Frame clock: the sum of all frame lengths ---

    void UpdateFrameTime(); // at the beginning of the game's work in each frame
    float GetTimeInSeconds() const { return static_cast<float>(time); }
    std::uint32_t GetTimeInMilliseconds() const { return static_cast<std::uint32_t>(time * 1000); }
    float GetTimeElapsedInSeconds() const { return static_cast<float>(elapsed); } // in the last frame
    std::uint32_t GetTimeElapsedInMilliseconds() const { return static_cast<std::uint32_t>(elapsed * 1000); }
    std::int32_t GetUpdateNumber() const;
    double GetTimeSinceFrameStart() const; // seconds, for budgets within the frame

private:
    double time = 0, elapsed = 0; // seconds
};

extern RKSystemWrapperClass g_kSystemWrapper;
