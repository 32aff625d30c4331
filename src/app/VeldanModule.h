#pragma once

#include "engine/NiPointer.h"
#include "framework/RKModule.h"
#include "framework/objects/ClassTable.h"

class NiCamera;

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

private:
    NiPointer<NiCamera> camera;
    std::int32_t pauses = 0;
    bool isClient = true, isHost = true, isMultiplayer = false;
};

extern VeldanModule g_kVeldanModule;
