#pragma once

#include "engine/objects/NiPointer.h"
#include "framework/RKModule.h"
#include "framework/objects/ClassTable.h"
#include "framework/objects/ObjRef.h"
#include "framework/texts/OptionalText.h"
#include "framework/texts/RKString.h"

class GameSpy;
class NetFile;
class NiCamera;
class Record;

// The game module: runs the game's work in each frame (VeldanModule_Frame.cpp) and holds the settings that belong to no
// object in the world. Scripts know it as g_kVeldanModule.
class VeldanModule : public RKModule {
public:
    static constexpr ClassRecord ms_RTTI{{"VeldanModule", nullptr}};

    VeldanModule();
    ~VeldanModule() override;

    const char* GetName() const override { return "game"; }
    void Initialize() override;
    void PostInitialize() override;
    void Update() override;
    void Flush() override;
    void Terminate() override;
    void BeforeMovieMode() override;
    void AfterMovieMode(NiRenderer* renderer) override;

    void Draw(); // the rendered set and the interface, unless the window is minimized
    // The interface over a black background, for frames without a set.
    void RenderDefaultCamera();
    NiCamera* GetCamera() const { return camera; }

    // -- Pause: counted, so every pause needs exactly one unpause. No effect in a match. ------------------------------

    void Pause(bool on);
    void ForceUnpause(); // gives all back
    // While the window is minimized, the game stands still as well. That is not counted.
    void SetMinimized(bool on);
    bool IsMinimized() const { return isMinimized; }

    // Sets the game clock. Game timers and sets keep the time that they have left to wait.
    static void SetGameTime(float seconds);

    // -- The match's network (RKNetwork::GetCurrent). A host takes the usual port and needs no address. ---------------

    std::int32_t InitializeNetwork(const char* host, const RKString* password, std::int32_t port); // RKNETWORK_*
    void TerminateNetwork();
    NetFile* GetNetFile() const; // checks the scripts of joining players; null without a network
    // The server listing lives as long as the network, or by itself while the player looks for a match.
    GameSpy* GetGameSpy() const;
    void CreateGameSpy();
    void TerminateGameSpy();
    // Dial-up lines had to be spared. There are none any more, but scripts still ask.
    static bool DetermineModemConnection() { return false; }
    bool IsModemConnection() const { return isModemConnection; }

    // -- Rules of the game --------------------------------------------------------------------------------------------

    // How much friendly fire is tolerated: damage, and seconds of tractor beam.
    struct FriendlyFire {
        float most = 5000, current = 0, warning = 1000;
        float mostTractorTime = 60, tractorTime = 0, tractorWarning = 15;
    };
    FriendlyFire friendlyFire;
    void ResetFriendlyFire() { friendlyFire.current = friendlyFire.tractorTime = 0; } // for a new game

    // How many torpedoes of each type the player's ship may carry, and how many the starbase has left.
    static constexpr std::int32_t TORPEDO_TYPES = 4;
    struct TorpedoLoad {
        std::int32_t Get(std::int32_t type) const { return type >= 0 && type < TORPEDO_TYPES ? count[type] : 0; }
        void Set(std::int32_t type, std::int32_t number)
        {
            if (type >= 0 && type < TORPEDO_TYPES)
                count[type] = number;
        }
        std::int32_t count[TORPEDO_TYPES] = {};
    };
    TorpedoLoad maxTorpedoLoad, starbaseTorpedoLoad;

    const RKString& GetCaptainName() const { return captainName; }
    void SetCaptainName(const RKString& name) { captainName = name; }

    // For the program's scripts, which may need one at any time. They repeat after 16,384.
    std::int32_t GetNextEventType();

    // -- Saved games --------------------------------------------------------------------------------------------------

    // Requests, which the frame carries out between the time slices and the sets: a save first, then a load. File names
    // are relative to the game folder. A load without a name takes the file that was saved or loaded last.
    void SaveToFile(const char* fileName);
    void LoadFromFile(const char* fileName);
    void SetLoadFromFileName(const char* fileName);                    // never asks the player
    const char* GetSaveFilename() const { return saveFileName.Get(); } // null while none is requested
    const char* GetLoadFilename() const { return loadFileName.Get(); }
    // The key of the text that tells the player why the last save has failed; null when it has not.
    const char* GetSaveError() const { return saveError; }

    // This module's sections of the file.
    void RuleFields(Record& record);
    void PathFields(Record& record);
    void PauseFields(Record& record);
    void CaptainFields(Record& record);
    void CounterFields(Record& record);

    // -- Paths; null where none is set --------------------------------------------------------------------------------

    const char* GetGameName() const { return gameName.Get(); }
    void SetGameName(const char* name) { gameName = name; }
    const char* GetGamePath() const { return gamePath.Get(); } // where it may write
    void SetGamePath(const char* path) { gamePath = path; }
    const char* GetDataPath() const { return dataPath.Get(); } // where sounds and models lie
    void SetDataPath(const char* path) { dataPath = path; }

    // Makes sure that an episode's speech is below the game path, replacing the previous episode's. Both names are kept
    // for saved games. If it cannot be copied, prints one line and returns false; the old sounds then stay.
    bool LoadEpisodeSounds(const char* name, const char* extra);

private:
    friend class GameLoader;
    static constexpr std::int32_t SCRIPT_EVENT_TYPES = 0x4000;

    void StartScripts();
    bool ShallPause() const;
    void ApplyPauseNow() const; // not only in the next frame
    bool MustSaveWait();
    void SaveGame();
    void LoadGame();
    void UpdateWindows();

    OptionalText gameName, gamePath, dataPath;
    OptionalText episodeSoundName, episodeSoundExtra;
    OptionalText saveFileName, loadFileName, lastGameFileName;
    const char* saveError = nullptr;
    NiPointer<NiCamera> camera;
    ObjRef<NetFile> netFile;
    ObjRef<GameSpy> gameSpy;
    bool isModemConnection = false;
    bool hasSaveWaited = false; // for one frame, which is enough
    std::int32_t pauses = 0;
    bool isMinimized = false;
    bool wasShown = false;       // the opening movies play only once
    std::int32_t eventTypes = 0; // handed out
    RKString captainName = "Player";
};

extern VeldanModule g_kVeldanModule;
