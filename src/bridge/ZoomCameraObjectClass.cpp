/*
 * Eases a camera's frustum width between two limits and jolts its node at random while a shake
 * lasts. A zoom request records only a direction and a start time, from which Update works out the
 * width. The shake runs on countdowns, also driven by Update. Changing a limit or the renderer, or
 * loading a game, sets the width straight to the end value of the current direction; a running
 * zoom corrects it in the next Update.
 */
#include "bridge/ZoomCameraObjectClass.h"

#include "framework/GameClock.h"
#include "framework/math/Turn.h"
#include "framework/objects/Record.h"
#include "platform/Random.h"
#include "world/sets/SetManager.h"

#include <algorithm>
#include <cmath>

constexpr char ZOOM_CAMERA_NODE_NAME[] = "Camera01"; // by which animations find the engine's camera

ZoomCameraObjectClass* ZoomCameraObjectClass::Create(float x, float y, float z, float roll, float dx, float dy,
                                                     float dz, const char* name)
{
    const NiPointer<NiCamera> camera = new NiCamera;
    const NiPoint3 direction = NiPoint3(dx, dy, dz).Unitized();
    const NiMatrix3 aimed = Turn::ToMatrix(Turn::Between(NiPoint3::UNIT_X, direction, NiPoint3::UNIT_Y));
    camera->SetTranslation({x, y, z});
    // Column 0 of the aimed matrix is where +x ended up, so the roll turns about the line of sight
    // and leaves the direction alone.
    camera->SetRotation(NiMatrix3::Rotation(roll, aimed.GetCol(0)) * aimed);

    auto* made = new ZoomCameraObjectClass;
    made->TakeCamera(camera, name);
    camera->SetName(ZOOM_CAMERA_NODE_NAME);
    made->UpdateViewFrustum();
    return made;
}

ZoomCameraObjectClass* ZoomCameraObjectClass::FindMainCamera()
{
    const SetClass* bridge = g_kSetManager.GetSet("bridge");
    return bridge ? bridge->GetClassObjectByName<ZoomCameraObjectClass>("maincamera") : nullptr;
}

void ZoomCameraObjectClass::Update(float time)
{
    if (zooming)
        UpdateZoom(time);
    if (shakeAmplitude != 0)
        UpdateShake(GetLastUpdateTime() < 0 ? 0.001f : std::min(time - GetLastUpdateTime(), 1.0f));
    CameraObjectClass::Update(time);
}

// A new display mode may have another shape.
void ZoomCameraObjectClass::SetRenderer(NiRenderer* renderer)
{
    CameraObjectClass::SetRenderer(renderer);
    UpdateViewFrustum();
}

// -- Zoom -------------------------------------------------------------------------------------------------------------

void ZoomCameraObjectClass::ToggleZoom(float time)
{
    // Backdating the start by the time left keeps the width continuous. With a zoom time of 1, a
    // zoom in from 10.0 that is toggled at 10.3 has 0.7 left, so the start becomes 9.6. The way
    // out is then 0.7 done, the same point between the limits as 0.3 of the way in.
    const float timeLeft = zooming ? std::max(zoomStart + zoomTime - time, 0.0f) : 0;
    zoomStart = time - timeLeft;
    zoomed = !zoomed;
    zooming = true;
}

void ZoomCameraObjectClass::ZoomIn(float width)
{
    // Zooming out first makes the toggle below always end zoomed in. Both toggles use the same
    // game time and cancel out, so progress is kept: a camera fully zoomed in is at the new width
    // in its next Update.
    ZoomOut();
    SetMinZoom(width);
    ToggleZoom(gameClock.gameTime);
}

void ZoomCameraObjectClass::ZoomOut()
{
    if (zoomed)
        ToggleZoom(gameClock.gameTime);
}

void ZoomCameraObjectClass::SetMinZoom(float width)
{
    minZoom = width;
    UpdateViewFrustum();
}

void ZoomCameraObjectClass::SetMaxZoom(float width)
{
    maxZoom = width;
    UpdateViewFrustum();
}

void ZoomCameraObjectClass::UpdateZoom(float time)
{
    // A zoom time of 0 finishes at once instead of dividing by zero.
    const float done = zoomTime > 0 ? std::clamp((time - zoomStart) / zoomTime, 0.0f, 1.0f) : 1;
    zooming = done < 1;
    SetWidth(std::lerp(minZoom, maxZoom, zoomed ? 1 - done : done));
}

// -- Shake ------------------------------------------------------------------------------------------------------------

void ZoomCameraObjectClass::SetShake(float amplitude, float seconds)
{
    if (amplitude == 0 || !(seconds > 0))
        GetNode()->SetTranslation(NiPoint3::ZERO);
    shakeAmplitude = amplitude;
    shakeTimeLeft = seconds;
    shakeTimer = 0;
}

void ZoomCameraObjectClass::UpdateShake(float dt)
{
    constexpr float joltPeriod = 0.1f;
    shakeTimer -= dt;
    if (shakeTimer > 0)
        return;
    // The timer is now 0 or below, and its overshoot is charged too. With steps of 0.03 it goes
    // from 0.1 to -0.02 in four steps, and 0.12 is taken off.
    shakeTimeLeft -= joltPeriod - shakeTimer;
    shakeTimer = joltPeriod;
    if (shakeTimeLeft < 0)
        return SetShake(0, 0);
    NiPoint3 direction;
    for (int axis = 0; axis < 3; ++axis)
        direction[axis] = static_cast<float>(Random::Below(1000) - 500);
    // The offset replaces the previous one, so jolts don't add up and the node doesn't drift.
    GetNode()->SetTranslation(direction.Unitized() * shakeAmplitude);
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void ZoomCameraObjectClass::Fields(Record& record)
{
    CameraObjectClass::Fields(record);
    record.Values(homeView.forward, homeView.up, minZoom, maxZoom, zoomTime, zoomStart);
    record.Values(shakeAmplitude, shakeTimeLeft, shakeTimer, zoomed, zooming);
    if (!record.IsLoading() || !GetNiCamera())
        return;
    GetNiCamera()->SetName(ZOOM_CAMERA_NODE_NAME);
    UpdateViewFrustum();
}
