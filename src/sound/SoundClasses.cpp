#include "sound/SoundClasses.h"

#include "sound/RKMusic.h"
#include "sound/RKSoundManager.h"

std::span<const ClassRecord* const> SoundClasses()
{
    static constexpr const ClassRecord* classes[] = {
        &RKSoundManager::ms_RTTI,
        &RKSoundRegion::ms_RTTI,
        &RKMusic::ms_RTTI,
        &RKMusicFadeEvent::ms_RTTI,
    };
    return classes;
}
