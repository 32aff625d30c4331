#include "movies/LongTask.h"

#include "movies/RKMovieManager.h"
#include "network/NetworkModule.h"
#include "platform/Clock.h"

void LongTask::Service()
{
    constexpr double interval = 0.01; // seconds
    static double lastTime = 0;
    const double now = Clock::Seconds();
    if (now - lastTime < interval)
        return;
    g_kMovieManager.PlayForcedMovie();
    NetworkModule::Get().Update();
    lastTime = Clock::Seconds(); // drawing a frame of the movie may itself take longer than the interval
}
