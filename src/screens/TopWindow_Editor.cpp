/*
 * Opens and closes the editor inside a running game and pauses the game meanwhile. The key handler
 * goes through ToggleEditMode to SetEditMode, which may refuse, so callers look at editMode
 * afterwards instead of assuming success.
 */
#include "screens/TopWindow.h"

#include "app/VeldanModule.h"
#include "app/campaign/Game.h"
#include "screens/OptionsWindow.h"
#include "screens/editor/Editor.h"
#include "ships/ShipClass.h"

void TopWindow::SetEditMode(bool on)
{
    if (on == editMode)
        return;
    if (on) {
        const ShipClass* player = Game::GetCurrentPlayer();
        // Without a living player ship no editor is made and editMode stays false.
        Editor* editor = player && !player->IsDeadOrDying() ? Editor::CreateEditors() : nullptr;
        if (!editor)
            return;
        editMode = true;
        viewBeforeEditor = FindMainWindow(IsBridgeVisible() ? MWT_BRIDGE : MWT_TACTICAL);
        AddChild(editor);
        editor->Initialize();
        return;
    }

    editMode = false;
    SetLastRenderedSet(nullptr); // the designer may have switched sets
    // Has to be asked before DestroyEditors, while there is still an editor that can be active.
    const bool wasActive = IsWindowActive(MWT_EDITOR);
    auto* options = Cast<OptionsWindow>(FindMainWindow(MWT_OPTIONS));
    if (wasActive && viewBeforeEditor)
        Show(viewBeforeEditor);
    else if (options && options->IsVisible())
        options->ShowAfterwards(viewBeforeEditor);
    Editor::DestroyEditors();
}

void TopWindow::ToggleEditMode()
{
    if (editMode)
        return CloseEditor();
    SetEditMode(true);
    // The flag pairs each Pause(true) with one Pause(false), even if CloseEditor is called when
    // nothing was paused.
    if (editMode && !std::exchange(isPausedForEditor, true))
        g_kVeldanModule.Pause(true);
}

void TopWindow::CloseEditor()
{
    SetEditMode(false);
    if (std::exchange(isPausedForEditor, false))
        g_kVeldanModule.Pause(false);
}

// The tactical view makes the player's set the rendered one. From there the next view is the editor.
void TopWindow::ToggleEditHandler(RKEvent* event)
{
    if (IsWindowVisible(MWT_OPTIONS) || IsWindowVisible(MWT_CONSOLE))
        return;
    ToggleEditMode();
    if (editMode) {
        ForceTacticalVisible();
        ToggleBridgeAndTactical();
    }
    event->SetDestination(nullptr);
}
