/*
 * Surrounds a window with a frame, which is added behind the inner pane as the window's own last
 * child, and fits the inner pane into the space the frame leaves. Later changes of size are passed
 * on to both as differences.
 */
#include "ui/windows/RKFrameWindow.h"

#include "ui/RKUITheme.h"
#include "ui/controls/RKFrame.h"

RKFrameWindow::RKFrameWindow(float width, float height, const char* frameName, std::int32_t firstIcon, float frameScale,
                             std::int32_t stretchType, RKPane* interior)
    : RKWindow(width, height, 0, 0, interior)
{
    auto* frame = new RKFrame(frameName, firstIcon, {0, 0, width, height}, frameScale, stretchType);
    RKPane::InsertChild(LAST, frame);
    // Before the inner rectangle is read, so that it comes from a frame already laid out.
    frame->Layout();
    if (RKPane* inside = GetSubPane())
        inside->SetBounds(frame->GetInnerRect());
}

RKFrameWindow* RKFrameWindow::CreateFromTheme(float width, float height, RKPane* interior)
{
    const RKUITheme* theme = g_kUIThemeManager.GetCurrentTheme();
    return theme ? new RKFrameWindow(width, height, theme->window.GetName(), 0, theme->window.scale, 0, interior)
                 : nullptr;
}

// Counts the window's own children, as `GetNumChildren` would count those of the inner pane.
RKFrame* RKFrameWindow::GetFramePane() const { return Cast<RKFrame>(GetTrueNthChild(GetTrueNumChildren() - 1)); }

void RKFrameWindow::Resize(float width, float height, bool update)
{
    // Taken before the base class changes the size: a window that grows from 0.5 to 0.6 widens its
    // frame by 0.1. Layout waits until all parts have their new size.
    const RKRect old = GetBounds();
    RKWindow::Resize(width, height, false);
    if (RKFrame* frame = GetFramePane())
        frame->Resize(frame->GetWidth() + GetWidth() - old.width, frame->GetHeight() + GetHeight() - old.height, false);
    if (update)
        Layout();
}
