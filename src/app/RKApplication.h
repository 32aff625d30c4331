#pragma once

class Record;

// The start of each frame: advances the clocks in `gameClock`, reads input and applies the pause.
//
// Game time follows real time, scaled, in steps of at most a quarter of a second, so that a hitch does not throw ships
// off course. It stands still during a pause. `SetPause` is only a request, which the next frame applies.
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
    // Whether game time stands still.
    void SetPauseNow(bool pause) { pauseState = pause ? PAUSED : RUNNING; } // after a load
    bool IsPaused() const { return pauseState == PAUSED || pauseState == RESUMING; }
    bool IsRunning() const { return pauseState == RUNNING; } // and no pause begins or ends with the next frame

    // NaN and infinity are ignored.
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
    double owedTime = 0;             // what game time has still to gain; negative when it is ahead
    double start = -1, realTime = 0; // seconds; start: on the platform's clock, before the first measurement -1
};
