/*
 * Gathers the class records of the interface module, the main views, their displays and menus, the
 * dialogs and the editors into one table, and hands it out as a read-only span. Nothing is
 * registered or created here; the caller gets pointers to the static ms_RTTI member of each class
 * and does the rest. A new screen class takes two changes, an include above and an entry in the
 * table, and without the entry it is absent from the span.
 */
#include "screens/ScreenClasses.h"

#include "screens/BridgeWindow.h"
#include "screens/ChatObjectClass.h"
#include "screens/CinematicWindow.h"
#include "screens/ConsoleWindow.h"
#include "screens/GraphicsMenu.h"
#include "screens/InterfaceModule.h"
#include "screens/OptionsWindow.h"
#include "screens/SubtitleAction.h"
#include "screens/SubtitleWindow.h"
#include "screens/TacticalWindow.h"
#include "screens/TopWindow.h"
#include "screens/dialogs/HXLoadDialog.h"
#include "screens/dialogs/HXMissionLog.h"
#include "screens/dialogs/HXSaveDialog.h"
#include "screens/dialogs/ModalDialogWindow.h"
#include "screens/dialogs/UITreeDialog.h"
#include "screens/editor/BackgroundEditor.h"
#include "screens/editor/PlacementEditor.h"
#include "screens/engineering/EngPowerCtrl.h"
#include "screens/engineering/EngPowerDisplay.h"
#include "screens/engineering/EngRepairPane.h"
#include "screens/engineering/HXRepairButton.h"
#include "screens/helm/SortedRegionMenu.h"
#include "screens/map/MapWindow.h"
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
#include "screens/targeting/HXComponentMenu.h"
#include "screens/targeting/HXComponentMenuItem.h"
#include "screens/targeting/HXSubsystemMenu.h"
#include "screens/targeting/HXTargetMenu.h"
#include "screens/targeting/HXTargetMenuSubPane.h"
#include "screens/targeting/NamedReticleWindow.h"
#include "screens/targeting/PlayerReticleWindow.h"
#include "screens/targeting/ReticleManagerWindow.h"
#include "screens/targeting/ReticleWindow.h"

// The table is static, so the span stays valid after the return; a local array would leave it
// dangling. The span takes its length from the array, so there is no count to adjust and no null
// at the end to look for. Each entry is the address of a static member, known at compile time, so
// the table does not depend on the order in which other files set up their globals. Editor has no
// include of its own here: its declaration comes in through one of the other headers, which
// matters when includes are tidied up.
std::span<const ClassRecord* const> ScreenClasses()
{
    // clang-format off
    static constexpr const ClassRecord* classes[] = {
        &InterfaceModule::ms_RTTI,
        &TopWindow::ms_RTTI,
        &MainWindow::ms_RTTI,
        &BridgeWindow::ms_RTTI,
        &TacticalWindow::ms_RTTI,
        &TacticalControlWindow::ms_RTTI,
        &DamageDisplay::ms_RTTI,
        &DamageIcon::ms_RTTI,
        &RadarBlip::ms_RTTI,
        &RadarDisplay::ms_RTTI,
        &RadarScope::ms_RTTI,
        &ShieldsDisplay::ms_RTTI,
        &ShipDisplay::ms_RTTI,
        &TacWeaponsCtrl::ms_RTTI,
        &WeaponsDisplay::ms_RTTI,
        &ConsoleWindow::ms_RTTI,
        &OptionsWindow::ms_RTTI,
        &SubtitleWindow::ms_RTTI,
        &CinematicWindow::ms_RTTI,
        &SubtitleAction::ms_RTTI,
        &ReticleManagerWindow::ms_RTTI,
        &ReticleWindow::ms_RTTI,
        &NamedReticleWindow::ms_RTTI,
        &PlayerReticleWindow::ms_RTTI,
        &HXTargetMenu::ms_RTTI,
        &HXTargetMenuSubPane::ms_RTTI,
        &HXSubsystemMenu::ms_RTTI,
        &HXComponentMenu::ms_RTTI,
        &HXComponentMenuItem::ms_RTTI,
        &MapWindow::ms_RTTI,
        &SortedRegionMenu::ms_RTTI,
        &EngPowerCtrl::ms_RTTI,
        &EngPowerDisplay::ms_RTTI,
        &EngRepairPane::ms_RTTI,
        &HXRepairButton::ms_RTTI,
        &ModalDialogWindow::ms_RTTI,
        &GraphicsMenu::ms_RTTI,
        &HXLoadDialog::ms_RTTI,
        &HXSaveDialog::ms_RTTI,
        &HXMissionLog::ms_RTTI,
        &UITreeDialog::ms_RTTI,
        &ChatObjectClass::ms_RTTI,
        &Editor::ms_RTTI,
        &PlacementEditor::ms_RTTI,
        &BackgroundEditor::ms_RTTI,
    };
    // clang-format on
    return classes;
}
