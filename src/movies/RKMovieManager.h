#pragma once

#include "framework/objects/ClassTable.h"
#include "framework/objects/ObjRef.h"

#include <memory>
#include <vector>

class MovieTexture;
class NiRenderer;
class RKFileStream;
class RKMovieAction;

// Plays movies on the screen, unscaled. There are two kinds.
//
// Movie actions play up to five at once. They are drawn each frame behind the interface, instead of the world, and
// their actions are told of each frame and of the end.
//
// The one forced movie is the loading screen: its caller steps it while a game or mission loads, and until it is closed
// nothing else is drawn. It loops and skips its last frame, which equals the first.
//
// In movie mode the frame buffer is 640 x 480, whatever the window's size.
class RKMovieManager {
public:
    static constexpr ClassRecord ms_RTTI{{"RKMovieManager", nullptr}};
    static constexpr std::int32_t MAX_MOVIES_AT_ONCE = 5;

    RKMovieManager();
    ~RKMovieManager();

    // -- Movies of actions. `OpenMovie` returns false if five are open already, or the file cannot be played. ---------
    bool OpenMovie(const char* fileName, RKMovieAction& action);
    void CloseMovieOfAction(const RKMovieAction* action);
    void CloseAllMovies(); // and skips their actions
    bool IsPlaying(const RKMovieAction* action) const;
    bool IsAnyPlaying() const { return !movies.empty(); }
    // Draws them into the current frame; without a renderer they advance unseen. Their actions are told only after the
    // frame has ended, because they may change the resolution.
    void DrawNextFrame();
    void TellActions();
    void PlayNextFrame() { DrawNextFrame(), TellActions(); }

    // -- The forced movie ---------------------------------------------------------------------------------------------
    bool LoadForcedMovie(const char* fileName);
    void PlayForcedMovie(); // keeps the sound supplied, too
    void CloseForcedMovie();
    bool IsForcedMovieOpen() const { return forced != nullptr; }

    // -- Movie mode. False if the resolution could not be changed; it is then as before. ------------------------------
    bool SwitchToMovieMode();
    void SwitchOutOfMovieMode(); // ends all movies
    bool IsMovieMode() const { return isMovieMode; }

    void SetMovieVolume(float newVolume); // 0 to 1; for the movies of actions
    void SetActive(bool on);              // they pause while the window has no focus

    bool Save(RKFileStream& stream) const;
    bool Load(RKFileStream& stream);
    bool CheckReferences() const; // whether the actions have come back
    void ResolveReferences();

private:
    struct Entry {
        ObjRef<RKMovieAction> action;
        std::unique_ptr<MovieTexture> texture;
    };
    struct Step {
        ObjRef<RKMovieAction> action;
        int frame;
        bool isLast;
    };
    struct Screen {
        int width, height;
        bool isTrueColor, isFullScreen;
    };

    std::unique_ptr<MovieTexture> Open(const char* fileName) const;
    bool ChangeScreen(const Screen& wanted, const Screen* otherwise);

    std::vector<Entry> movies;
    std::vector<Step> steps; // what the actions have not been told yet
    std::unique_ptr<MovieTexture> forced;
    Screen screenBefore{};
    bool isMovieMode = false;
    bool isSwitching = false;
    bool entersAfterForced = false; // a saved game was in movie mode
    bool isActive = true;
    float volume = 1;
};

extern RKMovieManager g_kMovieManager;
