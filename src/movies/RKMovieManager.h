#pragma once

#include "framework/objects/ClassTable.h"
#include "framework/objects/ObjRef.h"

#include <memory>
#include <vector>

class Film;
class NiRenderer;
class RKFileStream;
class RKMovieAction;

// Plays films in the picture, pixel by pixel, of two kinds.
//
// Movie actions play up to five at once. These are drawn each frame behind the interface, in the place of the world,
// and their actions hear of each frame and of the end.
//
// One forced film belongs to a caller who shows it step by step while a game or mission loads; until he closes it
// nothing else is drawn. It goes round and round and leaves its last frame out, which is like the first.
//
// In movie mode the picture is 640 x 480, whatever the window's size.
class RKMovieManager {
public:
    static constexpr ClassRecord ms_RTTI{{"RKMovieManager", nullptr}};
    static constexpr std::int32_t MAX_MOVIES_AT_ONCE = 5;

    RKMovieManager();
    ~RKMovieManager();

    // -- Films of actions. `OpenMovie` answers false when there are five already, or no such film. --------------------
    bool OpenMovie(const char* fileName, RKMovieAction& action);
    void CloseMovieOfAction(const RKMovieAction* action);
    void CloseAllMovies(); // and skips their actions
    bool IsPlaying(const RKMovieAction* action) const;
    bool IsAnyPlaying() const { return !movies.empty(); }
    // Draws them into the frame that has begun; without a renderer they go on unseen. Then, when the frame has ended,
    // their actions hear of it: they may change the picture's size.
    void DrawNextFrame();
    void TellActions();
    void PlayNextFrame() { DrawNextFrame(), TellActions(); }

    // -- The forced film ----------------------------------------------------------------------------------------------
    bool LoadForcedMovie(const char* fileName);
    void PlayForcedMovie(); // keeps the sound supplied, too
    void CloseForcedMovie();
    bool IsForcedMovieOpen() const { return forced != nullptr; }

    // -- Movie mode. False when the picture could not be changed; it is then as before. -------------------------------
    bool SwitchToMovieMode();
    void SwitchOutOfMovieMode(); // ends all films
    bool IsMovieMode() const { return isMovieMode; }

    void SetMovieVolume(float newVolume); // 0 to 1; for the films of actions
    void SetActive(bool on);              // while the player is elsewhere they stand still

    bool Save(RKFileStream& stream) const;
    bool Load(RKFileStream& stream);
    bool CheckReferences() const; // whether the actions have come back
    void ResolveReferences();

private:
    struct Entry {
        ObjRef<RKMovieAction> action;
        std::unique_ptr<Film> film;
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

    std::unique_ptr<Film> Open(const char* fileName) const;
    bool ChangeScreen(const Screen& wanted, const Screen* otherwise);

    std::vector<Entry> movies;
    std::vector<Step> steps; // what the actions have not heard yet
    std::unique_ptr<Film> forced;
    Screen screenBefore{};
    bool isMovieMode = false;
    bool isSwitching = false;
    bool entersAfterForced = false; // a saved game was in movie mode
    bool isActive = true;
    float volume = 1;
};

extern RKMovieManager g_kMovieManager;
