#pragma once

#include "framework/actions/RKAction.h"
#include "framework/texts/OptionalText.h"

// Plays a film and is over after its last frame, or with a film that cannot be played at once. Other actions can start
// when the film has come to a frame: subtitles, sounds.
class RKMovieAction : public RKAction {
    RK_CLASS(RKMovieAction, RKAction, CT_RK_MOVIE_ACTION, Creatable{})
    explicit RKMovieAction(std::int32_t id = 0) : RKAction(id) {}
    // It may bring the picture into movie mode first, and stay there afterwards. One that repeats ends when it is
    // skipped. `isPlain` has no meaning for our films; it is kept for those who ask.
    RKMovieAction(const char* fileName, bool switchToMovieMode, bool stayInMovieMode, bool repeats, bool isPlain);
    ~RKMovieAction() override;

    void Play() override;
    void Skip() override;
    void Completed() override;
    void ResumeAfterLoad(float elapsed) override;

    const char* GetMovieName() const { return movieName.Get(); }
    bool Repeats() const { return repeats; }

    // The upper left corner of the film in parts of the picture; below 0 it is in the middle.
    void SetOffset(float x, float y) { offsetX = x, offsetY = y; }
    float GetOffsetX() const { return offsetX; }
    float GetOffsetY() const { return offsetY; }

    // Frames count from 1. What is skipped with the film ends with it. An action of the last frame never starts.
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
    void EndFrameActions();
    void Open();
    void LeaveMovieMode() const;

    OptionalText movieName;
    bool stayInMovieMode = false, switchToMovieMode = true;
    bool repeats = false;
    bool isPlain = true;
    bool isDone = false;
    bool hasFilm = true;
    float offsetX = -1, offsetY = -1;
    FrameActions pending, fired;
};
