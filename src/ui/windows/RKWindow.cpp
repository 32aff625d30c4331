/*
 * Makes a pane that hands its children on to an inner pane, while it keeps that pane and any
 * decorations as its own. Calls about children go through `Pass` to whatever `GetSubPane` returns,
 * so callers don't meet the decorations. Code that means the window's own children has to name
 * `RKPane::` or use the `GetTrue...` methods. Changes of size reach the inner pane as differences,
 * which keeps the margins around it.
 */
#include "ui/windows/RKWindow.h"

RKWindow::RKWindow(float width, float height, float indentX, float indentY, RKPane* interior) : RKPane(width, height)
{
    if (!interior)
        interior = new RKPane(width, height);
    interior->SetSkipParent();
    // The window's own `InsertChild` would look for an inner pane, find none and drop this one. It
    // also has to be in place before `SetIndent`, which looks it up.
    RKPane::InsertChild(LAST, interior);
    SetIndent(indentX, indentY);
}

void RKWindow::SetIndent(float x, float y)
{
    // Only the left and upper sides are indented: with a width of 0.5 and an x of 0.02, the inside
    // is 0.48 wide and ends at the window's right edge.
    if (RKPane* inside = GetSubPane())
        inside->SetBounds({x, y, GetWidth() - x, GetHeight() - y});
}

void RKWindow::Resize(float width, float height, bool update)
{
    const RKRect old = GetBounds();
    RKPane::Resize(width, height, false);
    // The growth is measured from the size the window really has now, not from the arguments.
    // Adding it, rather than setting a size, keeps the space for a frame or an indent.
    if (RKPane* inside = GetSubPane(); inside && !(GetFlags() & RKWINDOW_SIMPLE_RESIZE))
        inside->Resize(inside->GetWidth() + GetWidth() - old.width, inside->GetHeight() + GetHeight() - old.height,
                       false);
    if (update)
        Layout();
}

// -- What the pane inside does ----------------------------------------------------------------------------------------

// Without an inner pane nothing happens, and the result is null or 0.
template <auto Operation, class... Arguments> static auto Pass(RKPane* inside, Arguments... arguments)
{
    using Answer = decltype((inside->*Operation)(arguments...));
    // The call through the member pointer is still virtual, so an inner pane of a derived class
    // uses its own version. Default arguments don't apply here, which is why callers pass all of
    // them. For an operation without a result, `Answer()` is a valid void expression.
    return inside ? (inside->*Operation)(arguments...) : Answer();
}

void RKWindow::SetExclusive(bool update) { Pass<&RKPane::SetExclusive>(GetSubPane(), update); }
void RKWindow::SetNotExclusive(bool update) { Pass<&RKPane::SetNotExclusive>(GetSubPane(), update); }

void RKWindow::InsertChild(std::int32_t position, RKUIObject* child, float x, float y, bool update)
{
    Pass<&RKPane::InsertChild>(GetSubPane(), position, child, x, y, update);
}
void RKWindow::RemoveChild(RKUIObject* child, bool update) { Pass<&RKPane::RemoveChild>(GetSubPane(), child, update); }
void RKWindow::DeleteChild(RKUIObject* child, bool update) { Pass<&RKPane::DeleteChild>(GetSubPane(), child, update); }
void RKWindow::KillChildren() { Pass<&RKPane::KillChildren>(GetSubPane()); }

std::int32_t RKWindow::GetNumChildren() const { return Pass<&RKPane::GetNumChildren>(GetSubPane()); }
RKUIObject* RKWindow::GetFirstChild() const { return Pass<&RKPane::GetFirstChild>(GetSubPane()); }
RKUIObject* RKWindow::GetLastChild() const { return Pass<&RKPane::GetLastChild>(GetSubPane()); }
RKUIObject* RKWindow::GetNthChild(std::int32_t position) const
{
    // Position 0 is the first child inside, not the inner pane itself.
    return Pass<&RKPane::GetNthChild>(GetSubPane(), position);
}
RKUIObject* RKWindow::GetNextChild(const RKUIObject* child) const
{
    return Pass<&RKPane::GetNextChild>(GetSubPane(), child);
}
RKUIObject* RKWindow::GetPrevChild(const RKUIObject* child) const
{
    return Pass<&RKPane::GetPrevChild>(GetSubPane(), child);
}

void RKWindow::MoveToFront(RKUIObject* child, bool update) { Pass<&RKPane::MoveToFront>(GetSubPane(), child, update); }
void RKWindow::MoveToBack(RKUIObject* child, bool update) { Pass<&RKPane::MoveToBack>(GetSubPane(), child, update); }

void RKWindow::SetFocus(RKUIObject* child, bool update)
{
    // The inner pane is a child of the window, not of itself, so focus on it is set at the
    // window's own level.
    if (RKPane* inside = GetSubPane(); inside && child == inside)
        RKPane::SetFocus(child, update);
    else
        Pass<&RKPane::SetFocus>(inside, child, update);
}
RKUIObject* RKWindow::GetFocus() const { return Pass<&RKPane::GetFocus>(GetSubPane()); }
void RKWindow::MoveFocus(std::int32_t steps, bool wrap, bool update)
{
    Pass<&RKPane::MoveFocus>(GetSubPane(), steps, wrap, update);
}
