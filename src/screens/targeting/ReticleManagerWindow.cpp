/*
 * Holds the reticles as children and places them in two passes per update, marks first and then
 * details, with a shared list of taken areas that keeps their texts apart. For the bridge's view
 * screen it swaps the camera and pixel size in the icon manager, lays the same reticles out anew,
 * draws them and swaps back. BeginViewScreen, DrawOnViewScreen and EndViewScreen must run in that
 * order; the last two do nothing unless the first took effect.
 */
#include "screens/targeting/ReticleManagerWindow.h"

#include "engine/renderer/NiRenderer.h"
#include "framework/EventTypes.h"
#include "framework/GameClock.h"
#include "framework/events/RKEventManager.h"
#include "framework/objects/Record.h"
#include "screens/TopWindow.h"
#include "screens/targeting/ReticleWindow.h"
#include "ships/ShipClass.h"
#include "ui/drawing/RKIconManager.h"
#include "world/sets/SetManager.h"

#include <algorithm>
#include <cmath>
#include <optional>

ObjRef<ReticleManagerWindow> ReticleManagerWindow::current;

ReticleManagerWindow::ReticleManagerWindow(std::int32_t id) : RKPane(id) {}

ReticleManagerWindow::ReticleManagerWindow() : RKPane(1, 1)
{
    current = this;
    SetNoFocus();
    g_kEventManager.AddBroadcastHandler(ET_OBJECT_DESTROYED, this,
                                        HandlerName<&ReticleManagerWindow::ShipDestroyedHandler>());
}

ReticleWindow* ReticleManagerWindow::AsReticle(RKUIObject* child) { return Cast<ReticleWindow>(child); }

void ReticleManagerWindow::Update(float time)
{
    // Emptied even while hidden, so no area from an earlier update can push a text aside. The
    // passes below must stay separate: an area that a PlaceMark reserves through KeepClear is then
    // known before the first text is placed.
    texts.clear();
    if (!IsVisible())
        return;
    ForEachReticle([](ReticleWindow& reticle) { reticle.PlaceMark(); });
    ForEachReticle([time](ReticleWindow& reticle) { reticle.Update(time); });
}

float ReticleManagerWindow::PlaceText(RKRect text)
{
    const float wanted = text.top, gap = g_kIconManager.ToScreenHeight(1);
    std::optional<float> nearest;
    const auto findCovered = [&] {
        return std::ranges::find_if(texts, [&](const RKRect& other) { return text.DoesIntersect(other); });
    };
    // Searches upward, then downward, from the wanted top. With height 0.02, gap 0.001 and one
    // text from 0.49 to 0.51, a wanted top of 0.5 gives 0.469 above and 0.511 below; the second is
    // nearer and wins. On a tie the upper place stays, since the comparison is strict.
    for (const bool isUpward : {true, false}) {
        text.top = wanted;
        auto covered = findCovered();
        for (std::size_t i = 0; i < texts.size() && covered != texts.end(); ++i) { // Each step passes one for good.
            text.top = isUpward ? covered->top - text.height - gap : covered->GetBottom() + gap;
            covered = findCovered();
        }
        if (covered == texts.end() && text.top >= 0 && text.GetBottom() <= 1 &&
            (!nearest || text.top - wanted < wanted - *nearest))
            nearest = text.top;
    }
    // The text is not added to the list here, so later texts may cover it.
    if (!nearest)
        return wanted;
    text.top = *nearest;
    texts.push_back(text);
    return text.top;
}

void ReticleManagerWindow::UpdateVisibility()
{
    const TopWindow* top = TopWindow::GetTopWindow();
    if (!current || !top)
        return;
    if (top->IsCutsceneMode() || top->IsWindowVisible(MWT_OPTIONS) || top->IsWindowActive(MWT_CINEMATIC))
        current->SetNotVisible();
    else
        current->SetVisible();
}

void ReticleManagerWindow::UpdateArrowAreas()
{
    const RKRect area = ReticleWindow::GetFreeArea();
    if (current)
        current->ForEachReticle([&area](ReticleWindow& reticle) { reticle.SetArrowArea(area); });
}

// -- The named reticles -----------------------------------------------------------------------------------------------

static bool IsPlayerReticle(const ReticleWindow& reticle) { return reticle.IsTypeOf(CT_PLAYER_RETICLE_WINDOW); }

ReticleWindow* ReticleManagerWindow::FindReticle(const ObjectClass* object) const
{
    for (std::int32_t i = 0; object && i < GetTrueNumChildren(); ++i)
        if (auto* reticle = GetOwnChild<ReticleWindow>(i);
            reticle && reticle->GetTarget() == object && !IsPlayerReticle(*reticle))
            return reticle;
    return nullptr;
}

void ReticleManagerWindow::RemoveReticlesForObject(std::int32_t objectID)
{
    // FindReticle starts afresh after each deletion, so changed child indices do no harm. An ID
    // without an object gives null and ends the loop.
    while (ReticleWindow* reticle = FindReticle(GetObjectByID<ObjectClass>(objectID)))
        DeleteChild(reticle, false);
}

void ReticleManagerWindow::RemoveNamedReticles()
{
    ForEachReticle([this](ReticleWindow& reticle) {
        if (!IsPlayerReticle(reticle))
            DeleteChild(&reticle, false);
    });
}

void ReticleManagerWindow::ShipDestroyedHandler(RKEvent* event)
{
    if (const auto* ship = Cast<ShipClass>(event->GetDestination()))
        RemoveReticlesForObject(ship->GetObjID());
}

// -- The view screen --------------------------------------------------------------------------------------------------

const NiCamera* ReticleManagerWindow::GetCamera() const
{
    if (wholeScreen)
        return g_kIconManager.GetCamera();
    const SetClass* set = g_kSetManager.GetRenderedSet();
    return set ? set->GetActiveNiCamera() : nullptr;
}

void ReticleManagerWindow::BeginViewScreen(NiCamera* viewCamera, const ReticleProjection::Margins& margins,
                                           const NiViewport& port)
{
    const float portWidth = port.right - port.left, portHeight = port.top - port.bottom;
    // A second call before EndViewScreen is ignored, as it would overwrite the saved whole screen
    // with the view screen's values. The negated test also turns away a port whose size is not a
    // number.
    if (wholeScreen || !viewCamera || !(portWidth > 0 && portHeight > 0))
        return;
    // Saved before SwitchScreen replaces these values. Setting it also turns on IsViewScreenMode,
    // which the update inside SwitchScreen relies on.
    wholeScreen = {g_kIconManager.GetCamera(), g_kIconManager.GetScreenWidth(), g_kIconManager.GetScreenHeight()};
    projection = {margins, port};
    // A port 0.5 wide on a screen of 1920 pixels gives 960; a tiny port still gets one pixel.
    SwitchScreen({viewCamera, std::max(1.0f, std::round(wholeScreen->width * portWidth)),
                  std::max(1.0f, std::round(wholeScreen->height * portHeight))});
}

void ReticleManagerWindow::DrawOnViewScreen(NiRenderer& renderer)
{
    if (!wholeScreen)
        return;
    renderer.BeginFrame(g_kIconManager.GetCamera());
    renderer.BeginScreenSpace();
    Draw(renderer);
    renderer.EndScreenSpace();
    renderer.EndFrame();
}

void ReticleManagerWindow::EndViewScreen()
{
    if (!wholeScreen)
        return;
    // Copied first, because the mode and the projection must be reset before SwitchScreen updates
    // the reticles for the whole screen.
    const Screen screen = *wholeScreen;
    wholeScreen.reset();
    projection = {};
    SwitchScreen(screen);
}

// Hidden reticles have no quads, and get new ones when the update shows them.
void ReticleManagerWindow::SwitchScreen(const Screen& screen)
{
    g_kIconManager.SetCamera(screen.camera);
    g_kIconManager.SetScreenWidth(screen.width);
    g_kIconManager.SetScreenHeight(screen.height);
    g_kIconManager.SetPixelCenterAdj(g_kIconManager.GetPixelCenterAdj());
    ForEachReticle([](ReticleWindow& reticle) {
        reticle.SetNotVisible(false);
        reticle.RecalcBounds();
    });
    // Places everything for the new camera and size at once. While the manager is hidden this only
    // clears the texts, and the reticles stay hidden.
    Update(gameClock.gameTime);
}

// -- Handlers and saved games -----------------------------------------------------------------------------------------

void ReticleManagerWindow::Fields(Record& record)
{
    RKPane::Fields(record);
    bool isViewScreenMode = false; // No game is saved while a frame is drawn.
    record.Values(isViewScreenMode);
    // The constructor for loads does not set this.
    if (record.IsLoading())
        current = this;
}

ClassHandlers ReticleManagerWindow::Handlers()
{
    return {Unbound<&ReticleManagerWindow::ShipDestroyedHandler>("ReticleManagerWindow::ShipDestroyedHandler")};
}
