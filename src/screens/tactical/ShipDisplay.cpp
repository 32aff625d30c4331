/*
 * Keeps the panel on one ship, known by its ID. SetShipID passes an ID to the script, which stores
 * it through SetShipIDVar, and then subscribes to events for whatever ID is stored. Destruction,
 * an exit from the set and a change of the player's target all lead back to SetShipID.
 */
#include "screens/tactical/ShipDisplay.h"

#include "app/campaign/Game.h"
#include "framework/EventTypes.h"
#include "framework/objects/Record.h"
#include "screens/tactical/DamageDisplay.h"
#include "screens/tactical/ShieldsDisplay.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "widgets/HXFillGauge.h"

constexpr const char* SHIP_DISPLAY_SCRIPT = "Tactical.Interface.ShipDisplay";

ClassHandlers ShipDisplay::Handlers()
{
    return {
        Unbound<&ShipDisplay::HandleShipDestroyed>("ShipDisplay::HandleShipDestroyed"),
        Unbound<&ShipDisplay::HandleShipExitedSet>("ShipDisplay::HandleShipExitedSet"),
        Unbound<&ShipDisplay::HandleChangeTarget>("ShipDisplay::HandleChangeTarget"),
    };
}

ShipDisplay::ShipDisplay() : HXStylizedWindow("StylizedWindow", "NormalStyle")
{
    GetSubPane()->SetNotBatchChildPolys(false); // its layers come from several textures and must keep their order
    PyEmbed_CallFunction(SHIP_DISPLAY_SCRIPT, "Create", this);
    // The gauge is tested only after the script's `Create` has run, because that is what supplies
    // it.
    if (healthGauge)
        healthGauge->SetGetters(HXFillGauge::COMBINED_CONDITION_PERCENTAGE);
    SetNoFocus();
    SetAlwaysHandleEvents();
}

ShipClass* ShipDisplay::GetShipAround(const RKUIObject& part)
{
    const auto* panel = Cast<ShipDisplay>(part.GetConceptualParent());
    return panel ? GetObjectByID<ShipClass>(panel->shipID) : nullptr;
}

void ShipDisplay::SetShipID(std::int32_t id)
{
    const ObjectInUse inUse(this);
    PyEmbed_CallFunction(SHIP_DISPLAY_SCRIPT, "SetShipID", this, id);
    atShownShip.Clear();
    // Tests the stored `shipID`, not the argument, so the subscriptions follow what the script has
    // made the panel show. For 0 they stay cleared.
    if (!shipID)
        return;
    atShownShip.Listen<&ShipDisplay::HandleShipDestroyed>(ET_OBJECT_DESTROYED, GetObjectByID<ShipClass>(shipID));
    // Exits of any object are heard, since the player's own departure parts him from the shown
    // ship just as well.
    atShownShip.Listen<&ShipDisplay::HandleShipExitedSet>(ET_EXITED_SET, ANY_TARGET);
}

void ShipDisplay::AddTargetChangeEvent()
{
    atPlayer.Clear();
    atPlayer.Listen<&ShipDisplay::HandleChangeTarget>(ET_TARGET_WAS_CHANGED, Game::GetCurrentPlayer());
    // The present target raises no event, so it is taken up here.
    HandleChangeTarget(nullptr);
}

void ShipDisplay::ResizeUI() { PyEmbed_CallFunction(SHIP_DISPLAY_SCRIPT, "ResizeUI", this); }
void ShipDisplay::RepositionUI() { PyEmbed_CallFunction(SHIP_DISPLAY_SCRIPT, "RepositionUI", this); }

void ShipDisplay::HandleShipExitedSet(RKEvent*)
{
    const ShipClass *player = Game::GetCurrentPlayer(), *ship = GetObjectByID<ShipClass>(shipID);
    // If both are still in the same set, the exit was some other object's and the panel keeps its
    // ship.
    if (Game::GetCurrentGame() && (!player || !ship || ship->GetContainingSet() != player->GetContainingSet()))
        SetShipID(0);
}

void ShipDisplay::HandleChangeTarget(RKEvent*)
{
    const ShipClass* player = Game::GetCurrentPlayer();
    if (!player)
        return;
    const auto* target = Cast<ShipClass>(player->GetTarget());
    // A target that is no ship counts as 0, which empties the panel. An unchanged ID does not run
    // the script again.
    if (const std::int32_t id = target ? target->GetObjID() : 0; id != shipID)
        SetShipID(id);
}

void ShipDisplay::Fields(Record& record)
{
    HXStylizedWindow::Fields(record);
    record.Values(shipID);
    record.NeededRef(shieldsDisplay);
    record.NeededRef(damageDisplay);
    record.NeededRef(healthGauge);
    atShownShip.Fields(record);
    atPlayer.Fields(record);
}
