/*
 * Opens the tactical station to scripts: the control window, the ship displays with shields and
 * damage, the radar, and the weapons panes. The window and the ship display are put together from
 * parts that scripts may read and replace, and the PART macro writes a getter and a setter entry
 * for each one. The other tables list functions, methods and constants directly.
 * AddTacticalBindings registers each table for its class.
 */
#include "screens/tactical/DamageDisplay.h"
#include "screens/tactical/DamageIcon.h"
#include "screens/tactical/RadarBlip.h"
#include "screens/tactical/RadarDisplay.h"
#include "screens/tactical/RadarScope.h"
#include "screens/tactical/ShieldsDisplay.h"
#include "screens/tactical/ShipDisplay.h"
#include "screens/tactical/TacWeaponsCtrl.h"
#include "screens/tactical/TacticalControlWindow.h"
#include "screens/tactical/WeaponsDisplay.h"
#include "screens/targeting/HXTargetMenu.h"
#include "script/binding/Bindings.h"
#include "ships/ShipClass.h"
#include "widgets/HXFillGauge.h"
#include "widgets/HXToggle.h"
#include "widgets/HXTopLevelMenu.h"

namespace Bindings {

// -- The control window -----------------------------------------------------------------------------------------------

template <class Part, ObjRef<Part> TacticalControlWindow::Parts::* Member> struct ControlWindowPart {
    // Member is a template argument, so each part gets a plain function of its own that fits a
    // method entry. The stored ObjRef is handed out as an ordinary pointer.
    static Part* Get(const TacticalControlWindow& window) { return window.parts.*Member; }
    // Assigning goes through ObjRef and not to a bare pointer, so the window keeps the part in the
    // same kind of reference that Get reads.
    static void Set(TacticalControlWindow& window, Part* part) { window.parts.*Member = part; }
};
// Neighbouring string literals join, so PART("TargetMenu", HXTargetMenu, targetMenu) yields the
// two entries GetTargetMenu and SetTargetMenu. Class must be exactly the type the ObjRef member is
// declared with; a base or derived class does not match the template. There is no comma at the
// end, since the place of use adds it.
#define PART(Name, Class, member)                                                                                      \
    method<&ControlWindowPart<Class, &TacticalControlWindow::Parts::member>::Get>("Get" Name),                         \
        method<&ControlWindowPart<Class, &TacticalControlWindow::Parts::member>::Set>("Set" Name)

// A window can be made in two ways, by the create entry and by the Create function. Own ship and
// enemy are two parts of the same type, ShipDisplay, and only the member tells them apart.
constexpr ScriptFunction controlWindowFunctions[] = {
    create<TacticalControlWindow>(),
    function<&ScriptLines::Make<TacticalControlWindow>>("Create"),
    function<&TacticalControlWindow::GetTacticalControlWindow>("GetTacticalControlWindow"),
    PART("ShipDisplay", ShipDisplay, shipDisplay),
    PART("EnemyShipDisplay", ShipDisplay, enemyShipDisplay),
    PART("WeaponsDisplay", WeaponsDisplay, weaponsDisplay),
    PART("WeaponsControl", TacWeaponsCtrl, weaponsControl),
    PART("TargetMenu", HXTargetMenu, targetMenu),
    PART("RadarDisplay", RadarDisplay, radarDisplay),
    PART("RadarToggle", HXButton, radarToggle),
    PART("TacticalMenu", HXTopLevelMenu, tacticalMenu),
    method<&TacticalControlWindow::AddMenuToList>("AddMenuToList"),
    method<&TacticalControlWindow::FindMenu>("FindMenu"),
    method<&TacticalControlWindow::GetMenuParentPane>("GetMenuParentPane"),
    method<&TacticalControlWindow::GetOpenMenu>("GetOpenMenu"),
    method<&TacticalControlWindow::GetMousePickFire>("GetMousePickFire"),
    method<&TacticalControlWindow::SetMousePickFire>("SetMousePickFire"),
    method<&TacticalControlWindow::IgnoreNextMouseKeyEvent>("IgnoreNextMouseKeyEvent"),
    method<&TacticalControlWindow::SetIgnoreNextMouseKeyEvent>("SetIgnoreNextMouseKeyEvent"),
};
#undef PART

// -- Own ship and target ----------------------------------------------------------------------------------------------

template <class Part, ObjRef<Part> ShipDisplay::* Member> struct ShipDisplayPart {
    // The same pattern as ControlWindowPart, except that the parts are direct members of
    // ShipDisplay and not of an inner Parts struct.
    static Part* Get(const ShipDisplay& display) { return display.*Member; }
    // The part is stored as given; laying out the display again is a separate call for the script,
    // ResizeUI or RepositionUI.
    static void Set(ShipDisplay& display, Part* part) { display.*Member = part; }
};
// PART is defined anew for ShipDisplay, which is why the earlier one is removed with #undef first:
// a macro may not be redefined with a different body. A PART line moved between the two tables
// would look for its member in the wrong class.
#define PART(Name, Class, member)                                                                                      \
    method<&ShipDisplayPart<Class, &ShipDisplay::member>::Get>("Get" Name),                                            \
        method<&ShipDisplayPart<Class, &ShipDisplay::member>::Set>("Set" Name)

// Create takes no arguments, unlike that of the shields and damage displays, which takes two
// floats. Those displays and the health gauge can be set afterwards through their PART entries.
constexpr ScriptFunction shipDisplayFunctions[] = {
    function<&ScriptLines::Make<ShipDisplay>>("Create"),
    method<&ShipDisplay::GetShipID>("GetShipID"),
    method<&ShipDisplay::SetShipID>("SetShipID"),
    method<&ShipDisplay::SetShipIDVar>("SetShipIDVar"),
    method<&ShipDisplay::AddTargetChangeEvent>("AddTargetChangeEvent"),
    method<&ShipDisplay::ResizeUI>("ResizeUI"),
    method<&ShipDisplay::RepositionUI>("RepositionUI"),
    PART("ShieldsDisplay", ShieldsDisplay, shieldsDisplay),
    PART("DamageDisplay", DamageDisplay, damageDisplay),
    PART("HealthGauge", HXFillGauge, healthGauge),
};
#undef PART

// The constants name the children of the display and its shield sides. SHIP_ICON is also a name in
// the radar scope and the weapons display, each with the value of its own class, so a script must
// take it from the class it is working with.
constexpr ScriptFunction shieldsDisplayFunctions[] = {
    function<&ScriptLines::Make<ShieldsDisplay, float, float>>("Create"),
    method<&ShieldsDisplay::UpdateForNewShip>("UpdateForNewShip"),
    method<&ShieldsDisplay::RemoveEvents>("RemoveEvents"),
    method<&ShieldsDisplay::ResizeUI>("ResizeUI"),
    method<&ShieldsDisplay::RepositionUI>("RepositionUI"),
    {"DISPLAY_PANE", ShieldsDisplay::DISPLAY_PANE},
    {"TOP_PANE", ShieldsDisplay::TOP_PANE},
    {"SHIP_ICON", ShieldsDisplay::SHIP_ICON},
    {"BOTTOM_PANE", ShieldsDisplay::BOTTOM_PANE},
    {"NO_TARGET", ShieldsDisplay::NO_TARGET},
    {"UNKNOWN_OBJECT", ShieldsDisplay::UNKNOWN_OBJECT},
    {"TOP_SHIELDS", ShieldsDisplay::TOP_SHIELDS},
    {"FRONT_SHIELDS", ShieldsDisplay::FRONT_SHIELDS},
    {"REAR_SHIELDS", ShieldsDisplay::REAR_SHIELDS},
    {"LEFT_SHIELDS", ShieldsDisplay::LEFT_SHIELDS},
    {"RIGHT_SHIELDS", ShieldsDisplay::RIGHT_SHIELDS},
    {"BOTTOM_SHIELDS", ShieldsDisplay::BOTTOM_SHIELDS},
};

// The methods mirror those of ShieldsDisplay, with GetShip in addition and no constants.
constexpr ScriptFunction damageDisplayFunctions[] = {
    function<&ScriptLines::Make<DamageDisplay, float, float>>("Create"),
    method<&DamageDisplay::GetShip>("GetShip"),
    method<&DamageDisplay::UpdateForNewShip>("UpdateForNewShip"),
    method<&DamageDisplay::RemoveEvents>("RemoveEvents"),
    method<&DamageDisplay::ResizeUI>("ResizeUI"),
    method<&DamageDisplay::RepositionUI>("RepositionUI"),
};

// Made by the create entry alone, with no Create function beside it. The argument types are listed
// because a constructor's signature cannot be deduced. Only the last argument, the color, may be
// left out and is then null.
constexpr ScriptFunction damageIconFunctions[] = {
    create<DamageIcon, const char*, std::int32_t, ShipSubsystem*, const NiColorA*>(nullptr),
    method<&DamageIcon::GetSubsystem>("GetSubsystem"),
    method<&DamageIcon::ResetPosition>("ResetPosition"),
};

// -- The radar --------------------------------------------------------------------------------------------------------

constexpr ScriptFunction radarDisplayFunctions[] = {
    function<&ScriptLines::Make<RadarDisplay, float, float>>("Create"),
    method<&RadarDisplay::ResizeUI>("ResizeUI"),
    method<&RadarDisplay::RepositionUI>("RepositionUI"),
    method<&RadarDisplay::SetColorBasedOnFlags>("SetColorBasedOnFlags"),
    {"RADAR_SCOPE", RadarDisplay::RADAR_SCOPE},
};

// Create takes two floats, and the constants name the panes, the ring and the bracket of the
// scope. Their values are those of RadarScope, so they follow a change made there.
constexpr ScriptFunction radarScopeFunctions[] = {
    function<&ScriptLines::Make<RadarScope, float, float>>("Create"),
    method<&RadarScope::Update>("Update"),
    method<&RadarScope::CreateShipIcon>("CreateShipIcon"),
    method<&RadarScope::SetTargetBracket>("SetTargetBracket"),
    {"SHIP_ICON", RadarScope::SHIP_ICON},
    {"RADAR_RING", RadarScope::RADAR_RING},
    {"BRACKET_PANE", RadarScope::BRACKET_PANE},
    {"TARGET_BRACKET", RadarScope::TARGET_BRACKET},
    {"BLIP_PANE", RadarScope::BLIP_PANE},
    {"PHASER_LINE_PANE", RadarScope::PHASER_LINE_PANE},
    {"BACKGROUND_PANE", RadarScope::BACKGROUND_PANE},
};

// A blip is made from a text and a number, and refers to its ship by id. Scripts can point it at
// another ship with SetShipID.
constexpr ScriptFunction radarBlipFunctions[] = {
    function<&ScriptLines::Make<RadarBlip, const char*, std::int32_t>>("Create"),
    method<&RadarBlip::GetShipID>("GetShipID"),
    method<&RadarBlip::SetShipID>("SetShipID"),
};

// -- Weapons ----------------------------------------------------------------------------------------------------------

constexpr ScriptFunction weaponsDisplayFunctions[] = {
    function<&ScriptLines::Make<WeaponsDisplay, float, float>>("Create"),
    method<&WeaponsDisplay::GetShipID>("GetShipID"),
    method<&WeaponsDisplay::SetShipID>("SetShipID"),
    {"DISPLAY_PANE", WeaponsDisplay::DISPLAY_PANE},
    {"ICON_PANE", WeaponsDisplay::ICON_PANE},
    {"TORPEDO_PANE", WeaponsDisplay::TORPEDO_PANE},
    {"UPPER_PHASER_PANE", WeaponsDisplay::UPPER_PHASER_PANE},
    {"UPPER_PHASER_INDICATOR_PANE", WeaponsDisplay::UPPER_PHASER_INDICATOR_PANE},
    {"UPPER_DISRUPTOR_PANE", WeaponsDisplay::UPPER_DISRUPTOR_PANE},
    {"UPPER_DISRUPTOR_INDICATOR_PANE", WeaponsDisplay::UPPER_DISRUPTOR_INDICATOR_PANE},
    {"SHIP_ICON", WeaponsDisplay::SHIP_ICON},
    {"LOWER_PHASER_INDICATOR_PANE", WeaponsDisplay::LOWER_PHASER_INDICATOR_PANE},
    {"LOWER_PHASER_PANE", WeaponsDisplay::LOWER_PHASER_PANE},
    {"LOWER_DISRUPTOR_INDICATOR_PANE", WeaponsDisplay::LOWER_DISRUPTOR_INDICATOR_PANE},
    {"LOWER_DISRUPTOR_PANE", WeaponsDisplay::LOWER_DISRUPTOR_PANE},
    {"SPEED_INDICATOR_PANE", WeaponsDisplay::SPEED_INDICATOR_PANE},
    // For scripts that draw their own frame and speed indicator. The program does not look for these children.
    {"TOP_RIGHT_BORDER", 0},
    {"TOP_BORDER", 1},
    {"LEFT_TOP_BORDER", 2},
    {"LEFT_BORDER", 3},
    {"LEFT_BOTTOM_BORDER", 4},
    {"RIGHT_TOP_BORDER", 5},
    {"RIGHT_BORDER", 6},
    {"RIGHT_BOTTOM_BORDER", 7},
    {"GLASS", 8},
    {"SPEED_INDICATOR_TEXT", 0},
    {"SPEED_INDICATOR_SPEED", 1},
    {"SPEED_INDICATOR_BACKGROUND", 2},
};

// The control can be created or fetched with GetTacWeaponsCtrl. Scripts get its toggles one by
// one, and separate refresh entries cover torpedoes, phasers, tractor and cloak, so one group can
// be refreshed by itself.
constexpr ScriptFunction weaponsControlFunctions[] = {
    function<&ScriptLines::Make<TacWeaponsCtrl, float, float>>("Create"),
    function<&TacWeaponsCtrl::GetTacWeaponsCtrl>("GetTacWeaponsCtrl"),
    method<&TacWeaponsCtrl::Init>("Init"),
    method<&TacWeaponsCtrl::GetTorpTypeToggle>("GetTorpTypeToggle"),
    method<&TacWeaponsCtrl::GetTorpSpreadToggle>("GetTorpSpreadToggle"),
    method<&TacWeaponsCtrl::GetPhaserIntensityToggle>("GetPhaserIntensityToggle"),
    method<&TacWeaponsCtrl::GetBeamToggle>("GetBeamToggle"),
    method<&TacWeaponsCtrl::GetCloakToggle>("GetCloakToggle"),
    method<&TacWeaponsCtrl::RefreshTorpedoSettings>("RefreshTorpedoSettings"),
    method<&TacWeaponsCtrl::RefreshPhaserSettings>("RefreshPhaserSettings"),
    method<&TacWeaponsCtrl::RefreshTractorToggle>("RefreshTractorToggle"),
    method<&TacWeaponsCtrl::RefreshCloakToggle>("RefreshCloakToggle"),
};

// Both kinds of part tables and the plain ones are registered alike. Each array lives as long as
// the program, so a class table that refers to it stays valid.
void AddTacticalBindings()
{
    AddClass(scriptClass<TacticalControlWindow>(controlWindowFunctions));
    AddClass(scriptClass<ShipDisplay>(shipDisplayFunctions));
    AddClass(scriptClass<ShieldsDisplay>(shieldsDisplayFunctions));
    AddClass(scriptClass<DamageDisplay>(damageDisplayFunctions));
    AddClass(scriptClass<DamageIcon>(damageIconFunctions));
    AddClass(scriptClass<RadarDisplay>(radarDisplayFunctions));
    AddClass(scriptClass<RadarScope>(radarScopeFunctions));
    AddClass(scriptClass<RadarBlip>(radarBlipFunctions));
    // The last constants of this table are written as numbers in two groups that overlap: 0 to 8
    // for the frame and 0 to 2 for the speed indicator. As 0 is both TOP_RIGHT_BORDER and
    // SPEED_INDICATOR_TEXT, the two groups cannot tell children of one parent apart.
    AddClass(scriptClass<WeaponsDisplay>(weaponsDisplayFunctions));
    AddClass(scriptClass<TacWeaponsCtrl>(weaponsControlFunctions));
}

} // namespace Bindings
