/*
 * Runs the flames of a sun as a function of time. Update emits the flames whose births have come
 * due, drops those past their life and rebuilds the particle list from the rest; the particle
 * shape then dims the ones that lean toward the viewer just before it is drawn. A flame's random
 * traits come from its birth time, so emitting it again gives the same flame.
 */
#include "effects/scenery/FlareController.h"

#include "effects/EffectRandom.h"
#include "effects/RenderState.h"
#include "engine/scene/NiCamera.h"
#include "framework/math/ToInt.h"

namespace {

// The surface of the sun cuts a flame that leans toward the viewer, and the cut shows as a hard edge. So only the
// flames near the rim are seen.
class RimFlames : public TriShapeOrientedParticles {
public:
    using TriShapeOrientedParticles::TriShapeOrientedParticles;

    bool PreDisplay(NiCamera& camera) override
    {
        constexpr float fadeFrom = 0.1f, fadeTo = 0.35f; // the cosine between the flame and the way to the viewer

        if (!TriShapeOrientedParticles::PreDisplay(camera))
            return false;
        // Particle centres are in the shape's own space, so the eye is brought there too.
        const NiPoint3 eye = GetWorld().ApplyInverse(camera.GetWorldLocation());
        const std::span<NiColorA> colors = GetData()->GetColors();
        const std::size_t count = std::min(GetParticles().size(), colors.size() / 4);
        for (std::size_t i = 0; i < count; ++i) {
            const NiPoint3& base = GetParticles()[i].center;
            const float facing = base.Unitized().Dot((eye - base).Unitized());
            // Full below 0.1 and none above 0.35: a facing of 0.225 gives 0.5.
            const float alpha = std::clamp((fadeTo - facing) / (fadeTo - fadeFrom), 0.0f, 1.0f);
            for (NiColorA& corner : colors.subspan(4 * i, 4))
                corner.a *= alpha;
        }
        return true;
    }
};

} // namespace

FlareController::FlareController(const Settings& settings_)
    : EffectController(*new EffectControllerData), settings(settings_)
{}

void FlareController::AddExtentKey(float time, float width, float length) { extents.Add(time, {width, length, 0}); }

std::size_t FlareController::GetMaximumFlames() const
{
    // With a life of 2, a variance of 1 and a period of 0.5, the longest life is 2.5 seconds,
    // which spans five periods and so at most six births.
    return static_cast<std::size_t>(GetLongestLife() / settings.emitPeriod) + 1;
}

void FlareController::CreateTarget(const char* animationName)
{
    const TextureAnimContainer* const container = g_kTextureAnimManager.Find(animationName);
    if (!container || container->GetPlayableTracks().empty())
        return;
    // Flames point to tracks without owning them, so they go before the tracks are replaced.
    flames.clear();
    flames.reserve(2 * GetMaximumFlames()); // the new ones come before the old ones go
    tracks = container->GetPlayableTracks();

    const NiPointer<NiAVObject> shape = new RimFlames(static_cast<int>(GetMaximumFlames()));
    RenderState::SetTexture(*shape, container->GetTexture());
    RenderState::MakeLuminous(*shape, RenderState::Blend::ADDITIVE);
    AdoptTarget(shape);
}

bool FlareController::AcceptsTarget(const NiAnimatable& candidate) const
{
    return candidate.IsKindOf(TriShapeOrientedParticles::ms_RTTI);
}

void FlareController::Update(float time)
{
    if (!IsRunning())
        return;
    const std::int64_t newest = ToInt(time / settings.emitPeriod);
    // At time 5.2 with a period of 0.5 and at most six flames, newest is 10 and oldest 5.
    const std::int64_t oldest = newest + 1 - static_cast<std::int64_t>(GetMaximumFlames());
    // An empty list also restarts from the oldest flame, so the first update fills the whole rim.
    if (flames.empty() || nextFlame < oldest || nextFlame > newest + 1) { // the clock has jumped
        flames.clear();
        nextFlame = oldest;
    }
    for (; nextFlame <= newest; ++nextFlame)
        EmitParticle(static_cast<float>(nextFlame) * settings.emitPeriod);
    std::erase_if(flames, [time](const Flame& flame) { return time - flame.birth > flame.life; });

    auto& shape = static_cast<TriShapeParticles&>(*GetTargetObject());
    shape.GetParticles().clear();
    for (const Flame& flame : flames)
        shape.GetParticles().push_back(MakeParticle(flame, std::clamp((time - flame.birth) / flame.life, 0.0f, 1.0f)));
    shape.MarkChanged();
}

void FlareController::Stop()
{
    flames.clear();
    // There may be no target, as when the animation was not found.
    if (auto* const shape = static_cast<TriShapeParticles*>(GetTargetCast()))
        shape->GetParticles().clear();
    EffectController::Stop();
}

void FlareController::EmitParticle(float birth)
{
    // The draws below run in the order of the fields; changing it would give other flames for the
    // same births.
    EffectNoise noise{birth};
    flames.push_back({.direction = noise.NextDirection(),
                      .birth = birth,
                      .life = settings.life + (noise.NextFraction() - 0.5f) * settings.lifeVariance,
                      .size = GetSize(noise.NextFraction()),
                      .track = tracks[noise.NextBelow(tracks.size())]});
}

TriShapeParticles::Particle FlareController::MakeParticle(const Flame& flame, float age) const
{
    NiPoint3 extent{1, 1, 0};
    extents.Sample(age, extent);
    return {.center = flame.direction * settings.startRadius,
            .size = extent.x * flame.size,
            .color = GetColor(age),
            .frame = flame.track->GetFrameAt(age),
            .extent = flame.direction * (extent.y * flame.size)};
}
