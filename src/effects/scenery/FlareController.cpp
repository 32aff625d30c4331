#include "effects/scenery/FlareController.h"

#include "effects/RenderState.h"

FlareController::FlareController(const Settings& settings_)
    : EffectController(*new EffectControllerData), settings(settings_), noise({settings_.startRadius})
{}

void FlareController::AddExtentKey(float time, float width, float length) { extents.Add(time, {width, length, 0}); }

std::size_t FlareController::GetMaximumFlames() const
{
    return static_cast<std::size_t>(GetLongestLife() / settings.emitPeriod) + 1;
}

void FlareController::CreateTarget(const char* animationName)
{
    const TextureAnimContainer* const container = g_kTextureAnimManager.Find(animationName);
    if (!container || container->GetPlayableTracks().empty())
        return;
    flames.clear();
    flames.reserve(GetMaximumFlames());
    tracks = container->GetPlayableTracks();

    const NiPointer<NiAVObject> shape = new TriShapeOrientedParticles(static_cast<int>(GetMaximumFlames()));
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
    if (time < lastBirth) // a load has set the clock back
        flames.clear(), lastBirth = LOWEST_TIME;
    lastBirth = std::max(lastBirth, time - GetLongestLife()); // earlier ones would have died by now

    std::erase_if(flames, [time](const Flame& flame) { return time - flame.birth > flame.life; });
    const auto due = static_cast<int>((time - lastBirth) / settings.emitPeriod);
    for (int i = 0; i < due && flames.size() < GetMaximumFlames(); ++i)
        EmitParticle(lastBirth += settings.emitPeriod);

    auto& shape = static_cast<TriShapeParticles&>(*GetTargetObject());
    shape.GetParticles().clear();
    for (const Flame& flame : flames)
        shape.GetParticles().push_back(MakeParticle(flame, std::clamp((time - flame.birth) / flame.life, 0.0f, 1.0f)));
    shape.MarkChanged();
}

void FlareController::Stop()
{
    flames.clear();
    if (auto* const shape = static_cast<TriShapeParticles*>(GetTargetCast()))
        shape->GetParticles().clear();
    EffectController::Stop();
}

void FlareController::EmitParticle(float birth)
{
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
