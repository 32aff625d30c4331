/*
 * Opens the bridge stations to scripts: the target list with its submenus, the map, the helm's
 * course menu and warp button, and the engineering panes. The tables are constant arrays that pair
 * a script name with a function, a method or a number. Small wrappers stand between where the C++
 * signature does not fit, such as those that turn a title into a caption or fix the action list of
 * a warp button. AddStationBindings registers the tables, one for each class.
 */
#include "bindings/widgets/WidgetArguments.h"
#include "framework/actions/RKAction.h"
#include "screens/engineering/EngPowerCtrl.h"
#include "screens/engineering/EngPowerDisplay.h"
#include "screens/engineering/EngRepairPane.h"
#include "screens/helm/SortedRegionMenu.h"
#include "screens/map/MapWindow.h"
#include "screens/targeting/HXComponentMenu.h"
#include "screens/targeting/HXComponentMenuItem.h"
#include "screens/targeting/HXSubsystemMenu.h"
#include "screens/targeting/HXTargetMenu.h"
#include "script/binding/Bindings.h"
#include "ships/ShipClass.h"
#include "widgets/HXFillGauge.h"
#include "widgets/HXNumericBar.h"
#include "widgets/HXWarpButton.h"
#include "world/sets/SetClass.h"

namespace Bindings {

// -- The target list and the map --------------------------------------------------------------------------------------

constexpr ScriptFunction targetMenuFunctions[] = {
    function<+[](const RKString* title) { return new HXTargetMenu(ToCaption(title)); }>("CreateW"),
    function<&HXTargetMenu::GetTargetMenu>("GetTargetMenu"),
    method<&HXTargetMenu::RebuildShipMenu>("RebuildShipMenu"),
    method<&HXTargetMenu::RebuildShipMenus>("RebuildShipMenus"),
    method<&HXTargetMenu::ResetAffiliationColors>("ResetAffiliationColors"),
    method<&HXTargetMenu::GetObjectEntry>("GetObjectEntry"),
    method<&HXTargetMenu::ClearPersistentTarget>("ClearPersistentTarget"),
    method<&HXTargetMenu::ClearTargetList>("ClearTargetList"),
};

// A script can reach the ship behind the menu and switch between the unknown and the real name.
// The table has no entry to create such a menu.
constexpr ScriptFunction subsystemMenuFunctions[] = {
    method<&HXSubsystemMenu::GetShip>("GetShip"),
    method<&HXSubsystemMenu::ShowUnknownName>("ShowUnknownName"),
    method<&HXSubsystemMenu::ShowRealName>("ShowRealName"),
};

// Both the ship and the subsystem can be asked for, so a script holding only this menu need not
// search the target list for them.
constexpr ScriptFunction componentMenuFunctions[] = {
    method<&HXComponentMenu::GetShip>("GetShip"),
    method<&HXComponentMenu::GetSubsystem>("GetSubsystem"),
};

// An item leads back to its subsystem, so a script can go from a menu entry to the part it stands
// for.
constexpr ScriptFunction componentMenuItemFunctions[] = {
    method<&HXComponentMenuItem::GetSubsystem>("GetSubsystem"),
};

// The map window is neither created nor fetched through this table; a script must already hold
// one.
constexpr ScriptFunction mapWindowFunctions[] = {
    method<&MapWindow::UpdatePlayerOrientationGraphics>("UpdatePlayerOrientationGraphics"),
    method<&MapWindow::RemovePlayerOrientationGraphics>("RemovePlayerOrientationGraphics"),
};

// -- The helm ---------------------------------------------------------------------------------------------------------

template <class Text> static SortedRegionMenu* CreateRegionMenu(Text title, const char* region, const char* placement)
{
    // Text is either const char* or const RKString*, and ToCaption accepts both. That way Create
    // and CreateW share this body and differ only in the type of the title.
    return new SortedRegionMenu(ToCaption(title), region, placement);
}

// Create has a default for each parameter and can be called with none, while CreateW has two and
// needs a title. CreateNull spells out its return type, because a bare nullptr would lose the menu
// type. The entries from GetRoot to IsSortingPaused take no menu and act for the class as a whole.
// IsSortingPaused answers true even after SetPauseSorting(0), as the argument is dropped.
constexpr ScriptFunction regionMenuFunctions[] = {
    function<&CreateRegionMenu<const char*>>("Create", "", nullptr, nullptr),
    function<&CreateRegionMenu<const RKString*>>("CreateW", nullptr, nullptr),
    function<+[]() -> SortedRegionMenu* { return nullptr; }>("CreateNull"),
    function<&SortedRegionMenu::GetRoot>("GetRoot"),
    function<&SortedRegionMenu::SetWarpButton>("SetWarpButton"),
    function<&SortedRegionMenu::GetWarpButton>("GetWarpButton"),
    function<&SortedRegionMenu::ClearSetCourseMenu>("ClearSetCourseMenu"),
    function<+[](std::int32_t) {}>("SetPauseSorting"), // Entries are sorted as they are added, whatever this says.
    function<+[] { return true; }>("IsSortingPaused"),
    method<&SortedRegionMenu::SetRegionName>("SetRegionName"),
    method<&SortedRegionMenu::GetRegionName>("GetRegionName"),
    method<&SortedRegionMenu::SetEpisodeName>("SetEpisodeName"),
    method<&SortedRegionMenu::GetEpisodeName>("GetEpisodeName"),
    method<&SortedRegionMenu::SetMissionName>("SetMissionName"),
    method<&SortedRegionMenu::GetMissionName>("GetMissionName"),
    method<&SortedRegionMenu::SetPlacementName>("SetPlacementName"),
    method<&SortedRegionMenu::GetPlacementName>("GetPlacementName"),
    method<&SortedRegionMenu::SetUseLargeLoadingScreen>("SetUseLargeLoadingScreen"),
    method<&SortedRegionMenu::SetWarpToHere>("SetWarpToHere"),
    method<&SortedRegionMenu::ClearInfo>("ClearInfo"),
    method<&SortedRegionMenu::InitializeAllSets>("InitializeAllSets"),
};

// One body for both kinds of name, like CreateRegionMenu. CreateW without an argument passes a
// null RKString pointer on to ToCaption.
template <class Text> static HXWarpButton* CreateWarpButton(Text name) { return new HXWarpButton(ToCaption(name)); }

// The list is a template argument and not a parameter, so each instance has the plain shape of
// button, action and delay that a method entry needs. Scripts choose the list by the name they
// call: AddActionDuringWarp, for example, adds to DURING.
template <HXWarpButton::ActionList List> static void AddWarpAction(HXWarpButton& button, RKAction* action, float delay)
{
    button.AddAction(List, action, delay);
}

// SetDestination has four defaults, three null pointers and a zero, for its last four parameters.
// The five AddAction entries default only the delay, to 0, so the action must be given.
constexpr ScriptFunction warpButtonFunctions[] = {
    function<&CreateWarpButton<const char*>>("Create", ""),
    function<&CreateWarpButton<const RKString*>>("CreateW", nullptr),
    method<&HXWarpButton::SetDestination>("SetDestination", nullptr, nullptr, nullptr, 0),
    method<&HXWarpButton::GetDestination>("GetDestination"),
    method<&HXWarpButton::GetDestinationButtonID>("GetDestinationButtonID"),
    method<&HXWarpButton::SetLocation>("SetLocation"),
    method<&HXWarpButton::SetPlacementName>("SetPlacementName"),
    method<&HXWarpButton::SetCourseMenu>("SetCourseMenu"),
    method<&HXWarpButton::SetShip>("SetShip"),
    method<&HXWarpButton::SetWarpTime>("SetWarpTime"),
    method<&HXWarpButton::GetWarpTime>("GetWarpTime"),
    method<&HXWarpButton::SetUseLargeLoadingScreen>("SetUseLargeLoadingScreen"),
    method<&AddWarpAction<HXWarpButton::BEFORE>>("AddActionBeforeWarp", 0),
    method<&AddWarpAction<HXWarpButton::BEFORE_DURING>>("AddActionBeforeDuringWarp", 0),
    method<&AddWarpAction<HXWarpButton::DURING>>("AddActionDuringWarp", 0),
    method<&AddWarpAction<HXWarpButton::AFTER_DURING>>("AddActionAfterDuringWarp", 0),
    method<&AddWarpAction<HXWarpButton::AFTER>>("AddActionAfterWarp", 0),
    method<&HXWarpButton::ClearBDASequences>("ClearBDASequences"),
};

// -- Engineering ------------------------------------------------------------------------------------------------------

constexpr ScriptFunction powerCtrlFunctions[] = {
    function<&ScriptLines::Make<EngPowerCtrl, float>>("Create"),
    function<&EngPowerCtrl::GetPowerCtrl>("GetPowerCtrl"),
    method<&EngPowerCtrl::Refresh>("Refresh"),
    method<&EngPowerCtrl::GetBarForSubsystem>("GetBarForSubsystem"),
};

// Create is the class's own function here and not ScriptLines::Make, and both of its defaults are
// 0. The constants are read from EngPowerDisplay, so a change to their values there reaches
// scripts without an edit here.
constexpr ScriptFunction powerDisplayFunctions[] = {
    function<&EngPowerDisplay::Create>("Create", 0, 0),
    function<&EngPowerDisplay::GetPowerDisplay>("GetPowerDisplay"),
    method<&EngPowerDisplay::CreateBatteryGauge>("CreateBatteryGauge"),
    {"MAIN", EngPowerDisplay::MAIN},
    {"BACKUP", EngPowerDisplay::BACKUP},
    {"WARP_CORE", EngPowerDisplay::WARP_CORE},
};

// The constants name the areas, labels and dividers of the pane. Their values come from
// EngRepairPane itself. A new area must be added here as well before scripts can use it by name.
constexpr ScriptFunction repairPaneFunctions[] = {
    function<&ScriptLines::Make<EngRepairPane, float, float, std::int32_t>>("Create"),
    function<&EngRepairPane::GetRepairPane>("GetRepairPane"),
    method<&EngRepairPane::GetSubsystemButton>("GetSubsystemButton"),
    method<&EngRepairPane::ResizeToContents>("ResizeToContents"),
    {"REPAIR_AREA_LABEL", EngRepairPane::REPAIR_AREA_LABEL},
    {"REPAIR_AREA", EngRepairPane::REPAIR_AREA},
    {"WAITING_AREA_LABEL", EngRepairPane::WAITING_AREA_LABEL},
    {"WAITING_AREA", EngRepairPane::WAITING_AREA},
    {"DESTROYED_AREA_LABEL", EngRepairPane::DESTROYED_AREA_LABEL},
    {"DESTROYED_AREA", EngRepairPane::DESTROYED_AREA},
    {"DIVIDER", EngRepairPane::DIVIDER},
    {"DIVIDER_2", EngRepairPane::DIVIDER_2},
};

// Each table must be paired with the class its methods take as their object. A table that is
// written but not added here stays unknown to scripts.
void AddStationBindings()
{
    AddClass(scriptClass<HXTargetMenu>(targetMenuFunctions));
    AddClass(scriptClass<HXSubsystemMenu>(subsystemMenuFunctions));
    AddClass(scriptClass<HXComponentMenu>(componentMenuFunctions));
    AddClass(scriptClass<HXComponentMenuItem>(componentMenuItemFunctions));
    AddClass(scriptClass<MapWindow>(mapWindowFunctions));
    AddClass(scriptClass<SortedRegionMenu>(regionMenuFunctions));
    AddClass(scriptClass<HXWarpButton>(warpButtonFunctions));
    AddClass(scriptClass<EngPowerCtrl>(powerCtrlFunctions));
    AddClass(scriptClass<EngPowerDisplay>(powerDisplayFunctions));
    AddClass(scriptClass<EngRepairPane>(repairPaneFunctions));
}

} // namespace Bindings
