#pragma once

#include "engine/scene/NiLight.h"

#include <optional>

class DamageableObject;

// The two effects that change a ship's vertices: the cloak's fade and the warp's stretch.
//
// Ships of one class share their geometry, so both effects write only to the ship's private copy of its model
// (`BeginClonedModel`). Each holds at most one request for it. When an effect begins or ends, the copy is remade
// with whatever is still in force. Nothing here is saved: the two subsystems set their effects again after a load.
class ModelCopy {
public:
    struct Fade {
        float amount = 0;          // 0 is solid, 1 is cloaked.
        bool isFadingIn = false;   // The shimmer differs between the two directions.
        bool staysVisible = false; // The player's ship keeps a minimum alpha, and gets a light of its own.
    };
    static constexpr float STRETCH_PER_STEP = 1.25f;

    explicit ModelCopy(DamageableObject& owner_) : owner(owner_) {}

    void SetFade(const Fade& newFade); // Every call gives each vertex a new random alpha.
    void EndFade();

    // Makes the model STRETCH_PER_STEP to the power `steps` times as long, along the ship's y axis.
    void SetStretch(int steps);
    void EndStretch();

    void Rebuild(); // Copies the model as it is now. Does nothing while no effect is in force.

private:
    NiAVObject* GetCopy() const; // Null while the shared model is shown.
    void PrepareFade(NiAVObject& copy);
    void ApplyFade();
    void ApplyStretch(int steps);

    DamageableObject& owner;
    std::optional<Fade> fade;
    std::optional<int> stretchSteps;
    NiPointer<NiAmbientLight> playerLight;
};
