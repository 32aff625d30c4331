/*
 * Gathers the class records of the widgets into one fixed table, which the class table can take in
 * as a whole.
 */
#include "widgets/WidgetClasses.h"

#include "widgets/HXButton.h"
#include "widgets/HXCharacterMenu.h"
#include "widgets/HXCheckbox.h"
#include "widgets/HXFileDialog.h"
#include "widgets/HXFileMenu.h"
#include "widgets/HXFillGauge.h"
#include "widgets/HXMenu.h"
#include "widgets/HXNumericBar.h"
#include "widgets/HXRoundedButton.h"
#include "widgets/HXStylizedWindow.h"
#include "widgets/HXSubPane.h"
#include "widgets/HXTiledIcon.h"
#include "widgets/HXToggle.h"
#include "widgets/HXTopLevelMenu.h"
#include "widgets/HXWarpButton.h"

// The array is static because a span owns nothing: a plain local array would be gone before the
// caller read it. The length follows the initialiser, so a new widget class needs only its header
// above and one more entry.
std::span<const ClassRecord* const> WidgetClasses()
{
    // clang-format off
    static constexpr const ClassRecord* classes[] = {
        &HXButton::ms_RTTI,
        &HXToggle::ms_RTTI,
        &HXRoundedButton::ms_RTTI,
        &HXWarpButton::ms_RTTI,
        &HXCheckbox::ms_RTTI,
        &HXTiledIcon::ms_RTTI,
        &HXFillGauge::ms_RTTI,
        &HXNumericBar::ms_RTTI,
        &HXSubPane::ms_RTTI,
        &HXMenu::ms_RTTI,
        &HXCharacterMenu::ms_RTTI,
        &HXTopLevelMenu::ms_RTTI,
        &HXFileMenu::ms_RTTI,
        &HXStylizedWindow::ms_RTTI,
        &HXFileDialog::ms_RTTI,
    };
    // clang-format on
    return classes;
}
