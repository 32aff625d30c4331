#pragma once

#include "framework/actions/RKAction.h"
#include "framework/texts/OptionalText.h"

// Plays a movie and completes after its last frame, or at once if it cannot be played. Other actions, such as subtitles
// and sounds, can start at given frames.
class RKMovieAction : public RKAction {
    RK_CLASS(RKMovieAction, RKAction, CT_RK_MOVIE_ACTION, Creatable{})
    explicit RKMovieAction(std::int32_t id = 0) : RKAction(id) {}
    // It may switch the screen into movie mode first, and stay there afterwards. A repeating one ends when it is
    // skipped. `isPlain` has no effect on our movies; it is only stored.
    RKMovieAction(const char* fileName, bool switchToMovieMode, bool stayInMovieMode, bool repeats, bool isPlain);
    ~RKMovieAction() override;

    void Play() override;
    void Skip() override;
    void Completed() override; // a repeating movie that is playing starts again instead
    void Abort() override;
    void ResumeAfterLoad(float elapsed) override;

    const char* GetMovieName() const { return movieName.Get(); }
    bool Repeats() const { return repeats; }

    // The movie's upper left corner in fractions of the screen; below 0 it is centred.
    void SetOffset(float x, float y) { offsetX = x, offsetY = y; }
    float GetOffsetX() const { return offsetX; }
    float GetOffsetY() const { return offsetY; }

    // Frames count from 1. Skipping the movie skips these actions too. An action on the last frame never starts.
    void AddFrameAction(RKAction* action, std::int32_t frame, bool skipWithMovie = true);
    void DeleteFrameAction(std::int32_t frame);
    void FireFrameActions(std::int32_t frame); // those that are due

    void Fields(Record& record) override;

private:
    struct FrameAction {
        ObjRef<RKAction> action;
        std::int32_t frame = 0;
        bool skipWithMovie = true;
    };
    using FrameActions = std::vector<FrameAction>; // by rising frame

    static void Insert(FrameActions& list, const FrameAction& entry);
    bool EndFrameActions(); // false when that has ended this action too
    void Open();
    void LeaveMovieMode() const;

    OptionalText movieName;
    bool stayInMovieMode = false, switchToMovieMode = true;
    bool repeats = false;
    bool isPlain = true;
    bool isDone = false;
    bool hasMovie = true;
    float offsetX = -1, offsetY = -1;
    FrameActions pending, fired;
};
