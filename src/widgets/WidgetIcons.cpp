/*
 * Finds the icon group for the current display mode and creates or measures icons from it. The
 * group is looked up anew on each call, so a change of mode needs no reset here.
 */
#include "widgets/WidgetIcons.h"

#include "app/settings/GraphicsModeInfo.h"
#include "ui/controls/RKIcon.h"
#include "ui/drawing/RKIconManager.h"

#include <string_view>

const char* WidgetIcons::GetGroupName()
{
    const GraphicsModeInfo* mode = GraphicsModeInfo::GetCurrentMode();
    return mode ? mode->GetVexilString() : GraphicsModeInfo().GetVexilString();
}

bool WidgetIcons::IsGroupName(const char* name)
{
    // Null is no group name. The prefix may stand anywhere in the text, so `Icons.VEXIL_1024`
    // matches too.
    return name && std::string_view(name).find("VEXIL_") != std::string_view::npos;
}

RKIcon* WidgetIcons::Create(std::int32_t number, const NiColorA* color)
{
    return new RKIcon(GetGroupName(), number, color);
}

NiPoint2 WidgetIcons::GetSize(std::int32_t number)
{
    const RKIconGroup* group = g_kIconManager.GetIconGroup(GetGroupName());
    return group ? NiPoint2{group->GetIconScreenWidth(number), group->GetIconScreenHeight(number)} : NiPoint2::ZERO;
}
