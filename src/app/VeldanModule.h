#pragma once

#include "engine/NiPointer.h"
#include "framework/RKModule.h"
#include "framework/objects/ClassTable.h"
#include "framework/objects/ObjRef.h"

#include <optional>
#include <string>

class NiCamera;
class RKNetwork;
class RKString;

// The game's own part in each frame, and the settings that belong to no object in the world. Scripts know it as
// g_kVeldanModule.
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

    // The interface over a black background, for frames without a set.
    void RenderDefaultCamera();
    NiCamera* GetCamera() const { return camera; }

    // --- Pause: counted, so who takes one gives exactly one back. Without effect in a match. ---

    void Pause(bool on);
    void ForceUnpause(); // gives all back

    // --- Roles in a match; one player alone is client and host ---

    bool IsClient() const { return isClient; }
    void SetIsClient(bool on) { isClient = on; }
    bool IsHost() const { return isHost; }
    void SetIsHost(bool on) { isHost = on; }
    bool IsMultiplayer() const { return isMultiplayer; }
    void SetMultiplayer(bool on) { isMultiplayer = on; }

    // While a saved game is read, setters announce nothing.
    bool IsLoading() const { return isLoading; }
    void SetLoading(bool on) { isLoading = on; }

    // --- The match's network; null where there is none. A host takes the usual port and needs no address. ---

    RKNetwork* GetNetwork() const;
    std::int32_t InitializeNetwork(const char* host, const RKString* password, std::int32_t port); // RKNETWORK_*
    void TerminateNetwork();
    // Dial-up lines had to be spared. There are none any more, but scripts still ask.
    static bool DetermineModemConnection() { return false; }
    bool IsModemConnection() const { return isModemConnection; }

    // --- Paths; null where none is set ---

    const char* GetGameName() const { return gameName ? gameName->c_str() : nullptr; }
    void SetGameName(const char* name) { Set(gameName, name); }
    const char* GetGamePath() const { return gamePath ? gamePath->c_str() : nullptr; } // where it may write
    void SetGamePath(const char* path) { Set(gamePath, path); }
    const char* GetDataPath() const { return dataPath ? dataPath->c_str() : nullptr; } // where sounds and models lie
    void SetDataPath(const char* path) { Set(dataPath, path); }

    // Sees to it that the speech of an episode lies below the game path, in the place of the episode before. Both names
    // are kept for saved games. False, after one line, when it cannot be copied; the old sounds then stay.
    bool LoadEpisodeSounds(const char* name, const char* extra);

private:
    using Text = std::optional<std::string>;
    static void Set(Text& text, const char* value) { value ? text = value : text = std::nullopt; }

    Text gameName, gamePath, dataPath;
    Text episodeSoundName, episodeSoundExtra;
    NiPointer<NiCamera> camera;
    ObjRef<RKNetwork> network;
    bool isModemConnection = false;
    std::int32_t pauses = 0;
    bool isClient = true, isHost = true, isMultiplayer = false, isLoading = false;
};

extern VeldanModule g_kVeldanModule;
