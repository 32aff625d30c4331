/*
 * Exposes the game's windows, subtitles and interface module to scripts through constant tables of
 * ScriptFunction entries. An entry ties a script name to a member function, a function called
 * without an object, or a constant; values written after a name stand in for trailing arguments
 * that a script leaves out. AddViewBindings pairs each table with its class, hands it to AddClass,
 * and then adds one global. Script names and C++ names are independent: GetCutsceneState, for
 * instance, is reached as IsCutsceneMode, so a rename in C++ need not disturb scripts.
 */
#include "framework/texts/RKLocalizationDatabase.h"
#include "screens/BridgeWindow.h"
#include "screens/CinematicWindow.h"
#include "screens/ConsoleWindow.h"
#include "screens/InterfaceModule.h"
#include "screens/OptionsWindow.h"
#include "screens/SubtitleAction.h"
#include "screens/SubtitleWindow.h"
#include "screens/TacticalWindow.h"
#include "screens/TopWindow.h"
#include "script/binding/Bindings.h"
#include "ui/drawing/RKFontGroup.h"
#include "ui/text/RKConsole.h"
#include "world/sets/SetClass.h"

namespace Bindings {

// -- The top window and what it shows ---------------------------------------------------------------------------------

constexpr ScriptFunction topWindowFunctions[] = {
    create<TopWindow>(),
    function<&TopWindow::GetTopWindow>("GetTopWindow"),
    method<&TopWindow::Initialize>("Initialize"),
    method<&TopWindow::Update>("Update"),
    method<&TopWindow::FindMainWindow>("FindMainWindow"),
    method<&TopWindow::IsBridgeVisible>("IsBridgeVisible"),
    method<&TopWindow::IsTacticalVisible>("IsTacticalVisible"),
    method<&TopWindow::ForceBridgeVisible>("ForceBridgeVisible"),
    method<&TopWindow::ForceTacticalVisible>("ForceTacticalVisible"),
    method<&TopWindow::ToggleBridgeAndTactical>("ToggleBridgeAndTactical"),
    method<&TopWindow::ToggleMapWindow>("ToggleMapWindow"),
    method<&TopWindow::ToggleCinematicWindow>("ToggleCinematicWindow"),
    method<&TopWindow::ToggleConsole>("ToggleConsole"),
    method<&TopWindow::ToggleOptionsMenu>("ToggleOptionsMenu"),
    method<&TopWindow::DisableOptionsMenu>("DisableOptionsMenu"),
    method<&TopWindow::GetLastRenderedSet>("GetLastRenderedSet"),
    method<&TopWindow::SetLastRenderedSet>("SetLastRenderedSet"),
    method<&TopWindow::ToggleWireframe>("ToggleWireframe"),
    method<&TopWindow::IsEditModeEnabled>("IsEditModeEnabled"),
    method<&TopWindow::SetEditMode>("SetEditMode"),
    method<&TopWindow::ToggleEditMode>("ToggleEditMode"),
    method<&TopWindow::AllowKeyboardInput>("AllowKeyboardInput", true),
    method<&TopWindow::IsKeyboardInputAllowed>("IsKeyboardInputAllowed"),
    method<&TopWindow::AllowMouseInput>("AllowMouseInput", true),
    method<&TopWindow::IsMouseInputAllowed>("IsMouseInputAllowed"),
    method<&TopWindow::StartCutscene>("StartCutscene", 1, 0.15f, true),
    method<&TopWindow::EndCutscene>("EndCutscene", 1),
    method<&TopWindow::AbortCutscene>("AbortCutscene"),
    method<&TopWindow::GetCutsceneState>("IsCutsceneMode"),
    method<&TopWindow::FadeOut>("FadeOut"),
    method<&TopWindow::FadeIn>("FadeIn"),
    method<&TopWindow::AbortFade>("AbortFade"),
    method<&TopWindow::IsFading>("IsFading"),
    method<&TopWindow::ShowBadConnectionText>("ShowBadConnectionText"),
};

// The types after MainWindow are the constructor arguments, so a script passes one integer and
// then two floats to create one. If the constructor's signature changes, this list has to change
// with it.
constexpr ScriptFunction mainWindowFunctions[] = {
    create<MainWindow, std::int32_t, float, float>(),
    method<&MainWindow::Initialize>("Initialize"),
    method<&MainWindow::Update>("Update"),
    method<&MainWindow::GetType>("GetType"),
    method<&MainWindow::IsWindowActive>("IsWindowActive"),
    method<&MainWindow::ToggleVisibility>("ToggleVisibility"),
};

// A single entry is still written as an array, because scriptClass is given a table for each
// class.
constexpr ScriptFunction bridgeWindowFunctions[] = {create<BridgeWindow>()};

// SpaceCameraRotation is entered with function rather than method, so scripts call it without a
// tactical window to act on.
constexpr ScriptFunction tacticalWindowFunctions[] = {
    create<TacticalWindow>(),
    function<&TacticalWindow::SpaceCameraRotation>("SpaceCameraRotation"),
};

// There is no create entry, so this table lets scripts work only on a cinematic window that
// already exists.
constexpr ScriptFunction cinematicWindowFunctions[] = {
    method<&CinematicWindow::SetInteractive>("SetInteractive"),
    method<&CinematicWindow::IsInteractive>("IsInteractive"),
};

constexpr ScriptFunction consoleWindowFunctions[] = {
    create<ConsoleWindow>(),
    method<&ConsoleWindow::GetConsole>("GetConsole"),
};

// No entry here carries a default value, so scripts have to supply every argument that these
// methods declare.
constexpr ScriptFunction optionsWindowFunctions[] = {
    create<OptionsWindow>(),
    method<&OptionsWindow::AddToPreviouslyVisible>("AddToPreviouslyVisible"),
    method<&OptionsWindow::RemoveFromPreviouslyVisible>("RemoveFromPreviouslyVisible"),
    method<&OptionsWindow::RemoveAllPreviouslyVisible>("RemoveAllPreviouslyVisible"),
    method<&OptionsWindow::SetHasFocusObject>("SetHasFocusObject"),
};

// -- Subtitles --------------------------------------------------------------------------------------------------------

constexpr ScriptFunction subtitleWindowFunctions[] = {
    function<+[] { return new SubtitleWindow; }>("Create"),
    method<&SubtitleWindow::SetPositionForMode>("SetPositionForMode", false),
    method<&SubtitleWindow::SetOn>("SetOn"),
    method<&SubtitleWindow::SetOff>("SetOff"),
    method<&SubtitleWindow::IsOn>("IsOn"),
    {"SM_BRIDGE", SubtitleWindow::SM_BRIDGE},
    {"SM_TACTICAL", SubtitleWindow::SM_TACTICAL},
    {"SM_KAVEN", SubtitleWindow::SM_KAVEN},
    {"SM_NONKAVEN", SubtitleWindow::SM_NONKAVEN},
    {"SM_MAP", SubtitleWindow::SM_MAP},
    {"SM_CINEMATIC", SubtitleWindow::SM_CINEMATIC},
    {"SM_END_CINEMATIC", SubtitleWindow::SM_END_CINEMATIC},
    {"SM_SPECIAL_KAVEN", SubtitleWindow::SM_SPECIAL_KAVEN},
};

// Both entries make a subtitle action and use TIME_TO_READ when the last argument is left out, so
// CreateC with only a text constructs SubtitleAction(text, TIME_TO_READ). Create goes to the
// class's own factory, while CreateC calls the constructor directly. The plus sign turns the
// lambda into a plain function pointer, the same kind of template argument as the address of a
// named function.
constexpr ScriptFunction subtitleActionFunctions[] = {
    function<&SubtitleAction::Create>("Create", SubtitleAction::TIME_TO_READ),
    function<+[](const char* text, float factor) { return new SubtitleAction(text, factor); }>(
        "CreateC", SubtitleAction::TIME_TO_READ),
};

// -- The interface as a whole -----------------------------------------------------------------------------------------

constexpr ScriptFunction interfaceModuleFunctions[] = {
    method<&InterfaceModule::PlayClickSound>("PlayClickSound"),
    method<&InterfaceModule::Mute>("Mute"),
    method<&InterfaceModule::UnMute>("UnMute"),
    function<&InterfaceModule::IsUIElement>("IsUIElement", 0),
    function<&InterfaceModule::HasUIElement>("HasUIElement", 0),
    function<&InterfaceModule::GetFirstUIElement>("GetFirstUIElement", 0),
    function<&InterfaceModule::GetLastUIElement>("GetLastUIElement", 0),
    function<&InterfaceModule::GetNextUIElement>("GetNextUIElement", 0),
    function<&InterfaceModule::GetPrevUIElement>("GetPrevUIElement", 0),
    function<&InterfaceModule::ForceFocusOnObject>("ForceFocusOnObject"),
    function<&InterfaceModule::SwitchFonts>("SwitchFonts"),
    function<&InterfaceModule::DoTheRightThing>("DoTheRightThing"),
};

// A table has no effect until it gets a line here. The class in angle brackets and the table in
// parentheses are matched by hand, so both must be changed together when a line is copied.
void AddViewBindings()
{
    // Defaults cover the arguments at the end of the list: a StartCutscene call that omits the
    // last three runs with 1, 0.15 and true, and one that omits only the last still gets true for
    // it.
    AddClass(scriptClass<TopWindow>(topWindowFunctions));
    AddClass(scriptClass<MainWindow>(mainWindowFunctions));
    AddClass(scriptClass<BridgeWindow>(bridgeWindowFunctions));
    AddClass(scriptClass<TacticalWindow>(tacticalWindowFunctions));
    AddClass(scriptClass<CinematicWindow>(cinematicWindowFunctions));
    AddClass(scriptClass<ConsoleWindow>(consoleWindowFunctions));
    AddClass(scriptClass<OptionsWindow>(optionsWindowFunctions));
    // This table makes its object through a lambda named Create instead of a create entry.
    // SetPositionForMode uses false for its last argument if a script omits it, and the SM_
    // constants are registered along with the methods.
    AddClass(scriptClass<SubtitleWindow>(subtitleWindowFunctions));
    AddClass(scriptClass<SubtitleAction>(subtitleActionFunctions));
    // The only class here registered with SINGLETON, and its table has no create entry. The sound
    // entries are methods and need the module object, while the element, focus and font entries
    // are called without one.
    AddClass(scriptClass<InterfaceModule>(interfaceModuleFunctions, SINGLETON));
    // Gives scripts the module object under the same name as the C++ global, for reading and not
    // for assigning.
    AddLinkedGlobals({
        linkedReadOnly(g_kInterfaceModule, "g_kInterfaceModule"),
    });
}

} // namespace Bindings
