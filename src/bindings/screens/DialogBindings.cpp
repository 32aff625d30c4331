/*
 * Opens the dialogs, the mission log and the graphics menu to scripts. Each table pairs script
 * names with C++ functions, where function entries are called without an object and method entries
 * work on one. Values after a name are defaults for the last parameters. AddDialogBindings
 * registers each table for its class.
 */
#include "screens/GraphicsMenu.h"
#include "screens/dialogs/HXLoadDialog.h"
#include "screens/dialogs/HXMissionLog.h"
#include "screens/dialogs/HXSaveDialog.h"
#include "screens/dialogs/ModalDialogWindow.h"
#include "screens/dialogs/UITreeDialog.h"
#include "script/binding/Bindings.h"
#include "widgets/HXMenu.h"
#include "widgets/HXToggle.h"

namespace Bindings {

// There is no create entry, so scripts cannot make a modal dialog through this table, only work
// with one they are given.
constexpr ScriptFunction modalDialogFunctions[] = {
    method<&ModalDialogWindow::Run>("Run"),
    method<&ModalDialogWindow::Cancel>("Cancel"),
    method<&ModalDialogWindow::SetAsKeyboardConfig>("SetAsKeyboardConfig"),
    method<&ModalDialogWindow::RunQuitDialog>("RunQuitDialog"),
    method<&ModalDialogWindow::FocusCancelButton>("FocusCancelButton"),
};

// A constructor has no address to put in a table, so Make stands in for it and the argument types
// are spelled out.
constexpr ScriptFunction loadDialogFunctions[] = {
    function<&ScriptLines::Make<HXLoadDialog, float, float>>("Create"),
};

constexpr ScriptFunction saveDialogFunctions[] = {
    function<&ScriptLines::Make<HXSaveDialog, float, float>>("Create"),
};

// The log is fetched with GetMissionLog and not created. SetNumStoredLines without an argument
// asks for 25 lines.
constexpr ScriptFunction missionLogFunctions[] = {
    function<&HXMissionLog::GetMissionLog>("GetMissionLog"),
    method<&HXMissionLog::AddLine>("AddLine"),
    method<&HXMissionLog::ClearLines>("ClearLines"),
    method<&HXMissionLog::SetNumStoredLines>("SetNumStoredLines", 25),
};

// The single default belongs to the last parameter, the RKUIObject pointer; both texts must be
// given.
constexpr ScriptFunction treeDialogFunctions[] = {
    function<&ScriptLines::Make<UITreeDialog, const char*, const char*, RKUIObject*>>("Create", nullptr),
    method<&UITreeDialog::Go>("Go"),
    method<&UITreeDialog::AddTreeElement>("AddTreeElement"),
};

// ResetToggles and ChangeDisplayMode need no object in C++. The lambdas take a menu and ignore it,
// so that scripts can call them as methods.
constexpr ScriptFunction graphicsMenuPaneFunctions[] = {
    function<+[] { return new GraphicsMenu; }>("CreateW"),
    function<&GraphicsMenu::GetGraphicsMenu>("GetGraphicsMenu"),
    method<&GraphicsMenu::GetDevicesMenu>("GetDevicesMenu"),
    method<&GraphicsMenu::GetResolutionMenu>("GetResolutionMenu"),
    method<&GraphicsMenu::GetColorDepthToggle>("GetColorDepthToggle"),
    method<&GraphicsMenu::GetSizeToggle>("GetSizeToggle"),
    method<+[](GraphicsMenu&) { GraphicsMenu::ResetToggles(); }>("ResetToggles"),
    method<+[](GraphicsMenu&) { return GraphicsMenu::ChangeDisplayMode(); }>("ChangeDisplayMode"),
};

void AddDialogBindings()
{
    AddClass(scriptClass<ModalDialogWindow>(modalDialogFunctions));
    AddClass(scriptClass<HXLoadDialog>(loadDialogFunctions));
    AddClass(scriptClass<HXSaveDialog>(saveDialogFunctions));
    AddClass(scriptClass<HXMissionLog>(missionLogFunctions));
    AddClass(scriptClass<UITreeDialog>(treeDialogFunctions));
    AddClass(scriptClass<GraphicsMenu>(graphicsMenuPaneFunctions));
}

} // namespace Bindings
