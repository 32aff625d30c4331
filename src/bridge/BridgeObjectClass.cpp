#include "bridge/BridgeObjectClass.h"

#include "app/campaign/Game.h"
#include "effects/scene/RKDimmerController.h"
#include "engine/meshes/NiGeometryData.h"
#include "engine/scene/NiLight.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "framework/objects/Record.h"
#include "framework/properties/RKModelPropertySet.h"
#include "models/RKModelManager.h"
#include "ships/ShipClass.h"

ClassHandlers BridgeObjectClass::Handlers()
{
    return {
        Unbound<&BridgeObjectClass::PlayerChanged>("BridgeObjectClass::PlayerChanged"),
        Unbound<&BridgeObjectClass::HandleChangeAlertLevel>("BridgeObjectClass::HandleChangeAlertLevel"),
        Unbound<&BridgeObjectClass::CreateEffectHandler>("BridgeObjectClass::CreateEffectHandler"),
    };
}

BridgeObjectClass::BridgeObjectClass(std::int32_t id) : ObjectClass(id) { CreateAlertLight(); }

BridgeObjectClass::~BridgeObjectClass() { g_kModelManager.Unrefer(modelFile.Get()); }

// A bridge from a saved game does not come through here: its handlers are restored by the event manager.
BridgeObjectClass* BridgeObjectClass::Create(const char* fileName)
{
    auto bridge = std::make_unique<BridgeObjectClass>();
    if (!bridge->LoadModel(fileName))
        return nullptr;
    bridge->propertySet = std::make_unique<RKModelPropertySet>();
    RKEventHandlerObject* game = Game::GetCurrentGame();
    g_kEventManager.AddBroadcastHandler(ET_SET_PLAYER, bridge.get(), HandlerName<&BridgeObjectClass::PlayerChanged>(),
                                        RKHandler::PROGRAM, game ? game : ANY_TARGET);
    if (ShipClass* player = Game::GetCurrentPlayer())
        bridge->HookPlayerShip(*player);
    return bridge.release();
}

bool BridgeObjectClass::LoadModel(const char* fileName)
{
    if (!g_kModelManager.LoadModel(fileName))
        return false;
    modelFile = fileName;
    SetNiObject(g_kModelManager.CopyModel(fileName));
    if (!GetNiObject())
        return false;
    SetupBridgeModel();
    UpdateNodeOnly();
    return true;
}

RKModelPropertySet* BridgeObjectClass::GetPropertySet() const { return propertySet.get(); }

void BridgeObjectClass::Update(float time)
{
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
    OptionalText fileName = modelFile;
    record.TextOrNull(fileName);
    record.Owned(propertySet);
    record.Values(blinkingGlowLevel, lastHullEffectTime, ramp.timeLeft, ramp.duration, ramp.from, ramp.to);
    record.Values(displayState, stateAfterFlicker, flickerTimeLeft);
    if (record.IsLoading()) {
        const auto isLightLevel = [](float level) { return level >= RED_ALERT_LIGHT_LEVEL && level <= 1; };
        if (!(blinkingGlowLevel >= 0 && blinkingGlowLevel <= 1) || !isLightLevel(ramp.from) || !isLightLevel(ramp.to) ||
            ramp.timeLeft > ramp.duration)
            record.Fail();
        if (record.IsOk())
            LoadModel(fileName.Get());
    }
    record.Identifies(GetNiObject()); // animation actions refer to it
}
