/*
 * Wraps an engine camera in a game object and looks after its direction, frustum and animations.
 * Both factories lead to TakeCamera, which hangs the engine camera under an animation node;
 * without an engine camera the getters return zeros. Turning is left to the current mode. Frustum
 * changes go through SetNiFrustum, which limits the near plane and notes the screen's shape, and
 * SetRenderer compares that shape with the new screen's.
 */
#include "world/cameras/CameraObjectClass.h"

#include "engine/animation/NiKeyframeController.h"
#include "engine/renderer/NiRenderer.h"
#include "framework/EventTypes.h"
#include "framework/math/Turn.h"
#include "models/animation/RKAnimNode.h"
#include "world/sets/SetClass.h"

#include <algorithm>

CameraObjectClass::CameraObjectClass(std::int32_t id) : BaseObjectClass(id) {}

// The base mode moves nothing, but it gives Rotate a mode to work through before any other is
// pushed.
CameraObjectClass::CameraObjectClass() : BaseObjectClass(0) { PushCameraMode(new CameraMode(this)); }

CameraObjectClass::~CameraObjectClass()
{
    if (niCamera)
        niCamera->SetScene(nullptr); // which holds the camera
}

CameraObjectClass* CameraObjectClass::Create(float x, float y, float z, float yaw, float upX, float upY, float upZ,
                                             const char* name)
{
    auto* made = new CameraObjectClass;
    made->SetupCamera({x, y, z}, yaw, {upX, upY, upZ}, name);
    return made;
}

CameraObjectClass* CameraObjectClass::CreateFromNiCamera(NiCamera* camera, const char* name)
{
    auto* made = new CameraObjectClass;
    if (camera)
        made->TakeCamera(camera, name);
    return made;
}

void CameraObjectClass::SetupCamera(const NiPoint3& location, float yaw, const NiPoint3& up, const char* cameraName)
{
    const NiPointer<NiCamera> made = new NiCamera;
    made->SetTranslation(location);
    // The world axes read below are only right after an update.
    made->Update(0);
    const NiMatrix3 upright = Turn::ToMatrix(Turn::Between(made->GetWorldUp(), up, made->GetWorldRight()));
    // Column 1 is the camera's up axis, so the yaw turns about the up vector that was asked for
    // and leaves it in place.
    made->SetRotation(NiMatrix3::Rotation(yaw, upright.GetCol(1)) * upright);
    TakeCamera(made, cameraName);
    SetFrustumValues(0.37125f, 1, 2000);
}

void CameraObjectClass::TakeCamera(NiCamera* newCamera, const char* cameraName)
{
    niCamera = newCamera;
    // A camera that was passed in keeps its own frustum, which is taken to fit the present screen.
    // SetRenderer divides by this value, so it must not stay 0.
    screenShape = GetScreenShape();
    niCamera->SetName(cameraName ? cameraName : "");
    niCamera->SetRenderer(NiRenderer::GetCurrent());
    const NiPointer<NiKeyframeController> keys = new NiKeyframeController; // for animations that move the camera
    keys->SetTarget(niCamera);
    const NiPointer<RKAnimNode> animated = new RKAnimNode;
    animated->SetName(niCamera->GetName());
    animated->AttachChild(niCamera);
    SetName(cameraName);
    SetNiObject(animated);
    GetNode()->Update(0);
}

// A null renderer only detaches the camera. The frustum and the noted shape stay as they are until
// a renderer arrives.
void CameraObjectClass::SetRenderer(NiRenderer* renderer)
{
    if (!niCamera)
        return;
    niCamera->SetRenderer(renderer);
    if (!renderer)
        return;
    NiFrustum frustum = GetNiFrustum();
    // Going from 1024 x 768 (0.75) to 1920 x 1080 (0.5625) gives 0.75, so a top of 0.4 becomes 0.3
    // while the width stays. SetNiFrustum then notes the new shape, and a second call for the same
    // screen stretches by 1.
    const float stretch = GetScreenShape() / screenShape;
    frustum.m_fTop *= stretch, frustum.m_fBottom *= stretch;
    SetNiFrustum(frustum);
}

void CameraObjectClass::SetRendererForAllCameras(NiRenderer* renderer)
{
    for (CameraObjectClass* object : GetAllObjects<CameraObjectClass>())
        object->SetRenderer(renderer);
    SetClass::ResetGlow(renderer);
}

// -- Position ---------------------------------------------------------------------------------------------------------

NiAVObject* CameraObjectClass::GetPlacedObject() const
{
    return niCamera ? niCamera.Get() : BaseObjectClass::GetPlacedObject();
}

void CameraObjectClass::UpdateNodeOnly()
{
    if (niCamera)
        niCamera->Update(0);
}

RKPoint3 CameraObjectClass::GetWorldForward() const { return niCamera ? niCamera->GetWorldDirection() : NiPoint3(); }
RKPoint3 CameraObjectClass::GetWorldUp() const { return niCamera ? niCamera->GetWorldUp() : NiPoint3(); }
RKPoint3 CameraObjectClass::GetWorldRight() const { return niCamera ? niCamera->GetWorldRight() : NiPoint3(); }

void CameraObjectClass::Rotate(const NiMatrix3& rotation)
{
    if (IsPlayingAnimation())
        return;
    // This lookup also settles which mode is current, so a turn can activate a fallback.
    if (CameraMode* mode = GetCurrentCameraMode())
        mode->Rotate(rotation);
}

// Works out the turn from the present view to the wanted one and passes it to Rotate. So it does
// nothing during an animation, and a mode that overrides Rotate may end up with another view.
void CameraObjectClass::AlignToVectors(const NiPoint3& forward, const NiPoint3& up)
{
    // The turn is measured from the world axes, so a stale transform would give a wrong one.
    UpdateNodeOnly();
    Rotate(Turn::MakeRotationBetweenDirections(GetWorldForward(), GetWorldUp(), forward, up).ToMatrix());
}

// -- Frustum ----------------------------------------------------------------------------------------------------------

NiFrustum CameraObjectClass::WithPlanes(NiFrustum frustum, float nearPlane, float farPlane)
{
    // The floor grows with the far plane to limit their ratio: with far = 2000 it is 0.2 and a
    // near plane of 1 stands, with far = 20000 it is 2 and the same plane moves out to 2.
    frustum.m_fNear = std::max({nearPlane, farPlane / 10000, 0.1f});
    frustum.m_fFar = farPlane;
    return frustum;
}

void CameraObjectClass::SetNiFrustum(const NiFrustum& frustum)
{
    if (niCamera)
        niCamera->SetFrustum(WithPlanes(frustum, frustum.m_fNear, frustum.m_fFar));
    screenShape = GetScreenShape();
}

float CameraObjectClass::GetScreenShape()
{
    // Divided as floats, because 768 / 1024 in whole numbers would be 0 instead of 0.75.
    return static_cast<float>(NiRenderer::GetCurrentHeight()) / static_cast<float>(NiRenderer::GetCurrentWidth());
}

void CameraObjectClass::SetFrustum(float left, float right, float top, float bottom, float nearPlane, float farPlane)
{
    SetNiFrustum({left, right, top, bottom, nearPlane, farPlane});
}

void CameraObjectClass::SetFrustumValues(float halfWidth, float nearPlane, float farPlane)
{
    // On a 1024 x 768 screen a half width of 0.37125 gives a top of about 0.278.
    const float top = halfWidth * GetScreenShape();
    SetNiFrustum({-halfWidth, halfWidth, top, -top, nearPlane, farPlane});
}

void CameraObjectClass::SetNearAndFarDistance(float nearPlane, float farPlane)
{
    SetNiFrustum(WithPlanes(GetNiFrustum(), nearPlane, farPlane));
}

NiFrustum CameraObjectClass::GetNiFrustum() const
{
    return niCamera ? niCamera->GetFrustum() : NiFrustum{0, 0, 0, 0, 0, 0};
}

// -- Animations -------------------------------------------------------------------------------------------------------

ClassHandlers CameraObjectClass::Handlers()
{
    return {On<&CameraObjectClass::AnimationDoneHandler>(ET_CAMERA_ANIMATION_DONE,
                                                         "CameraObjectClass::AnimationDoneHandler")};
}

void CameraObjectClass::AnimationDoneHandler(RKEvent*)
{
    if (GetNiObject())
        NiTimeController::StopAllBelow(*GetNiObject());
}

// Only a blender that is blending at the moment counts; other controllers on the node do not.
// Rotate and LookToward ask this before they turn the camera.
bool CameraObjectClass::IsPlayingAnimation() const
{
    const AnimatedNode* animated = GetAnimNode();
    if (!animated)
        return false;
    const auto& controllers = animated->GetControllers();
    return std::any_of(controllers.begin(), controllers.end(), [](NiTimeController* controller) {
        const auto* blender = NiDynamicCast<RKAnimBlender>(controller);
        return blender && blender->IsBlending();
    });
}
