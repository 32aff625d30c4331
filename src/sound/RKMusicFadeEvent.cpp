/*
 * Saves and loads the fade that an event carries; a record that is a message fails first.
 */
#include "sound/RKMusicFadeEvent.h"

#include "framework/objects/Record.h"

void RKMusicFadeEvent::Fields(Record& record)
{
    if (record.IsMessage())
        return record.Fail();
    RKEvent::Fields(record);
    record.TextOrNull(fade.piece);
    record.Values(fade.startVolume, fade.targetVolume, fade.duration, fade.startPosition, fade.isLooping);
}
