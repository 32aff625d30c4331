/*
 * Plays interface sounds by name through the global sound manager, and gathers requests for the
 * highlight beep in a flag that Update turns into a single sound.
 */
#include "widgets/InterfaceSounds.h"

#include "sound/RKSound.h"
#include "sound/RKSoundManager.h"

static bool isBeepMuted = false, isBeepRequested = false;

void InterfaceSounds::Play(const char* name)
{
    RKSound* sound = g_kSoundManager.GetSoundToPlay(name);
    if (!sound)
        return;
    Stop(name);
    sound->Play();
}

void InterfaceSounds::PlayUnlessPlaying(const char* name)
{
    if (!g_kSoundManager.GetPlayingSoundByName(name))
        Play(name);
}

void InterfaceSounds::Loop(const char* name)
{
    RKSound* sound = g_kSoundManager.GetSoundToPlay(name);
    if (!sound || g_kSoundManager.GetPlayingSoundByName(name))
        return;
    sound->SetLooping(true);
    sound->Play();
}

void InterfaceSounds::Stop(const char* name) { g_kSoundManager.StopSound(name); }

void InterfaceSounds::RequestBeep() { isBeepRequested = true; }
void InterfaceSounds::SetMuted(bool muted) { isBeepMuted = muted; }
// Also drops a beep that was requested while muted; SetMuted(false) alone would let the next
// Update play it.
void InterfaceSounds::Reset() { isBeepMuted = isBeepRequested = false; }

void InterfaceSounds::Update()
{
    if (isBeepMuted || !isBeepRequested)
        return;
    isBeepRequested = false;
    Play("UIBeep");
}
