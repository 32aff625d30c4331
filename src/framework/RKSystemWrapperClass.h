#pragma once

#include "framework/objects/ClassTable.h"

#include <cstdint>
#include <span>
#include <string>

// System services for scripts and the program: frame clock, random numbers, screen, .ini files.
class RKSystemWrapperClass {
public:
    static constexpr ClassRecord ms_RTTI{{"RKSystemWrapperClass", nullptr}};

    // -- Frame clock: the sum of all frame lengths --------------------------------------------------------------------

    void UpdateFrameTime(); // when the game's work in a frame begins
    float GetTimeInSeconds() const { return static_cast<float>(time); }
    std::uint32_t GetTimeInMilliseconds() const { return static_cast<std::uint32_t>(time * 1000); }
    float GetTimeElapsedInSeconds() const { return static_cast<float>(elapsed); } // in the last frame
    std::uint32_t GetTimeElapsedInMilliseconds() const { return static_cast<std::uint32_t>(elapsed * 1000); }
    std::int32_t GetUpdateNumber() const;
    double GetTimeSinceFrameStart() const; // seconds, for budgets within the frame

    // -- Random numbers -----------------------------------------------------------------------------------------------

    std::int32_t GetRandomNumber(std::int32_t n) const; // 0 to n - 1, at most 32767; 0 for n = 0
    void SetRandomSeed(std::int32_t seed) const;

    // -- Screen -------------------------------------------------------------------------------------------------------

    bool IsForeground() const;            // whether the game has the input focus
    float GetVerticalAspectRatio() const; // of the frame buffer, width / height; 1 without one
    enum ScreenshotFormat : std::int32_t { TARGA, BITMAP };
    // Saves the last presented frame in the screenshot folder. Without a name it takes the next free one:
    // ScreenShot000.bmp and so on.
    void TakeScreenshot(std::int32_t format = BITMAP, const char* fileName = nullptr) const;
    void SetDefaultScreenShotPath(const char* folder) { screenshotFolder = folder ? folder : ""; }

    // -- Values in .ini files, see IniFile.h; the default where there is none -----------------------------------------

    std::int32_t GetIniInt(const char* section, const char* key, std::int32_t otherwise, const char* fileName) const;
    float GetIniFloat(const char* section, const char* key, float otherwise, const char* fileName) const;
    // The buffer takes value or default as far as they fit, with a zero at the end. True for a value.
    bool GetIniString(const char* section, const char* key, const char* otherwise, std::span<std::uint8_t> buffer,
                      std::int32_t size, const char* fileName) const;

private:
    double time = 0, elapsed = 0; // seconds
    std::string screenshotFolder;
};

extern RKSystemWrapperClass g_kSystemWrapper;
