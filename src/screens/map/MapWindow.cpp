/*
 * Shows the set of the player's ship through the map camera and keeps the marks on it current.
 * GotFocus prepares the camera, fills in the reticles and starts a repeating timer; LostFocus puts
 * the camera back and removes the marks. In between, Update attaches the orientation figure to the
 * ship, refreshes the drop lines and decides whether a nebula hides them behind noise. The
 * reticles are children of the ReticleManagerWindow and not of this window, and they follow
 * events: the timer, arrivals in a set, nav point changes and target changes lead to
 * UpdateReticles, which can run at any time because it compares the reticles with the current
 * state.
 */
#include "screens/map/MapWindow.h"

#include "app/campaign/Game.h"
#include "effects/scenery/Nebula.h"
#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/RKTimerManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/objects/Record.h"
#include "screens/OptionTexts.h"
#include "screens/SubtitleWindow.h"
#include "screens/TacticalWindow.h"
#include "screens/map/OrientationFigure.h"
#include "screens/targeting/NamedReticleWindow.h"
#include "screens/targeting/ReticleManagerWindow.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "ships/subsystems/SensorSubsystem.h"
#include "ui/controls/RKIcon.h"
#include "ui/text/RKParagraph.h"
#include "widgets/Palette.h"
#include "widgets/WidgetIcons.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/sets/SetManager.h"

constexpr std::int32_t FIRST_NOISE = 200, LAST_NOISE = 202; // icons of the group "System"

MapWindow::MapWindow() : MainWindow(MWT_TACTICAL_MAP, 1, 1)
{
    constexpr NiColorA grey{0.2f, 0.2f, 0.2f, 1};
    SetNotVisible();
    auto* interference = new RKPane(1, 1);
    interference->SetNotVisible(false);
    // The children go in by the order of InterferenceChild, because PlaceInterferenceText and
    // AnimateNoise find them by that index: text, backing, noise, veil.
    interference->AddChild(
        new RKParagraph(GetOptionText("Sensor Interference"), 1, &g_kInterfaceBorderColor, "Crillee", 15));
    interference->AddChild(WidgetIcons::Create(WidgetIcons::PLATE, &NiColorA::BLACK));
    for (RKIcon* cover : {new RKIcon("System", FIRST_NOISE), WidgetIcons::Create(WidgetIcons::PLATE, &grey)}) {
        cover->Resize(1, 1, false);
        interference->AddChild(cover);
    }
    // GetInterference looks for this pane at index 0, so no other child may come before it.
    AddChild(interference);

    // These four are bound here by name; Handlers() lists the same functions as unbound, so a
    // handler that is renamed or added must change in both places.
    g_kEventManager.AddBroadcastHandler(ET_OBJECT_GROUP_CHANGED, this, HandlerName<&MapWindow::GroupChangeHandler>());
    g_kEventManager.AddBroadcastHandler(ET_ENTERED_SET, this, HandlerName<&MapWindow::AddShipHandler>());
    g_kEventManager.AddBroadcastHandler(ET_NAV_POINT_CHANGED, this, HandlerName<&MapWindow::NavPointChanged>());
    g_kEventManager.AddBroadcastHandler(ET_TARGET_WAS_CHANGED, this, HandlerName<&MapWindow::TargetChangedHandler>());
}

MapWindow::~MapWindow()
{
    // The figure is a child of the ship's node. Dropping our pointer alone would leave it in the
    // scene after the window is gone.
    RemovePlayerOrientationGraphics();
    g_kTimerManager.DeleteTimer(periodicTimer.GetID());
}

void MapWindow::Initialize() { PyEmbed_CallFunction("MapModeInterfaceHandlers", "Initialize", this); }

// -- Opening and closing ----------------------------------------------------------------------------------------------

static SetClass* GetMappedSet()
{
    const Game* game = Game::GetCurrentGame();
    return game ? game->GetPlayerSet() : nullptr;
}

void MapWindow::GotFocus(bool update)
{
    constexpr float mapDetail = 0.01f; // The camera is far away, but the ships keep their near models.
    const ObjectInUse inUse(this);
    SubtitleWindow::Place(SubtitleWindow::SM_MAP);
    if (const SetClass* set = GetMappedSet()) {
        g_kSetManager.MakeRenderedSet(set->GetName());
        PyEmbed_CallFunction("Camera", "PlayerCameraAsMap");
    }
    // The camera is looked up after the script has run, since the script may have changed it.
    // LostFocus sets the adjustment back to 1.
    if (NiCamera* camera = GetMappedSet() ? GetMappedSet()->GetActiveNiCamera() : nullptr)
        camera->SetLODAdjust(mapDetail);
    UpdateReticles();
    ReticleManagerWindow::UpdateArrowAreas();

    // An earlier timer goes first, so that gaining the focus twice cannot leave two running. The
    // new one starts at the current game time and repeats until LostFocus or the destructor
    // deletes it.
    g_kTimerManager.DeleteTimer(periodicTimer.GetID());
    periodicTimer = g_kTimerManager.SendAt(gameClock.gameTime, NewEvent(ET_MAP_WINDOW_PERIODIC_UPDATE, this, this));
    if (periodicTimer) {
        periodicTimer->SetDelay(1);
        periodicTimer->SetDuration(-1);
    }
    // One update by hand puts the figure and the lines in place before the window becomes visible.
    Update(gameClock.gameTime);
    SetVisible(update);
}

void MapWindow::LostFocus(bool update)
{
    const ObjectInUse inUse(this);
    const Game* game = Game::GetCurrentGame(); // its player may have lost his ship, and with her the mapped set
    if (CameraObjectClass* camera = game ? game->FindPlayerCamera() : nullptr) {
        if (NiCamera* engineCamera = camera->GetNiCamera())
            engineCamera->SetLODAdjust(1);
        camera->PopCameraMode("Map");
        if (CameraMode* mode = camera->GetCurrentCameraMode())
            mode->SnapToIdealPosition(); // a flight back to the ship would take seconds
    }
    if (ReticleManagerWindow* reticles = ReticleManagerWindow::Get())
        reticles->RemoveNamedReticles();
    RemovePlayerOrientationGraphics();
    g_kTimerManager.DeleteTimer(periodicTimer.GetID());
    SetNotVisible(update);
    if (RKPane* top = GetParent())
        top->MoveToBack(this);
}

void MapWindow::Update(float time)
{
    // The figure is updated before the noise, because that step shows or hides the pane whose
    // visibility AnimateNoise tests.
    TacticalWindow::SpaceCameraRotation();
    UpdatePlayerOrientationGraphics();
    AnimateNoise(time);
}

// -- The orientation figure -------------------------------------------------------------------------------------------

void MapWindow::UpdatePlayerOrientationGraphics()
{
    const ShipClass* player = Game::GetCurrentPlayer();
    if (!player)
        return RemovePlayerOrientationGraphics();
    if (!figure)
        figure = OrientationFigure::Create();
    // Beside the model and not below it, or the figure would count towards the ship's radius.
    if (figure->GetParent() != player->GetNode()) {
        // This runs for a new figure and again when the player changes ships, as the parent is
        // then another node.
        player->GetNode()->AttachChild(figure, true);
        figure->UpdateProperties();
        // The nebula test below reads the figure's world bound, which has to reflect the new
        // parent first.
        figure->Update(0);
    }
    const SetClass* set = player->GetContainingSet();
    if (!set)
        return;
    // The test takes the sphere around the whole figure, not around the ship, so interference
    // starts as soon as the edge of the rings reaches the nebula.
    const auto* nebula = Cast<Nebula>(set->GetNebula());
    const bool isAtNebula = nebula && nebula->GetDistanceToSphere(figure->GetWorldBound()) <= 0;
    ShowSensorInterference(isAtNebula);
    // Under the noise the lines are left as they were; they catch up in the first update outside
    // the nebula.
    if (!isAtNebula)
        dropLines.Update(*player);
}

void MapWindow::RemovePlayerOrientationGraphics()
{
    if (NiNode* shipNode = figure ? figure->GetParent() : nullptr)
        shipNode->DetachChild(figure);
    // With the pointer cleared, the next update that finds a player builds a new figure.
    figure = nullptr;
    dropLines.Remove();
}

// -- Sensor interference ----------------------------------------------------------------------------------------------

void MapWindow::ShowSensorInterference(bool on)
{
    RKPane* pane = GetInterference();
    if (!pane || pane->IsVisible() == on)
        return;
    // The text is placed before the pane appears, so it is never shown at a stale position.
    PlaceInterferenceText();
    on ? pane->SetVisible() : pane->SetNotVisible();
}

void MapWindow::PlaceInterferenceText() const
{
    const RKPane* pane = GetInterference();
    RKUIObject* text = pane ? pane->GetTrueNthChild(TEXT) : nullptr;
    RKUIObject* backing = pane ? pane->GetTrueNthChild(TEXT_BACKING) : nullptr;
    if (!backing)
        return;
    // Positions are fractions of the pane. A text 0.2 wide and 0.04 high gets a margin of 0.005:
    // it goes to 0.4, 0.48, and the backing starts at 0.395, 0.48 and measures 0.21 by 0.045.
    const float width = text->GetWidth(), height = text->GetHeight(), margin = height / 8;
    text->SetPosition((1 - width) / 2, (1 - height) / 2, false);
    backing->SetBounds({text->GetLeft() - margin, text->GetTop(), width + 2 * margin, height + margin}, false);
}

void MapWindow::AnimateNoise(float time)
{
    constexpr float frameTime = 0.1f; // seconds
    const RKPane* pane = GetInterference();
    RKIcon* noise = pane && pane->IsCompletelyVisible() ? pane->GetOwnChild<RKIcon>(NOISE) : nullptr;
    if (!noise)
        return;
    // The first call has no earlier time to compare with and just stores its own. After a spell of
    // hidden noise the whole gap counts at once, but it costs a single step because the sum is
    // then set to 0.
    if (lastUpdateTime > 0)
        interferenceTime += time - lastUpdateTime;
    lastUpdateTime = time;
    // With frames of 0.04 s the sum is 0.04, 0.08, 0.12, so the third frame changes the icon and
    // the excess of 0.02 is dropped. The icons run 200, 201, 202 and back to 200.
    if (interferenceTime > frameTime) {
        noise->SetIconNum(noise->GetIconNum() < LAST_NOISE ? noise->GetIconNum() + 1 : FIRST_NOISE);
        interferenceTime = 0;
    }
}

// -- Reticles ---------------------------------------------------------------------------------------------------------

void MapWindow::AddReticle(const ObjectClass& object)
{
    ReticleManagerWindow* reticles = ReticleManagerWindow::Get();
    // An object that already has a reticle is left alone, so callers may pass the same object
    // repeatedly.
    if (!reticles || reticles->FindReticle(&object))
        return;
    // Creating the reticle may run scripts, and the object may be gone afterwards. From here on it
    // is reached through this reference, which is tested before the colour is read.
    const ObjRef<ObjectClass> marked = &object;
    auto* reticle = new NamedReticleWindow;
    reticles->AddChild(reticle, 0, 0, false);
    reticle->SetTarget(marked.GetID());
    if (marked)
        reticle->SetReticleColor(marked->GetAffiliationValue());
}

// The player's target has the player's reticle instead.
static bool IsMarkedOnMap(const ShipClass& player, const ObjectClass& object)
{
    if (&object == &player)
        return true;
    // Because the target fails this test, UpdateReticles removes its named reticle once the player
    // targets it.
    if (!player.SharesSetWith(&object) || player.IsTargeting(object))
        return false;
    // Nav points need no sensor contact; anything else must be targetable by the player's ship.
    return object.IsNavPoint() || player.CanTargetObject(&object);
}

// Works in two passes: reticles that no longer qualify are deleted, then missing ones are added.
// The first pass keeps any marked object, while the second adds just ships and nav points.
void MapWindow::UpdateReticles()
{
    const ObjRef<ShipClass> player = Game::GetCurrentPlayer();
    ReticleManagerWindow* reticles = ReticleManagerWindow::Get();
    if (!reticles || !player || !player->GetSensorSubsystem() || !player->GetContainingSet())
        return;
    // The visitor deletes the reticle it is visiting, so ForEachReticle has to tolerate that. A
    // reticle whose target is gone is deleted too.
    reticles->ForEachReticle([&](ReticleWindow& reticle) {
        if (!reticle.IsTypeOf(CT_PLAYER_RETICLE_WINDOW) &&
            !(reticle.GetTarget() && IsMarkedOnMap(*player, *reticle.GetTarget())))
            reticles->DeleteChild(&reticle, false);
    });
    std::vector<ObjRef<ObjectClass>> marked; // A new reticle may run the scripts that load its icons.
    for (const ObjectClass* object : player->GetContainingSet()->GetClassObjects<ObjectClass>())
        if ((object->IsTypeOf(CT_SHIP) || object->IsNavPoint()) && IsMarkedOnMap(*player, *object))
            marked.emplace_back(object);
    // A script run for one reticle may remove an object that is still waiting in the list, hence
    // the null test.
    for (const ObjectClass* object : marked)
        if (object)
            AddReticle(*object);
}

// The timer picks up changes that the other handlers don't hear of, such as a ship that becomes
// targetable or ceases to be.
void MapWindow::PeriodicUpdateHandler(RKEvent* event)
{
    if (IsWindowActive())
        UpdateReticles();
    CallNextHandler(event);
}

void MapWindow::AddShipHandler(RKEvent* event)
{
    if (IsWindowActive() && Cast<ShipClass>(event->GetDestination()))
        UpdateReticles();
}

void MapWindow::NavPointChanged(RKEvent*)
{
    if (IsWindowActive())
        UpdateReticles();
}

void MapWindow::TargetChangedHandler(RKEvent* event)
{
    const ShipClass* player = Game::GetCurrentPlayer();
    const auto* change = Cast<RKObjPtrEvent>(event);
    // The event is broadcast, so changes of target by other ships arrive here as well and are
    // ignored.
    if (!IsWindowActive() || !change || !player || event->GetDestination() != player)
        return;
    // The event carries the old target. UpdateReticles would not add it if it is neither a ship
    // nor a nav point, but it keeps the reticle made here if the object still qualifies, and
    // deletes it otherwise.
    if (const auto* previous = Cast<ObjectClass>(change->GetValue().Get()))
        AddReticle(*previous); // It may be no ship.
    UpdateReticles();
}

void MapWindow::GroupChangeHandler(RKEvent*)
{
    // A change of groups alters affiliations and not which objects are marked, so recolouring is
    // enough. The player's reticle is left out.
    if (const ReticleManagerWindow* reticles = ReticleManagerWindow::Get())
        reticles->ForEachReticle([](ReticleWindow& reticle) {
            if (reticle.GetTarget() && !reticle.IsTypeOf(CT_PLAYER_RETICLE_WINDOW))
                reticle.SetReticleColor(reticle.GetTarget()->GetAffiliationValue());
        });
}

// -- Handlers and saved games -----------------------------------------------------------------------------------------

void MapWindow::Fields(Record& record)
{
    // The figure and the drop lines are not recorded, because Update creates them again.
    MainWindow::Fields(record);
    record.Ref(periodicTimer);
    record.Values(lastUpdateTime, interferenceTime);
}

ClassHandlers MapWindow::Handlers()
{
    return {
        OnScript(ET_MOUSE, "MapModeInterfaceHandlers.HandleMouse"),
        OnScript(ET_KEYBOARD, "MapModeInterfaceHandlers.HandleKeyboard"),
        On<&MapWindow::PeriodicUpdateHandler>(ET_MAP_WINDOW_PERIODIC_UPDATE, "MapWindow::PeriodicUpdateHandler"),
        Unbound<&MapWindow::GroupChangeHandler>("MapWindow::GroupChangeHandler"),
        Unbound<&MapWindow::AddShipHandler>("MapWindow::AddShipHandler"),
        Unbound<&MapWindow::NavPointChanged>("MapWindow::NavPointChanged"),
        Unbound<&MapWindow::TargetChangedHandler>("MapWindow::TargetChangedHandler"),
    };
}
