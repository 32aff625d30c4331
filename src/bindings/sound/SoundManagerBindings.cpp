/*
 * Puts the sound manager within reach of scripts: its switches, its volumes, and calls that find,
 * play, stop and delete sounds. Most entries bind RKSoundManager directly. A few ignore the
 * manager they are given, either to ask RKSound for totals or to give a fixed answer.
 * AddSoundManagerBindings registers the class and links the global manager under its own name.
 */
#include "script/binding/Bindings.h"
#include "sound/RKSoundManager.h"

namespace Bindings {

// There is one technology, and it is neither of these.
static bool IsOtherTechnologySupported(const RKSoundManager&) { return false; }

// The allocation count and the memory estimate come from static functions of RKSound. Their
// lambdas take a manager only because a method entry is called on an instance. One function serves
// both technology queries, so scripts that ask get false instead of failing on a missing name.
constexpr ScriptFunction soundManagerFunctions[] = {
    method<&RKSoundManager::Reload>("Reload"),
    method<&RKSoundManager::SetEnabled>("SetEnabled"),
    method<&RKSoundManager::IsEnabled>("IsEnabled"),
    method<&RKSoundManager::SetMaxSoundsAtOnce>("SetMaxSoundsAtOnce"),
    method<&RKSoundManager::GetMaxSoundsAtOnce>("GetMaxSoundsAtOnce"),
    method<&RKSoundManager::SetUnitsPerMeter>("SetUnitsPerMeter"),
    method<&RKSoundManager::GetUnitsPerMeter>("GetUnitsPerMeter"),
    // volumes
    method<&RKSoundManager::SetMasterVolume>("SetMasterVolume"),
    method<&RKSoundManager::SetSFXVolume>("SetSFXVolume"),
    method<&RKSoundManager::SetVoiceVolume>("SetVoiceVolume"),
    method<&RKSoundManager::SetInterfaceVolume>("SetInterfaceVolume"),
    method<&RKSoundManager::GetMasterVolume>("GetMasterVolume"),
    method<&RKSoundManager::GetSFXVolume>("GetSFXVolume"),
    method<&RKSoundManager::GetVoiceVolume>("GetVoiceVolume"),
    method<&RKSoundManager::GetInterfaceVolume>("GetInterfaceVolume"),
    method<&RKSoundManager::SetSFXEnabled>("SetSFXEnabled"),
    method<&RKSoundManager::SetVoiceEnabled>("SetVoiceEnabled"),
    method<&RKSoundManager::IsSFXEnabled>("IsSFXEnabled"),
    method<&RKSoundManager::IsVoiceEnabled>("IsVoiceEnabled"),
    method<&RKSoundManager::SetSFXAdjustmentMinimum>("SetSFXAdjustmentMinimum"),
    // sounds
    method<&RKSoundManager::GetSound>("GetSound"),
    method<&RKSoundManager::GetPlayingSound>("GetPlayingSound"),
    method<&RKSoundManager::PlaySound>("PlaySound"),
    method<&RKSoundManager::StopSound>("StopSound"),
    method<&RKSoundManager::StopAllSounds>("StopAllSounds"),
    method<&RKSoundManager::StopAllSoundsInGroup>("StopAllSoundsInGroup"),
    method<&RKSoundManager::DeleteSound>("DeleteSound"),
    method<&RKSoundManager::DeleteAllSounds>("DeleteAllSounds"),
    method<&RKSoundManager::DeleteAllSoundsInGroup>("DeleteAllSoundsInGroup"),
    method<+[](const RKSoundManager&) { return RKSound::GetNumAllocated(); }>("GetNumSoundsAllocated"),
    method<+[](const RKSoundManager&) { return RKSound::GetRoughMemoryUsage(); }>("GetRoughMemoryUsage"),
    method<&IsOtherTechnologySupported>("IsA3DSupported"),
    method<&IsOtherTechnologySupported>("IsEAXSupported"),
};

void AddSoundManagerBindings()
{
    // There is no constructor entry, and SINGLETON keeps scripts from deleting the manager, which
    // belongs to the program.
    AddClass(scriptClass<RKSoundManager>(soundManagerFunctions, SINGLETON));
    // This name is how a script reaches the manager, and the link is read-only.
    AddLinkedGlobals({
        linkedReadOnly(g_kSoundManager, "g_kSoundManager"),
    });
}

} // namespace Bindings
