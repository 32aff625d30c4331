/*
 * Lists the class records of the movie and credit actions in a static array, so the returned span
 * stays valid.
 */
#include "movies/MovieClasses.h"

#include "movies/RKCreditAction.h"
#include "movies/RKMovieAction.h"

std::span<const ClassRecord* const> MovieClasses()
{
    // clang-format off
    static constexpr const ClassRecord* classes[] = {
        &RKMovieAction::ms_RTTI,
        &RKCreditAction::ms_RTTI,
    };
    // clang-format on
    return classes;
}
