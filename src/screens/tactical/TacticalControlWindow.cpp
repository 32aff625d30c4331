/*
 * Runs the tactical screen between the game and the scripts that lay it out. Each update refreshes
 * the radar and the speed, and with mouse-pick fire on it also casts a ray through the cursor at
 * the player's target and matches the cursor to the weapons that can hit. Station menus report
 * when they open and close, and the window shows or hides the pane around them and brings the
 * target list back. The cursor is set by script calls, so isTargetCursorShown must agree with the
 * last one made, or a later change is lost.
 */
#include "screens/tactical/TacticalControlWindow.h"

#include "app/campaign/Game.h"
#include "engine/scene/NiPick.h"
#include "framework/EventTypes.h"
#include "framework/events/RKEventManager.h"
#include "framework/input/RKInputManager.h"
#include "framework/objects/Record.h"
#include "screens/InterfaceModule.h"
#include "screens/StationTexts.h"
#include "screens/TopWindow.h"
#include "screens/tactical/RadarDisplay.h"
#include "screens/tactical/ShipDisplay.h"
#include "screens/tactical/TacWeaponsCtrl.h"
#include "screens/tactical/WeaponsDisplay.h"
#include "screens/targeting/HXTargetMenu.h"
#include "script/PyEmbed.h"
#include "ships/ShipClass.h"
#include "widgets/HXButton.h"
#include "widgets/HXTopLevelMenu.h"
#include "world/sets/SetManager.h"

#include <algorithm>

ClassHandlers TacticalControlWindow::Handlers()
{
    // Mouse and keyboard go straight to script functions. The broadcasts that the window listens
    // to are registered in the constructor instead.
    return {
        On<&TacticalControlWindow::HandleRadarToggle>(ET_RADAR_TOGGLE_CLICKED,
                                                      "TacticalControlWindow::HandleRadarToggle"),
        OnScript(ET_MOUSE, "TacticalControlHandlers.HandleMouse"),
        OnScript(ET_KEYBOARD, "TacticalControlHandlers.HandleKeyboard"),
    };
}

ObjRef<TacticalControlWindow> TacticalControlWindow::current;

TacticalControlWindow::TacticalControlWindow() : RKPane(1, 1)
{
    static constexpr std::pair<std::int32_t, const char*> broadcasts[] = {
        {ET_UI_SWITCH_ICON_GROUPS, "Tactical.Interface.TacticalControlWindow.HandleSwitchIconGroups"},
        {ET_UI_RESIZE, "Tactical.Interface.TacticalControlWindow.HandleResizeUI"},
        {ET_UI_REPOSITION, "Tactical.Interface.TacticalControlWindow.HandleRepositionUI"},
        {ET_HX_MINIMIZE, "Tactical.Interface.TacticalControlWindow.HandleMinimized"},
    };
    // This comes before the script call, so that Initialize can already find the window through
    // GetTacticalControlWindow.
    current = this;
    PyEmbed_CallFunction("TacticalControlHandlers", "Initialize", this);
    for (const auto& [eventType, function] : broadcasts)
        g_kEventManager.AddBroadcastHandler(eventType, this, function, RKHandler::SCRIPT_FUNCTION);
}

// An open menu closes when the base class deletes it, and must not find this window then.
TacticalControlWindow::~TacticalControlWindow()
{
    // A newer window may have taken over the pointer, which must then stay.
    if (current == this)
        current = nullptr;
}

void TacticalControlWindow::Refresh() { PyEmbed_CallFunction("Tactical.Interface.TacticalControlWindow", "Refresh"); }

void TacticalControlWindow::Update()
{
    // The calls below can run scripts, so the window is held until the method returns.
    const ObjectInUse inUse(this);
    if (parts.radarDisplay)
        parts.radarDisplay->UpdateScope();
    const ObjRef<ShipClass> player = Game::GetCurrentPlayer();
    if (player && parts.weaponsDisplay)
        parts.weaponsDisplay->UpdateSpeed(*player.Get());
    // Without a player or mouse-pick fire no cursor is set here. The flag is cleared so that the
    // next weapon that can hit counts as a change.
    if (!player || !GetMousePickFire()) {
        isTargetCursorShown = false;
        return;
    }
    ObjectClass* const target = player->GetTarget();
    if (target)
        AimAtCursor(*player.Get(), *target);
    // The same weapon must be in both sets: bit 0 in arc and bit 1 ready gives the circle cursor,
    // bit 3 in both gives the target cursor. Without a target it is the circle as well.
    ShowTargetCursor(target && (weaponsInArc & weaponsReady).any());
}

void TacticalControlWindow::ShowPlayer(std::int32_t shipID)
{
    const ObjectInUse inUse(this);
    if (parts.shipDisplay)
        parts.shipDisplay->SetShipID(shipID);
    // This display shows the target, not the player's ship, so it gets a target change instead of
    // the ship's ID.
    if (parts.enemyShipDisplay)
        parts.enemyShipDisplay->AddTargetChangeEvent();
    if (parts.weaponsDisplay)
        parts.weaponsDisplay->SetShipID(shipID);
    Refresh();
}

// -- Station menus ----------------------------------------------------------------------------------------------------

void TacticalControlWindow::AddMenuToList(HXTopLevelMenu* menu)
{
    // Null and menus already in the list are ignored, so scripts may add a menu twice.
    if (menu && std::ranges::find(menus, menu, &ObjRef<HXTopLevelMenu>::Get) == menus.end())
        menus.emplace_back(menu);
}

HXTopLevelMenu* TacticalControlWindow::FindMenu(const RKString& name) const
{
    // Entries can be null, for instance during a load, so each one is checked. If two menus share
    // a name, the first one added wins.
    for (HXTopLevelMenu* menu : menus)
        if (menu && menu->GetName().Compare(name, true) == 0)
            return menu;
    return nullptr;
}

RKPane* TacticalControlWindow::GetMenuParentPane(const RKString& name) const
{
    const HXTopLevelMenu* menu = FindMenu(name);
    RKPane* pane = menu ? menu->GetConceptualParent() : nullptr;
    // Climbs from the menu until the next parent is this window: for a menu inside a box inside a
    // pane of the window, the result is the pane. If the climb never meets this window, it ends at
    // the outermost ancestor.
    while (pane && pane->GetConceptualParent() && pane->GetConceptualParent() != this)
        pane = pane->GetConceptualParent();
    return pane;
}

HXTopLevelMenu* TacticalControlWindow::GetOpenMenu() const
{
    // The target menu is skipped because it belongs to the normal view, so being open does not
    // mean that a station has been called.
    for (HXTopLevelMenu* menu : menus)
        if (menu && menu->IsOpened() && menu->IsVisible() && menu != parts.targetMenu.Get())
            return menu;
    return nullptr;
}

void TacticalControlWindow::MenuShown(const RKString& name)
{
    const ObjectInUse inUse(this);
    const ObjRef<RKPane> pane = GetMenuParentPane(name);
    if (!pane)
        return;
    // The pane is shown and focused before the window, whose SetVisible then runs
    // VisibilityChanged with the menu's pane in place.
    pane->SetVisible();
    SetFocus(pane, false);
    SetVisible();
}

void TacticalControlWindow::MenuClosed(const RKString& name)
{
    const ObjectInUse inUse(this);
    // The climb in GetMenuParentPane can end at the root when the menu is not inside this window,
    // and hiding that would take the whole interface away.
    if (RKPane* pane = GetMenuParentPane(name); pane && !pane->IsRoot())
        pane->SetNotVisible();
    if (RKPane* view = GetParent()) {
        view->SetFocus(this, false);
        Refresh();
    }
    if (GetOpenMenu()) // The captain has called somebody else before this menu was gone.
        return;
    const TopWindow* top = TopWindow::GetTopWindow();
    // The target list comes back only while the tactical view is showing. Elsewhere the closed
    // menu leaves its place empty.
    if (const ObjRef<RKUIObject> targetList = GetFirstChild(); targetList && top && top->IsTacticalVisible()) {
        targetList->SetVisible(false);
        SetFocus(targetList);
        Layout();
    }
}

// -- Showing and hiding -----------------------------------------------------------------------------------------------

void TacticalControlWindow::GotFocus(bool update)
{
    // The window stays as it is during a cutscene, while the cinematic window is active, and also
    // when there is no cinematic window at all.
    const TopWindow* top = TopWindow::GetTopWindow();
    if (top && !top->IsCutsceneMode() && top->FindMainWindow(MWT_CINEMATIC) && !top->IsWindowActive(MWT_CINEMATIC))
        SetVisible(update);
}

void TacticalControlWindow::SetVisible(bool update)
{
    const ObjectInUse inUse(this);
    RKPane::SetVisible(update);
    VisibilityChanged();
}

void TacticalControlWindow::SetNotVisible(bool update)
{
    const ObjectInUse inUse(this);
    RKPane::SetNotVisible(update);
    VisibilityChanged();
}

void TacticalControlWindow::VisibilityChanged()
{
    if (GetMousePickFire()) {
        isTargetCursorShown = IsVisible(); // so the next update takes it back unless a weapon can hit
        // On showing, flag and cursor both say target. If no weapon can hit, the next update sees
        // a change from true to false and sets the circle.
        PyEmbed_CallFunction("SystemIcons", IsVisible() ? "SetTargetCursor" : "SetVantoraCursor");
    }
    InterfaceModule::DoTheRightThing();
}

// Radar and target display share one place. The target list gives or takes the difference of their heights.
void TacticalControlWindow::HandleRadarToggle(RKEvent*)
{
    if (!parts.radarToggle || !parts.radarDisplay || !parts.enemyShipDisplay)
        return;
    // What is visible now decides the direction: if the target display is showing, the radar
    // replaces it, otherwise the reverse.
    const bool showsRadar = parts.enemyShipDisplay->IsVisible();
    const ObjRef<RKUIObject> radar = parts.radarDisplay.Get(), enemy = parts.enemyShipDisplay.Get();
    const ObjRef<RKUIObject> shown = showsRadar ? radar : enemy, hidden = showsRadar ? enemy : radar;
    // Both values are read before anything is hidden or moved. If the hidden display is 0.30 high
    // and the shown one 0.20, the growth is 0.10 and a list of 0.40 becomes 0.50. A taller display
    // makes it negative, and the list shrinks.
    const float growth = hidden->GetHeight() - shown->GetHeight(), top = shown->GetTop();
    hidden->SetNotVisible();
    // Hiding the other display can run handlers, so this one is checked again before use.
    if (shown)
        shown->SetVisible();
    // The button names what the next click brings, so it reads "Target" while the radar is
    // showing.
    if (HXButton* toggle = parts.radarToggle)
        toggle->SetName(GetStationText(showsRadar ? "Target" : "Sensors"));
    if (RKUIObject* list = parts.targetMenu) {
        list->Resize(list->GetWidth(), list->GetHeight() + growth);
        if (HXButton* toggle = parts.radarToggle)
            toggle->SetPosition(toggle->GetLeft(), top);
    }
}

// -- Mouse-pick fire --------------------------------------------------------------------------------------------------

void TacticalControlWindow::SetMousePickFire(bool on)
{
    SetFlag(MOUSE_PICK_FIRE, on);
    // Both cursors set below differ from the target cursor, so the flag must be false for Update
    // to switch to it later.
    isTargetCursorShown = false;
    if (IsVisible())
        PyEmbed_CallFunction("SystemIcons", on ? "SetCircleCursor" : "SetVantoraCursor");
}

void TacticalControlWindow::ShowTargetCursor(bool on)
{
    // Update calls this every frame, so the script runs only when the wanted cursor differs from
    // the last one.
    if (std::exchange(isTargetCursorShown, on) != on)
        PyEmbed_CallFunction("SystemIcons", on ? "SetTargetCursor" : "SetCircleCursor");
}

// Finds the camera through which the player sees the target, or null if the target is not on view.
// A set that shows others is asked first, and otherwise the target must be in the rendered set
// itself.
static NiPointer<NiCamera> FindAimingCamera(const ObjectClass& target)
{
    const SetClass* shown = g_kSetManager.GetRenderedSet();
    if (!shown || !target.GetContainingSet())
        return nullptr;
    if (const auto* view = dynamic_cast<const AimingView*>(shown))
        return view->GetAimingCamera(*target.GetContainingSet());
    return shown == target.GetContainingSet() ? shown->GetActiveNiCamera() : nullptr;
}

// A ray that misses the target leaves the aim where it was.
void TacticalControlWindow::AimAtCursor(ShipClass& player, ObjectClass& target)
{
    const NiPointer<NiCamera> camera = FindAimingCamera(target);
    const NiPoint2 cursor = g_kInputManager.GetMousePos();
    NiPoint3 origin, direction;
    // The ray's vertical axis runs opposite to the mouse's, so a cursor at 0.25 becomes 0.75.
    if (!camera || !camera->ScreenToRay(cursor.x, 1 - cursor.y, origin, direction))
        return;
    NiPick pick;
    pick.pickType = NiPick::PICK_FIRST;
    if (!target.PickRay(origin, direction, pick))
        return;
    // The hit is turned from world space into the target's own space, so the aim stays on the same
    // spot as the target moves and turns. For an unrotated, unscaled target at (100, 0, 0), a hit
    // at (103, 0, 1) gives (3, 0, 1).
    const NiPoint3 offset = target.GetNode()->GetWorld().ApplyInverse(pick.GetRecords().front().point);
    player.UseTargetOffsetRK(true, &offset);
}

// -- Saving -----------------------------------------------------------------------------------------------------------

void TacticalControlWindow::Fields(Record& record)
{
    // Saving and loading share this sequence, so a change in the order or number of fields breaks
    // existing saves.
    RKPane::Fields(record);
    record.NeededRef(parts.shipDisplay);
    record.NeededRef(parts.enemyShipDisplay);
    record.NeededRef(parts.weaponsDisplay);
    record.NeededRef(parts.weaponsControl);
    record.NeededRef(parts.targetMenu);
    record.NeededRef(parts.radarDisplay);
    record.NeededRef(parts.radarToggle);
    record.NeededRef(parts.tacticalMenu);
    record.List(menus, [&record](ObjRef<HXTopLevelMenu>& menu) { record.Ref(menu); }, sizeof(std::int32_t));
    // The constructor for loads does not set the pointer, so a loaded window takes it over here.
    if (record.IsLoading())
        current = this;
    // References to menus are resolved by now, so an entry that is still null has no menu behind
    // it and is dropped.
    if (record.IsFixingUp())
        std::erase_if(menus, [](const HXTopLevelMenu* menu) { return !menu; });
}
