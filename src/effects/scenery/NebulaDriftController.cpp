#include "effects/scenery/NebulaDriftController.h"

#include "effects/scenery/RKFuzzyClusterGeom.h"
#include "engine/scene/NiNode.h"

#include <algorithm>

bool NebulaDriftController::AcceptsTarget(const NiAnimatable& candidate) const
{
    return candidate.IsKindOf(RKFuzzyClusterInnerGeom::ms_RTTI);
}

void NebulaDriftController::ChooseSpin()
{
    turnSpeed = (noise.NextFraction() + 0.1f) * 0.0525f;
    axis = noise.NextDirection();
    startRotation = noise.NextRotation(); // or the same wisps would come back again and again early in a game
}

void NebulaDriftController::Update(float time)
{
    constexpr float fadeStart = 5, fadeEnd = CLOUD_RADIUS / 2; // distances of the camera from the cloud's centre
    constexpr float leastMotion = 0.01f, fadeInTime = 1;

    auto* const cloud = static_cast<RKFuzzyClusterInnerGeom*>(GetTargetObject());
    if (!IsRunning() || !cloud->GetParent())
        return;
    const NiPoint3& parentPosition = cloud->GetParent()->GetWorld().translation;
    const NiPoint3 motion = parentPosition - std::exchange(lastParentPosition, parentPosition);

    NiPoint3 offset = cloud->GetTranslation() - motion;
    if (offset.Length() > fadeEnd && motion.Length() > 0) {
        ChooseSpin();
        // After a cut the camera may stand still, and would never reach a cloud ahead.
        const bool isFlying = motion.Length() > leastMotion && motion.Length() < CLOUD_RADIUS;
        offset = isFlying ? motion.Unitized() * fadeEnd : NiPoint3();
        if (!isFlying)
            fadeInStart = time;
    }
    const float byDistance = std::clamp((fadeEnd - offset.Length()) / (fadeEnd - fadeStart), 0.0f, 1.0f);
    cloud->SetOpacity(byDistance * std::min(std::abs(time - fadeInStart) / fadeInTime, 1.0f));
    cloud->SetTranslation(offset);
    cloud->SetRotation(NiMatrix3::Rotation(time * turnSpeed, axis) * startRotation);
}
