#pragma once

#include "effects/particles/PointParticleController.h"
#include "engine/meshes/NiLines.h"

// Particles that drag a fading line behind them. The lines are a second shape under the same parent.
class SparkParticleController : public PointParticleController {
    NI_CLASS(SparkParticleController, PointParticleController)

    static constexpr float DEFAULT_VELOCITY = 35, DEFAULT_ANGLE = 90;
    using PointParticleController::PointParticleController;

    void SetTailLength(float length) { tailLength = length; }
    void SetTailFade(float fade) { tailFade = fade; } // the alpha at the tail's end, as a fraction of the spark's

    void CreateTarget(const char* textureName) override;
    void AttachEffect(NiNode* parent) override;
    void DetachEffect() override;
    void Update(float time) override;
    void Stop() override;

private:
    void DetachTails();
    void UpdateTails();

    NiPointer<NiLines> tails;
    float tailLength = 1, tailFade = 0.2f;
};
