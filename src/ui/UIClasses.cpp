/*
 * Gathers the addresses of the toolkit's class records in one fixed array and hands out a view of
 * it.
 */
#include "ui/UIClasses.h"

#include "ui/RKRootPane.h"
#include "ui/controls/RKButton.h"
#include "ui/controls/RKFrame.h"
#include "ui/controls/RKIcon.h"
#include "ui/controls/RKTextButton.h"
#include "ui/text/RKConsole.h"
#include "ui/text/RKPrompt.h"
#include "ui/windows/RKStringDialog.h"

// The span owns nothing. It stays valid after the return because the array is static; a class left
// out here is missing from what the caller gets.
std::span<const ClassRecord* const> UIClasses()
{
    // clang-format off
    static constexpr const ClassRecord* classes[] = {
        &RKUIObject::ms_RTTI,
        &RKIcon::ms_RTTI,
        &RKFrame::ms_RTTI,
        &RKPane::ms_RTTI,
        &RKConsole::ms_RTTI,
        &RKButtonBase::ms_RTTI,
        &RKButton::ms_RTTI,
        &RKRootPane::ms_RTTI,
        &RKParagraph::ms_RTTI,
        &RKPrompt::ms_RTTI,
        &RKTextButton::ms_RTTI,
        &RKWindow::ms_RTTI,
        &RKFrameWindow::ms_RTTI,
        &RKDialogWindow::ms_RTTI,
        &RKStringDialog::ms_RTTI,
    };
    // clang-format on
    return classes;
}
