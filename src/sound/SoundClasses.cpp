#include "sound/SoundClasses.h"

#include "sound/RKMusic.h"
#include "sound/RKSoundManager.h"
#include "movies/RKCreditAction.h"
#include "movies/RKMovieAction.h"

std::span<const ClassRecord* const> SoundClasses()
{
    static constexpr const ClassRecord* classes[] = {
        &RKSoundManager::ms_RTTI,
        &RKSoundRegion::ms_RTTI,
        &RKMusic::ms_RTTI,
        &RKMusicFadeEvent::ms_RTTI,
        &RKMovieAction::ms_RTTI,
        &RKCreditAction::ms_RTTI,
    };
    return classes;
}
