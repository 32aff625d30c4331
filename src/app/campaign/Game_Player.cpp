/*
 * Keeps track of which ship the player flies. `SetPlayer` only sends an event, and
 * `HandleSetPlayer` makes the change from the value in it: it drops the old ship, listens for the
 * deletion of the new one, then tells the tactical window and the bridge scripts. The player group
 * is emptied at the start of a change and gets the new ship's name at its end. The camera is
 * remembered by ID and looked up on each request.
 */
#include "app/campaign/Game.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/events/TypedEvents.h"
#include "screens/tactical/TacticalControlWindow.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "world/cameras/CameraObjectClass.h"
#include "world/objects/ObjectGroup.h"
#include "world/sets/SetManager.h"

ShipClass* Game::GetPlayer() const { return player; }

ObjectGroup* Game::GetPlayerGroup() const { return playerGroup.get(); }

SetClass* Game::GetPlayerSet() const
{
    const ObjectClass* ship = GetPlayer();
    return ship ? ship->GetContainingSet() : nullptr;
}

CameraObjectClass* Game::FindPlayerCamera() const { return GetObjectByID<CameraObjectClass>(playerCameraID); }

// A script makes the camera when the lookup finds none. If that call fails, the ID becomes 0 and
// the second lookup decides the result.
CameraObjectClass* Game::GetPlayerCamera()
{
    if (!FindPlayerCamera())
        playerCameraID = PyEmbed_CallFunction<std::int32_t>("Camera", "MakePlayerCamera").value_or(0);
    return FindPlayerCamera();
}

void Game::SetPlayer(ShipClass* ship)
{
    const EventRef event = NewEvent<RKObjPtrEvent>(ET_SET_PLAYER, GetPlayer(), this, ObjRef<RKObject>(ship));
    g_kEventManager.DispatchEvent(event);
}

void Game::HandleSetPlayer(RKEvent* event)
{
    const auto* change = Cast<RKObjPtrEvent>(event);
    if (!change || !playerGroup) // the game has ended
        return;
    // Must come before the new ship is stored: a handler left on the old ship would clear `player`
    // when that ship is deleted later.
    if (ObjectClass* old = GetPlayer())
        g_kEventManager.RemoveBroadcastHandler(ET_DELETE_OBJECT_PUBLIC, this, HandlerName<&Game::DestroyedPlayer>(),
                                               old);
    // Cleared before the new value is examined, so an event with null or something other than a
    // ship leaves no player and an empty group.
    player = nullptr;
    playerGroup->RemoveAllNames();

    auto* ship = Cast<ShipClass>(change->GetValue().Get());
    if (!ship)
        return;
    player = ship;
    g_kEventManager.AddBroadcastHandler(ET_DELETE_OBJECT_PUBLIC, this, HandlerName<&Game::DestroyedPlayer>(),
                                        RKHandler::PROGRAM, ship);
    SetUIShipID();
    if (SetClass* bridge = g_kSetManager.GetSet("bridge"))
        PyEmbed_CallFunction("LoadBridge", "ConfigureForShip", bridge, GetPlayer());
    PyEmbed_CallFunction("Bridge.EngineerMenuHandlers", "ConfigureForShip", GetPlayer());
    if (player && playerGroup) // the scripts may have done anything
        playerGroup->AddName(GetPlayer()->GetName());
}

void Game::SetUIShipID()
{
    if (auto* controls = TacticalControlWindow::GetTacticalControlWindow(); controls && player)
        controls->ShowPlayer(player.GetID());
}

// Clears the pointer only; the group keeps the name until `HandleSetPlayer` empties it.
void Game::DestroyedPlayer(RKEvent*) { player = nullptr; }
