#include "ui/UIClasses.h"

#include "ui/RKButton.h"
#include "ui/RKConsole.h"
#include "ui/RKFrame.h"
#include "ui/RKIcon.h"
#include "ui/RKPrompt.h"
#include "ui/RKRootPane.h"
#include "ui/RKStringDialog.h"
#include "ui/RKTextButton.h"

std::span<const ClassRecord* const> UIClasses()
{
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
    return classes;
}
