#include "screens/tactical/TacticalControlWindow.h"
#include "script/binding/Bindings.h"
#include "widgets/HXButton.h"
#include "widgets/HXStylizedWindow.h"
#include "widgets/HXTopLevelMenu.h"

namespace Bindings {

// -- The control window -----------------------------------------------------------------------------------------------

template <class Part, ObjRef<Part> TacticalControlWindow::Parts::* Member> struct ControlWindowPart {
    static Part* Get(const TacticalControlWindow& window) { return window.parts.*Member; }
    static void Set(TacticalControlWindow& window, Part* part) { window.parts.*Member = part; }
};
#define PART(Name, Class, member)                                                                                      \
    method<&ControlWindowPart<Class, &TacticalControlWindow::Parts::member>::Get>("Get" Name),                         \
        method<&ControlWindowPart<Class, &TacticalControlWindow::Parts::member>::Set>("Set" Name)

static constexpr ScriptFunction controlWindowFunctions[] = {
    create<TacticalControlWindow>(),
    function<&ScriptLines::Make<TacticalControlWindow>>("Create"),
    function<&TacticalControlWindow::GetTacticalControlWindow>("GetTacticalControlWindow"),
    PART("ShipDisplay", HXStylizedWindow, shipDisplay),
    PART("EnemyShipDisplay", HXStylizedWindow, enemyShipDisplay),
    PART("WeaponsDisplay", HXStylizedWindow, weaponsDisplay),
    PART("WeaponsControl", HXStylizedWindow, weaponsControl),
    PART("TargetMenu", HXTopLevelMenu, targetMenu),
    PART("RadarDisplay", HXStylizedWindow, radarDisplay),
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

void AddTacticalBindings() { AddClass(scriptClass<TacticalControlWindow>(controlWindowFunctions)); }

} // namespace Bindings
