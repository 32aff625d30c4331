/*
 * Passes the module's calls on to the credits and the movie manager.
 */
#include "movies/MovieModule.h"

#include "movies/RKCreditAction.h"
#include "movies/RKMovieManager.h"

MovieModule& MovieModule::Get()
{
    static MovieModule module;
    return module;
}

void MovieModule::Update() { RKCreditAction::UpdateFades(); }

void MovieModule::Purge()
{
    g_kMovieManager.CloseAllMovies();
    g_kMovieManager.SwitchOutOfMovieMode();
}

void MovieModule::Terminate()
{
    // Purge does not close the forced movie, so that is done here.
    Purge();
    g_kMovieManager.CloseForcedMovie();
}
