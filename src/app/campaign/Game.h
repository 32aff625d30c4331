#pragma once

#include "app/campaign/ScriptObject.h"
#include "framework/objects/Ownership.h"

class CameraObjectClass;
class Episode;
class ObjectGroup;
class SetClass;
class ShipClass;
template <class Part> class ScriptObjectSlot;

// The game being played; there is one at a time. It owns the player's ship, camera and views, and the episode, which
// owns the mission.
//
//   Game::Create("Lamplight.Lamplight");     // runs the module's Initialize, which loads an episode
//
// It ends by `Terminate`, or when ET_QUIT tells it to. Either way its end comes in two steps: first the scripts are
// told and the world is cleared, then, before the event queue is empty, the views go and the menu returns.
class Game : public ScriptObject {
    RK_CLASS(Game, ScriptObject, CT_GAME, Creatable{}, OwnHandlers{})

    explicit Game(std::int32_t id = 0); // for loads
    ~Game() override;
    // Null while another game runs: that one ends first, and the new one then begins by itself.
    static Game* Create(const char* script);

    static Game* GetCurrentGame() { return current; }
    static ShipClass* GetCurrentPlayer() { return current ? current->GetPlayer() : nullptr; }
    static std::int32_t GetNextEventType() { return current ? current->GetInstanceNextEventType() : 0; }
    static void SetCurrent(Game* game); // tells the world too
    static void ClearStatics();         // before a game is loaded; ends nothing

    void OnIdle() override;
    void Terminate(RKEvent* done) override;
    void AddPersistentModule(const char* name) override;

    // -- Episodes and missions ----------------------------------------------------------------------------------------
    // The event is sent when the episode's first mission is ready, or at once when it is the present episode already.
    void LoadEpisode(const char* name, RKEvent* done);
    Episode* GetCurrentEpisode() const;
    void MissionReady(); // from each mission that starts
    // For each part that has been initialised: if it failed and left a black screen, ends the game and tells the
    // player.
    void EndIfBroken(const ScriptObject& part);
    // Sends the event when all models that were asked for have been read.
    static void AfterPreLoad(RKEvent* event);
    void SetPreLoadDoneEvent(RKEvent* event); // the same; nothing for null

    // Sounds that stay until their group is deleted. Null without a file.
    RKSound* LoadSoundInGroup(const char* fileName, const char* name, const char* group, std::int32_t flags) const;
    RKSound* LoadDatabaseSoundInGroup(const RKLocalizationDatabase* texts, const char* key, const char* group,
                                      std::int32_t flags) const;

    // -- The player ---------------------------------------------------------------------------------------------------
    ShipClass* GetPlayer() const;    // the player's ship
    void SetPlayer(ShipClass* ship); // acts, and tells everybody, before it returns
    void SetUIShipID();              // has the tactical panels show that ship
    SetClass* GetPlayerSet() const;
    CameraObjectClass* GetPlayerCamera(); // made when there is none
    CameraObjectClass* FindPlayerCamera() const;
    ObjectGroup* GetPlayerGroup() const; // contains the name of the player's ship

    bool InGodMode() const { return godMode; }
    void SetGodMode(bool on) { godMode = on; }
    std::int32_t GetScore() const { return score; }
    std::int32_t GetRating() const { return rating; }
    std::int32_t GetKills() const { return kills; }
    std::int32_t GetTorpsFired() const { return torpedoesFired; }
    std::int32_t GetTorpsHit() const { return torpedoesHit; }
    const char* GetLastSavedGame() const { return lastSavedGame.Get(); }
    void SetLastSavedGame(const char* name) { lastSavedGame = name; }

    // -- Difficulty, which outlives the game --------------------------------------------------------------------------
    enum Difficulty : std::int32_t { EASY, MEDIUM, HARD, DIFFICULTIES };
    struct Multipliers {
        float offensive, defensive; // of the player's ship
    };
    static std::int32_t GetDifficulty() { return difficulty; }
    static void SetDifficulty(std::int32_t level); // not during a game, and never in a match
    static void SetDifficultyReallyIMeanIt(std::int32_t level);
    static Multipliers GetDifficultyMultipliers(); // of the present level; 1 for one that does not exist
    static void SetDifficultyMultipliers(const Multipliers (&all)[DIFFICULTIES]);
    static void SetDefaultDifficultyMultipliers(const Multipliers (&all)[DIFFICULTIES]);
    static void ResetDifficultyMultipliers(); // to the default ones, when a mission ends
    static void DifficultyFields(Record& record);

    // The script module that adjusts the player's ship to the difficulty; null: none.
    static const char* GetPlayerHardpointFileName() { return hardpointFile.Get(); }
    static void SetPlayerHardpointFileName(const char* name) { hardpointFile = name; }

    void Fields(Record& record) override;

    static ClassHandlers Handlers();

protected:
    explicit Game(const char* script);
    void Start();

private:
    void CreateViews();
    void ClearWorld() override;
    void EndWorld();
    void ClearInterface() const;
    void DeleteSets();
    static void MultiplierFields(Record& record);
    void LooseCameraFields(Record& record);
    static void LooseControlWindowFields(Record& record);

    void HandleSetPlayer(RKEvent* event);
    void DestroyedPlayer(RKEvent* event);
    void LoadEpisodeHandler(RKEvent* event);
    void ReallyTerminate(RKEvent* event);
    void End(RKEvent* event);

    static inline Game* current = nullptr;
    static inline std::int32_t difficulty = MEDIUM;
    static constexpr Multipliers BUILT_IN[DIFFICULTIES] = {{1.25f, 1.25f}, {1, 1}, {0.75f, 0.75f}};
    static inline Multipliers multipliers[DIFFICULTIES] = {BUILT_IN[0], BUILT_IN[1], BUILT_IN[2]};
    static inline Multipliers defaultMultipliers[DIFFICULTIES] = {BUILT_IN[0], BUILT_IN[1], BUILT_IN[2]};
    static inline OptionalText hardpointFile;

    std::int32_t score = 0, rating = 0, kills = 0, torpedoesFired = 0, torpedoesHit = 0;
    OptionalText lastSavedGame;
    ObjRef<ShipClass> player;
    Owned<ObjectGroup> playerGroup;
    std::int32_t playerCameraID = 0;
    bool godMode = false;
    bool isStarted = false;    // its first mission was ready
    bool isLoaded = false;     // and with it all that was there then
    OptionalText brokenModule; // named to the player at the end
    EventRef terminateEvent;
    std::vector<EventRef> preLoadDoneEvents;
    std::unique_ptr<ScriptObjectSlot<Episode>> episode;
    int loadingSteps = 0; // counts up while models are read
};
