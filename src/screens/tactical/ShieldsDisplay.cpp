/*
 * Colours the shield icons by the strength of the shown ship's facings. UpdateForNewShip lets the
 * script set the silhouette, moves the subscriptions to the new ship and draws once; after that,
 * events call Update and ShipIdentified. The ship is not stored here but asked of the surrounding
 * ShipDisplay each time, so the panel must have its new ID before UpdateForNewShip runs.
 */
#include "screens/tactical/ShieldsDisplay.h"

#include "app/campaign/Game.h"
#include "framework/EventTypes.h"
#include "screens/tactical/ShipDisplay.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "ships/subsystems/ShieldClass.h"
#include "ui/controls/RKIcon.h"

ClassHandlers ShieldsDisplay::Handlers()
{
    return {
        Unbound<&ShieldsDisplay::Update>("ShieldsDisplay::Update"),
        Unbound<&ShieldsDisplay::ShipIdentified>("ShieldsDisplay::ShipIdentified"),
    };
}

ShieldsDisplay::ShieldsDisplay(float, float) { CallScript("Create"); }

void ShieldsDisplay::CallScript(const char* function)
{
    PyEmbed_CallFunction("Tactical.Interface.ShieldsDisplay", function, this);
}

void ShieldsDisplay::UpdateForNewShip()
{
    const ObjectInUse inUse(this);
    if (ShipDisplay::GetShipAround(*this))
        CallScript("SetShipIcon");
    AddEvents();
    Update(nullptr);
}

void ShieldsDisplay::AddEvents()
{
    // Drops the last ship's subscriptions, so that its events no longer redraw this display and
    // none is registered twice.
    RemoveEvents();
    ShipClass* const ship = ShipDisplay::GetShipAround(*this);
    // A generator that goes off and on again between two charge steps changes no level.
    for (const std::int32_t type : {ET_SHIELD_LEVEL_CHANGE, ET_SUBSYSTEM_STATE_CHANGED, ET_ENTERED_SET})
        subscriptions.Listen<&ShieldsDisplay::Update>(type, ship);
    for (const std::int32_t type : {ET_SENSORS_SHIP_IDENTIFIED, ET_NAME_CHANGE})
        subscriptions.Listen<&ShieldsDisplay::ShipIdentified>(type, ship);
    if (ShieldClass* shields = ship ? ship->GetShields() : nullptr)
        subscriptions.WatchLevels(*shields, ET_SHIELD_LEVEL_CHANGE);
}

void ShieldsDisplay::Update(RKEvent*)
{
    const ShipClass* const ship = ShipDisplay::GetShipAround(*this);
    if (!ship)
        return RepositionUI();
    RKUIObject* const artwork = GetTrueNthChild(DISPLAY_PANE);
    if (!artwork)
        return;
    // A ship in another set than the player's has its artwork hidden. The subscription to
    // ET_ENTERED_SET brings control back here when the ship changes sets.
    if (!ship->SharesSetWith(Game::GetCurrentPlayer()))
        return artwork->SetNotVisible();
    if (const ShieldClass* shields = ship->GetShields())
        ColorFacings(*shields);
    if (!artwork->IsVisible())
        artwork->SetVisible();
}

void ShieldsDisplay::ColorFacings(const ShieldClass& shields) const
{
    struct IconPosition {
        std::int32_t pane, icon;
    };
    // Indexed by the facing's number in ShieldClass, so the rows must keep that order. Facing 3,
    // for example, is the one in the bottom pane.
    static constexpr IconPosition byFacing[ShieldClass::NUM_SHIELDS] = {
        {TOP_PANE, FRONT_SHIELDS},     {TOP_PANE, REAR_SHIELDS}, {TOP_PANE, TOP_SHIELDS},
        {BOTTOM_PANE, BOTTOM_SHIELDS}, {TOP_PANE, LEFT_SHIELDS}, {TOP_PANE, RIGHT_SHIELDS},
    };
    const auto* artwork = GetOwnChild<RKPane>(DISPLAY_PANE);
    for (std::int32_t facing = 0; artwork && facing < ShieldClass::NUM_SHIELDS; ++facing) {
        const auto* pane = artwork->GetOwnChild<RKPane>(byFacing[facing].pane);
        // A facing counts as empty while the generator is off, whatever charge it has left. One
        // with a maximum of 0 is never asked for its percentage.
        const bool isUp = shields.IsOn() && shields.GetMaxShields(facing) > 0;
        if (auto* icon = pane ? pane->GetOwnChild<RKIcon>(byFacing[facing].icon) : nullptr)
            icon->SetColor(&GetConditionColor(isUp ? shields.GetSingleShieldPercentage(facing) : 0));
    }
}

void ShieldsDisplay::Fields(Record& record)
{
    RKPane::Fields(record);
    subscriptions.Fields(record);
}
