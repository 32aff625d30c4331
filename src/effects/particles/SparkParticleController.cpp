/*
 * Draws a line behind each spark, in a second shape that is attached and detached along with the
 * particles. The particle simulation runs first, and UpdateTails then rebuilds the lines from its
 * positions and velocities. The line shape is sized for the full pool, so updates just rewrite
 * vertices and colors in place.
 */
#include "effects/particles/SparkParticleController.h"

#include "effects/RenderState.h"
#include "effects/passes/GlowPass.h"

void SparkParticleController::CreateTarget(const char* textureName)
{
    PointParticleController::CreateTarget(textureName);
    // Lines from an earlier call must leave the scene before they are replaced.
    DetachTails();
    const auto vertices = static_cast<std::size_t>(2 * GetShape()->GetMaxParticles());
    std::vector<bool> joined(vertices);
    for (std::size_t i = 0; i < vertices; i += 2)
        joined[i] = true;
    tails = new NiLines(
        {.vertices = std::vector<NiPoint3>(vertices), .colors = std::vector<NiColorA>(vertices, {0, 0, 0, 0})},
        {joined.begin(), joined.end()});
    RenderState::MakeLuminous(*tails, RenderState::Blend::TRANSPARENT);
    GlowPass::Exclude(*tails);
}

void SparkParticleController::AttachEffect(NiNode* parent)
{
    PointParticleController::AttachEffect(parent);
    if (!parent || !tails)
        return;
    parent->AttachChild(tails, true);
    tails->UpdateProperties();
}

void SparkParticleController::DetachTails()
{
    if (tails && tails->GetParent())
        tails->GetParent()->DetachChild(tails);
}

void SparkParticleController::DetachEffect()
{
    DetachTails();
    PointParticleController::DetachEffect();
}

void SparkParticleController::Update(float time)
{
    PointParticleController::Update(time);
    UpdateTails();
}

void SparkParticleController::Stop()
{
    PointParticleController::Stop();
    // The base has just removed the sparks, so this collapses and hides their lines.
    UpdateTails();
}

void SparkParticleController::UpdateTails()
{
    if (!GetShape())
        return;
    const std::vector<Particle>& sparks = GetShape()->GetParticles();
    const std::span<NiPoint3> vertices = tails->GetData()->GetVertices();
    const std::span<NiColorA> colors = tails->GetData()->GetColors();
    for (std::size_t i = 0; i < sparks.size(); ++i) {
        vertices[2 * i] = sparks[i].center;
        // The even vertex sits on the spark; the odd one trails against its motion by a fixed
        // length, whatever the speed.
        vertices[2 * i + 1] = sparks[i].center - motions[i].velocity.Unitized() * tailLength;
        colors[2 * i] = colors[2 * i + 1] = sparks[i].color;
        colors[2 * i + 1].a *= tailFade;
    }
    // The unused lines shrink to a point, where they do not widen the bound.
    std::ranges::fill(vertices.subspan(2 * sparks.size()), vertices.front());
    // Zero alpha also hides lines left over from sparks that have died.
    std::ranges::fill(colors.subspan(2 * sparks.size()), NiColorA{0, 0, 0, 0});
    tails->GetData()->MarkChanged();
}
