/*
 * Shifts the camera between a base position and a displaced one, depending on how far its view is
 * turned from a reference direction. Each update measures the look angle, turns it into an eased
 * share of the movement and sets the position. The same angle-to-position step serves a search
 * that predicts the place for viewing a given point.
 */
#include "world/cameras/PlaceByDirectionMode.h"

#include "world/cameras/CameraObjectClass.h"

#include <numbers>

PlaceByDirectionMode::PlaceByDirectionMode(std::int32_t id) : CameraMode(id)
{
    SetDefaults({
        {"BasePosition", NiPoint3::ZERO},
        {"Movement", NiPoint3::ZERO},
        {"Forward", NiPoint3(0, -1, 0)},
        {"Right", NiPoint3(-1, 0, 0)},
        {"StartMoveAngle", 1.25f},
        {"EndMoveAngle", 2.5f},
    });
}

void PlaceByDirectionMode::Update()
{
    CameraObjectClass* const camera = GetCamera();
    if (!camera || camera->IsPlayingAnimation())
        return;
    if (const std::optional<float> angle = GetLookAngle(camera->GetWorldForward()))
        camera->SetTranslate(GetPositionForAngle(*angle));
}

// The position depends on the angle and the angle on the position, so the angle is found by bisection.
NiPoint3 PlaceByDirectionMode::ComputePlacement(const NiPoint3& point) const
{
    constexpr float TOLERANCE = 0.00125f; // radians
    NiPoint3 position;
    // Each pass halves the interval from 0 to pi, so at most 12 passes reach the tolerance.
    for (float low = 0, high = std::numbers::pi_v<float>; high - low > TOLERANCE;) {
        const float guess = (low + high) / 2;
        position = GetPositionForAngle(guess);
        // If the point appears at a larger angle than the guess, the camera has to move further,
        // so the guess becomes the lower bound.
        const std::optional<float> angle = GetLookAngle((point - position).Unitized());
        if (!angle || *angle == guess)
            break;
        (guess < *angle ? low : high) = guess;
    }
    return position;
}

std::optional<float> PlaceByDirectionMode::GetLookAngle(const NiPoint3& direction) const
{
    const float ahead = GetAttrPoint("Forward").Dot(direction), aside = GetAttrPoint("Right").Dot(direction);
    if (ahead == 0 && aside == 0)
        return std::nullopt;
    // Dropping the sign of the sideways part makes left and right give the same angle.
    return std::atan2(std::abs(aside), ahead);
}

NiPoint3 PlaceByDirectionMode::GetPositionForAngle(float angle) const
{
    const float start = GetAttrFloat("StartMoveAngle"), end = GetAttrFloat("EndMoveAngle");
    // With 1.25 and 2.5, an angle of 1.875 passes 0.5 to the easing. Testing the end first avoids
    // a division by zero when both angles are equal.
    const float share = angle > end ? 1 : angle > start ? EaseInOut((angle - start) / (end - start)) : 0;
    return GetAttrPoint("BasePosition") + GetAttrPoint("Movement") * share;
}
