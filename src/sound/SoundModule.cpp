/*
 * Starts, updates and ends the sound parts in a fixed order. The hooks are set before the manager
 * starts and removed after it has shut down.
 */
#include "sound/SoundModule.h"

#include "sound/RKMusic.h"
#include "sound/RKRedbookClass.h"
#include "sound/RKSoundManager.h"
#include "sound/SoundHooks.h"

SoundModule& SoundModule::Get()
{
    static SoundModule module;
    return module;
}

void SoundModule::Initialize()
{
    SetSoundHooks(true);
    g_kSoundManager.Initialize();
}

void SoundModule::Update()
{
    g_kRedbook.UpdateRedbookCD();
    g_kMusicManager.Update();
}

void SoundModule::Terminate()
{
    g_kRedbook.CloseRedbookCD();
    g_kSoundManager.Shutdown();
    SetSoundHooks(false);
}
