/*
 * Shows the view of some camera on the bridge's screen and runs the menu that belongs to it.
 * PrepareView joins the shown camera with the screen's place in the eye's image; drawing and
 * aiming both start from it and fit the camera alike. Menu events open the menu and turn the
 * bridge camera to the screen, or close it and go back to the player's camera. A loaded game
 * builds the model again from its file name.
 */
#include "bridge/ViewScreenObject.h"

#include "app/campaign/Game.h"
#include "bridge/ZoomCameraObjectClass.h"
#include "framework/EventTypes.h"
#include "framework/actions/RKSoundAction.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/objects/Record.h"
#include "models/RKModelManager.h"
#include "screens/targeting/ReticleManagerWindow.h"
#include "script/PyEmbed.h"
#include "widgets/HXTopLevelMenu.h"
#include "world/sets/SetManager.h"

ClassHandlers ViewScreenObject::Handlers()
{
    return {
        On<&ViewScreenObject::MenuEventHandler>(ET_CHARACTER_MENU, "ViewScreenObject::MenuEventHandler"),
        Unbound<&ViewScreenObject::CameraDeletedHandler>("ViewScreenObject::CameraDeletedHandler"),
    };
}

ViewScreenObject::ViewScreenObject(std::int32_t id) : ObjectClass(id) { SetSceneNode(*new ViewScreenDisplayNode); }

ViewScreenObject::~ViewScreenObject() { g_kModelManager.Unrefer(modelFile.Get()); }

ViewScreenObject* ViewScreenObject::Create(const char* fileName)
{
    auto* screen = new ViewScreenObject;
    screen->SetModel(fileName);
    return screen;
}

void ViewScreenObject::SetModel(const char* fileName)
{
    // Has to come before the name is overwritten, which is the record of what to give up.
    g_kModelManager.Unrefer(modelFile.Get());
    modelFile = fileName;
    if (g_kModelManager.LoadModel(fileName))
        SetNiObject(g_kModelManager.CloneModel(fileName));
}

// -- The camera that it shows -----------------------------------------------------------------------------------------

CameraObjectClass* ViewScreenObject::GetRemoteCam() const
{
    // Once a camera has been set, the player's camera no longer stands in for it. If the set one
    // goes away, the answer is null and the screen has nothing to show.
    if (usesRemoteCamera)
        return remoteCamera;
    Game* game = Game::GetCurrentGame();
    return game ? game->GetPlayerCamera() : nullptr;
}

void ViewScreenObject::SetRemoteCam(CameraObjectClass* camera)
{
    const char* handler = HandlerName<&ViewScreenObject::CameraDeletedHandler>();
    // The handler is registered for one particular camera, so it must be removed while the
    // reference still names that camera.
    if (remoteCamera)
        g_kEventManager.RemoveBroadcastHandler(ET_DELETE_OBJECT_PUBLIC, this, handler, remoteCamera.Get());
    remoteCamera = camera;
    // Without a camera the screen goes off, while usesRemoteCamera stays as it was.
    if (!camera)
        return SetIsOn(false);
    usesRemoteCamera = true;
    g_kEventManager.AddBroadcastHandler(ET_DELETE_OBJECT_PUBLIC, this, handler, RKHandler::PROGRAM, camera);
}

void ViewScreenObject::CameraDeletedHandler(RKEvent* event)
{
    // The deletion of some other camera must not turn the screen off.
    if (event->GetDestination() == remoteCamera.Get())
        SetRemoteCam(nullptr);
}

void ViewScreenObject::LookTowardsSpace()
{
    // The order matters: if the player has no camera, SetRemoteCam turns the screen off again, and
    // switching it on afterwards would undo that.
    SetIsOn(true);
    if (Game* game = Game::GetCurrentGame())
        SetRemoteCam(game->GetPlayerCamera());
}

// -- Drawing ----------------------------------------------------------------------------------------------------------

std::optional<ViewScreenObject::View> ViewScreenObject::PrepareView(NiCamera& eye) const
{
    // A screen that is off counts as having no camera, so it is neither drawn nor aimed through.
    const CameraObjectClass* shown = IsOn() ? GetRemoteCam() : nullptr;
    NiCamera* source = shown ? shown->GetNiCamera() : nullptr;
    if (!source || !shown->GetContainingSet())
        return std::nullopt;
    eye.Update(0);
    const std::optional<ScreenProjection> projection = GetDisplay().Project(eye);
    if (!projection)
        return std::nullopt;

    source->Update(0);
    // A camera of its own, so that the viewport and frustum set for the screen never reach the
    // shown camera.
    const NiPointer<NiCamera> camera = new NiCamera;
    camera->SetRenderer(eye.GetRenderer());
    camera->SetTranslation(source->GetWorld().translation);
    camera->SetRotation(source->GetWorld().rotation);
    // Only the height of the view counts. Until the camera is fitted it has the window's shape, as reticles expect.
    const NiFrustum& window = eye.GetFrustum();
    const float windowAspect = (window.m_fRight - window.m_fLeft) / (window.m_fTop - window.m_fBottom);
    // Both rectangles are left at their equal defaults, so this changes the shape and crops
    // nothing. For a window aspect of 1.5, a source from -0.5 to 0.5 in height gets a width of
    // 1.5, from -0.75 to 0.75 if it was centered.
    camera->SetFrustum(ScreenProjection{.aspect = windowAspect}.Fit(source->GetFrustum()));
    camera->Update(0);
    return View{shown->GetContainingSet(), camera, *projection};
}

void ViewScreenObject::View::FitCamera() const
{
    // Viewport and frustum are cut to the same visible part, which keeps the scale of the image.
    // To be called once for each view: the frustum is replaced by its cropped form, and a second
    // call would crop that again.
    camera->SetViewport(projection.visible);
    camera->SetFrustum(projection.Fit(camera->GetFrustum()));
    camera->Update(0);
}

NiPointer<NiCamera> ViewScreenObject::BuildScreenCamera(NiCamera& eye) const
{
    const std::optional<View> view = PrepareView(eye);
    if (!view)
        return nullptr;
    view->FitCamera();
    return view->camera;
}

void ViewScreenObject::RenderScreen(NiCamera& eye)
{
    const std::optional<View> view = PrepareView(eye);
    if (!view || !eye.GetRenderer())
        return;
    ReticleManagerWindow* const reticles = ReticleManagerWindow::Get();
    if (reticles) {
        const NiViewport &whole = view->projection.whole, &port = view->projection.visible;
        // Comes before FitCamera, while the camera still has the window's shape. The four
        // differences tell how much of the screen is cut off at the left, right, top and bottom: a
        // screen from -0.1 to 0.6 in x loses 0.1 at the left and nothing at the right.
        reticles->BeginViewScreen(
            view->camera,
            {port.left - whole.left, whole.right - port.right, whole.top - port.top, port.bottom - whole.bottom}, port);
    }
    view->FitCamera();
    view->set->RenderFromCamera(view->camera, true, false, false);
    if (reticles) {
        // Drawn after the set, so that the reticles lie over the image.
        reticles->DrawOnViewScreen(*eye.GetRenderer());
        reticles->EndViewScreen();
    }
}

// -- Menu -------------------------------------------------------------------------------------------------------------

HXTopLevelMenu* ViewScreenObject::GetMenu() const { return menu; }

void ViewScreenObject::SetMenu(HXTopLevelMenu* newMenu) { menu = newMenu; }

// The menu is up when the outermost pane around it is visible, not counting the view that holds them all.
bool ViewScreenObject::IsMenuUp() const
{
    if (!menu || !menu->GetParent())
        return false;
    // Climbs with inner one step below outer. Under the tactical window, or with no parent left,
    // outer is the pane to ask. Directly under the top window outer is the view that holds them
    // all, so inner is asked: for menu, pane, view and top window that is the pane.
    const RKPane *inner = menu, *outer = menu->GetParent();
    while (outer->GetParent() && !outer->GetParent()->IsTypeOf(CT_TACTICAL_CONTROL_WINDOW)) {
        if (outer->GetParent()->IsTypeOf(CT_TOP_WINDOW))
            return inner->IsVisible();
        inner = std::exchange(outer, outer->GetParent());
    }
    return outer->IsVisible();
}

void ViewScreenObject::PostMenuEvent(bool up)
{
    // Nothing is opened or closed here; that happens when the event reaches MenuEventHandler.
    g_kEventManager.AddEvent(NewEvent<RKBoolEvent>(ET_CHARACTER_MENU, nullptr, this, up));
}

void ViewScreenObject::MenuEventHandler(RKEvent* event)
{
    const auto* request = Cast<RKBoolEvent>(event);
    // CloseMenu relies on this test, as it uses the menu without one of its own.
    if (!request || !menu)
        return;
    if (request->GetValue())
        OpenMenu();
    else
        CloseMenu();
}

void ViewScreenObject::OpenMenu()
{
    PyEmbed_CallFunction("BridgeHandlers", "DropMenusTurnBack");
    // The script just called may have taken the menu away, so the handler's test no longer holds.
    if (menu)
        menu->SetVisible();
    if (menu) // scripts have run again
        menu->SetOwner(this);
    const SetClass* bridge = g_kSetManager.GetSet("bridge");
    // The direction is the room's front.
    if (CameraObjectClass* eye = bridge ? bridge->GetActiveCamera() : nullptr)
        eye->LookToward({0, -1, 0}, NiPoint3::UNIT_Z, 1);
    if (ZoomCameraObjectClass* camera = ZoomCameraObjectClass::FindMainCamera())
        camera->ZoomIn(0.7f);
}

void ViewScreenObject::CloseMenu()
{
    menu->SetNotVisible();
    if (ZoomCameraObjectClass* camera = ZoomCameraObjectClass::FindMainCamera())
        camera->ZoomOut();
    (new RKSoundAction("ViewOff"))->Play();
    LookTowardsSpace();
    ClearMenu();
    // Runs last, so that LookTowardsSpace does not undo what the script sets on the screen.
    PyEmbed_CallFunction("MissionLib", "ResetViewscreen");
}

// -- Saved games ------------------------------------------------------------------------------------------------------

void ViewScreenObject::Fields(Record& record)
{
    ObjectClass::Fields(record);
    // A copy, because modelFile must keep the former name until SetModel has given up that model.
    OptionalText fileName = modelFile;
    bool on = IsOn();
    // Saving and loading go through the same calls, so their order is the order of the saved data.
    record.NeededRef(remoteCamera);
    record.TextOrNull(fileName);
    record.NeededRef(menu);
    record.Values(on, usesRemoteCamera);
    if (!record.IsLoading())
        return;
    SetModel(fileName.Get());
    SetIsOn(on);
}
