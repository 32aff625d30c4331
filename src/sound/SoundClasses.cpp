/*
 * Lists the class records of the sound classes in a static array, so the returned span stays
 * valid.
 */
#include "sound/SoundClasses.h"

#include "sound/RKMusic.h"
#include "sound/RKSoundManager.h"

std::span<const ClassRecord* const> SoundClasses()
{
    // clang-format off
    static constexpr const ClassRecord* classes[] = {
        &RKSoundManager::ms_RTTI,
        &RKSoundRegion::ms_RTTI,
        &RKMusic::ms_RTTI,
        &RKMusicFadeEvent::ms_RTTI,
    };
    // clang-format on
    return classes;
}
