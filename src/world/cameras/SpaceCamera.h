#pragma once

#include "engine/meshes/NiParticles.h"
#include "world/cameras/CameraObjectClass.h"

// The camera for views of open space. It scatters specks of dust in front of itself, which stand still in the world
// and so give a sense of speed.
//
// There is dust while the camera is in a set and dust is enabled both for the game and for this camera. Its texture is
// icon 10 of the group "EffectTextures"; if that is missing, dust is disabled for the game.
class SpaceCamera : public CameraObjectClass {
    RK_CLASS(SpaceCamera, CameraObjectClass, CT_SPACE_CAMERA, Creatable{}, OwnHandlers{},
             ClassFlags{KEPT_IN_CLASS_LISTS})

    explicit SpaceCamera(std::int32_t id) : CameraObjectClass(id) {} // for loading
    ~SpaceCamera() override;
    static SpaceCamera* Create(const char* name);

    void Update(float time) override;
    void SetContainingSet(SetClass* set) override;

    bool IsSpaceDustEnabled() const { return dustForCamera; }
    void SetSpaceDustForCamera(bool on);
    static bool IsSpaceDustEnabledInGame() { return dustInGame; }
    static void SetSpaceDustInGame(bool on);

    bool IsRendered() const; // on the main screen or on the bridge's view screen

    void Fields(Record& record) override;

private:
    SpaceCamera() = default;
    void SetupSpaceCamera(const char* name);

    void SyncDust(); // builds or removes the dust, according to whether there should be any
    void BuildDust();
    void RemoveDust();
    void RefreshDust();
    void PlaceDustPoint(NiPoint3& point) const;

    static inline bool dustInGame = true;
    bool dustForCamera = true;
    NiPointer<NiParticles> dust; // attached to the set's effect root
};
