#include "ui/UIClasses.h"

#include "ui/RKFrame.h"
#include "ui/RKIcon.h"
#include "ui/RKParagraph.h"
#include "ui/RKRootPane.h"

std::span<const ClassRecord* const> UIClasses()
{
    static constexpr const ClassRecord* classes[] = {
        &RKUIObject::ms_RTTI,
        &RKIcon::ms_RTTI,
        &RKFrame::ms_RTTI,
        &RKPane::ms_RTTI,
        &RKRootPane::ms_RTTI,
        &RKParagraph::ms_RTTI,
    };
    return classes;
}
