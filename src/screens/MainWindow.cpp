/*
 * Shows, hides and reorders a full-screen view, and has the cursor decided anew after each change
 * of focus or visibility. The overrides let RKPane act first, because DoTheRightThing judges by
 * the resulting state.
 */
#include "screens/MainWindow.h"

#include "framework/objects/Record.h"
#include "screens/InterfaceModule.h"
#include "screens/TopWindow.h"

bool MainWindow::IsWindowActive() const
{
    const TopWindow* top = TopWindow::GetTopWindow();
    return top && top->GetFocus() == this;
}

void MainWindow::ToggleVisibility()
{
    const ObjectInUse inUse(this);
    RKPane* pane = GetParent();
    const auto* active = pane ? Cast<MainWindow>(pane->GetFocus()) : nullptr;
    // Compared by type, not by address. Hiding a view of the focused type also sends it back; a
    // view shown while another type has the focus comes to the front.
    const bool isSameType = active && active->type == type;
    if (IsVisible()) {
        if (isSameType)
            pane->MoveToBack(this);
        SetNotVisible();
    } else {
        SetVisible();
        if (active && !isSameType)
            pane->MoveToFront(this, false);
    }
}

void MainWindow::GotTrueFocusPath(bool update)
{
    RKPane::GotTrueFocusPath(update);
    InterfaceModule::DoTheRightThing();
}

void MainWindow::SetVisible(bool update)
{
    RKPane::SetVisible(update);
    InterfaceModule::DoTheRightThing();
}

void MainWindow::SetNotVisible(bool update)
{
    RKPane::SetNotVisible(update);
    InterfaceModule::DoTheRightThing();
}

void MainWindow::Fields(Record& record)
{
    RKPane::Fields(record);
    record.Values(type);
}
