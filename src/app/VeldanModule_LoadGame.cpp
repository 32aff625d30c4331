#include "app/VeldanModule.h"
#include "app/saves/GameLoader.h"
#include "movies/RKMovieManager.h"
#include "network/NetworkModule.h"
#include "platform/Clock.h"

// Requests to load a saved game. GameLoader carries them out.

void VeldanModule::LoadFromFile(const char* fileName) { SetLoadFromFileName(fileName); }

void VeldanModule::SetLoadFromFileName(const char* fileName)
{
    if (fileName && *fileName)
        loadFileName = fileName;
    else if (lastGameFileName)
        loadFileName = lastGameFileName;
}

void VeldanModule::LoadGame()
{
    if (!loadFileName)
        return;
    isLoading = true;
    GameLoader(*loadFileName).Run();
    isLoading = false;
}

void VeldanModule::ServiceLongTask()
{
    constexpr double interval = 0.01; // seconds
    const double now = Clock::Seconds();
    if (now - lastServiceTime < interval)
        return;
    g_kMovieManager.PlayForcedMovie();
    NetworkModule::Get().Update();
    lastServiceTime = Clock::Seconds(); // drawing a frame of the movie may itself take longer than the interval
}
