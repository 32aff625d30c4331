/*
 * Asks ActionSounds for a sound and hands it an ET_ACTION_COMPLETED command as its end event, so
 * that the end of the sound ends the action. The handle in `playing` links the two: Start sets it,
 * and stopping the sound puts it back to 0. Play and Restart both go through Start, which
 * completes the action itself when nothing plays, so they go on only if it returns true.
 */
#include "framework/actions/RKSoundAction.h"

#include "framework/EventTypes.h"
#include "framework/actions/ActionSounds.h"
#include "framework/objects/Record.h"

#include <utility>

RKSoundAction::RKSoundAction(const char* name_, std::int32_t flags_, const char* region_, float volume_)
    : name(name_), region(region_), flags(flags_), volume(volume_)
{
    // A loop has no end of its own, so Completed must be able to silence it.
    if (flags & RKSAF_LOOPING)
        flags &= ~RKSAF_ALLOW_SOUND_TO_CONTINUE_PLAYING_WHEN_STOPPED;
}

void RKSoundAction::SetPriority(float newPriority)
{
    priority = newPriority;
    hasPriority = true;
}

bool RKSoundAction::Start()
{
    Silence();
    ActionSounds& sounds = ActionSounds::Get();
    if (name && sounds.Has(name->c_str())) {
        ActionSounds::Request request;
        request.name = name->c_str();
        request.region = region.Get();
        request.volume = volume;
        if (hasPriority)
            request.priority = priority;
        request.node = node;
        request.isLooping = flags & RKSAF_LOOPING;
        request.isVoice = flags & RKSAF_VOICE;
        request.restart = flags & RKSAF_RESTART;
        request.stopOthers = !(flags & RKSAF_ALLOW_DUPLICATES);
        const EventRef end = NewCommand(ET_ACTION_COMPLETED);
        playing = sounds.Play(request, end);
        endsWithSound = true;
    }
    if (playing)
        return true;
    Completed();
    return false;
}

void RKSoundAction::Play()
{
    if (Start())
        RKAction::Play();
}

void RKSoundAction::Restart(float elapsed)
{
    if (!Start())
        return;
    ActionSounds::Get().Seek(playing, elapsed);
    RKAction::Restart(elapsed);
}

void RKSoundAction::Silence()
{
    // The end event goes first, or stopping the sound would report the end of the action.
    ActionSounds::Get().DropEndEvent(playing);
    ActionSounds::Get().Stop(std::exchange(playing, 0));
}

void RKSoundAction::Completed()
{
    if (!(flags & RKSAF_ALLOW_SOUND_TO_CONTINUE_PLAYING_WHEN_STOPPED))
        Silence();
    RKAction::Completed();
}

void RKSoundAction::Skip()
{
    // The end event is kept here, so stopping the sound still completes the action through it.
    // With no such event to come, the base class has to end the action.
    if (endsWithSound && ActionSounds::Get().IsPlaying(playing)) {
        ActionSounds::Get().Stop(std::exchange(playing, 0));
        return;
    }
    Silence();
    RKAction::Skip();
}

void RKSoundAction::ReleaseCompletedEvents()
{
    ActionSounds::Get().DropEndEvent(playing);
    // With its end event dropped, the sound can no longer end the action, and Skip must not rely
    // on it.
    endsWithSound = false;
    RKAction::ReleaseCompletedEvents();
}

// The sound itself comes back with the sound manager.
void RKSoundAction::ResumeAfterLoad(float)
{
    if (!ActionSounds::Get().IsPlaying(playing))
        Completed();
}

void RKSoundAction::Fields(Record& record)
{
    RKAction::Fields(record);
    record.TextOrNull(name);
    record.TextOrNull(region);
    record.Values(flags, playing, volume, hasPriority, priority);
    record.Identity(node);
}
