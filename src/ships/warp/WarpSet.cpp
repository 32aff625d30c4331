/*
 * Keeps the place where ships wait during a warp: it parks and hides each arriving ship and
 * streams trails past the view. Create makes the trails and the star backdrop; a set made for
 * loading gets its trails from Fields. SetNumTrails replaces the trail node whole, with the look
 * read from script globals at that moment. Update picks between game time and real time and hands
 * the step to the node.
 */
#include "ships/warp/WarpSet.h"

#include "app/VeldanApp.h"
#include "framework/GameClock.h"
#include "framework/objects/Record.h"
#include "models/ImageManagerClass.h"
#include "screens/MainWindow.h"
#include "screens/TopWindow.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/scenery/StarSphere.h"

#include <algorithm>
#include <utility>

static WarpTrailNode::Look ReadTrailLook()
{
    const std::string texture = PyEmbed_GetModuleValue<std::string>("Effects", "g_pcWarpTrailTextureName").value_or("");
    return {PyEmbed_GetModuleValue<float>("Effects", "g_fWarpTrailWidth").value_or(0.125f),
            PyEmbed_GetModuleValue<float>("Effects", "g_fWarpTrailHeight").value_or(1.25f),
            texture.empty() ? nullptr : g_kImageManager.GetImage(texture.c_str())};
}

WarpSet* WarpSet::Create(std::int32_t numTrails)
{
    constexpr std::int32_t defaultTrails = 400;

    const ObjRef<WarpSet> set = new WarpSet;
    // Zero becomes 400, while a negative count passes through and SetNumTrails then makes no
    // trails.
    set->SetNumTrails(numTrails != 0 ? numTrails : defaultTrails, true);
    set->AddStarBackdrop();
    // Null if a handler deleted the set while the backdrop was added.
    return set.Get();
}

void WarpSet::AddStarBackdrop()
{
    auto* const stars = new StarSphere;
    const ObjectInUse setInUse(this); // The change of name runs handlers.
    stars->AlignToVectors(RKPoint3::GetModelForward(), RKPoint3::GetModelUp());
    stars->SetTextureFileName("data/stars.tga");
    stars->SetTargetPolyCount(256);
    stars->SetHorizontalSpan(1);
    stars->SetVerticalSpan(1);
    stars->SetSphereRadius(300);
    stars->SetTextureHTile(22);
    stars->SetTextureVTile(11);
    stars->Rebuild();
    AddBackdropToSet(stars, "Star Backdrop");
    stars->Update(0);
}

// -- Ships ------------------------------------------------------------------------------------------------------------

bool WarpSet::AddObjectToSet(BaseObjectClass* object, const char* objectName)
{
    const ObjectInUse setInUse(this), objectInUse(object); // The change of name runs handlers.
    if (!SetClass::AddObjectToSet(object, objectName))
        return false;
    if (auto* ship = Cast<ShipClass>(object)) {
        ship->SetHidden(true);
        ship->SetTranslate({});
        ship->SetMatrixRotation(NiMatrix3::Identity());
        ship->UpdateNodeOnly();
        // The same count is built again when the local player arrives, so the field is spread
        // afresh and takes the current look.
        if (ship->IsLocalPlayerShip())
            SetNumTrails(GetNumTrails(), true);
    }
    return true;
}

BaseObjectClass* WarpSet::RemoveObjectByID(std::int32_t id)
{
    BaseObjectClass* const object = SetClass::RemoveObjectByID(id);
    // Done after the removal, so that the ship's visibility is worked out once it has left this
    // set.
    if (auto* ship = Cast<ShipClass>(object))
        ship->UpdateHidden();
    return object;
}

// -- Trails -----------------------------------------------------------------------------------------------------------

std::int32_t WarpSet::GetNumTrails() const
{
    return trails ? static_cast<std::int32_t>(trails->GetTrails().size()) : 0;
}

void WarpSet::SetNumTrails(std::int32_t count, bool spread)
{
    GetEffectRoot()->DetachChild(trails);
    trails = nullptr;
    if (count <= 0)
        return;
    trails = new WarpTrailNode(std::min(count, WarpTrailNode::MOST_TRAILS), spread, ReadTrailLook());
    GetEffectRoot()->AttachChild(trails, true);
    trails->UpdateProperties();
    trails->Update(0);
}

// The trails go on through a pause, unless the options menu covers them.
bool WarpSet::RunsInRealTime() const
{
    const TopWindow* const top = TopWindow::GetTopWindow();
    if (!top)
        return false;
    const MainWindow* const options = top->FindMainWindow(MWT_OPTIONS);
    const VeldanApp* const app = VeldanApp::GetApp();
    // Without forceUpdate this needs a paused game and an options window that exists but is not
    // fully open.
    return forceUpdate || (app && app->IsPaused() && options && !options->IsCompletelyVisible());
}

void WarpSet::Update(float time)
{
    constexpr float longestStep = 0.25f;

    const ObjectInUse inUse(this);
    // Taken on every update, even if unused; otherwise the first real step after a break would
    // hold the whole gap. A first update at 90 seconds gives a step of 90, which is cut to 0.25
    // below.
    const float realStep = gameClock.realTime - std::exchange(lastRealTime, gameClock.realTime);
    SetClass::Update(time);
    if (trails && IsRendered() && (forceUpdate || GetClassObjectLists().GetNumObjects(CT_SHIP) > 0))
        trails->Advance(std::clamp(RunsInRealTime() ? realStep : gameClock.gameStep, 0.0f, longestStep));
}

void WarpSet::Fields(Record& record)
{
    SetClass::Fields(record);
    std::int32_t count = GetNumTrails();
    // Just the number is saved. Loading places the trails anew at random, and a count above the
    // limit fails the record before they are built.
    record.Values(count);
    if (count > WarpTrailNode::MOST_TRAILS)
        record.Fail();
    if (record.IsLoading() && record.IsOk()) {
        forceUpdate = false;
        SetNumTrails(count, true);
    }
}
