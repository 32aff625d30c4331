/*
 * Offers scripts and the program one global object for the frame clock, random numbers,
 * screenshots and .ini values. UpdateFrameTime is to be called once a frame; it moves the shared
 * game clock on and adds to the time the getters report. The other services keep no state here
 * except the screenshot folder. The .ini getters share one reader, which opens the file anew for
 * each call and leaves the choice of the default to them.
 */
#include "framework/RKSystemWrapperClass.h"

#include "engine/images/ImageFile.h"
#include "engine/images/NiRawImageData.h"
#include "engine/renderer/NiRenderer.h"
#include "framework/GameClock.h"
#include "platform/Clock.h"
#include "platform/Format.h"
#include "platform/Random.h"
#include "platform/Window.h"
#include "platform/files/File.h"
#include "platform/files/Folder.h"
#include "platform/files/IniFile.h"
#include "platform/files/Path.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>

RKSystemWrapperClass g_kSystemWrapper;

// -- Frame clock ------------------------------------------------------------------------------------------------------

void RKSystemWrapperClass::UpdateFrameTime()
{
    const double now = Clock::Seconds();
    // The first frame has no earlier start to measure from, so its length is 0. Later, a frame
    // that starts at 10.016 after one at 10.000 gives 0.016. The number is raised after the
    // comparison, so it is 1 during the first frame.
    elapsed = gameClock.frame++ == 0 ? 0 : now - gameClock.frameStart;
    time += elapsed;
    gameClock.frameStart = now;
}

std::int32_t RKSystemWrapperClass::GetUpdateNumber() const { return gameClock.frame; }
double RKSystemWrapperClass::GetTimeSinceFrameStart() const { return gameClock.GetTimeSinceFrameStart(); }

// -- Random numbers ---------------------------------------------------------------------------------------------------

std::int32_t RKSystemWrapperClass::GetRandomNumber(std::int32_t n) const
{
    return Random::Below(static_cast<std::uint32_t>(n));
}
void RKSystemWrapperClass::SetRandomSeed(std::int32_t seed) const { Random::Seed(static_cast<std::uint32_t>(seed)); }

// -- Screen -----------------------------------------------------------------------------------------------------------

bool RKSystemWrapperClass::IsForeground() const { return Window::Current() && Window::Current()->IsForeground(); }

float RKSystemWrapperClass::GetVerticalAspectRatio() const
{
    const NiRenderer* renderer = NiRenderer::GetCurrent();
    // Both sides are converted before dividing: 1280 by 1024 gives 1.25, where whole numbers would
    // give 1.
    return renderer ? static_cast<float>(renderer->GetScreenWidth()) / static_cast<float>(renderer->GetScreenHeight())
                    : 1;
}

void RKSystemWrapperClass::TakeScreenshot(std::int32_t format, const char* fileName) const
{
    NiRenderer* renderer = NiRenderer::GetCurrent();
    if (!renderer || (format != TARGA && format != BITMAP))
        return;
    const std::string folder = screenshotFolder.empty() ? "" : screenshotFolder + "/";
    std::string path = folder + (fileName ? fileName : "");
    // The path holds only the folder so far, so the first round must run whatever FileExists says.
    // If 000 and 001 are taken, the loop ends with 002. The three digits are a minimum, so 999 is
    // followed by 1000. A name given by the caller skips the loop and is used as it stands,
    // without an added extension.
    for (int number = 0; !fileName && (number == 0 || FileExists(path)); ++number)
        path = folder + Format("ScreenShot%03i.%s", number, format == TARGA ? "tga" : "bmp");
    // Decided before the folder is created, so a refused path leaves nothing on the disk.
    const bool isAllowed = IsWritableByScripts(path);
    if (isAllowed && !screenshotFolder.empty())
        CreateFolders(screenshotFolder);
    const auto write = format == TARGA ? WriteTargaFile : WriteBitmapFile;
    // A refused path skips the writer and ends in the same message as a failed write.
    if (!isAllowed || !write(path.c_str(), renderer->TakePicture()))
        std::fprintf(stderr, "The screenshot %s cannot be written.\n", path.c_str());
}

// -- Values in .ini files ---------------------------------------------------------------------------------------------

static std::optional<std::string> ReadIniValue(const char* section, const char* key, const char* fileName)
{
    // Null arguments and files outside the game folder are turned away before anything is opened.
    // To the callers, these cases look the same as a missing file or key.
    const auto text =
        section && key && fileName && IsInsideGameFolder(fileName) ? ReadTextFile(fileName) : std::nullopt;
    return text ? GetIniValue(*text, section, key) : std::nullopt;
}

std::int32_t RKSystemWrapperClass::GetIniInt(const char* section, const char* key, std::int32_t otherwise,
                                             const char* fileName) const
{
    const auto value = ReadIniValue(section, key, fileName);
    // The default serves only for a missing value. Text that does not begin with a number gives 0,
    // and "12abc" gives 12. Base 10 is fixed, so "010" is 10 and not octal.
    return value ? static_cast<std::int32_t>(std::strtol(value->c_str(), nullptr, 10)) : otherwise;
}

float RKSystemWrapperClass::GetIniFloat(const char* section, const char* key, float otherwise,
                                        const char* fileName) const
{
    const auto value = ReadIniValue(section, key, fileName);
    // As with whole numbers, a value that is present but not numeric gives 0 and not the default.
    return value ? std::strtof(value->c_str(), nullptr) : otherwise;
}

bool RKSystemWrapperClass::GetIniString(const char* section, const char* key, const char* otherwise,
                                        std::span<std::uint8_t> buffer, std::int32_t size, const char* fileName) const
{
    const auto value = ReadIniValue(section, key, fileName);
    const std::string text = value.value_or(otherwise ? otherwise : "");
    // A negative size has to become 0 before the conversion, or it would turn into a huge unsigned
    // number and only the buffer would set the limit.
    const std::size_t room = std::min(buffer.size(), static_cast<std::size_t>(std::max(size, 0)));
    // Without room not even the zero can be written, and room - 1 below would wrap around. The
    // result still tells whether there was a value.
    if (room == 0)
        return value.has_value();
    // One byte is kept for the zero: "Hello" with a size of 4 becomes "Hel". A shortened value
    // still returns true.
    const std::size_t length = std::min(text.size(), room - 1);
    std::memcpy(buffer.data(), text.data(), length);
    buffer[length] = 0;
    return value.has_value();
}
