/*
 * Lets scripts control the music player and the CD audio player. Each class has a table of
 * methods, and AddMusicBindings registers both classes and then links the global objects on which
 * scripts call those methods.
 */
#include "script/binding/Bindings.h"
#include "sound/RKMusic.h"
#include "sound/RKRedbookClass.h"

namespace Bindings {

// Values after a name stand in for trailing arguments that a script leaves out: 0 for LoadMusic,
// nullptr for UnloadMusic and true for StartMusic.
constexpr ScriptFunction musicFunctions[] = {
    method<&RKMusic::LoadMusic>("LoadMusic", 0),      method<&RKMusic::UnloadMusic>("UnloadMusic", nullptr),
    method<&RKMusic::StartMusic>("StartMusic", true), method<&RKMusic::StopMusic>("StopMusic"),
    method<&RKMusic::PlayFanfare>("PlayFanfare"),     method<&RKMusic::SetEnabled>("SetEnabled"),
    method<&RKMusic::IsEnabled>("IsEnabled"),         method<&RKMusic::SetVolume>("SetVolume"),
    method<&RKMusic::GetVolume>("GetVolume"),
};

constexpr ScriptFunction redbookFunctions[] = {
    method<&RKRedbookClass::OpenRedbookCD>("OpenRedbookCD"),
    method<&RKRedbookClass::CloseRedbookCD>("CloseRedbookCD"),
    method<&RKRedbookClass::GetCDID>("GetCDID"),
    method<&RKRedbookClass::PlayRedbookCDTrack>("PlayRedbookCDTrack"),
    method<&RKRedbookClass::StopRedbookCDTrack>("StopRedbookCDTrack"),
    method<&RKRedbookClass::IsRedbookCDTrackFinishedPlaying>("IsRedbookCDTrackFinishedPlaying"),
    method<&RKRedbookClass::SetCDDonePlaying>("SetCDDonePlaying"),
    method<&RKRedbookClass::GetCDTrackLengthInMilliseconds>("GetCDTrackLengthInMilliseconds"),
    method<&RKRedbookClass::SetRedbookCDVolume>("SetRedbookCDVolume"),
    method<&RKRedbookClass::FadeRedbookCDVolume>("FadeRedbookCDVolume"),
    method<&RKRedbookClass::UpdateRedbookCD>("UpdateRedbookCD"),
    {"MAX_CD_TRACKS", RKRedbookClass::MAX_CD_TRACKS},
};

void AddMusicBindings()
{
    // Scripts use the program's own objects here and must not delete them, hence SINGLETON and no
    // constructor entry in either table.
    AddClass(scriptClass<RKMusic>(musicFunctions, SINGLETON));
    AddClass(scriptClass<RKRedbookClass>(redbookFunctions, SINGLETON));
    // The links are read-only: scripts call methods on these objects by name but do not replace
    // them.
    AddLinkedGlobals({
        linkedReadOnly(g_kMusicManager, "g_kMusicManager"),
        linkedReadOnly(g_kRedbook, "g_kRedbook"),
    });
}

} // namespace Bindings
