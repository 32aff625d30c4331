/*
 * Exposes the system wrapper, with its clock, random numbers, ini values and screenshots, and the
 * profiler to scripts. The wrapper is one existing object that scripts reach through a read-only
 * global, so its functions are methods. The profiler's are plain functions that need no object.
 * AddSystemBindings registers both classes and the global.
 */
#include "framework/RKProfilingInfo.h"
#include "framework/RKSystemWrapperClass.h"
#include "script/binding/Bindings.h"

namespace Bindings {

// The image formats take their numbers from the C++ enumerators, so the two sides cannot drift
// apart. TakeScreenshot fills in 1 and a null pointer for trailing arguments that a script leaves
// out.
constexpr ScriptFunction systemWrapperFunctions[] = {
    {"IMAGE_FORMAT_TGA", RKSystemWrapperClass::TARGA},
    {"IMAGE_FORMAT_BMP", RKSystemWrapperClass::BITMAP},
    method<&RKSystemWrapperClass::GetTimeSinceFrameStart>("GetTimeSinceFrameStart"),
    method<&RKSystemWrapperClass::GetTimeInSeconds>("GetTimeInSeconds"),
    method<&RKSystemWrapperClass::GetTimeInMilliseconds>("GetTimeInMilliseconds"),
    method<&RKSystemWrapperClass::GetTimeElapsedInSeconds>("GetTimeElapsedInSeconds"),
    method<&RKSystemWrapperClass::GetTimeElapsedInMilliseconds>("GetTimeElapsedInMilliseconds"),
    method<&RKSystemWrapperClass::GetUpdateNumber>("GetUpdateNumber"),
    method<&RKSystemWrapperClass::GetVerticalAspectRatio>("GetVerticalAspectRatio"),
    method<&RKSystemWrapperClass::IsForeground>("IsForeground"),
    method<&RKSystemWrapperClass::GetRandomNumber>("GetRandomNumber"),
    method<&RKSystemWrapperClass::SetRandomSeed>("SetRandomSeed"),
    method<&RKSystemWrapperClass::GetIniInt>("GetIniInt"),
    method<&RKSystemWrapperClass::GetIniFloat>("GetIniFloat"),
    method<&RKSystemWrapperClass::GetIniString>("GetIniString"),
    method<&RKSystemWrapperClass::TakeScreenshot>("TakeScreenshot", 1, nullptr),
    method<&RKSystemWrapperClass::SetDefaultScreenShotPath>("SetDefaultScreenShotPath"),
};

// SaveRawData goes through a lambda so that its file name is taken as a WritePath rather than as
// plain text.
constexpr ScriptFunction profilingInfoFunctions[] = {
    create<RKProfilingInfo, const char*>(),
    function<&RKProfilingInfo::EnableProfiling>("EnableProfiling"),
    function<&RKProfilingInfo::DisableProfiling>("DisableProfiling"),
    function<&RKProfilingInfo::Terminate>("Terminate"),
    function<&RKProfilingInfo::StartTiming>("StartTiming"),
    function<&RKProfilingInfo::StopTiming>("StopTiming"),
    function<&RKProfilingInfo::SetTimingData>("SetTimingData"),
    function<+[](WritePath fileName) { return RKProfilingInfo::SaveRawData(fileName); }>("SaveRawData"),
    function<&RKProfilingInfo::GetSummary>("GetSummary"),
};

void AddSystemBindings()
{
    AddClass(scriptClass<RKSystemWrapperClass>(systemWrapperFunctions, SINGLETON));
    // Scripts can create this class, unlike the wrapper above, and it is therefore registered with
    // a different lifetime flag.
    AddClass(scriptClass<RKProfilingInfo>(profilingInfoFunctions, DIES_WITH_SHADOW));
    AddLinkedGlobals({
        linkedReadOnly(g_kSystemWrapper, "g_kSystemWrapper"),
    });
}

} // namespace Bindings
