#pragma once

class Record;

// The beginning of each frame: clocks, input and pause. What the clocks say stands in `gameClock`.
//
// The game's time follows real time, scaled, in steps of at most a quarter of a second, so that a hitch throws nobody
// off his course. It stands still in a pause. `SetPause` only asks: the next frame acts.
class RKApplication {
public:
    RKApplication() = default;
    virtual ~RKApplication() = default;
    RKApplication(const RKApplication&) = delete;
    RKApplication& operator=(const RKApplication&) = delete;

    void Tick();
    void UpdateTime();
    void SkipElapsedTime(); // moves the real time on, but not the game time: after work that has held the game up

    virtual void SetPause(bool pause);
    // Does the game's time stand still?.
    void SetPauseNow(bool pause) { pauseState = pause ? PAUSED : RUNNING; } // after a load
    bool IsPaused() const { return pauseState == PAUSED || pauseState == RESUMING; }

    // Numbers that are none are ignored.
    void SetGameTime(float seconds);
    void SetTimeRate(float seconds); // the longest step of the game's time
    void SetTimeScale(float scale);

    // Sections of a saved game.
    void GameTimeFields(Record& record);
    void TimeScaleFields(Record& record);

protected:
    virtual void OnPause() {}
    virtual void OnResume() {}

private:
    void AdvanceGameTime(float step);

    enum { RUNNING, PAUSING, PAUSED, RESUMING } pauseState = RUNNING;
    float longestStep = 0.25f, timeScale = 1;
    double start = -1, realTime = 0; // seconds; start: on the platform's clock, before the first measurement -1
};
