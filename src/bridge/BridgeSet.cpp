/*
 * Draws the bridge together with the space around it, and answers which camera its view screen
 * shows. For the windows a temporary camera stands at the player's ship and turns with both the
 * ship and the eye in the room. Aiming uses the same screen camera that the view screen builds, so
 * it agrees with the picture.
 */
#include "bridge/BridgeSet.h"

#include "app/campaign/Game.h"
#include "app/campaign/VarManagerClass.h"
#include "bridge/BridgeObjectClass.h"
#include "bridge/ViewScreenObject.h"
#include "engine/renderer/NiRenderer.h"
#include "framework/objects/Record.h"
#include "ships/ShipClass.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/sets/SetManager.h"

BridgeSet::BridgeSet(std::int32_t id) : SetClass(id)
{
    SetGlowIntensity(0);
    DisableSplitRenders();
}

BridgeSet* BridgeSet::FindBridge() { return Cast<BridgeSet>(g_kSetManager.GetSet("bridge")); }

ViewScreenObject* BridgeSet::GetViewScreen() const { return viewScreen; }

void BridgeSet::SetViewScreen(ViewScreenObject* screen, const char* screenName)
{
    // Null just drops the reference; the former screen is not taken out of the set here.
    viewScreen = screen;
    if (screen)
        AddObjectToSet(screen, screenName);
}

CameraObjectClass* BridgeSet::GetShownCamera() const { return viewScreen ? viewScreen->GetRemoteCam() : nullptr; }

NiPointer<NiCamera> BridgeSet::GetAimingCamera(const SetClass& set) const
{
    const CameraObjectClass* shown = GetShownCamera();
    const NiPointer<NiCamera> eye = GetActiveNiCamera();
    // There is an aiming camera just for the set that the shown camera is in. A shown camera also
    // proves that viewScreen is set, so it needs no test of its own.
    return eye && shown && shown->GetContainingSet() == &set ? viewScreen->BuildScreenCamera(*eye) : nullptr;
}

void BridgeSet::Render()
{
    UpdateSceneIfDirty();
    const NiPointer<NiCamera> eye = GetActiveNiCamera();
    if (!eye || !eye->GetRenderer())
        return;
    const ObjectInUse inUse(this); // a script may be asked for the player's camera
    eye->GetRenderer()->SetBackgroundColor(NiColor::BLACK);
    eye->Clear(NiRenderer::CLEAR_COLOR);
    RenderWindows(*eye);
    if (viewScreen)
        viewScreen->RenderScreen(*eye);
    RenderFromCamera(eye, false, true, true);
}

// The room's front, toward -y, lies toward the ship's bow.
void BridgeSet::RenderWindows(NiCamera& eye) const
{
    // Half a turn about z: the room's front (0, -1, 0) becomes (0, 1, 0) in the ship.
    constexpr NiMatrix3 roomInShip = NiMatrix3::Diagonal(-1, -1, 1);

    const auto* const room = Cast<BridgeObjectClass>(GetObject("bridge"));
    const ShipClass* const ship = Game::GetCurrentPlayer();
    SetClass* const space = ship ? ship->GetContainingSet() : nullptr;
    if (!space || space == this || !room)
        return;
    // The search for windows and the rotation read below both need the eye's current world
    // transform.
    eye.Update(0);
    const std::vector<NiViewport> windows = room->FindWindows(eye);
    if (windows.empty())
        return;
    const NiPointer<NiCamera> camera = new NiCamera;
    camera->SetRenderer(eye.GetRenderer());
    // The eye's place in the room is left out; it counts only through its rotation and frustum.
    camera->SetTranslation(ship->GetWorldLocation());
    // Read from right to left: the eye's direction in the room, then in the ship, then in the
    // ship's set.
    camera->SetRotation(ship->GetWorldRotation() * roomInShip * eye.GetWorld().rotation);
    camera->SetFrustum(eye.GetFrustum());
    space->RenderOutside(*camera, windows, *ship);
}

void BridgeSet::Fields(Record& record)
{
    SetClass::Fields(record);
    record.NeededRef(viewScreen);
    record.TextOrNull(config);
    // The variable manager is not saved, but the bridge's mouse look depends on this one.
    float lockMouse = g_kVarManager.GetFloatVariable("global", "fLockMouse");
    // Saving writes the value just read. Loading overwrites it, and the next lines hand it back to
    // the manager.
    record.Values(lockMouse);
    if (record.IsLoading())
        g_kVarManager.SetFloatVariable("global", "fLockMouse", lockMouse);
}
