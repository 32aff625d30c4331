/*
 * Builds the bridge from a model file, keeps it tied to the player's ship, and saves and restores
 * it. Create and the loading branch of Fields both go through LoadModel, which sets up the light
 * parts as soon as a model is there. Hits and alert levels arrive as broadcast events of the ship
 * that is hooked, and PlayerChanged moves those handlers when the player gets another ship. Update
 * advances the displays, the glow and the light level before the base class does its own work.
 */
#include "bridge/BridgeObjectClass.h"

#include "app/campaign/Game.h"
#include "effects/scene/RKDimmerController.h"
#include "engine/meshes/NiTriShape.h"
#include "engine/scene/NiCamera.h"
#include "engine/scene/NiLight.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/objects/Record.h"
#include "framework/properties/RKModelPropertySet.h"
#include "models/ModelTree.h"
#include "models/RKModelManager.h"
#include "ships/ShipClass.h"

#include <algorithm>

ClassHandlers BridgeObjectClass::Handlers()
{
    return {
        Unbound<&BridgeObjectClass::PlayerChanged>("BridgeObjectClass::PlayerChanged"),
        Unbound<&BridgeObjectClass::HandleChangeAlertLevel>("BridgeObjectClass::HandleChangeAlertLevel"),
        Unbound<&BridgeObjectClass::CreateEffectHandler>("BridgeObjectClass::CreateEffectHandler"),
    };
}

// The light is made with the object, not with the model, because the alert methods use it without
// a null check.
BridgeObjectClass::BridgeObjectClass(std::int32_t id) : ObjectClass(id) { CreateAlertLight(); }

BridgeObjectClass::~BridgeObjectClass() { g_kModelManager.Unrefer(modelFile.Get()); }

// A bridge from a saved game does not come through here: its handlers are restored by the event manager.
BridgeObjectClass* BridgeObjectClass::Create(const char* fileName)
{
    // Held by a unique_ptr so that a failed load frees the bridge; release hands it to the caller
    // only when it is complete.
    auto bridge = std::make_unique<BridgeObjectClass>();
    if (!bridge->LoadModel(fileName))
        return nullptr;
    bridge->propertySet = std::make_unique<RKModelPropertySet>();
    RKEventHandlerObject* game = Game::GetCurrentGame();
    g_kEventManager.AddBroadcastHandler(ET_SET_PLAYER, bridge.get(), HandlerName<&BridgeObjectClass::PlayerChanged>(),
                                        RKHandler::PROGRAM, game ? game : ANY_TARGET);
    // The event tells of later changes only, so a ship that the player has already must be hooked
    // now.
    if (ShipClass* player = Game::GetCurrentPlayer())
        bridge->HookPlayerShip(*player);
    return bridge.release();
}

bool BridgeObjectClass::LoadModel(const char* fileName)
{
    if (!g_kModelManager.LoadModel(fileName))
        return false;
    // Set only once the manager has loaded the file, and before the copy is checked: the
    // destructor gives the model back by this name even if the copy fails.
    modelFile = fileName;
    SetNiObject(g_kModelManager.CopyModel(fileName));
    if (!GetNiObject())
        return false;
    SetupBridgeModel();
    UpdateNodeOnly();
    return true;
}

RKModelPropertySet* BridgeObjectClass::GetPropertySet() const { return propertySet.get(); }

// Yields one rectangle in screen coordinates from 0 to 1 for each glass shape in view. Every pane
// is projected and clipped by itself and then merged, so panes at x 0.1 to 0.3 and 0.5 to 0.7 give
// an area from 0.1 to 0.7.
std::vector<NiViewport> BridgeObjectClass::FindWindows(const NiCamera& eye) const
{
    constexpr std::size_t corners = 4;
    // Inside out, so that the first corner sets all sides: x 0.4 gives left min(1, 0.4) and right
    // max(0, 0.4), both 0.4.
    constexpr NiViewport nowhere{1, 0, 0, 1};
    const auto include = [](NiViewport& area, const NiViewport& more) {
        area = {std::min(area.left, more.left), std::max(area.right, more.right), std::max(area.top, more.top),
                std::min(area.bottom, more.bottom)};
    };

    std::vector<NiViewport> found;
    ForEachObject(windows, [&](NiAVObject& part) {
        const auto* const glass = NiDynamicCast<NiTriShape>(&part);
        if (!glass || !eye.CanSee(*glass))
            return;
        NiViewport area = nowhere;
        const std::span<const NiPoint3> vertices = glass->GetData()->GetVertices();
        // An incomplete last pane is left out: ten vertices give panes at 0 and 4, and 8 + 4
        // exceeds 10.
        for (std::size_t first = 0; first + corners <= vertices.size(); first += corners) {
            NiViewport pane = nowhere;
            for (const NiPoint3& vertex : vertices.subspan(first, corners)) {
                const NiPoint3 corner = glass->GetWorld().Apply(vertex);
                float x, y;
                eye.WorldToScreen(corner, x, y);
                // A corner beside or behind the eye has no useful projection, so only those more
                // than one unit ahead count.
                if ((corner - eye.GetWorldLocation()).Dot(eye.GetWorldDirection()) > 1)
                    include(pane, {x, x, y, y});
            }
            pane = {std::max(pane.left, 0.0f), std::min(pane.right, 1.0f), std::min(pane.top, 1.0f),
                    std::max(pane.bottom, 0.0f)};
            // Drops what lies off the screen: a pane from x 1.2 to 1.5 keeps left at 1 and has
            // right clipped to 1, so it has no width.
            if (pane.left < pane.right && pane.bottom < pane.top)
                include(area, pane);
        }
        if (area != nowhere)
            found.push_back(area);
    });
    return found;
}

void BridgeObjectClass::Update(float time)
{
    // A negative time means that there was no update yet; the first step is then a millisecond
    // instead of the whole time so far.
    const float dt = GetLastUpdateTime() < 0 ? 0.001f : time - GetLastUpdateTime();
    UpdateFlicker(dt);
    UpdateBlinkingGlow();
    UpdateLightLevel(dt);
    ObjectClass::Update(time);
}

// -- Following the player's ship --------------------------------------------------------------------------------------

void BridgeObjectClass::HookPlayerShip(RKEventHandlerObject& ship)
{
    g_kEventManager.AddBroadcastHandler(ET_WEAPON_HIT, this, HandlerName<&BridgeObjectClass::CreateEffectHandler>(),
                                        RKHandler::PROGRAM, &ship);
    g_kEventManager.AddBroadcastHandler(
        ET_SET_ALERT_LEVEL, this, HandlerName<&BridgeObjectClass::HandleChangeAlertLevel>(), RKHandler::PROGRAM, &ship);
}

// The event's source is taken as the old ship and its value as the new one. For a change from A to
// B the handlers come off both and go back on B alone. If the value is no ship, the bridge ends up
// following none.
void BridgeObjectClass::PlayerChanged(RKEvent* event)
{
    const auto* change = Cast<RKObjPtrEvent>(event);
    if (!change)
        return;
    auto* const ship = Cast<ShipClass>(change->GetValue().Get());
    // The new ship is hooked already if a handler of this very event has built the bridge.
    for (const ShipClass* hooked : {Cast<ShipClass>(event->GetSource()), ship}) {
        if (!hooked)
            continue;
        g_kEventManager.RemoveBroadcastHandler(ET_WEAPON_HIT, this,
                                               HandlerName<&BridgeObjectClass::CreateEffectHandler>(), hooked);
        g_kEventManager.RemoveBroadcastHandler(ET_SET_ALERT_LEVEL, this,
                                               HandlerName<&BridgeObjectClass::HandleChangeAlertLevel>(), hooked);
    }
    if (ship)
        HookPlayerShip(*ship);
}

// -- Saved games ------------------------------------------------------------------------------------------------------

// The light level and the alert are not saved: the loader shows the alert level of the player's ship.
void BridgeObjectClass::Fields(Record& record)
{
    ObjectClass::Fields(record);
    // A copy, because LoadModel sets modelFile itself and only for a model that it could load.
    OptionalText fileName = modelFile;
    record.TextOrNull(fileName);
    record.Owned(propertySet);
    record.Values(blinkingGlowLevel, lastHullEffectTime, ramp.timeLeft, ramp.duration, ramp.from, ramp.to);
    record.Values(displayState, stateAfterFlicker, flickerTimeLeft);
    if (record.IsLoading()) {
        const auto isLightLevel = [](float level) { return level >= RED_ALERT_LIGHT_LEVEL && level <= 1; };
        // The levels are tested by a negated range so that NaN, for which the comparisons are
        // false, is refused too. Time left may equal the duration, as it does when a ramp has just
        // begun.
        if (!(blinkingGlowLevel >= 0 && blinkingGlowLevel <= 1) || !isLightLevel(ramp.from) || !isLightLevel(ramp.to) ||
            ramp.timeLeft > ramp.duration)
            record.Fail();
        // Comes after the values are read, since the set-up inside shows the restored glow level
        // and display state on the new model.
        if (record.IsOk())
            LoadModel(fileName.Get());
    }
    // Has to follow LoadModel, because on loading the object exists only from then on.
    record.Identifies(GetNiObject()); // animation actions refer to it
}
