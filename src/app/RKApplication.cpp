#include "app/RKApplication.h"

#include "framework/GameClock.h"
#include "framework/input/RKInputManager.h"
#include "framework/objects/Record.h"
#include "platform/Clock.h"

#include <algorithm>
#include <cmath>

void RKApplication::Tick()
{
    UpdateTime();
    g_kInputManager.UpdateDevices();
    g_kInputManager.Poll();
    if (pauseState == PAUSING) {
        OnPause();
        pauseState = PAUSED;
    }
    if (pauseState == RESUMING) {
        OnResume();
        pauseState = RUNNING;
    }
}

void RKApplication::SkipElapsedTime()
{
    const double now = Clock::Seconds();
    if (start < 0)
        start = now;
    realTime = now - start;
    gameClock.realTime = static_cast<float>(realTime);
}

void RKApplication::UpdateTime()
{
    const double before = realTime;
    SkipElapsedTime();
    gameClock.gameStep = 0;
    if (!IsPaused())
        AdvanceGameTime(std::min(static_cast<float>(realTime - before), longestStep) * timeScale);
}

// Hours into a game, the floats that can hold its time lie further apart than a frame is long. What the time gains or
// loses by that in one frame is made up for in the next ones, or the game would run at another speed.
void RKApplication::AdvanceGameTime(float step)
{
    const float before = gameClock.gameTime;
    float time = before;
    if (step > 0) {
        const double wanted = owedTime + step;
        time = std::max(static_cast<float>(before + wanted), before);
        // After days a step may be too small to change a float; it is then enlarged until it does.
        while (time == before && owedTime >= 0)
            time = before + (step *= 2);
        if (!std::isfinite(time))
            return;
        owedTime = wanted - (static_cast<double>(time) - before);
    }
    gameClock.gameTime = std::max(time, 0.0f);
    gameClock.gameStep = std::max(step, 0.0f);
}

void RKApplication::SetPause(bool pause)
{
    if (IsPaused())
        pauseState = pause ? PAUSED : RESUMING;
    else
        pauseState = pause ? PAUSING : RUNNING;
}

void RKApplication::SetGameTime(float seconds)
{
    if (!std::isfinite(seconds))
        return;
    gameClock.gameTime = seconds;
    owedTime = 0;
}

void RKApplication::SetTimeRate(float seconds)
{
    if (std::isfinite(seconds))
        longestStep = seconds;
}

void RKApplication::SetTimeScale(float scale)
{
    if (std::isfinite(scale))
        timeScale = scale;
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void RKApplication::GameTimeFields(Record& record)
{
    float time = gameClock.gameTime, step = std::min(gameClock.gameStep, longestStep);
    record.Values(time, step);
    if (!std::isfinite(time) || !std::isfinite(step))
        return record.Fail();
    if (record.IsLoading()) {
        SetGameTime(time);
        gameClock.gameStep = step;
    }
}

void RKApplication::TimeScaleFields(Record& record)
{
    float scale = timeScale, rate = longestStep;
    record.Values(scale, rate);
    SetTimeScale(scale);
    SetTimeRate(rate);
}
