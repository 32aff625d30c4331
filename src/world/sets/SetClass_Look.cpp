/*
 * Puts cameras, lights, backdrops and the background model into a set, takes them out again, and
 * switches wireframe, fog and glow. The add methods go through Enter, which checks the name and
 * files the member by kind; then they link it to the set and do what the kind needs. Cameras are
 * taken out through TakeOut, which hands the active flag on, while lights are simply deleted. Glow
 * is shared by all sets: one image and one cached answer about the graphics card, both renewed by
 * ResetGlow.
 */
#include "world/sets/SetClass.h"
#include "effects/passes/GlowAccumulator.h"
#include "engine/renderer/NiRenderer.h"
#include "engine/scene/NiCamera.h"
#include "engine/scene/NiProperty.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/Ownership.h"
#include "models/ModelTree.h"
#include "models/RKModelManager.h"
#include "script/PyEmbed.h"
#include "ui/drawing/RKIconManager.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/objects/LightObjectClass.h"
#include "world/scenery/StarSphere.h"

// Cameras, lights, the sky and everything else that decides how a set looks.

// -- Cameras ----------------------------------------------------------------------------------------------------------

bool SetClass::AddCameraToSet(CameraObjectClass* camera, const char* cameraName)
{
    const ObjectInUse inUse(this);
    if (!camera || !Enter(*camera, cameraName, CAMERA))
        return false;
    camera->SetContainingSet(this);
    if (NiCamera* seesBy = camera->GetNiCamera())
        seesBy->SetScene(topRoot);
    // Enter has already filed the camera, so a count of 1 means the set's first one. Later cameras
    // leave the active one as it is.
    if (GetCameras().GetCount() == 1)
        MakeActive(*camera);
    return true;
}

bool SetClass::CreateCamera(float x, float y, float z, float yaw, float upX, float upY, float upZ,
                            const char* cameraName)
{
    if (IsNameTaken(cameraName))
        return false;
    auto* const camera = CameraObjectClass::Create(x, y, z, yaw, upX, upY, upZ, cameraName);
    AddCameraToSet(camera, cameraName);
    g_kIconManager.SetDisplayInfo(camera->GetNiCamera()); // the interface is drawn with the scene
    return true;
}

CameraObjectClass* SetClass::GetCamera(std::string_view cameraName) const
{
    return static_cast<CameraObjectClass*>(FindMember(cameraName, CAMERA));
}

CameraObjectClass* SetClass::GetActiveCamera() const
{
    for (CameraObjectClass* camera : GetCameras())
        if (camera->IsActive())
            return camera;
    return nullptr;
}

NiCamera* SetClass::GetActiveNiCamera() const
{
    const CameraObjectClass* camera = GetActiveCamera();
    return camera ? camera->GetNiCamera() : nullptr;
}

// Sets the flag on every camera of the set, which also switches the former one off. The camera
// must be in the list already, or none would stay active.
void SetClass::MakeActive(CameraObjectClass& camera)
{
    for (CameraObjectClass* other : GetCameras())
        other->active = other == &camera;
    CalcIsRendered();
}

// True means that the name is in use, not that the view has changed: if it belongs to a member
// other than a camera, GetCamera gives null and the active camera stays.
bool SetClass::SetActiveCamera(const char* cameraName)
{
    if (!IsNameTaken(cameraName))
        return false;
    if (CameraObjectClass* camera = GetCamera(cameraName))
        MakeActive(*camera);
    return true;
}

CameraObjectClass* SetClass::RemoveCameraFromSet(const char* cameraName)
{
    return cameraName ? TakeOut(GetCamera(cameraName)) : nullptr;
}

CameraObjectClass* SetClass::TakeOut(CameraObjectClass* camera)
{
    if (!camera)
        return nullptr;
    // Leaving comes first, so that First() cannot return this same camera. With A active and B
    // behind it, Leave drops A, the exchange clears A's flag and yields true, and B becomes
    // active. Without a B, A's flag is cleared all the same.
    Leave(*camera);
    if (std::exchange(camera->active, false) && GetCameras().First())
        MakeActive(*GetCameras().First());
    if (NiCamera* seesBy = camera->GetNiCamera())
        seesBy->SetScene(nullptr);
    return camera;
}

void SetClass::DeleteCameraFromSet(const char* cameraName)
{
    if (CameraObjectClass* camera = RemoveCameraFromSet(cameraName))
        g_kEventManager.AddEvent(NewEvent(ET_DELETE_OBJECT_PUBLIC, nullptr, camera));
}

// -- Lights -----------------------------------------------------------------------------------------------------------

bool SetClass::AddLightToSet(LightObjectClass* light, const char* lightName)
{
    const ObjectInUse inUse(this);
    if (!light || !Enter(*light, lightName, LIGHT))
        return false;
    light->SetContainingSet(this);
    MarkLightsDirty();
    return true;
}

bool SetClass::CreateAmbientLight(float r, float g, float b, float intensity, const char* lightName)
{
    const char* const name = lightName ? lightName : "";
    return !IsNameTaken(lightName) &&
           AddLightToSet(new LightObjectClass(LightObjectClass::MakeAmbientLight({r, g, b}, intensity, name)),
                         lightName);
}

bool SetClass::CreateDirectionalLight(float r, float g, float b, float intensity, float x, float y, float z,
                                      const char* lightName)
{
    if (IsNameTaken(lightName))
        return false;
    const char* const name = lightName ? lightName : "";
    const auto light = LightObjectClass::MakeDirectionalLight({r, g, b}, intensity, {x, y, z}, name);
    return AddLightToSet(new LightObjectClass(light), lightName);
}

LightObjectClass* SetClass::GetLight(std::string_view lightName) const
{
    return static_cast<LightObjectClass*>(FindMember(lightName, LIGHT));
}

LightObjectClass* SetClass::GetLightByID(std::int32_t id) const { return GetLights().Find(id); }

// The null test is needed because a string_view cannot be made from a null pointer. No event is
// posted; Strike does the bookkeeping for a member deleted like this.
void SetClass::DeleteLightFromSet(const char* lightName) { delete (lightName ? GetLight(lightName) : nullptr); }
void SetClass::DeleteLightByID(std::int32_t id) { delete GetLightByID(id); }

// -- The sky ----------------------------------------------------------------------------------------------------------

// What hangs under another object, or stands elsewhere, stays there.
void SetClass::TakeFromScene(NiNode& node)
{
    if (NiNode* root = node.GetParent(); root && (root == roots[SCENE] || root == roots[BACKDROP]))
        root->DetachChild(&node);
    ShowBackdropRoot();
}

// An empty root is hidden, and shown again once it has a child. Nothing here watches the children,
// so this has to run after they change.
void SetClass::ShowBackdropRoot() { roots[BACKDROP]->SetHidden(roots[BACKDROP]->GetChildCount() == 0); }

// Filed as OBJECT, so a backdrop waits among the pending ones while defersAdds is set. Unlike
// AddObjectToSet, this sends no entry event and does not tell the proximity manager.
bool SetClass::AddBackdropToSet(Backdrop* backdrop, const char* backdropName)
{
    const ObjectInUse inUse(this);
    if (!backdrop || !Enter(*backdrop, backdropName, OBJECT))
        return false;
    backdrop->SetContainingSet(this);
    if (auto* stars = Cast<StarSphere>(backdrop))
        starSphere = stars;
    backdrop->GetNode()->UpdateProperties();
    return true;
}

bool SetClass::RemoveBackdropFromSet(Backdrop* backdrop)
{
    if (!backdrop || backdrop->GetContainingSet() != this)
        return false;
    if (backdrop->memberOf == this)
        Leave(*backdrop);
    else
        backdrop->SetContainingSet(nullptr); // a script has hung it here without making it a member
    return true;
}

void SetClass::MoveNodeEarlier(BaseObjectClass& object)
{
    if (NiNode* parent = object.GetNode()->GetParent())
        parent->SwapWithPrevious(object.GetNode());
}
void SetClass::MoveNodeLater(BaseObjectClass& object)
{
    if (NiNode* parent = object.GetNode()->GetParent())
        parent->SwapWithNext(object.GetNode());
}

ObjectClass* SetClass::GetNebula() const { return nebula; }

// -- The background model ---------------------------------------------------------------------------------------------

ObjectClass* SetClass::BuildBackgroundModel(const char* modelFile)
{
    auto* model = new ObjectClass(g_kModelManager.CloneModel(modelFile));
    ApplyGlowTextureInTree(model->GetNode(), "_glow"); // its lamps shine, as those of a ship do
    return model;
}

bool SetClass::SetBackgroundModel(const char* modelFile, float x, float y, float z)
{
    // The tests run left to right: an old model is removed first, which frees the name
    // BACKGROUND_MODEL, and the last test then refuses only if some other member holds that name.
    if (!modelFile || (backgroundModel && !RemoveBackgroundModel()) || FindMember(BACKGROUND_MODEL))
        return false;
    if (!g_kModelManager.LoadModel(modelFile)) // with the images beside it
        return false;
    ObjectClass* const model = BuildBackgroundModel(modelFile);
    model->SetTranslateXYZ(x, y, z);
    AddObjectToSet(model, BACKGROUND_MODEL);
    backgroundModel = modelFile;
    // An interior is small, and shines by itself where it should.
    splitEnabled = false;
    glowIntensity = 0;
    return true;
}

bool SetClass::RemoveBackgroundModel()
{
    if (!backgroundModel)
        return false;
    g_kModelManager.Unrefer(backgroundModel.Get());
    backgroundModel = nullptr;
    // Asked before the deletion, which takes the object out at once. SetBackgroundModel treats a
    // false answer as a refusal.
    const bool isThere = GetObject(BACKGROUND_MODEL);
    DeleteObjectFromSet(BACKGROUND_MODEL);
    return isThere;
}

// -- Look -------------------------------------------------------------------------------------------------------------

void SetClass::SetWireframe(bool on) { wireframe->SetWireframe(on); }
bool SetClass::IsWireframe() const { return wireframe->GetWireframe(); }
void SetClass::SetSceneFlag(bool on) { fog->SetFog(on); }
void SetClass::SetSceneValues(const NiColor& color) { backgroundColor = fog->color = color; }

// -- Glow, for all sets -----------------------------------------------------------------------------------------------

bool SetClass::CanGlowBeEnabled()
{
    NiRenderer* const renderer = NiRenderer::GetCurrent();
    // A cached answer is returned straight away. With neither an answer nor a renderer the result
    // is false but is not stored, so the question is asked again later.
    if (canGlow || !renderer)
        return canGlow.value_or(false);
    const bool deepColor = renderer->GetFlags() & NiRenderer::TRUE_COLOR;
    // The script sees the card's name and 1 or 0 for true color. If the call yields no value, glow
    // counts as allowed; a 0 forbids it, and the trial image below is not made.
    const int allowed = PyEmbed_CallFunction<int>("MainMenu.CardSpecificSetup", "CanDoEnhancedGlows",
                                                  renderer->GetDeviceDescription().name, deepColor ? 1 : 0)
                            .value_or(1);
    canGlow = allowed != 0 && GlowAccumulator::Create(*renderer);
    return *canGlow;
}

void SetClass::SetGlowEnabled(bool on)
{
    if (!on)
        glowImage = nullptr;
    else if (CanGlowBeEnabled() && !glowImage)
        glowImage = GlowAccumulator::Create(*NiRenderer::GetCurrent());
    // Stores the wish even if no image could be made, which lets ResetGlow try again with another
    // renderer.
    glowEnabled = on;
}

// Image and cached answer belong to the old renderer, so both go before SetGlowEnabled asks anew.
// With a null renderer, glowEnabled is kept for a later call.
void SetClass::ResetGlow(NiRenderer* renderer)
{
    glowImage = nullptr;
    canGlow.reset();
    if (renderer && glowEnabled)
        SetGlowEnabled(true);
}
